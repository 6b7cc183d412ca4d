/*
 * Fills a host with what the game is made of: outside services first, then meta, battles and
 * screens. The outside services are local classes registered under platform interfaces, so whoever
 * asks for IStore or IAds gets the local one. Two checks are added along the way, and their
 * lambdas do their work only when the host's checks are run.
 */
#include "app/Modules.h"

#include "app/BattleStage.h"
#include "engine/Host.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/balance/JsonSettingLoader.h"
#include "looks/Register.h"
#include "meta/Register.h"
#include "meta/shop/InApp.h"
#include "platform/content/ContentCheck.h"
#include "platform/services/LocalServices.h"
#include "rules/flow/BattleGameplayConfig.h"
#include "screens/Register.h"
#include "stage/ui/Register.h"
#include "stage/view/effects/Register.h"
#include "stage/view/scene/Register.h"
#include "stage/view/units/Register.h"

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
    // Handed over ready-made, as its constructor wants a map; the empty one means no settings are
    // given from here.
    services.Instance<LocalRemoteConfiguration, IRemoteConfiguration>(
        base::New<LocalRemoteConfiguration>(std::map<std::string, std::string>()));
    services.Single<LocalDocumentStore, IDocumentStore>();
    services.Single<LocalAds, IAds>();
    services.Single<LocalNotifications, INotificationService>();
    services.Single<LocalStore, IStore>();
    // Store and products are looked up when the check runs, so neither has to be ready at this
    // point. It goes from products to prices: a product without a price is reported, a price
    // without a product is not.
    host.Checks.Add("prices", [&services](const ContentCheck::Report& report) {
        const auto& store = services.Get<LocalStore>();
        for (const auto& product : services.Get<engine::IJsonSettingLoader>().GetData<meta::InAppDef>()) {
            if (!store.Knows(product.Id))
                report.Tell("config/StorePrices.json: " + product.Id + " must have one price");
        }
    });
}

void AddBattles(engine::Host& host) {
    battle::AddLooks(host);
    battle::AddBattleUi(host);
    battle::RegisterEffects(host.Components);
    battle::RegisterBattleScene(host.Components);
    battle::RegisterUnits(host.Components);
    // Another overload than the one above: that one takes the component table, this one the
    // services and the registry.
    battle::RegisterBattleScene(*host.Services, host.Registry);
    engine::AddSettings<battle::BattleGameplayConfig>(*host.Services, host.Services->Get<engine::SettingsAssets>(),
                                                      "BattleGameplayConfig");
    // Registered under its interface, so a battle can ask for its stage without knowing this
    // module.
    host.Services->Single<BattleStage, battle::IBattleStage>();
}

}   // namespace

void AddModules(engine::Host& host) {
    AddOutsideServices(host);
    meta::AddMeta(host);
    AddBattles(host);
    screens::AddScreens(host);
    // Building the service inside the check, not here, lets it see the registrations of all
    // modules, including those made after AddModules.
    host.Checks.Add("project context", [&services = *host.Services](const platform::ContentCheck::Report& report) {
        report.Try([&] { services.Make<engine::DefaultDependencyService>(); });   // refuses what leads nowhere
    });
}

}   // namespace app
