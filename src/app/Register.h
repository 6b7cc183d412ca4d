#pragma once

namespace platform {
class ComponentTable;
}

namespace app {

/// Everything of the game that a template may name, besides what the engine knows.
void RegisterComponents(platform::ComponentTable& table);

}   // namespace app
