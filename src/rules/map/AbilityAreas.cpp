/*
 * Works out which tiles a hit covers and whether it may be aimed there. Some calculators hand the
 * user's or the target's rectangle to a shape; the others derive a direction from the two and lay
 * out tiles along it, dropping those off the map. The aiming class pairs such a calculator with a
 * use area around the user and judges one area against the other. It stores neither, so the caller
 * carries both from the queries to the check. The constructors and factories at the end only
 * combine shapes and rules.
 */
#include "rules/map/AbilityAreas.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace battle {

namespace {

/// Collects tiles on the map.
class MapTiles {
public:
    explicit MapTiles(const ITileMap& map) noexcept : _map(map) {}
    void Add(TilePosition tile) {
        // A tile added twice stays in twice, and the order of the calls is the order of the
        // result.
        if (_map.PositionIsValid(tile)) Found.push_back(tile);
    }
    /// The point's tile, cut toward zero.
    void Add(GridPoint point) { Add(TilePosition{.Z = static_cast<int>(point.Z), .X = static_cast<int>(point.X)}); }
    std::vector<TilePosition> Found;

private:
    const ITileMap& _map;
};

/// The step along the axis on which the target is farther away; along Z on a tie. A difference of 0 counts as `atZero`.
TilePosition MainAxis(float x, float z, int atZero) noexcept {
    // `atZero` matters only when both differences are 0: the X branch needs |x| above 0, and on
    // the Z branch z can be 0 only if x is too. A 1 then gives +Z, a 0 no direction at all.
    const auto sign = [atZero](float value) { return value > 0 ? 1 : value < 0 ? -1 : atZero; };
    if (std::abs(x) > std::abs(z)) return {.Z = 0, .X = sign(x)};
    return {.Z = sign(z), .X = 0};
}

}   // namespace

TileMapArea AroundUserAffectedAreaCalculator::GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                                              const TileMapRectTransform&) const {
    return _shape->GetArea(map, user, true);
}

TileMapArea AroundTargetAffectedAreaCalculator::GetAffectedArea(const ITileMap& map, const TileMapRectTransform&,
                                                                const TileMapRectTransform& target) const {
    return _shape->GetArea(map, target, true);
}

TileMapArea LineAffectedAreaCalculator::GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                                        const TileMapRectTransform& target) const {
    const TilePosition from = user.ToTile();
    const TilePosition direction = (target.ToTile() - from).Normalized();
    MapTiles tiles(map);
    if (direction.X == 0 || direction.Z == 0) {
        // Offset 1 and size 3 take the steps 1, 2 and 3; offset 0 would begin on the user's own
        // tile.
        for (int i = _offset; i < _offset + _size; ++i) tiles.Add(from + direction * i);
    }
    return TileMapArea(std::move(tiles.Found));
}

TileMapArea Line2AffectedAreaCalculator::GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                                         const TileMapRectTransform& target) const {
    const GridPoint extend = TileMapRectTransform::GetObjectExtend(_size);
    const GridPoint apart = target.ToTile().ToVector2() - user.FloatPosition;
    // With 1 for zero, a target exactly on the user's centre still gives a direction, +Z, so the
    // band never collapses.
    const GridPoint ahead = MainAxis(apart.X, apart.Z, 1).ToVector2();
    // The diagonal, cut to a whole number: 1 by 1 gives 1.41 and so one lane, 2 by 2 gives 2.83
    // and so two.
    const int lanes = static_cast<int>(std::sqrt(static_cast<float>(_size.X * _size.X + _size.Z * _size.Z)));

    // The far end of the first lane. How far it lies ahead follows the width along X in both directions.
    const float reach = extend.X + static_cast<float>(_length) + static_cast<float>(_offset);
    // The last term shifts the first lane to one side of the user. Facing +Z with an extend of
    // 0.5, length 3 and offset 0, the lane begins 3.5 ahead and 0.5 towards +X, then comes back
    // over 2.5 to 1.5.
    const GridPoint start = user.FloatPosition + ahead * reach + GridPoint{extend.X * ahead.Z, -extend.Z * ahead.X};
    // At right angles to `ahead` and pointing away from the side shift above, so that further
    // lanes cross the user's front: facing +Z they go from +0.5 to -0.5 along X.
    const GridPoint aside{-ahead.Z, ahead.X};
    MapTiles tiles(map);
    for (int lane = 0; lane < lanes; ++lane) {
        for (int i = 0; i < _length; ++i) {
            tiles.Add(start - ahead * static_cast<float>(i) + aside * static_cast<float>(lane));
        }
    }
    return TileMapArea(std::move(tiles.Found));
}

TileMapArea TaperAffectedAreaCalculator::GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                                         const TileMapRectTransform& target) const {
    const GridPoint apart = (target.ToTile() - user.ToTile()).ToVector2();
    // With 0 for zero, a target on the user's own tile gives no direction; `aside` is then zero as
    // well and all points fall on the user's position.
    const GridPoint ahead = MainAxis(apart.X, apart.Z, 0).ToVector2();
    // Without signs, so each row runs from the lower to the higher coordinate, whichever way the
    // wedge faces.
    const GridPoint aside{std::abs(ahead.Z), std::abs(ahead.X)};
    const GridPoint start = user.FloatPosition + ahead * static_cast<float>(_offset);
    MapTiles tiles(map);
    for (int row = 0; row < _length; ++row) {
        // Whole-number division, and the middle tile always counts: width 1 growing by 2 gives
        // halves 0, 1, 2 and rows of 1, 3 and 5 tiles. Growing by 1 gives 0, 1, 1, 2, so only
        // every other row is wider.
        const int half = (_initWidth + row * _widthIncrement) / 2;
        for (int i = -half; i <= half; ++i) {
            tiles.Add(start + ahead * static_cast<float>(row) + aside * static_cast<float>(i));
        }
    }
    // Not checked against the map; `IsValidToUse` tests the centre before it looks it up.
    const TilePosition center{.Z = static_cast<int>(start.Z), .X = static_cast<int>(start.X)};
    return TileMapArea(std::move(tiles.Found), TileMapRectTransform(center));
}

Ref<IAffectedAreaCalculator> AffectedAreaCalculator::TargetSingleTile() {
    return New<AroundTargetAffectedAreaCalculator>(AreaCalculator::SingleTile());
}
Ref<IAffectedAreaCalculator> AffectedAreaCalculator::UserSingleTile() {
    return New<AroundUserAffectedAreaCalculator>(AreaCalculator::SingleTile());
}
Ref<IAffectedAreaCalculator> AffectedAreaCalculator::AllMap() {
    // Taken around the user because the shape passes its rectangle on as the area's centre.
    return New<AroundUserAffectedAreaCalculator>(AreaCalculator::AllMap());
}

TileMapArea AbilityAreaCalculator::GetUseArea(const ITileMap& map, const TileMapRectTransform& user) const {
    return _useArea->GetArea(map, user, true);
}

bool AbilityAreaCalculator::IsValidToUse(const ITileMap& map, const TileMapArea& useArea,
                                         const TileMapArea& affectedArea) const {
    // The centre rules are skipped when the centre is off the map or not covered by the area
    // itself; then only the shared tile at the end counts. The map check has to come first, since
    // the centre is used as an index below.
    if (affectedArea.CenterTransform) {
        const TilePosition center = affectedArea.CenterTransform->ToTile();
        if (map.PositionIsValid(center) && affectedArea.Contains(center)) {
            // This rule takes precedence: with both set, `DamageCenterInAimArea` is not looked at.
            // An occupied centre is not enough by itself, the areas must still share a tile.
            if (_rules.TargetOnCenter) {
                if (!map[center].IsOccupied()) return false;
            } else if (_rules.DamageCenterInAimArea) {
                // Decides alone, so an area that touches the use area only with its rim is
                // refused.
                return useArea.Contains(center);
            }
        }
    }
    // An empty affected area shares nothing and is never valid.
    return std::ranges::any_of(affectedArea.TilesPositions, [&](TilePosition tile) { return useArea.Contains(tile); });
}

TileMapArea AbilityAreaCalculator::GetAffectedArea(const ITileMap& map, const TileMapRectTransform& user,
                                                   const TileMapRectTransform& target) const {
    return _affectedArea->GetAffectedArea(map, user, target);
}

// The cross contains the user's own tile, so it is taken out here. What is hit is one tile and its
// own centre, so `needTargetOnCenter` asks for an object on the aimed tile.
CrossAbilityAreaCalculator::CrossAbilityAreaCalculator(int size, bool needTargetOnCenter)
    : AbilityAreaCalculator(New<XorAreaCalculator>(New<CrossAreaCalculator>(size), AreaCalculator::SingleTile()),
                            AffectedAreaCalculator::TargetSingleTile(), {.TargetOnCenter = needTargetOnCenter}) {}

// An arm includes the occupied tile that ends it, so the first object can be aimed at, but nothing
// behind it.
CrossAreaEndsOnObjectAbilityCalculator::CrossAreaEndsOnObjectAbilityCalculator(int size, bool needTargetOnCenter)
    : AbilityAreaCalculator(
          New<XorAreaCalculator>(New<CrossAreaEndsOnObjectCalculator>(size), AreaCalculator::SingleTile()),
          AffectedAreaCalculator::TargetSingleTile(), {.TargetOnCenter = needTargetOnCenter}) {}

XorCrossAbilityAreaCalculator::XorCrossAbilityAreaCalculator(int size, bool needTargetOnCenter)
    : AbilityAreaCalculator(New<XorCrossAreaCalculator>(size), AffectedAreaCalculator::TargetSingleTile(),
                            {.TargetOnCenter = needTargetOnCenter}) {}

Ref<AbilityAreaCalculator> AbilityCalculator::AllMap() {
    return New<AbilityAreaCalculator>(AreaCalculator::AllMap(), AffectedAreaCalculator::AllMap());
}
// The target is ignored when the hit is worked out, so every aim gives the same area.
Ref<AbilityAreaCalculator> AbilityCalculator::SelfCast() {
    return New<AbilityAreaCalculator>(AreaCalculator::AllMap(), AffectedAreaCalculator::UserSingleTile());
}

}   // namespace battle
