#include "engine/Register.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/SettingsLoader.h"
#include "engine/audio/SoundService.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/precedents/PrecedentRegistry.h"
#include "engine/precedents/ProjectContext.h"
#include "engine/precedents/ScenePrecedent.h"
#include "engine/runtime/SceneSingletons.h"
#include "engine/runtime/TickableManager.h"
#include "engine/save/PreferencesStorage.h"
#include "engine/save/SaveProvider.h"
#include "engine/text/LocalizationService.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScreenSystem.h"
#include "platform/assets/ContentPaths.h"
#include "platform/audio/Audio.h"
#include "platform/preferences/Preferences.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"

namespace engine {
namespace {

/// Every preference of the game's own store begins with it.
constexpr const char* kStoragePrefix = "vh_main_storage";

/// A name that leads nowhere is told now and not when the screen is opened.
void CheckNames(const ProjectContext& context, const SettingsAssets& assets, const ScreenSystemConfig& system,
                const ZKDictionary<std::string, Ref<ScreenConfig>>& screens) {
    for (const auto& entity : context.Entities) {
        for (const std::string& name : entity.References) {
            if (assets.Has(name)) continue;
            throw std::runtime_error("ProjectContext.json: " + entity.Name + ": there is no configuration " + name);
        }
    }
    const auto check = [&](const std::string& screen, const std::string& layer) {
        if (std::ranges::find(system.LayerConfigs, layer, &LayerConfig::Id) != system.LayerConfigs.end()) return;
        throw std::runtime_error("ScreenConfigs.json: " + screen + ": there is no layer " + layer);
    };
    for (const auto& [name, config] : screens) {
        check(name, config->DefaultLayer);
        for (const auto& preset : config->TransformPresets) check(name, preset.LayerId);
    }
}

}   // namespace

void RegisterEngine(Container& services, PrecedentRegistry& registry, const platform::ContentPaths& paths) {
    const auto assets = New<SettingsAssets>(paths.Content / "config");
    services.Instance(assets);
    const auto context = AddSettings<ProjectContext>(services, *assets, "ProjectContext");
    const auto system = AddSettings<ScreenSystemConfig>(services, *assets, "ScreenSystemConfig");
    AddSettings<SceneObjectPoolCompositeConfig>(services, *assets, "UiPool");
    AddSettings<SoundsSettings>(services, *assets, "SoundsSettings");
    const auto screens = AddSettingsGroup<ScreenConfig>(*assets, "ScreenConfigs");
    CheckNames(*context, *assets, *system, screens);
    services.Instance(screens.At("DefaultStack"));   // of screens that the project context does not list
    services.Single<ViewLoaderConfig>();

    services.Instance<JsonSettingLoader, IJsonSettingLoader>(New<JsonSettingLoader>(paths.Content / "balance"));
    services.Instance<PreferencesStorage, IStorage>(
        New<PreferencesStorage>(services.Get<platform::Preferences>(), kStoragePrefix));
    services.Single<PendingSaves>();
    services.Single<TickableManager>();
    services.Single<SceneSingletons>();
    services.Single<LocalizationService, ILocalizationService>();
    services.Single<SoundService, ISoundService>();

    registry.SystemInstaller<ScreenSystem>();
    registry.System<SceneViewLoader, ISceneViewLoader>();
}

}   // namespace engine
