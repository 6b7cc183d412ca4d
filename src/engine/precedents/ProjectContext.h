#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Container.h"
#include "base/JsonFwd.h"
#include "engine/Fwd.h"

namespace engine {

/// Says which authored configuration each class is built with, where several classes take the same kind of it.
/// Written in content/config/ProjectContext.json.
class ProjectContext : public virtual Object {
public:
    struct EntityContext {
        std::string Name;                      // of the class, without its namespace
        std::vector<std::string> References;   // names of configurations, handed over in this order
        std::vector<std::string> Tags;
        BOOST_DESCRIBE_CLASS(EntityContext, (), (Name, References, Tags), (), ())
    };
    /// Keys that content may name, such as the layers of the screen.
    struct KeyChannel {
        std::string ChannelName;
        std::vector<std::string> Keys;
        bool HasKey(std::string_view key) const;
        BOOST_DESCRIBE_CLASS(KeyChannel, (), (ChannelName, Keys), (), ())
    };

    std::vector<EntityContext> Entities;
    std::vector<KeyChannel> KeyChannels;
    BOOST_DESCRIBE_CLASS(ProjectContext, (), (Entities, KeyChannels), (), ())

    /// None when the class is built without configuration of its own.
    const EntityContext* TryGetEntityContext(std::string_view className) const;
    const std::vector<std::string>& GetKeys(std::string_view channelName) const;
};

/// Extra objects with which the module builds a class.
class IDependencyService : public virtual Object {
public:
    virtual Overrides GetPrecedentResolverOverride(std::string_view className) = 0;
};

class SettingsAssets;

/// Hands each class what the project context lists for it.
class DefaultDependencyService final : public IDependencyService {
public:
    DefaultDependencyService(ProjectContext& context, Lazy<SettingsAssets> assets);
    Overrides GetPrecedentResolverOverride(std::string_view className) override;

private:
    ProjectContext& _projectContext;
    Lazy<SettingsAssets> _assets;
};

}   // namespace engine
