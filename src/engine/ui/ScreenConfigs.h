#pragma once
#include <string_view>
#include <unordered_map>

#include "base/Event.h"
#include "engine/ui/ScreenLayers.h"

namespace platform {
class ContentCheck;
class SceneObject;
}   // namespace platform

namespace engine {

/// Which layer a screen stands on. A layer alone will do: `UiLayers::PopupStack`.
struct ScreenConfig {
    struct ScreenTransformPreset {
        std::string Id;
        UiLayers LayerId;
    };
    ScreenConfig(UiLayers layer, std::vector<ScreenTransformPreset> presets = {})
        : DefaultLayer(layer), TransformPresets(std::move(presets)) {}

    UiLayers DefaultLayer;
    std::vector<ScreenTransformPreset> TransformPresets;   // other layers, for callers that ask for them

    const ScreenTransformPreset* GetTransformPresetOrDefault(std::string_view id) const;
};

class IScreen;

/// A screen's view as the content check sees it.
struct ListedView {
    std::string Name;
    /// What the class describes and the template says nothing of, by the name that it has there.
    std::vector<std::string_view> (*UnsetParts)(const platform::SceneObject& screen);
};

/// A screen that is about to come, and where.
struct ScreenOpening {
    IScreen& Screen;
    std::string Id, Opener;   // classes; the opener may be a flow
    UiLayers Layer;
};

/// What `AddScreen` said of each screen, by the full name of its class.
class ScreenConfigs final : public virtual Object {
public:
    void Add(std::string_view screen, ScreenConfig config) { _configs.emplace(screen, std::move(config)); }
    const ScreenConfig& Get(std::string_view screen) const;

    std::vector<ListedView> Views;   // for `AddScreenCheck`

    /// For who watches over the layers.
    Event<const ScreenOpening&> Opened;

private:
    std::unordered_map<std::string_view, ScreenConfig> _configs;
};

/// Finds parts of screens that their code would miss.
void AddScreenCheck(platform::ContentCheck& check, Container& services);

}   // namespace engine
