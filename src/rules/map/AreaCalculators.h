#pragma once
// The shapes that cards, enemies and hazards aim with. P is the tile of the rectangle they are taken around; it is part
// of a shape even when it lies off the map. A shape keeps nothing between two queries and may be shared.
#include <limits>
#include <utility>
#include <vector>

#include "rules/map/ITileMap.h"
#include "rules/map/TileMapArea.h"

namespace battle {

/// Every tile, in grid order.
class AllMapAreaCalculator final : public virtual IAreaCalculator {
public:
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;
};

/// P alone; the area's centre is the tile as a point.
class SingleTileAreaCalculator final : public virtual IAreaCalculator {
public:
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;
};

/// P and four arms of `size` tiles: +Z, -Z, +X, -X at distance 1, then at 2, and so on.
class CrossAreaCalculator final : public virtual IAreaCalculator {
public:
    explicit CrossAreaCalculator(int size) noexcept : _size(size) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    int _size;
};

/// P and four diagonal arms of `size` tiles.
class CrossDiagonalAreaCalculator final : public virtual IAreaCalculator {
public:
    explicit CrossDiagonalAreaCalculator(int size) noexcept : _size(size) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    int _size;
};

/// Four arms, two tiles wide and `size` long, around a rectangle of two by two tiles, without the rectangle. The only
/// shape that also gives the exact points (`FloatPositions`).
class Cross2AreaCalculator final : public virtual IAreaCalculator {
public:
    explicit Cross2AreaCalculator(int size) noexcept : _size(size) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    int _size;
};

/// A cross whose arms end on the first tile that holds any object.
class CrossAreaEndsOnObjectCalculator final : public virtual IAreaCalculator {
public:
    explicit CrossAreaEndsOnObjectCalculator(int size) noexcept : _size(size) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    int _size;
};

/// A ray that ends before the first obstacle; units don't stop it. Without a length it runs to the edge of the map.
class DirectionAreaEndsBeforeObstacleCalculator final : public virtual IAreaCalculator {
public:
    DirectionAreaEndsBeforeObstacleCalculator(TilePosition direction, bool includeTransform) noexcept
        : _size(std::numeric_limits<int>::max()), _direction(direction), _includeTransform(includeTransform) {}
    DirectionAreaEndsBeforeObstacleCalculator(int size, TilePosition direction) noexcept
        : _size(size), _direction(direction), _includeTransform(false) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    int _size;
    TilePosition _direction;
    bool _includeTransform;
};

/// A square of `diameter` by `diameter` tiles, X outer. An even one grows towards + around a single tile.
class CircleAreaCalculator final : public virtual IAreaCalculator {
public:
    explicit CircleAreaCalculator(int diameter) noexcept : _diameter(diameter) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    int _diameter;
};

/// The tiles within `Range` steps of the rectangle's centre. Around two by two tiles, 1 gives just those four.
class RangeAreaCalculator final : public virtual IAreaCalculator {
public:
    explicit RangeAreaCalculator(int range) noexcept : Range(range) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;
    int Range;
};

/// The tiles within `Range` steps of any tile of the rectangle, its own included. Empty for a rectangle without tiles.
class AroundAreaController final : public virtual IAreaCalculator {
public:
    explicit AroundAreaController(int range) noexcept : Range(range) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;
    int Range;
};

/// The tiles of A, then those of B that A lacks. Never off the map, like the other combinations below.
class AndAreaCalculator final : public virtual IAreaCalculator {
public:
    AndAreaCalculator(Ref<IAreaCalculator> a, Ref<IAreaCalculator> b) noexcept : _a(std::move(a)), _b(std::move(b)) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    Ref<IAreaCalculator> _a, _b;
};

/// The tiles of A without those of B.
class XorAreaCalculator : public virtual IAreaCalculator {
public:
    XorAreaCalculator(Ref<IAreaCalculator> a, Ref<IAreaCalculator> b) noexcept : _a(std::move(a)), _b(std::move(b)) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    Ref<IAreaCalculator> _a, _b;
};

/// The one-tile ring of the square: 3 gives the eight tiles around P.
class CircumferenceAreaCalculator final : public XorAreaCalculator {
public:
    explicit CircumferenceAreaCalculator(int diameter)
        : XorAreaCalculator(New<CircleAreaCalculator>(diameter), New<CircleAreaCalculator>(diameter - 2)) {}
};

/// The four tiles exactly `size` straight steps away.
class XorCrossAreaCalculator final : public XorAreaCalculator {
public:
    explicit XorCrossAreaCalculator(int size)
        : XorAreaCalculator(New<CrossAreaCalculator>(size), New<CrossAreaCalculator>(size - 1)) {}
};

/// Another shape without the tiles that hold an object.
class EmptyTileAreaCalculator final : public virtual IAreaCalculator {
public:
    explicit EmptyTileAreaCalculator(Ref<IAreaCalculator> inner) noexcept : _inner(std::move(inner)) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    Ref<IAreaCalculator> _inner;
};

/// Another shape without the tiles that hold an object, an environment object, or either. Passes `useCheck` on.
class IgnoreObstaclesAreaCalculator final : public virtual IAreaCalculator {
public:
    IgnoreObstaclesAreaCalculator(Ref<IAreaCalculator> inner, bool ignoreObstacles, bool ignoreEnvironment) noexcept
        : _inner(std::move(inner)), _ignoreObstacles(ignoreObstacles), _ignoreEnvironment(ignoreEnvironment) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    Ref<IAreaCalculator> _inner;
    bool _ignoreObstacles, _ignoreEnvironment;
};

/// Up to `tileCount` random tiles of the whole map that please the validator; others at each call.
class RandomAreaCalculator final : public virtual IAreaCalculator {
public:
    RandomAreaCalculator(int tileCount, PlaceValidator validation)
        : _tileCount(tileCount), _validation(std::move(validation)) {}
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;

private:
    int _tileCount;
    PlaceValidator _validation;
};

/// Where a chain of rolls over villains can land: over neighbours in an unbroken straight row onto the free tile behind
/// them, and on from there.
class DeathRollAreaCalculator final : public virtual IAreaCalculator {
public:
    TileMapArea GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool useCheck) const override;
    /// Every tile passed on the longest chain, the last one being `end`; empty when no chain leads there.
    std::vector<TilePosition> FindLongestWay(const ITileMap& map, TilePosition start, TilePosition end) const;
};

/// The shapes that need no parameter. Keep what you get.
namespace AreaCalculator {
Ref<IAreaCalculator> Cross1AreaCalculator();
Ref<IAreaCalculator> SingleTile();
Ref<IAreaCalculator> AllMap();
}   // namespace AreaCalculator

}   // namespace battle
