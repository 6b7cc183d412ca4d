/*
 * Ties the screens of a fight to the host, each with the layer on which it opens. It is
 * registration only: the screens are shown later, through the names given here.
 */
#include "screens/Register.h"
#include "engine/ui/AddScreen.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/Run.h"
#include "platform/device/IDevice.h"
#include "platform/input/PointerInput.h"
#include "platform/ui/UserInterface.h"
#include "rules/abilities/IAbilityCard.h"
#include "screens/fight/BattleCardInfoPopup.h"
#include "screens/fight/ConfirmScreen.h"
#include "screens/fight/ConfirmationScreen.h"
#include "screens/fight/DialogScreen.h"
#include "screens/fight/ResumeScreen.h"
#include "screens/fight/ResurrectionScreen.h"
#include "screens/fight/WinScreens.h"

namespace screens {

void AddFight(engine::Host& host) {
    using engine::UiLayers;
    // The card, the two ways to go on after a break or a death, and the screens after a level
    // share the ordinary stack.
    AddScreen(host, meta::BattleCardInfoPopup, UiLayers::PopupStack);
    AddScreen(host, meta::ResurrectionScreen, UiLayers::PopupStack);
    AddScreen(host, meta::ResumeScreen, UiLayers::PopupStack);
    AddScreen(host, meta::WinScreen, UiLayers::PopupStack);
    AddScreen(host, meta::NextLevelScreen, UiLayers::PopupStack);
    // The three general questions go to a stack apart from the popups above.
    AddScreen(host, battle::DialogScreen, UiLayers::UpperPopupStack);
    AddScreen(host, battle::ConfirmScreen, UiLayers::UpperPopupStack);
    AddScreen(host, battle::ConfirmationScreen, UiLayers::UpperPopupStack);
}

}   // namespace screens
