/*
 * Writes out the matrix of a place and a turn directly from the angles' sines and cosines.
 */
#include "platform/figures/Turns.h"

namespace platform {

glm::mat4 Placed(glm::vec3 at, glm::vec3 turn) noexcept {
    const glm::vec3 angle = glm::radians(turn);
    const float sx = std::sin(angle.x), cx = std::cos(angle.x);
    const float sy = std::sin(angle.y), cy = std::cos(angle.y);
    const float sz = std::sin(angle.z), cz = std::cos(angle.z);
    // Each brace is a column. This equals Moved(at) * TurnedY * TurnedX * TurnedZ.
    return {{cy * cz + sy * sx * sz, cx * sz, cy * sx * sz - sy * cz, 0},
            {sy * sx * cz - cy * sz, cx * cz, sy * sz + cy * sx * cz, 0},
            {sy * cx, -sx, cy * cx, 0},
            {at, 1}};
}

}   // namespace platform
