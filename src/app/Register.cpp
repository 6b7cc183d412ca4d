/*
 * Gathers the components of the battle interface, battle effects and screens into one table of the
 * caller's.
 */
#include "app/Register.h"

#include "battle/ui/Register.h"
#include "battle/view/effects/Register.h"
#include "screens/Register.h"

namespace app {

void RegisterComponents(platform::ComponentTable& table) {
    battle::RegisterBattleUi(table);
    battle::RegisterEffects(table);
    screens::RegisterScreens(table);
}

}   // namespace app
