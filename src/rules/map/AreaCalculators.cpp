/*
 * Turns a rectangle on the map into a list of tiles, one class for each shape. Simple shapes step
 * outward from the rectangle's exact centre or filter the map's tiles by distance; the combining
 * ones query inner shapes and merge or thin out their results. Where exact points come along, they
 * pair with the tiles by index, so a shape that changes the tiles must keep the points in step or
 * drop them. The death roll at the end searches chains of moves instead, and can rebuild a way
 * from the moves it recorded.
 */
#include "rules/map/AreaCalculators.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "rules/map/ITileMapObject.h"

namespace battle {

namespace {

/// The tile of a point, cut toward zero.
TilePosition TileOf(GridPoint point) noexcept {
    return {.Z = static_cast<int>(point.Z), .X = static_cast<int>(point.X)};
}

// Moves the exact centre and leaves the cut to a tile for last, so that a fraction survives all
// steps: from 2.5, three steps along +X give 5.5 and so tile 5.
GridPoint Moved(GridPoint point, TilePosition direction, int steps) noexcept {
    return point + direction.ToVector2() * static_cast<float>(steps);
}

// The map check guards the lookup; a tile off the map counts as not occupied.
bool IsOccupied(const ITileMap& map, TilePosition tile) { return map.PositionIsValid(tile) && map[tile].IsOccupied(); }

/// Collects the tiles of a shape and leaves out those off the map, if it is to.
class Tiles {
public:
    Tiles(const ITileMap& map, bool useCheck) noexcept : _map(map), _useCheck(useCheck) {}
    /// False when the tile was left out.
    bool Add(TilePosition tile) {
        // Without the check every tile is taken and the answer is always true. Shapes that must
        // keep their own tile wherever it lies push it into `Found` directly, past this test.
        if (_useCheck && !_map.PositionIsValid(tile)) return false;
        Found.push_back(tile);
        return true;
    }
    std::vector<TilePosition> Found;

private:
    const ITileMap& _map;
    bool _useCheck;
};

}   // namespace

TileMapArea AllMapAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool) const {
    std::vector<TilePosition> tiles;
    tiles.reserve(map.Tiles().size());
    // The flag has no use here, as these are the map's own tiles.
    for (const auto& tile : map.Tiles()) tiles.push_back(tile->Position());
    return TileMapArea(std::move(tiles), transform);
}

TileMapArea SingleTileAreaCalculator::GetArea(const ITileMap&, const TileMapRectTransform& transform, bool) const {
    const TilePosition tile = transform.ToTile();
    // The centre becomes the tile itself, not the rectangle handed in, so the area always covers
    // its own centre.
    return TileMapArea({tile}, TileMapRectTransform(tile));
}

TileMapArea CrossAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform,
                                         bool useCheck) const {
    Tiles tiles(map, useCheck);
    // Size 2 needs 1 + 8 = 9. The lower bound of 0 matters: `XorCrossAreaCalculator` with size 0
    // builds a cross of size -1, and a negative count would turn into a huge one when cast. Such a
    // cross is just its middle tile.
    tiles.Found.reserve(static_cast<std::size_t>(1 + 4 * std::max(_size, 0)));
    tiles.Found.push_back(transform.ToTile());
    for (int i = 1; i <= _size; ++i) {
        for (const TilePosition arm : kNeighbours) tiles.Add(TileOf(Moved(transform.FloatPosition, arm, i)));
    }
    return TileMapArea(std::move(tiles.Found), transform);
}

TileMapArea CrossDiagonalAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform,
                                                 bool useCheck) const {
    constexpr TilePosition kDiagonals[] = {{.Z = 1, .X = 1}, {.Z = -1, .X = -1}, {.Z = -1, .X = 1}, {.Z = 1, .X = -1}};
    Tiles tiles(map, useCheck);
    tiles.Found.push_back(transform.ToTile());
    // Each step goes one tile along both axes at once, so distance 2 lies two tiles off in X and
    // in Z.
    for (int i = 1; i <= _size; ++i) {
        for (const TilePosition diagonal : kDiagonals) tiles.Add(TileOf(Moved(transform.FloatPosition, diagonal, i)));
    }
    return TileMapArea(std::move(tiles.Found), transform);
}

TileMapArea Cross2AreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform,
                                          bool useCheck) const {
    Tiles tiles(map, useCheck);
    std::vector<GridPoint> points;
    const auto add = [&](float x, float z) {
        const GridPoint point = transform.FloatPosition + GridPoint{x, z};
        // A point is kept only with its tile, so both lists have the same length and order.
        // `IgnoreObstaclesAreaCalculator` relies on that.
        if (tiles.Add(TileOf(point))) points.push_back(point);
    };
    for (int i = 1; i <= _size; ++i) {
        // The centre of two by two tiles lies between them, so its own tiles are 0.5 away and the
        // first ones outside 1.5. Around 2.5 the rectangle covers 2 and 3, and i = 1 reaches 1 and
        // 4.
        const float far = static_cast<float>(i) + 0.5f;
        add(0.5f, far);
        add(-0.5f, far);
        add(0.5f, -far);
        add(-0.5f, -far);
        add(far, 0.5f);
        add(-far, 0.5f);
        add(far, -0.5f);
        add(-far, -0.5f);
    }
    return TileMapArea(std::move(tiles.Found), transform, std::move(points));
}

TileMapArea CrossAreaEndsOnObjectCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform,
                                                     bool useCheck) const {
    Tiles tiles(map, useCheck);
    tiles.Found.push_back(transform.ToTile());
    // One flag for each entry of `kNeighbours`, in the same order; an arm once closed stays
    // closed.
    bool isOpen[] = {true, true, true, true};
    for (int i = 1; i <= _size; ++i) {
        for (std::size_t arm = 0; arm < std::size(kNeighbours); ++arm) {
            if (!isOpen[arm]) continue;
            const TilePosition tile = TileOf(Moved(transform.FloatPosition, kNeighbours[arm], i));
            // The tile is added before it is tested, so the object that ends the arm is part of
            // the area. With the check on, the map's edge closes an arm too; without it, tiles off
            // the map count as free and the arm runs to its full length.
            isOpen[arm] = tiles.Add(tile) && !IsOccupied(map, tile);
        }
    }
    return TileMapArea(std::move(tiles.Found), transform);
}

TileMapArea DirectionAreaEndsBeforeObstacleCalculator::GetArea(const ITileMap& map,
                                                               const TileMapRectTransform& transform, bool) const {
    std::vector<TilePosition> tiles;
    if (_includeTransform) tiles.push_back(transform.ToTile());
    // A ray without a direction or a length ends at the map's edge at the latest, also as a pattern.
    const int length = _direction == TilePosition::ZeroPosition ? 0 : _size;
    for (int i = 1; i <= length; ++i) {
        const TilePosition tile = TileOf(Moved(transform.FloatPosition, _direction, i));
        // The map check comes first because it guards the lookup. It is also what ends a ray of
        // unlimited length, long before the counter could overflow.
        if (!map.PositionIsValid(tile) || HasObstacle(map[tile])) break;
        tiles.push_back(tile);
    }
    return TileMapArea(std::move(tiles), transform);
}

TileMapArea CircleAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform,
                                          bool useCheck) const {
    Tiles tiles(map, useCheck);
    const float half = static_cast<float>(_diameter - 1) / 2;
    // Rounding up is what makes even squares grow towards +. Diameter 2 around 5 starts at 4.5, so
    // at 5, and covers 5 and 6; around 5.5 it covers the same two. Diameter 3 around 5 covers 4 to
    // 6.
    const TilePosition first{.Z = static_cast<int>(std::ceil(transform.FloatPosition.Z - half)),
                             .X = static_cast<int>(std::ceil(transform.FloatPosition.X - half))};
    // A diameter of 0 or less gives no tiles. `CircumferenceAreaCalculator` needs that for
    // diameters 1 and 2, where the inner square has -1 and 0 and nothing is to be taken away.
    if (_diameter > 0) tiles.Found.reserve(static_cast<std::size_t>(_diameter * _diameter));
    for (int x = 0; x < _diameter; ++x) {
        for (int z = 0; z < _diameter; ++z) tiles.Add(first + TilePosition{.Z = z, .X = x});
    }
    // The centre is what the square was taken around, also where the map's edge cuts the square: the mean of the rest
    // would lie one tile inward there, and a card aimed at the edge would be refused.
    return TileMapArea(std::move(tiles.Found), TileMapRectTransform(transform.FloatPosition, GridSize{}));
}

TileMapArea RangeAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool) const {
    std::vector<TilePosition> tiles;
    for (const auto& tile : map.Tiles()) {
        const GridPoint apart = tile->Position().ToVector2() - transform.FloatPosition;
        // Measured from the exact centre: around two by two tiles the own four are 0.5 + 0.5 = 1
        // away and the next ones 1.5 + 0.5 = 2, so range 2 gives 12 tiles.
        if (std::abs(apart.X) + std::abs(apart.Z) <= static_cast<float>(Range)) tiles.push_back(tile->Position());
    }
    return TileMapArea(std::move(tiles), transform);
}

TileMapArea AroundAreaController::GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool) const {
    std::vector<TilePosition> tiles;
    const TileRange covered = transform.Tiles();
    // Without tiles there is no first or last one to measure from.
    if (covered.IsEmpty()) return TileMapArea({}, transform);
    for (const auto& tile : map.Tiles()) {
        const TilePosition at = tile->Position();
        // The gap to the covered span along one axis, 0 inside it. With 2 to 3 covered, a tile at
        // 5 gives max(0, -3, 2) = 2 and one at 0 gives max(0, 2, -3) = 2.
        const int x = std::max({0, covered.First().X - at.X, at.X - covered.Last().X});
        const int z = std::max({0, covered.First().Z - at.Z, at.Z - covered.Last().Z});
        if (x + z <= Range) tiles.push_back(at);
    }
    return TileMapArea(std::move(tiles), transform);
}

TileMapArea AndAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool) const {
    // Both shapes are asked with the check on, whatever the caller passed. The centre of the
    // result is that of A.
    TileMapArea area = _a->GetArea(map, transform, true);
    // The loop binds to a member of the returned area, which keeps the whole temporary alive until
    // the loop ends.
    for (const TilePosition tile : _b->GetArea(map, transform, true).TilesPositions) {
        if (!area.Contains(tile)) area.TilesPositions.push_back(tile);
    }
    // Tiles from B were added without points, so the pairing by index no longer holds.
    area.FloatPositions.clear();
    return area;
}

TileMapArea XorAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool) const {
    TileMapArea area = _a->GetArea(map, transform, true);
    const TileMapArea removed = _b->GetArea(map, transform, true);
    // Both shapes are taken around the same rectangle, so a middle tile they share goes too. A
    // cross of 3 has 13 tiles, one of 2 has 9; without those, the four tips remain.
    std::erase_if(area.TilesPositions, [&](TilePosition tile) { return removed.Contains(tile); });
    area.FloatPositions.clear();
    return area;
}

TileMapArea EmptyTileAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool) const {
    TileMapArea area = _inner->GetArea(map, transform, true);
    // A tile off the map, such as the middle tile of a cross at the edge, counts as not occupied
    // and stays.
    std::erase_if(area.TilesPositions, [&](TilePosition tile) { return IsOccupied(map, tile); });
    area.FloatPositions.clear();
    return area;
}

TileMapArea IgnoreObstaclesAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform,
                                                   bool useCheck) const {
    const TileMapArea inner = _inner->GetArea(map, transform, useCheck);
    // Built anew instead of erased from, so that tile and point can be copied together under the
    // same index.
    TileMapArea area({}, inner.CenterTransform);
    for (std::size_t i = 0; i < inner.TilesPositions.size(); ++i) {
        const TilePosition tile = inner.TilesPositions[i];
        // Tiles off the map cannot be looked up and are kept; whether there are some depends on
        // the flag passed to the inner shape.
        if (map.PositionIsValid(tile)) {
            if (_ignoreObstacles && map[tile].IsOccupied()) continue;
            if (_ignoreEnvironment && map[tile].HasEnvironment()) continue;
        }
        area.TilesPositions.push_back(tile);
        if (!inner.FloatPositions.empty()) area.FloatPositions.push_back(inner.FloatPositions[i]);
    }
    return area;
}

TileMapArea RandomAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool) const {
    // The rectangle does not limit the choice, it only becomes the centre.
    return TileMapArea(map.GetRandomPositions({1, 1}, _tileCount, {&_validation, 1}), transform);
}

// The death roll

namespace {

// A directed pair: the way back over the same two tiles is a different move, which `Reversed`
// gives.
struct Move {
    TilePosition From, To;
    bool operator==(const Move&) const noexcept = default;
    Move Reversed() const noexcept { return {To, From}; }
};

/// All moves of all chains that begin at one tile. Each directed pair of tiles is tried once.
class Chains {
public:
    // The whole search runs here, so both lists are complete once the object exists.
    Chains(const ITileMap& map, TilePosition start) : _map(map) { Continue(start); }

    std::vector<TilePosition> Landings;
    std::vector<Move> Moves;   // over a villain, or onto a landing

private:
    void Continue(TilePosition from) {
        // The order of these steps decides the order of `Landings` and `Moves`, and with it which
        // way `FindLongestWay` picks among several.
        for (const TilePosition step :
             {TilePosition::Left, TilePosition::Right, TilePosition::Down, TilePosition::Up}) {
            Try({from, from + step});
        }
    }
    // From 0 with villains on 1 and 2 and 3 free, the moves are 0 to 1, 1 to 2 and 2 to 3; 3
    // becomes a landing, from which all four directions are tried again. A step from a tile
    // without a villain onto another such tile leads nowhere.
    void Try(Move move) {
        if (!_map.PositionIsValid(move.To) || std::ranges::find(_tried, move) != _tried.end()) return;
        // Noted before anything else is tried. The recursion ends because the map has a limited
        // number of directed pairs.
        _tried.push_back(move);
        if (IsVillain(move.To)) {
            Moves.push_back(move);
            // Over a villain the roll cannot turn: the next tile is one further in the same
            // direction.
            Try({move.To, move.To + (move.To - move.From)});
        } else if (IsVillain(move.From) && !_map[move.To].IsOccupied()) {
            Moves.push_back(move);
            // A landing reached from several sides is listed once, but each move onto it is kept
            // for the way back.
            if (std::ranges::find(Landings, move.To) == Landings.end()) Landings.push_back(move.To);
            Continue(move.To);
        }
    }
    bool IsVillain(TilePosition tile) const {
        // Checks the map itself, since the start tile gets here untested as the origin of a move.
        const ITileMapObject* object = _map.PositionIsValid(tile) ? _map[tile].Object() : nullptr;
        return object && object->Faction() == Faction::Villain;
    }

    const ITileMap& _map;
    std::vector<Move> _tried;
};

}   // namespace

TileMapArea DeathRollAreaCalculator::GetArea(const ITileMap& map, const TileMapRectTransform& transform, bool) const {
    return TileMapArea(Chains(map, transform.ToTile()).Landings);
}

std::vector<TilePosition> DeathRollAreaCalculator::FindLongestWay(const ITileMap& map, TilePosition start,
                                                                  TilePosition end) const {
    const Chains chains(map, start);
    std::vector<Move> longest;
    for (const Move& last : chains.Moves) {
        // Each move onto the end is the last one of a candidate way; without such a move the
        // result stays empty.
        if (last.To != end) continue;
        // Walked backward from the end, never over the same pair of tiles twice.
        std::vector<Move> way{last};
        while (way.back().From != start) {
            // Takes the first recorded move that leads to where the way so far begins, and does
            // not try the alternatives. Ruling out used pairs in both directions keeps the walk
            // from circling forever.
            const auto before = std::ranges::find_if(chains.Moves, [&](const Move& move) {
                return move.To == way.back().From && std::ranges::find(way, move) == way.end() &&
                       std::ranges::find(way, move.Reversed()) == way.end();
            });
            if (before == chains.Moves.end()) break;
            way.push_back(*before);
        }
        // On equal length the later candidate wins.
        if (way.size() >= longest.size()) longest = std::move(way);
    }
    std::vector<TilePosition> tiles;
    // The way was collected from the end, so it is read in reverse. Only the targets are listed,
    // so the start is left out: 0 to 1, 1 to 2, 2 to 3 gives 1, 2, 3.
    for (auto move = longest.rbegin(); move != longest.rend(); ++move) tiles.push_back(move->To);
    return tiles;
}

Ref<IAreaCalculator> AreaCalculator::Cross1AreaCalculator() { return New<CrossAreaCalculator>(1); }
Ref<IAreaCalculator> AreaCalculator::SingleTile() { return New<SingleTileAreaCalculator>(); }
Ref<IAreaCalculator> AreaCalculator::AllMap() { return New<AllMapAreaCalculator>(); }

}   // namespace battle
