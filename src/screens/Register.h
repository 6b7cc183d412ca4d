#pragma once

namespace engine {
class Host;
}

namespace screens {

/// All screens between and around fights, with what their templates name.
void AddScreens(engine::Host& host);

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

}   // namespace screens
