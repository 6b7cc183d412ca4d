#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Object.h"
#include "rules/map/TileMapRectTransform.h"

namespace battle {

/// The tiles that something aims at or hits.
class TileMapArea {
public:
    std::vector<TilePosition> TilesPositions;              // in the order in which the shape gives them
    std::optional<TileMapRectTransform> CenterTransform;   // the rectangle the shape was taken around, if it has one
    std::vector<GridPoint> FloatPositions;   // the exact point of each tile, or empty; see Cross2AreaCalculator

    TileMapArea() = default;
    explicit TileMapArea(std::vector<TilePosition> tiles, std::optional<TileMapRectTransform> center = {},
                         std::vector<GridPoint> floatPositions = {})
        : TilesPositions(std::move(tiles)), CenterTransform(center), FloatPositions(std::move(floatPositions)) {}

    bool NotEmpty() const noexcept { return !TilesPositions.empty(); }
    bool Contains(TilePosition tile) const noexcept;
    /// The mean of the tiles; none for an empty area.
    std::optional<GridPoint> MassCenter() const noexcept;
    std::string ToString() const;   // a line for each tile
};

/// The tiles in one direction that something asks the map for.
struct AreaInfo {
    AreaForm Form = AreaForm::Line;
    int Size = 0;   // tiles
    std::optional<battle::TilePosition> TilePosition;
    BOOST_DESCRIBE_CLASS(AreaInfo, (), (Form, Size, TilePosition), (), ())
};

/// A shape of tiles around a rectangle. Made once by its user (a card, an enemy, a hazard) and asked for each query.
class IAreaCalculator : public virtual Object {
public:
    /// With `useCheck`, tiles off the map are left out; without, they stay, which gives the shape as a pattern of
    /// offsets. What stands on a tile is only ever asked of tiles on the map.
    virtual TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const = 0;
};

}   // namespace battle
