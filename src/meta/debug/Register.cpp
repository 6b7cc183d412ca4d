/*
 * Connects the debug services with the host: it registers the settings, the user service and the
 * lobby and battle parts, then hands the menu its builders of rows. The builders are passed as
 * functions, so the services they need are looked up when the menu runs them, not during
 * registration. DebugParts comes in later, when a lobby or a battle opens with its own container.
 */
#include "meta/Register.h"
#include "engine/Host.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/DebugService.h"
#include "meta/IDebugParts.h"
#include "meta/debug/BattleDebugService.h"
#include "meta/debug/DebugUserService.h"
#include "meta/debug/MetaDebugService.h"
#include "meta/debug/Rows.h"
#include "meta/lobby/MetaUiNavigation.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/DailyRewardService.h"
#include "meta/worlds/ComicsService.h"
#include "meta/worlds/DungeonGeneratorSettings.h"
#include "meta/worlds/UniverseService.h"
#include "meta/worlds/WorldSettingsService.h"
#include "platform/device/IDevice.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/ITileMap.h"

namespace meta {
namespace {

class DebugParts final : public virtual IDebugParts {
public:
    // The navigation is given as an override because it belongs to this lobby. The caller gets the
    // service as an IDisposable and ends it through that.
    Ref<IDisposable> OpenLobby(Container& lobby, engine::IPrecedentNavigation& navigation) override {
        return lobby.Make<MetaDebugService>(Overrides().With(navigation));
    }
    void OpenBattle(Container& battle) override {
        // Registering alone does not ask for the object. The Get that follows does, and its result
        // is dropped because only the creation matters.
        battle.Single<BattleDebugService>();
        battle.Get<BattleDebugService>();
    }
};

}   // namespace

void AddDebug(engine::Host& host) {
    Container& services = *host.Services;
    engine::AddSettings<TestBattleConfig>(services, services.Get<engine::SettingsAssets>(), "TestBattleConfig");
    // Serves both lookups: ProgressRows asks for the class itself, EconomyRows for IUserService.
    services.Single<DebugUserService, IUserService>();
    services.Single<DebugParts, IDebugParts>();
    auto& options = services.Get<engine::DebugOptions>();
    options.AddLater([&services] { return EconomyRows(services); });
    options.AddLater([&services] { return ProgressRows(services); });
    options.AddLater([&services] { return SwitchRows(services.Get<DebugService>()); });
}

}   // namespace meta
