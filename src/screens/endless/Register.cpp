#include "engine/ui/AddScreen.h"
#include "meta/endless/Leaderboard.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "platform/device/IDevice.h"
#include "platform/localization/Localization.h"
#include "screens/Register.h"
#include "screens/endless/EndlessDungeonLeaderboardScreen.h"
#include "screens/endless/EndlessDungeonRewardScreen.h"
#include "screens/endless/EndlessDungeonScreen.h"
#include "screens/endless/Popups.h"

namespace screens {

void AddEndless(engine::Host& host) {
    using engine::UiLayers;
    host.Components.Add<LeagueCard>();
    host.Components.Add<RatingInfoItem>();
    AddScreen(host, meta::EndlessDungeonScreen, UiLayers::UnderPopupStack);
    AddScreen(host, meta::EndlessDungeonPopup, UiLayers::PopupStack);
    AddScreen(host, meta::EndlessDungeonUpdateRewardScreen, UiLayers::PopupStack);
    AddScreen(host, meta::EndlessDungeonRewardScreen, UiLayers::PopupStack);
    AddScreen(host, meta::EndlessDungeonLeaderboardScreen, UiLayers::PopupStack);
}

}   // namespace screens
