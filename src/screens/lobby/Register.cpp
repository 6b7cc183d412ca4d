/*
 * Makes the lobby's screens known to the host: the fade settings are added to its services, then
 * each screen is tied to the layer it is shown on. A screen is moved to another layer by changing
 * its argument here, without touching its view or presenter.
 */
#include "screens/Register.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/ui/AddScreen.h"
#include "meta/cards/Collection.h"
#include "meta/player/Player.h"
#include "meta/player/StorePage.h"
#include "meta/shop/Offers.h"
#include "platform/device/IDevice.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"
#include "screens/lobby/FadeScreen.h"
#include "screens/lobby/LoadingScreen.h"
#include "screens/lobby/MetaNavigationScreen.h"
#include "screens/lobby/PolicyScreen.h"
#include "screens/lobby/Popups.h"
#include "screens/lobby/TutorialMessageScreen.h"

namespace screens {

void AddLobby(engine::Host& host) {
    using engine::UiLayers;
    // FadeScreenPresenter takes this config by reference in its constructor, so it is needed
    // before a fade can be shown.
    engine::AddSettings<FadeScreenConfig>(*host.Services, host.Services->Get<engine::SettingsAssets>(),
                                          "FadeScreenConfig");
    AddScreen(host, meta::LoadingScreen, UiLayers::Loading);
    AddScreen(host, meta::PreloadingScreen, UiLayers::Loading);
    // LoadingScreenPresenter asks for this one while it is being disposed, so the two stand at
    // once, on different layers.
    AddScreen(host, meta::FadeScreen, UiLayers::Fade);
    AddScreen(host, meta::PolicyScreen, UiLayers::UpperPopupStack);
    // The default layer and the one for BattleMessage are the same here.
    AddScreen(host, meta::TutorialMessageScreen,
              {UiLayers::DefaultOverlay, {{"BattleMessage", UiLayers::DefaultOverlay}}});
    AddScreen(host, meta::MetaNavigationScreen, UiLayers::HeaderOverlay);
    AddScreen(host, meta::ChangeDeckPopup, UiLayers::PopupStack);
    AddScreen(host, meta::HeroPreviewScreen, UiLayers::PopupStack);
    AddScreen(host, meta::UpdatePopup, UiLayers::PopupStack);
    AddScreen(host, meta::CanUpdatePopup, UiLayers::PopupStack);
    AddScreen(host, meta::CompleteScreen, UiLayers::PopupStack);
    AddScreen(host, meta::NoInternetScreen, UiLayers::UpperPopupStack);
    AddScreen(host, meta::WikiScreen, UiLayers::SubstrateOverlay);
    AddScreen(host, meta::InfoScreen, UiLayers::PopupStack);
}

}   // namespace screens
