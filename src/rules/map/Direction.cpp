/*
 * Turns a direction into a step on the grid or in the world, and a forward vector back into a
 * direction, with `None` and the zero step standing for each other.
 */
#include "rules/map/Direction.h"

#include <cmath>

namespace battle {

TilePosition DirectionExtensions::ToGridStep(DirectionType direction) noexcept {
    switch (direction) {
        case DirectionType::Up:
            return TilePosition::Up;
        case DirectionType::Down:
            return TilePosition::Down;
        case DirectionType::Right:
            return TilePosition::Right;
        case DirectionType::Left:
            return TilePosition::Left;
        case DirectionType::None:
            break;
    }
    return TilePosition::ZeroPosition;
}

WorldPoint DirectionExtensions::ToWorldStep(DirectionType direction) noexcept {
    return ToGridStep(direction).ToVector3();
}

DirectionType DirectionExtensions::ToDirection(WorldPoint forward) noexcept {
    constexpr float kAlmostOne = 0.999f;
    // The height `y` is never looked at. A diagonal such as (0.707, 0, 0.707) fails all four tests
    // and gives `None`.
    if (forward.x >= kAlmostOne) return DirectionType::Right;
    if (forward.x <= -kAlmostOne) return DirectionType::Left;
    if (forward.z >= kAlmostOne) return DirectionType::Up;
    if (forward.z <= -kAlmostOne) return DirectionType::Down;
    return DirectionType::None;
}

}   // namespace battle
