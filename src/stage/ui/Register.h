#pragma once

namespace base {
class Container;
}
namespace engine {
class Host;
}

namespace battle {

/// The HUD with its screens and what their templates name, next to `AddLooks`. Call it before the program starts.
void AddBattleUi(engine::Host& host);
/// What each battle has of its own: the toasts. Its container holds the battle's token and, later, the `IBattleScreen`.
void RegisterBattleToasts(base::Container& battle);

}   // namespace battle
