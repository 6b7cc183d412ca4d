/*
 * Registers every screen feature by passing the same host to each feature's own Add function.
 */
#include "screens/Register.h"

namespace screens {

void AddScreens(engine::Host& host) {
    AddPlayer(host);
    AddCards(host);
    AddWorlds(host);
    AddRun(host);
    AddHeroes(host);
    AddShop(host);
    AddEndless(host);
    AddLobby(host);
    AddFight(host);
}

}   // namespace screens
