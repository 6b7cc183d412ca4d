#pragma once

namespace platform {

class ComponentTable;

/// Everything of the user interface that a template may name.
void RegisterUserInterface(ComponentTable& table);

}   // namespace platform
