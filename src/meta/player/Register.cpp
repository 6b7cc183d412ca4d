/*
 * Fills the host's container with the settings and services that concern the player. Four settings
 * come first, then the services, most of them under the interface by which others ask for them.
 * Last, a content check is added that tries the table of levels.
 */
#include "meta/Register.h"
#include "base/Json.h"
#include "engine/Host.h"
#include "engine/ads/AdNetService.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/save/SaveStorage.h"
#include "meta/DebugService.h"
#include "meta/balance/ConstantBalanceService.h"
#include "meta/player/AdvertisementService.h"
#include "meta/player/CurrencyService.h"
#include "meta/player/EnergyService.h"
#include "meta/player/ExperienceLevelService.h"
#include "meta/player/Nickname.h"
#include "meta/player/PlayerServices.h"
#include "meta/player/Reminders.h"
#include "meta/player/SaveNotices.h"
#include "meta/player/SessionService.h"
#include "meta/player/StorePage.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"
#include "platform/services/Ads.h"
#include "platform/services/Analytics.h"
#include "platform/services/Cloud.h"
#include "platform/services/Notifications.h"

namespace meta {

void AddPlayer(engine::Host& host) {
    Container& services = *host.Services;
    // Must be in the container before this function is called.
    auto& assets = services.Get<engine::SettingsAssets>();
    engine::AddSettings<BadWords>(services, assets, "BadWords");
    engine::AddSettings<StorePage>(services, assets, "StorePage");
    engine::AddSettings<engine::AdNetSettings>(services, assets, "AdNetSettings");
    // GamePushNotificationService takes these in its constructor and looks up its notifications
    // there by id.
    engine::AddSettings<PushNotificationSettings>(services, assets, "PushNotificationSettings");
    services.Single<GamePushNotificationService>();
    // Users ask for the interface: the reminders, for one, take an ISessionService.
    services.Single<SessionService, ISessionService>();
    services.Single<UpdateHandleService, IUpdateHandleService>();
    services.Single<SaveNotices>();
    services.Single<SettingService, ISettingService>();
    services.Single<PolicyService, IPolicyService>();
    services.Single<ScreenInfoService, IScreenInfoService>();
    services.Single<UserService, IUserService>();

    services.Single<CurrencyService, ICurrencyService>();
    // Registered as itself, since ExperienceLevelService takes the class and not an interface.
    services.Single<ExperienceLevelBalanceService>();
    // One service under two interfaces, so code that needs just the player's stats need not know
    // of levels.
    services.Single<ExperienceLevelService, IExperienceLevelService, IPlayerStatsModel>();
    services.Single<engine::AdNetService, engine::IAdNetService>();
    services.Single<AdvertisementService, IAdvertisementService>();
    services.Single<EnergyService, IEnergyService>();
    // Building the service looks up the saved experience in the table, so a table that throws
    // there shows in the check. The container is captured by reference and must outlive it.
    host.Checks.Add("levels", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] { services.Get<IExperienceLevelService>(); });
    });
}

}   // namespace meta
