#pragma once
// Costs as much as "base/Json.h": only for the .cpp files that list the settings.
#include "base/Json.h"
#include "engine/assets/SettingsAssets.h"
#include "platform/assets/Records.h"

namespace engine {

/// Reads content/config/NAME.json into a T. The container serves it as T and as each of the interfaces; a later asset
/// with the same interface replaces the earlier one. The project context may name it too.
template <class T, class... Interfaces>
Ref<T> AddSettings(Container& container, SettingsAssets& assets, const std::string& name) {
    const auto file = assets.PathOf(name);
    const Ref<T> asset = New<T>();
    const std::string shown = platform::ShownName(file);
    ReadAuthoredJsonInto(*asset, platform::ReadWholeFile(file, shown), shown);
    assets.Keep(name, asset);
    container.Instance<T, Interfaces...>(asset);
    return asset;
}

}   // namespace engine
