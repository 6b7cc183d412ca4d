#pragma once

namespace engine {
class PrecedentRegistry;
}
namespace platform {
class ComponentTable;
}

namespace screens {

/// Everything of the screens that a template may name.
void RegisterScreens(platform::ComponentTable& table);
void RegisterScreens(engine::PrecedentRegistry& registry);

}   // namespace screens
