#pragma once

namespace platform {
class ComponentTable;
}

namespace battle {

/// The components that templates of effects and units may name: the presenter, all players, particles and numbers.
void RegisterEffects(platform::ComponentTable& table);

}   // namespace battle
