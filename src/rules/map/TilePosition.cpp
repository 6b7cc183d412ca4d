/*
 * Converts tiles to text and to scene coordinates, averages them and edits lists of them. The list
 * functions search linearly and keep the order of the tiles that stay, which suits short lists.
 */
#include "rules/map/TilePosition.h"

#include <fmt/format.h>

#include <algorithm>
#include <glm/vec3.hpp>
#include <ostream>

#include "rules/map/TilePositionUtils.h"

namespace battle {

std::string TilePosition::ToString() const { return fmt::format("X: {}, Z: {}", X, Z); }

glm::ivec3 TilePosition::ToGrid3D() const noexcept { return {X, 0, Z}; }
// Goes through ToGrid3D, so both agree on the axes and on height 0.
WorldPoint TilePosition::ToVector3() const noexcept { return WorldPoint(ToGrid3D()); }

std::ostream& operator<<(std::ostream& out, TilePosition tile) { return out << tile.ToString(); }

std::optional<GridPoint> TilePositionUtils::Center(std::span<const TilePosition> positions) noexcept {
    // Leaves before the division by the count.
    if (positions.empty()) return {};
    GridPoint sum;
    for (const TilePosition position : positions) sum = sum + position.ToVector2();
    const auto count = static_cast<float>(positions.size());
    // Tiles at X 1 and X 2 give 1.5, so the mean may lie between tiles.
    return GridPoint{sum.X / count, sum.Z / count};
}

TileMapRectTransform TilePositionUtils::CenterTransform(std::span<const TilePosition> positions) noexcept {
    const auto center = Center(positions);
    return center ? TileMapRectTransform(*center, {}) : TileMapRectTransform();
}

std::vector<TilePosition>& AreaUtils::Exclude(std::vector<TilePosition>& source,
                                              std::span<const TilePosition> removable) {
    // The removable tiles must not be a view of the source itself, whose elements shift during the
    // erasure.
    std::erase_if(source, [&](TilePosition tile) { return std::ranges::find(removable, tile) != removable.end(); });
    return source;
}

std::vector<TilePosition>& AreaUtils::Include(std::vector<TilePosition>& source,
                                              std::span<const TilePosition> needToAdd) {
    for (const TilePosition tile : needToAdd) {
        // The search also sees tiles appended a moment ago, which keeps repeats out.
        if (std::ranges::find(source, tile) == source.end()) source.push_back(tile);
    }
    return source;
}

}   // namespace battle
