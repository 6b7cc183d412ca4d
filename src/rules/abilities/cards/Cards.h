#pragma once
#include "rules/abilities/AbilityController.h"

/// Each kind of card lies in the file of its name and has a row in AbilityKinds.cpp.
namespace battle::cards {

using Make = Ref<AbilityController>(const AbilityServices& services);
Make BasicAttack, Blink, Bomb, Charge, Concentration, Exile, Feint, FireBall, Grenade, Healing, Kick, MagicArrow,
    MassiveAttack, Mine, Mockery, Pray, SeismoJump, Shield, SpearsLightning, StrongAttack, Stun, TitansWrath,
    UltimateMagic;

}   // namespace battle::cards
