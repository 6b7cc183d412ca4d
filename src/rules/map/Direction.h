#pragma once
#include <glm/vec3.hpp>

#include "rules/Enums.h"
#include "rules/map/TilePosition.h"

namespace battle {

namespace DirectionExtensions {
/// `Up` is Z + 1, `Right` is X + 1; `None` is no step.
TilePosition ToGridStep(DirectionType direction) noexcept;
WorldPoint ToWorldStep(DirectionType direction) noexcept;

/// Where a forward vector points. Components below 1 count as 0 and X wins over Z, so a diagonal view has no direction.
/// What a rotation made of a 1 (0.99999994) counts as 1, or units would have no front when they face sideways.
DirectionType ToDirection(WorldPoint forward) noexcept;
}   // namespace DirectionExtensions

}   // namespace battle
