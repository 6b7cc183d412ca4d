#pragma once
#include <string>
#include <vector>

#include "engine/precedents/PrecedentRegistry.h"
#include "engine/runtime/SceneObjectPool.h"
#include "engine/ui/ScreenLayers.h"

namespace engine {

/// Written in content/config/ScreenSystemConfig.json.
class ScreenSystemConfig : public virtual Object {
public:
    std::vector<LayerConfig> LayerConfigs;
    std::string TemplatePath = "screens/";   // before the names of the views
    // For hosts with a screen system of their own: this one always does both.
    bool DisableInteractionDuringLayersChanging = true, InjectIntoViewSceneBeh = true;
    BOOST_DESCRIBE_CLASS(ScreenSystemConfig, (),
                         (LayerConfigs, TemplatePath, DisableInteractionDuringLayersChanging, InjectIntoViewSceneBeh),
                         (), ())
};

/// Gives the module's container what all screens need: the layers, the pools and the gate over the whole interface.
/// Registered with `registry.SystemInstaller<ScreenSystem>()`.
class ScreenSystem final : public IPrecedentSystemInstaller {
public:
    ScreenSystem(ScreenSystemConfig& config, SceneObjectPoolCompositeConfig& poolConfig, platform::UserInterface& ui,
                 platform::Templates& templates, Frames& frames)
        : _config(config), _poolConfig(poolConfig), _ui(ui), _templates(templates), _frames(frames) {}
    void Install(Container& container) override;

private:
    ScreenSystemConfig& _config;
    SceneObjectPoolCompositeConfig& _poolConfig;
    platform::UserInterface& _ui;
    platform::Templates& _templates;
    Frames& _frames;
};

}   // namespace engine
