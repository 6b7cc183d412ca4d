/*
 * Looks up what the project context lists for a class or channel, and turns a class's list of
 * names into the overrides it is built with. The lookups go through the lists in order and take
 * the first match. The names are checked once, when the service is made.
 */
#include "engine/precedents/ProjectContext.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/SettingsAssets.h"

namespace engine {

bool ProjectContext::KeyChannel::HasKey(std::string_view key) const {
    // An empty key is never found, even if the list contains one.
    return !key.empty() && std::find(Keys.begin(), Keys.end(), key) != Keys.end();
}

const ProjectContext::EntityContext* ProjectContext::TryGetEntityContext(std::string_view className) const {
    const auto found = std::find_if(Entities.begin(), Entities.end(),
                                    [&](const EntityContext& entity) { return entity.Name == className; });
    // Points into Entities, so it holds only while that list is unchanged.
    return found == Entities.end() ? nullptr : &*found;
}

const std::vector<std::string>& ProjectContext::GetKeys(std::string_view channelName) const {
    for (const KeyChannel& channel : KeyChannels) {
        if (channel.ChannelName == channelName) return channel.Keys;
    }
    // Unlike a class without an entry, an unknown channel is an error.
    throw std::out_of_range("Not found channel with name " + std::string(channelName));
}

DefaultDependencyService::DefaultDependencyService(ProjectContext& context, Lazy<SettingsAssets> assets)
    : _projectContext(context), _assets(assets) {
    // A name that leads nowhere is told now and not when the flow is started.
    for (const auto& entity : context.Entities) {
        for (const std::string& name : entity.References) {
            if (_assets->Has(name)) continue;
            throw std::runtime_error("ProjectContext.json: " + entity.Name + ": there is no configuration " + name);
        }
    }
}

// The name comes without its namespace: "BattleGameplay" for battle::BattleGameplay. A class that
// is not listed gets empty overrides.
Overrides DefaultDependencyService::GetPrecedentResolverOverride(std::string_view className) {
    Overrides overrides;
    if (const auto* entity = _projectContext.TryGetEntityContext(className)) {
        for (const std::string& name : entity->References) _assets->AddTo(overrides, name);
    }
    return overrides;
}

}   // namespace engine
