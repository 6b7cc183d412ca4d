/*
 * Makes the endless mode known to the host: its settings, components and screens, and a check of
 * its content. Nothing is opened here; the screens are only tied to their layers.
 */
#include "screens/Register.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/ui/AddScreen.h"
#include "engine/ui/ScreenPool.h"
#include "meta/endless/Leaderboard.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/content/ContentCheck.h"
#include "platform/device/IDevice.h"
#include "platform/localization/Localization.h"
#include "screens/endless/EndlessDungeonLeaderboardScreen.h"
#include "screens/endless/EndlessDungeonRewardScreen.h"
#include "screens/endless/EndlessDungeonScreen.h"
#include "screens/endless/Popups.h"

namespace screens {

void AddEndless(engine::Host& host) {
    using engine::UiLayers;
    // The check below keeps this reference, so the container must live as long as the check can
    // run.
    Container& services = *host.Services;
    engine::AddSettings<EndlessDungeonRewardUiConfig>(services, services.Get<engine::SettingsAssets>(),
                                                      "EndlessDungeonRewardUiConfig");
    host.Components.Add<EndlessDungeonRewardConfig>();
    host.Components.Add<EndlessDungeonRewardController>();
    host.Components.Add<RatingInfoItem>();
    // The page lies under the popup stack, and the four screens after it go onto that stack.
    AddScreen(host, meta::EndlessDungeonScreen, UiLayers::UnderPopupStack);
    AddScreen(host, meta::EndlessDungeonPopup, UiLayers::PopupStack);
    AddScreen(host, meta::EndlessDungeonUpdateRewardScreen, UiLayers::PopupStack);
    AddScreen(host, meta::EndlessDungeonRewardScreen, UiLayers::PopupStack);
    AddScreen(host, meta::EndlessDungeonLeaderboardScreen, UiLayers::PopupStack);
    // The services are fetched when the check runs, not while it is added. Each league gets a Try
    // of its own, and the result of GetConfig is dropped, because the look-up itself is the test.
    host.Checks.Add("the lights of the leagues", [&services](const platform::ContentCheck::Report& report) {
        for (const auto& league : services.Get<meta::IEndlessBattleBoosterService>().Models())
            report.Try([&] { services.Get<EndlessDungeonRewardUiConfig>().GetConfig(league.Def.Id); });
    });
}

}   // namespace screens
