#include "engine/ui/ScreenConfigs.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

const ScreenConfig::ScreenTransformPreset* ScreenConfig::GetTransformPresetOrDefault(std::string_view id) const {
    const auto found = std::ranges::find(TransformPresets, id, &ScreenTransformPreset::Id);
    return found == TransformPresets.end() ? nullptr : &*found;
}

const ScreenConfig& ScreenConfigs::Get(std::string_view screen) const {
    if (const auto found = _configs.find(screen); found != _configs.end()) return found->second;
    throw std::out_of_range("The screen " + std::string(screen) +
                            " has no layer; register it with AddScreen, not with the registry");
}

}   // namespace engine
