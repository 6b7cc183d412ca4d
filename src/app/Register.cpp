#include "app/Register.h"

#include "battle/ui/Register.h"
#include "battle/view/effects/Register.h"
#include "battle/view/scene/Register.h"
#include "screens/Register.h"

namespace app {

void RegisterComponents(platform::ComponentTable& table) {
    battle::RegisterBattleUi(table);
    battle::RegisterEffects(table);
    battle::RegisterBattleScene(table);
    screens::RegisterScreens(table);
}

}   // namespace app
