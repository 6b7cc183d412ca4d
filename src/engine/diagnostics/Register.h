#pragma once

namespace engine {

class Host;

/// The developers' tools: log, console, menu. `SceneSingletons::Get<DebugMenu>()` brings the menu to the screen.
void AddDiagnostics(Host& host);

}   // namespace engine
