/*
 * Adds the battle to the host's registry through RegisterBattle.
 */
#include "meta/Register.h"
#include "engine/Host.h"
#include "meta/fight/BattleGameplay.h"

namespace meta {

void AddFight(engine::Host& host) { battle::RegisterBattle(host.Registry); }

}   // namespace meta
