/*
 * Tells the engine what the battle scene is made of. One overload fills the table of components,
 * the other puts settings and shared services into the container and the presenter into the
 * registry. Neither builds the scene itself.
 */
#include "stage/view/scene/Register.h"

#include "engine/assets/SettingsLoader.h"
#include "engine/precedents/PrecedentRegistry.h"
#include "looks/StatusRow.h"
#include "looks/UnitLooks.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"   // the container wants to know all that it may have to build
#include "platform/templates/Bind.h"
#include "platform/templates/Templates.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"
#include "rules/EnemyType.h"
#include "rules/StatusType.h"
#include "stage/view/effects/EffectConfigs.h"
#include "stage/view/effects/ParticleSystem.h"
#include "stage/view/effects/WorldOverlay.h"
#include "stage/view/scene/AreaMarkers.h"
#include "stage/view/scene/BattleScene.h"
#include "stage/view/scene/BoardCamera.h"
#include "stage/view/scene/LookAt.h"
#include "stage/view/units/HealthPlates.h"

namespace battle {

void RegisterBattleScene(platform::ComponentTable& table) {
    // A component of the scene that a template names has to be added here as well.
    table.Add<BattleScene>();
    table.Add<BoardCamera>();
    table.Add<TileView>();
    table.Add<LookAtCameraScript>();
    table.Add<LookAtDirectionScript>();
}

void RegisterBattleScene(Container& services, engine::PrecedentRegistry& registry) {
    // The settings assets are fetched from the container at once, so they must be registered
    // before this runs.
    engine::AddSettings<BattleSoundConfig>(services, services.Get<engine::SettingsAssets>(), "BattleSoundConfig");
    engine::AddSettings<AreaMarkersConfig>(services, services.Get<engine::SettingsAssets>(), "AreaMarkersConfig");
    engine::AddSettings<EffectConfigs>(services, services.Get<engine::SettingsAssets>(), "EffectConfigs");
    services.Single<ParticleStage>();
    services.Single<WorldOverlay>();
    // Other code may have registered UnitLooks already; the check keeps that registration instead
    // of adding a second.
    if (!services.Has<UnitLooks>()) services.Single<UnitLooks>();   // the HUD has portraits of them
    services.Single<HealthPlates>();
    RegisterStatuses(services);
    registry.Add<BattleScenePresenter>();
}

}   // namespace battle
