#include "app/Modules.h"

#include "app/BattleStage.h"
#include "app/SingleBattle.h"
#include "battle/ui/Register.h"
#include "battle/ui/card/CardViewConfig.h"
#include "battle/view/effects/EffectIds.h"
#include "battle/view/effects/Register.h"
#include "battle/view/scene/Register.h"
#include "battle/view/units/Register.h"
#include "battle/view/units/UnitLooks.h"
#include "engine/Host.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/Register.h"
#include "meta/debug/DebugService.h"
#include "meta/shop/InApp.h"
#include "platform/content/ContentCheck.h"
#include "platform/localization/Localization.h"
#include "platform/services/LocalServices.h"
#include "platform/templates/Templates.h"
#include "platform/ui/StyleSheet.h"
#include "rules/flow/BattleGameplayConfig.h"
#include "screens/Register.h"

namespace app {
namespace {

/// The game is at home on one machine: nothing here needs a network.
void AddOutsideServices(engine::Host& host) {
    using namespace platform;
    base::Container& services = *host.Services;
    services.Single<LocalAnswers>();
    services.Single<LocalAnalytics, IAnalytics>();
    services.Single<LocalSalesAnalytics, ISalesAnalytics>();
    services.Single<LocalSocialNetwork, ISocialNetwork>();
    services.Single<LocalCloudPlatform, ICloudPlatform>();
    services.Instance<LocalRemoteConfiguration, IRemoteConfiguration>(
        base::New<LocalRemoteConfiguration>(std::map<std::string, std::string>()));
    services.Single<LocalDocumentStore, IDocumentStore>();
    services.Single<LocalAds, IAds>();
    services.Single<LocalNotifications, INotifications>();
    services.Single<LocalStore, IStore>();
    host.Checks.Add("prices", [&services](const ContentCheck::Report& report) {
        const auto& store = services.Get<LocalStore>();
        for (const auto& product : services.Get<engine::IJsonSettingLoader>().GetData<meta::InAppDef>()) {
            if (!store.Knows(product.Id))
                report.Tell("config/StorePrices.json: " + product.Id + " must have one price");
        }
    });
}

void AddBattles(engine::Host& host) {
    battle::AddBattleUi(host);
    battle::RegisterEffects(host.Components);
    battle::RegisterBattleScene(host.Components);
    battle::RegisterUnits(host.Components);
    battle::RegisterBattleScene(*host.Services, host.Registry);
    engine::AddSettings<battle::BattleGameplayConfig>(*host.Services, host.Services->Get<engine::SettingsAssets>(),
                                                      "BattleGameplayConfig");
    host.Services->Single<BattleStage, battle::IBattleStage>();
    host.Services->Single<meta::DebugService, meta::IDebugService, battle::IBattleDebugSwitches>();
}

}   // namespace

void AddModules(engine::Host& host) {
    AddOutsideServices(host);
    meta::AddMeta(host);
    AddBattles(host);
    screens::AddScreens(host);
}

std::vector<std::string> FindTableFaults(const platform::ContentPaths& paths) try {
    engine::Host host(paths, {}, "en");   // nothing is kept
    AddModules(host);
    return host.Checks.Run();
} catch (const std::exception& error) {
    return {error.what()};
}

std::vector<std::string> FindContentFaults(const platform::ContentPaths& paths,
                                           const std::function<void(std::string_view what)>& begin) try {
    const base::ContentNotes notes;
    engine::Host host(paths, {}, "en");   // nothing is kept
    AddModules(host);
    platform::ContentCheck& check = host.Checks;
    AddPlatformChecks(check, paths, host.Services->Get<platform::Templates>(),
                      host.Services->Get<platform::Localization>(), host.Services->Get<platform::StyleSheet>());
    battle::AddEffectCheck(check, paths, host.Services->Get<platform::Templates>());
    battle::AddCardCheck(check, *host.Services);
    battle::AddUnitCheck(check, *host.Services);
    AddRoomCheck(check, host.Services->Get<engine::IJsonSettingLoader>());
    AddRecordCheck(check, paths, notes);
    return check.Run(begin);
} catch (const std::exception& error) {
    return {error.what()};   // the game would not start either
}

}   // namespace app
