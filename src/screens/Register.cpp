#include "screens/Register.h"

#include "engine/precedents/PrecedentRegistry.h"
// The container wants to know all that it may have to build.
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"
#include "platform/templates/Bind.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/StyleSheet.h"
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
