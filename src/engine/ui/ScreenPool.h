#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>

#include "base/Container.h"
#include "engine/runtime/SceneObjectPool.h"
#include "engine/ui/ScreenView.h"

namespace engine {

/// One pool for the views of all screens and for what they rent for themselves.
class IUiPool : public virtual ISceneObjectPool {};
class UiPool final : public SceneObjectPoolComposite, public IUiPool {
public:
    using SceneObjectPoolComposite::SceneObjectPoolComposite;
};

/// The folder of the views for a host that keeps it in a file of its own. The game's stands in ScreenSystemConfig.json.
struct ScreenPoolConfig {
    std::string TemplatePath = "screens/";
    BOOST_DESCRIBE_CLASS(ScreenPoolConfig, (), (TemplatePath), (), ())
};

/// Lends the views of screens by the name of their class.
class IScreenPool : public virtual Object {
public:
    /// The components' `Inject` methods get their services from `services`: once, and again when a view that served one
    /// run is lent to the next.
    virtual IScreenView& Rent(const std::string& viewName, platform::SceneObject& parent, Container& services) = 0;
    virtual void Return(IScreenView& view) = 0;
};

class ScreenPool final : public IScreenPool {
public:
    /// `folder` comes before the names of the templates: "screens/".
    ScreenPool(ISceneObjectPool& pool, platform::Templates& templates, std::string folder)
        : _sceneObjectPool(pool), _templates(templates), _folder(std::move(folder)) {}
    IScreenView& Rent(const std::string& viewName, platform::SceneObject& parent, Container& services) override;
    void Return(IScreenView& view) override;

private:
    struct ScreenInfo {
        std::string Template;
        WeakRef<Container> InjectedFrom;
    };
    ISceneObjectPool& _sceneObjectPool;
    platform::Templates& _templates;
    std::string _folder;
    std::unordered_map<std::int64_t, ScreenInfo> _screenInfos;   // by the object's id, which is never used again
};

}   // namespace engine
