#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "base/JsonFwd.h"
#include "engine/Fwd.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Templates;
}   // namespace platform

namespace engine {

/// Keeps copies of templates that are used again and again.
class ISceneObjectPool : public virtual Object {
public:
    /// A copy that looks as its template says, whatever it was used for before.
    virtual platform::SceneObject& Rent(const std::string& templateName, platform::SceneObject* parent) = 0;
    /// Gives it back; more than the pool may keep is destroyed.
    virtual void Return(const std::string& templateName, platform::SceneObject& object) = 0;
    /// Destroys the copies that nobody has rented. The next ones take as long as the first.
    virtual void UnloadUnused() = 0;
};

/// Written in content/config.
class SceneObjectPoolCompositeConfig : public virtual Object {
public:
    struct TemplatePoolConfig {
        std::string Template;
        int MaxCount = 0;
        BOOST_DESCRIBE_CLASS(TemplatePoolConfig, (), (Template, MaxCount), (), ())
    };
    std::string PoolName = "DefaultPool";
    int DefaultMaxCount = 4;   // idle copies of a template that is not listed
    bool Debug = false;        // warns of templates that are not listed
    std::vector<TemplatePoolConfig> TemplatePoolConfigs;
    BOOST_DESCRIBE_CLASS(SceneObjectPoolCompositeConfig, (), (PoolName, DefaultMaxCount, Debug, TemplatePoolConfigs),
                         (), ())
};

/// The idle copies stand below one inactive object, so they neither show nor tick.
class SceneObjectPoolComposite : public virtual ISceneObjectPool {
public:
    SceneObjectPoolComposite(SceneObjectPoolCompositeConfig& config, platform::Templates& templates,
                             platform::SceneObject& root);
    platform::SceneObject& Rent(const std::string& templateName, platform::SceneObject* parent) override;
    void Return(const std::string& templateName, platform::SceneObject& object) override;
    void UnloadUnused() override;

private:
    struct SinglePool {
        std::size_t MaxCount;
        platform::SceneObject* Root;
        std::vector<platform::Handle<platform::SceneObject>> Idle;   // the last one returned is the first to go
    };

    SceneObjectPoolCompositeConfig& _config;
    platform::Templates& _templates;
    platform::SceneObject& _root;
    std::unordered_map<std::string, SinglePool> _pools;
};

}   // namespace engine
