/*
 * Finds an asset by name and lets the function stored beside it add the object to the build under
 * its own class; an unknown name throws before anything is added.
 */
#include "engine/assets/SettingsAssets.h"

#include <stdexcept>

namespace engine {

void SettingsAssets::AddTo(Overrides& overrides, const std::string& name) const {
    const auto found = _assets.find(name);
    if (found == _assets.end()) {
        throw std::runtime_error("The configuration \"" + name + "\" is not registered; write it to " +
                                 PathOf(name).string() + " and register it with AddSettings");
    }
    found->second.AddTo(*found->second.What, overrides);
}

}   // namespace engine
