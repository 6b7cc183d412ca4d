#pragma once

namespace platform {

class ComponentTable;

/// Every component for things in the scene: cameras, what can be seen and touched, what moves.
void RegisterSceneComponents(ComponentTable& table);

}   // namespace platform
