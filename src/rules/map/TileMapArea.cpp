#include "rules/map/TileMapArea.h"

#include <fmt/format.h>

#include <algorithm>

#include "rules/map/TilePositionUtils.h"

namespace battle {

bool TileMapArea::Contains(TilePosition tile) const noexcept {
    return std::ranges::find(TilesPositions, tile) != TilesPositions.end();
}

std::optional<GridPoint> TileMapArea::MassCenter() const noexcept { return TilePositionUtils::Center(TilesPositions); }

std::string TileMapArea::ToString() const {
    std::string text = fmt::format("Length:{}", TilesPositions.size());
    if (const auto center = MassCenter()) text += fmt::format(" MassCenter:({:.2f}, {:.2f})", center->X, center->Z);
    for (std::size_t i = 0; i < TilesPositions.size(); ++i)
        text += fmt::format("\n{}:{}", i, TilesPositions[i].ToString());
    return text;
}

}   // namespace battle
