/*
 * Searches, averages and prints the whole tiles of an area; its exact points take no part.
 */
#include "rules/map/TileMapArea.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "rules/map/TilePositionUtils.h"

namespace battle {

bool TileMapArea::Contains(TilePosition tile) const noexcept {
    // Goes through the list from the front, so the cost grows with the area.
    return std::ranges::find(TilesPositions, tile) != TilesPositions.end();
}

std::optional<GridPoint> TileMapArea::MassCenter() const noexcept { return TilePositionUtils::Center(TilesPositions); }

std::string TileMapArea::ToString() const {
    // An area without a centre prints nan, which can't be mistaken for a real place.
    const float none = std::numeric_limits<float>::quiet_NaN();
    const GridPoint center = MassCenter().value_or(GridPoint{none, none});
    std::string text = fmt::format("MassCenter:({:.2f}, {:.2f}) Length:{}", center.X, center.Z, TilesPositions.size());
    for (std::size_t i = 0; i < TilesPositions.size(); ++i)
        text += fmt::format("\n{}:{}", i, TileMapRectTransform(TilesPositions[i]).ToString());
    return text;
}

}   // namespace battle
