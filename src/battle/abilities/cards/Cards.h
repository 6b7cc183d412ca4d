#pragma once
#include "battle/abilities/AbilityController.h"

/// Each kind of card lies in the file of its name and has a row in AbilityKinds.cpp.
namespace battle::cards {

using Make = Ref<AbilityController>(const AbilityServices& services);
Make BasicAttack, Exile, Feint, Grenade, MagicArrow, SpearsLightning, StrongAttack;

}   // namespace battle::cards
