#include "engine/ui/AddScreen.h"
#include "meta/cards/ICardsService.h"
#include "meta/player/Currency.h"
#include "meta/player/Nickname.h"
#include "meta/player/Player.h"
#include "screens/Register.h"
#include "screens/player/NicknameScreen.h"
#include "screens/player/PlayerStatsScreen.h"

namespace screens {

void AddPlayer(engine::Host& host) {
    using engine::UiLayers;
    host.Components.Add<PlayerStatsView>();
    AddScreen(host, meta::PlayerStatsScreen, UiLayers::HeaderOverlay);
    AddScreen(host, meta::NicknameScreen, UiLayers::UpperPopupStack);
}

}   // namespace screens
