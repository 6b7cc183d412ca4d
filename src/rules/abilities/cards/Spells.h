#pragma once
#include "rules/abilities/AbilityController.h"

/// Spells that no card casts yet. A card that is to cast one needs its name in `CardType.h` and a row in
/// AbilityKinds.cpp with the function from here.
namespace battle::cards {

Ref<AbilityController> FireWall(const AbilityServices& services);     // burns one tile, anywhere but under the hero
Ref<AbilityController> Armageddon(const AbilityServices& services);   // hits everybody, the hero too
Ref<AbilityController> Lightning(const AbilityServices& services);    // two tiles away, and around there
Ref<AbilityController> DeathRoll(const AbilityServices& services);    // only heard: nothing says what it does

}   // namespace battle::cards
