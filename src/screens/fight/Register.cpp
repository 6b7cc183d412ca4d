#include "engine/ui/AddScreen.h"
#include "platform/ui/UserInterface.h"
#include "screens/Register.h"
#include "screens/fight/ConfirmScreen.h"
#include "screens/fight/ConfirmationScreen.h"
#include "screens/fight/DialogScreen.h"

namespace screens {

void AddFight(engine::Host& host) {
    using engine::UiLayers;
    AddScreen(host, battle::DialogScreen, UiLayers::UpperPopupStack);
    AddScreen(host, battle::ConfirmScreen, UiLayers::UpperPopupStack);
    AddScreen(host, battle::ConfirmationScreen, UiLayers::UpperPopupStack);
}

}   // namespace screens
