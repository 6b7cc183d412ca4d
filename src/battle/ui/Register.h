#pragma once

namespace base {
class Container;
}
namespace engine {
class PrecedentRegistry;
}
namespace platform {
class ComponentTable;
}

namespace battle {

/// Everything of the HUD that a template may name.
void RegisterBattleUi(platform::ComponentTable& table);
/// The HUD's screens and the look of the cards. Call it before the program starts.
void RegisterBattleUi(base::Container& services, engine::PrecedentRegistry& registry);
/// What each battle has of its own: the toasts. Its container holds the battle's token and, later, the `IBattleScreen`.
void RegisterBattleToasts(base::Container& battle);

}   // namespace battle
