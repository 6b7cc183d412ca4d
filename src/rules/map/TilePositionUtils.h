#pragma once
#include <optional>
#include <span>
#include <vector>

#include "rules/map/TileMapRectTransform.h"

namespace battle {

namespace TilePositionUtils {
/// The mean point of the tiles; none of none.
std::optional<GridPoint> Center(std::span<const TilePosition> positions) noexcept;
/// That point as a rectangle without tiles; not `Valid` for none.
TileMapRectTransform CenterTransform(std::span<const TilePosition> positions) noexcept;
}   // namespace TilePositionUtils

/// Both change `source` and hand it on.
namespace AreaUtils {
std::vector<TilePosition>& Exclude(std::vector<TilePosition>& source, std::span<const TilePosition> removable);
/// Appends what `source` lacks; a repeated tile is added once.
std::vector<TilePosition>& Include(std::vector<TilePosition>& source, std::span<const TilePosition> needToAdd);
}   // namespace AreaUtils

}   // namespace battle
