/*
 * Registers what the battle scene is built from. One overload adds component types to the table;
 * the other fills the container with settings and single services and adds the scene's presenter
 * to the registry.
 */
#include "battle/view/scene/Register.h"

#include "battle/view/effects/EffectConfigs.h"
#include "battle/view/effects/ParticleSystem.h"
#include "battle/view/effects/WorldOverlay.h"
#include "battle/view/scene/BattleScene.h"
#include "battle/view/scene/BoardCamera.h"
#include "battle/view/scene/LookAt.h"
#include "battle/view/statuses/StatusRow.h"
#include "battle/view/units/HealthPlates.h"
#include "battle/view/units/UnitLooks.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/precedents/PrecedentRegistry.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"   // the container wants to know all that it may have to build
#include "platform/templates/Bind.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"
#include "rules/enemies/EnemyType.h"
#include "rules/statuses/StatusType.h"

namespace battle {

// The status components are not among these: RegisterStatuses has an overload of its own for the
// table.
void RegisterBattleScene(platform::ComponentTable& table) {
    table.Add<BattleScene>();
    table.Add<BoardCamera>();
    table.Add<TileView>();
    table.Add<LookAtCameraScript>();
    table.Add<LookAtDirectionScript>();
}

void RegisterBattleScene(Container& services, engine::PrecedentRegistry& registry) {
    // SettingsAssets is fetched from the container right here, so it must have been registered
    // before this call.
    engine::AddSettings<BattleSoundConfig>(services, services.Get<engine::SettingsAssets>(), "BattleSoundConfig");
    engine::AddSettings<EffectConfigs>(services, services.Get<engine::SettingsAssets>(), "EffectConfigs");
    services.Single<ParticleStage>();
    services.Single<WorldOverlay>();
    if (!services.Has<UnitLooks>()) services.Single<UnitLooks>();   // the HUD has portraits of them
    services.Single<HealthPlates>();
    // Checks for an earlier StatusLooks itself, much as the line for UnitLooks does, so it may
    // have been called before.
    RegisterStatuses(services);
    registry.Add<BattleScenePresenter>();
}

}   // namespace battle
