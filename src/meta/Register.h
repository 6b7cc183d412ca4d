#pragma once
#include "meta/Fwd.h"

namespace engine {
class Host;
}

namespace meta {

/// All that the game knows between and around fights: services, flows, and the checks of their tables.
void AddMeta(engine::Host& host);

// One for each feature, in the Register.cpp of its folder.
void AddPlayer(engine::Host& host);
void AddCards(engine::Host& host);
void AddWorlds(engine::Host& host);
void AddRun(engine::Host& host);
void AddHeroes(engine::Host& host);
void AddShop(engine::Host& host);
void AddEndless(engine::Host& host);
void AddLobby(engine::Host& host);
void AddFight(engine::Host& host);
void AddSave(engine::Host& host);

/// What developers can try in all of them. A player's build has none of it.
void AddDebug(engine::Host& host);

}   // namespace meta
