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

/// Everything of the battle's scene that a template may name, besides effects.
void RegisterBattleScene(platform::ComponentTable& table);
/// What all battles share of their scenes. Call it before the program starts.
void RegisterBattleScene(base::Container& services, engine::PrecedentRegistry& registry);

}   // namespace battle
