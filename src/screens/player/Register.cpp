/*
 * Registers the player's components and screens with the host: four components go in first,
 * covering purse, level, stats and sound controls, then nine screens follow with one AddScreen
 * call apiece. The layer passed along places a screen in the header overlay, the popup stack or
 * the upper popup stack.
 */
#include "screens/Register.h"
#include "engine/text/LocalizationService.h"
#include "engine/ui/AddScreen.h"
#include "meta/cards/ICardsService.h"
#include "meta/endless/Endless.h"
#include "meta/player/Currency.h"
#include "meta/player/Nickname.h"
#include "meta/player/Player.h"
#include "meta/player/StorePage.h"
#include "meta/run/Run.h"
#include "meta/shop/InApp.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/device/IDevice.h"
#include "platform/localization/Localization.h"
#include "platform/services/Analytics.h"
#include "screens/player/ConsumablesScreen.h"
#include "screens/player/CurrencyPopups.h"
#include "screens/player/EnergyScreen.h"
#include "screens/player/NicknameScreen.h"
#include "screens/player/OwnPurse.h"
#include "screens/player/PauseScreen.h"
#include "screens/player/PlayerStatsScreen.h"
#include "screens/player/SaveNoticePopup.h"
#include "screens/player/SettingsScreen.h"

namespace screens {

void AddPlayer(engine::Host& host) {
    using engine::UiLayers;
    host.Components.Add<OwnPurse>();
    host.Components.Add<OwnLevel>();
    host.Components.Add<PlayerStatsView>();
    AddScreen(host, meta::PlayerStatsScreen, UiLayers::HeaderOverlay);
    // SettingsScreen refers to two of these, one for the music and one for the effects.
    host.Components.Add<SoundUiController>();
    AddScreen(host, meta::SettingsScreen, UiLayers::PopupStack);
    AddScreen(host, meta::PauseScreen, UiLayers::PopupStack);
    AddScreen(host, battle::ConsumablesScreen, UiLayers::PopupStack);
    AddScreen(host, meta::EnergyScreen, UiLayers::PopupStack);
    AddScreen(host, meta::HardOfferScreen, UiLayers::UpperPopupStack);
    AddScreen(host, meta::LackOfCurrencyScreen, UiLayers::UpperPopupStack);
    // The settings page asks for this screen while it is itself open in PopupStack, so the two are
    // kept in different stacks.
    AddScreen(host, meta::NicknameScreen, UiLayers::UpperPopupStack);
    AddScreen(host, meta::SaveNoticePopup, UiLayers::UpperPopupStack);
}

}   // namespace screens
