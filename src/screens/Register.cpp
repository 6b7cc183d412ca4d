#include "screens/Register.h"

#include "engine/precedents/PrecedentRegistry.h"
#include "platform/templates/Bind.h"
#include "platform/ui/UserInterface.h"
#include "screens/popups/ConfirmScreen.h"
#include "screens/popups/ConfirmationScreen.h"
#include "screens/popups/DialogScreen.h"

namespace screens {

void RegisterScreens(platform::ComponentTable& table) {
    table.Add<DialogScreen>();
    table.Add<ConfirmScreen>();
    table.Add<ConfirmationScreen>();
}

void RegisterScreens(engine::PrecedentRegistry& registry) {
    registry.Add(battle::DialogScreen);
    registry.Add(battle::ConfirmScreen);
    registry.Add(battle::ConfirmationScreen);
}

}   // namespace screens
