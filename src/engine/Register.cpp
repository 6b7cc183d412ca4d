/*
 * Registers the engine's configurations, storage and services in the container, and its screen
 * systems in the registry. Some objects are built right here from the content paths or from
 * services already present, while the others are registered by type for the container to build.
 * The caller must therefore have added the platform's objects first.
 */
#include "engine/Register.h"

#include "engine/assets/ResourcesProvider.h"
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
#include "engine/ui/ScreenConfigs.h"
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

}   // namespace

void RegisterEngine(Container& services, PrecedentRegistry& registry, const platform::ContentPaths& paths) {
    // One asset source over content/config serves all the AddSettings calls below, and is itself
    // available as a service.
    const auto assets = New<SettingsAssets>(paths.Content / "config");
    services.Instance(assets);
    AddSettings<ProjectContext>(services, *assets, "ProjectContext");
    AddSettings<ScreenSystemConfig>(services, *assets, "ScreenSystemConfig");
    // The name asked for differs from the type's name here, so renaming the type must leave this
    // string alone.
    AddSettings<SceneObjectPoolCompositeConfig>(services, *assets, "UiPool");
    AddSettings<SoundsSettings>(services, *assets, "SoundsSettings");
    AddSettings<ViewLoaderConfig>(services, *assets, "ViewLoaderConfig");
    services.Single<ScreenConfigs>();

    services.Instance<JsonSettingLoader, IJsonSettingLoader>(New<JsonSettingLoader>(paths.Content / "balance"));
    // Preferences are fetched immediately, not on first use, so they must already be in the
    // container. The prefix decides under which keys saved state is found; changing it would hide
    // existing saves.
    services.Instance<PreferencesStorage, IStorage>(
        New<PreferencesStorage>(services.Get<platform::Preferences>(), kStoragePrefix));
    services.Single<PendingSaves>();
    services.Single<ResourcesProvider, IAssetProvider>();
    services.Single<TickableManager>();
    services.Single<SceneSingletons>();
    services.Single<LocalizationService, ILocalizationService>();
    services.Single<SoundService, ISoundService>();

    // These two go into the registry instead of the container, so they belong to the module that
    // is made from it.
    registry.SystemInstaller<ScreenSystem>();
    registry.System<SceneViewLoader, ISceneViewLoader>();
}

}   // namespace engine
