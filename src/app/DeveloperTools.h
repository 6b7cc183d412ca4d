#pragma once

namespace engine {
class Host;
}

namespace app {

/// What developers look into the running game with, between the game's own modules and `Host::Start`. The tools and the
/// tests have it; of the game itself only debug builds. `main` calls nothing of it for players, so nothing is linked.
void AddDeveloperTools(engine::Host& host);

/// Brings the menu to the screen, from which the others open.
void OpenDeveloperMenu(engine::Host& host);

}   // namespace app
