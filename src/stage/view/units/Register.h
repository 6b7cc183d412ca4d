#pragma once

namespace platform {
class ComponentTable;
}

namespace battle {

/// The components of heroes, enemies and obstacles.
void RegisterUnits(platform::ComponentTable& table);

}   // namespace battle
