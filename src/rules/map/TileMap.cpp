/*
 * Records which object and which environment object each tile holds, and answers from that about
 * ways, distances, targets and free places. Objects enter tiles through Take and leave through
 * RemoveObject or disposal. The path questions share one path finder: Explore fills it from a
 * start and the GetPath calls after it read that result, so no other search may run in between.
 * Where several paths compete, those that reach their goal and those that fall short are ranked
 * apart, and the second kind answers only when the first has none to offer.
 */
#include "rules/map/TileMap.h"

#include <fmt/format.h>

#include <algorithm>
#include <boost/core/demangle.hpp>

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"

namespace battle {

namespace {

TileMapRectTransform Moved(const TileMapRectTransform& rectangle, TilePosition step) {
    return {rectangle.FloatPosition + step.ToVector2(), rectangle.Size};
}

/// Fewest steps win, and the earlier one wins a tie. No path at all never wins against a path.
bool IsBetter(const Path& candidate, const Path& kept) {
    // A valid path without steps has length 0, so it beats each path that has some.
    return !kept.Valid || (candidate.Valid && candidate.Points.size() < kept.Points.size());
}

/// How far two spans of whole numbers lie apart.
int Gap(int first, int last, int otherFirst, int otherLast) {
    // Spans 2..3 and 6..7 give max(0, 6 - 3, 2 - 7) = 3. Spans that touch, such as 2..3 and 4..5,
    // give 1, and overlapping ones 0.
    return std::max({0, otherFirst - last, first - otherLast});
}

}   // namespace

NotFoundPositionException::NotFoundPositionException(GridSize size)
    : std::runtime_error(fmt::format("Not found position (Size: ({}, {}))", size.X, size.Z)) {}

// Everything that can hold a tile belongs to a side, except obstacles.
bool HasObstacle(const ITile& tile) noexcept { return tile.Object() && tile.Object()->Faction() == Faction::None; }

WorldPoint Tile::StayPoint() const {
    // The view is held weakly; with none, the answer is the zero point.
    const ITileView* view = _view.Get();
    return view ? view->StayPoint() : WorldPoint(0);
}

WorldPoint Tile::WorldPosition() const {
    const ITileView* view = _view.Get();
    return view ? view->WorldPosition() : WorldPoint(0);
}

TileMap::TileMap(GridSize size, Random& random) : _size(size), _random(random) {
    if (size.X < 1 || size.Z < 1) {
        throw std::invalid_argument(
            fmt::format("A map of {} by {} tiles has no tile; look at the level's Size", size.X, size.Z));
    }
    _tiles.reserve(static_cast<std::size_t>(size.X * size.Z));
    for (int x = 0; x < size.X; ++x) {
        // Z runs fastest, and At relies on it: on a map of 3 by 4, the tile X 2, Z 1 is entry 2 *
        // 4 + 1 = 9.
        for (int z = 0; z < size.Z; ++z) _tiles.push_back(New<Tile>(TilePosition{.Z = z, .X = x}, TileType::Ground));
    }
}

ITile& TileMap::operator[](TilePosition position) const {
    // At does not check its position, so a place from outside has to pass here or through Holds
    // first.
    if (!PositionIsValid(position)) {
        throw std::out_of_range(
            fmt::format("The tile ({}) is not on the map of {} by {}", position.ToString(), _size.X, _size.Z));
    }
    return At(position);
}

// Who stands where

template <class T>
void TileMap::Take(const TileRange& tiles, Ref<T> Tile::*slot, T& object, std::string (*refusal)(const Tile&)) {
    for (const TilePosition position : tiles) {
        (*this)[position];   // refuses what is not on the map
        // The object itself counts as an occupant too. One that moves onto tiles it partly covers
        // already must leave them through RemoveObject first.
        if (const Tile& tile = At(position); tile.*slot) throw std::runtime_error(refusal(tile));
    }
    // Writing starts only after every tile has passed, so a refusal leaves the map as it was.
    for (const TilePosition position : tiles) At(position).*slot = Ref<T>(object);
}

void TileMap::OnSetTransform(ITileMapObject& object, const TileMapRectTransform& transform) {
    // Environment objects have a slot of their own, which is why one can share a tile with a unit.
    // Two of the same kind can't.
    if (auto* environment = As<IEnvironmentObject>(&object)) {
        Take(transform.Tiles(), &Tile::_environment, *environment, [](const Tile& tile) {
            return fmt::format("Tile {} EnvironmentObject IsOccupied", tile.Position().ToString());
        });
    } else {
        Take(transform.Tiles(), &Tile::_object, object,
             [](const Tile& tile) { return fmt::format("Tile {} IsOccupied", tile.Position().ToString()); });
    }
}

void TileMap::PlaceEnvironmentObject(IEnvironmentObject& object, const TileMapRectTransform& transform) {
    Take(transform.Tiles(), &Tile::_environment, object, [](const Tile& tile) {
        // A refusal is asked for only when the slot is taken, so there is an object to name.
        const IEnvironmentObject& lying = *tile.EnvironmentObject();
        return fmt::format("Blocked position, {} already has EnvironmentObject {}", tile.Position().ToString(),
                           boost::core::demangle(typeid(lying).name()));
    });
}

Task<bool> TileMap::SetTransformAndGetEntryResultAsync(Ref<ITileMapObject> object, TileMapRectTransform oldTransform,
                                                       TileMapRectTransform newTransform, CancellationToken ct,
                                                       bool ignoreEnvironment) {
    // The object takes its new tiles before anything reacts, so reactions find it there. The old
    // rectangle is only handed on to them; its tiles are not cleared here.
    OnSetTransform(*object, newTransform);
    if (ignoreEnvironment) co_return false;
    co_return co_await EntryTransformAsync(object, oldTransform, newTransform, ct);
}

Task<bool> TileMap::EntryTransformAsync(Ref<ITileMapObject> object, TileMapRectTransform oldTransform,
                                        TileMapRectTransform newTransform, CancellationToken ct) {
    // Strong references keep these objects alive until all have answered, even if a reaction takes
    // one off the map.
    std::vector<Ref<IEnvironmentObject>> entered;
    for (const TilePosition position : newTransform.Tiles()) {
        (*this)[position];
        const Ref<IEnvironmentObject>& found = At(position)._environment;
        // An object that lies under several of the new tiles is told once, not once per tile.
        if (found && std::ranges::find(entered, found) == entered.end()) entered.push_back(found);
    }
    if (entered.empty()) co_return false;
    std::vector<Task<bool>> reactions;
    for (const auto& environment : entered)
        reactions.push_back(environment->ObjectEntryAsync(oldTransform, object, ct));
    const std::vector<bool> stops = co_await WhenAll(std::move(reactions));
    // One true is enough, but it is read only after the wait for all the reactions.
    co_return std::ranges::find(stops, true) != stops.end();
}

void TileMap::RemoveObject(ITileMapObject& object) {
    auto* environment = As<IEnvironmentObject>(&object);
    // The tiles come from the object's current transform, so this has to run before the transform
    // changes; otherwise the old tiles stay taken.
    for (const TilePosition position : object.Transform().Tiles()) {
        if (!PositionIsValid(position)) continue;
        Tile& tile = At(position);
        if (environment) {
            if (!tile._environment)
                EngineLog::Warning("Attempt to set a null value in an already null EnvironmentObject field");
            // Clears only what is still this object's; another one that has come to lie here
            // stays.
            if (tile._environment == environment) tile._environment = nullptr;
        } else {
            if (!tile._object) EngineLog::Warning("Attempt to set a null value in an already null Object field");
            if (tile._object == &object) tile._object = nullptr;
        }
    }
}

bool TileMap::IsValidAndFree(const TileMapRectTransform& transform) const {
    const TileRange tiles = transform.Tiles();
    // Holds comes first because At does not check. An empty rectangle passes both tests.
    // Environment objects don't make a tile occupied.
    return Holds(tiles) &&
           std::none_of(tiles.begin(), tiles.end(), [&](TilePosition tile) { return At(tile).IsOccupied(); });
}

bool TileMap::IsValidAndFreeWithObjectIgnore(const TileMapRectTransform& transform,
                                             const TileMapRectTransform& ignored) const {
    const TileRange tiles = transform.Tiles();
    return Holds(tiles) && std::none_of(tiles.begin(), tiles.end(), [&](TilePosition tile) {
               const ITileMapObject* object = At(tile).Object();
               // The occupant is recognised by its rectangle, not by identity. This lets a 2 by 2
               // object step one tile aside although its own tiles overlap the new place.
               return object && object->Transform() != ignored;
           });
}

void Tile::Dispose() {
    _object = nullptr;
    _environment = nullptr;
    // Listeners find the tile already empty but still get its view, which is why the view is
    // dropped last.
    _presentableDispose.Raise(*this, _view.Get());
    _view = nullptr;
}

void TileMap::Dispose() {
    // The cast holds because the constructor fills the list with Tile alone.
    for (const auto& tile : _tiles) static_cast<Tile&>(*tile).Dispose();
}

// Ways

Path TileMap::GetPath(const TileMapRectTransform& from, const TileMapRectTransform& to) const {
    _pathFinder.Explore(from);
    return _pathFinder.GetPath(to);
}

Path TileMap::GetBestPath(const TileMapRectTransform& from, const TileMapRectTransform& target) const {
    _pathFinder.Explore(from);
    // How far the corner may lie before a tile that the rectangle still covers. For 2 by 2 this is
    // 1 each way, so the tile (5, 5) gives the corners (4, 4) to (5, 5), four places.
    const TilePosition reach{.Z = from.Size.Z - 1, .X = from.Size.X - 1};
    Path best, fallback;
    for (const TilePosition step : kNeighbours) {
        for (const TilePosition beside : Moved(target, step).Tiles()) {
            // Every place that covers the tile beside the target.
            for (const TilePosition corner : TileRange(beside - reach, beside)) {
                const TileMapRectTransform place = GetObjectPosition(from.Size, corner);
                // Drops places off the map and those that overlap the target or anyone else. The
                // seeker's own tiles count as taken as well, so the place it stands on is no
                // candidate.
                if (!IsValidAndFree(place)) continue;
                Path path = _pathFinder.GetPath(place);
                Path& kept = path.Achieved ? best : fallback;
                if (IsBetter(path, kept)) kept = std::move(path);
            }
        }
    }
    // Exist asks for at least one step. The fallback may be no path at all, when no free place
    // lies beside the target.
    return best.Exist() ? best : fallback;
}

int TileMap::GetPathLength(const TileMapRectTransform& from, TilePosition tile) const {
    // Counts the steps of a path that falls short of the tile too, so a length alone doesn't prove
    // that the tile can be reached. 0 also stands for no path.
    return static_cast<int>(GetPath(from, GetObjectPosition({1, 1}, tile)).Points.size());
}

Path TileMap::GetRetreatPath(const TileMapRectTransform& self, const TileMapRectTransform& threat, int steps,
                             float targetDistance) const {
    std::vector<TileMapRectTransform> points;
    TileMapRectTransform current = self;
    // Without steps to take, the distance starts at the goal, which skips the loop and the
    // measuring.
    float distance = steps > 0 ? GetDistance(current, threat) : targetDistance;
    while (static_cast<int>(points.size()) < steps && distance < targetDistance) {
        std::optional<TileMapRectTransform> farthest;
        for (const TilePosition step : kNeighbours) {
            const TileMapRectTransform next = Moved(current, step);
            // Ignores the rectangle where the retreat began, since the map still shows the object
            // there during the whole plan.
            if (!IsValidAndFreeWithObjectIgnore(next, self)) continue;
            const float nextDistance = GetDistance(next, threat);
            // The bar rises with each find, so the farthest neighbour wins and the first one keeps
            // a tie. From distance 3, neighbours at 3, 4 and 4 yield the first 4.
            if (nextDistance <= distance) continue;
            distance = nextDistance;
            farthest = next;
        }
        // No step leads farther away, so the walk ends here, even short of the wanted distance.
        if (!farthest) break;
        points.push_back(*farthest);
        current = *farthest;
    }
    // Counts as achieved however far it got; without steps, Exist is still false.
    return Path(std::move(points), true);
}

void TileMap::GetReachableArea(const TileMapRectTransform& self, int steps, std::vector<TilePosition>& results) const {
    results.clear();
    _pathFinder.Explore(self, steps);
    _pathFinder.VisitReached([&](const TileMapRectTransform& place) {
        // For objects larger than one tile the places overlap, and a tile is listed once for each
        // place that covers it.
        for (const TilePosition tile : place.Tiles()) results.push_back(tile);
    });
    const auto own = std::ranges::find(results, self.ToTile());
    // Takes out one entry at most, the first for the object's own tile.
    if (own != results.end()) results.erase(own);
}

// Questions

float TileMap::GetDistance(const TileMapRectTransform& from, const TileMapRectTransform& to) const {
    const TileRange a = from.Tiles(), b = to.Tiles();
    // Without tiles there is no first and last to measure between.
    if (a.IsEmpty() || b.IsEmpty()) {
        throw std::invalid_argument(
            fmt::format("No distance to a rectangle without tiles: {} / {}", from.ToString(), to.ToString()));
    }
    // The gaps along X and Z add up. A single tile at (1, 1) and a rectangle from (4, 2) to (5, 3)
    // lie 3 + 1 = 4 apart; tiles that meet at a corner lie 2 apart.
    return static_cast<float>(Gap(a.First().X, a.Last().X, b.First().X, b.Last().X) +
                              Gap(a.First().Z, a.Last().Z, b.First().Z, b.Last().Z));
}

std::vector<Ref<ITileMapObject>> TileMap::GetAllObjects(Faction faction) const {
    std::vector<Ref<ITileMapObject>> found;
    for (const auto& tile : _tiles) {
        const Ref<ITileMapObject>& object = static_cast<Tile&>(*tile)._object;
        // A large object fills several tiles but is listed once, at its first tile in grid order.
        // That order settles ties in the searches built on this list.
        if (object && object->Faction() == faction && std::ranges::find(found, object) == found.end())
            found.push_back(object);
    }
    return found;
}

ClosestObjectResult TileMap::GetClosestTarget(std::span<const Ref<ITileMapObject>> objects,
                                              const TileMapRectTransform& from, const IAreaCalculator& area) const {
    // One exploration serves all objects and points below. The area calculator is handed this map
    // meanwhile, so it must not start a path search on it.
    _pathFinder.Explore(from);
    ClosestObjectResult best, fallback;
    for (const auto& object : objects) {
        for (const TilePosition target : object->Transform().Tiles()) {
            const GridPoint apart = from.FloatPosition - target.ToVector2();
            // Compares squares: closer than 0.00001 of a tile counts as the same place.
            const bool standsOnTarget = apart.X * apart.X + apart.Z * apart.Z < 1e-10f;
            const auto consider = [&](GridPoint point) {
                const TileMapRectTransform place(point, from.Size);
                // The seeker's own rectangle does not block, so staying put or shifting by less
                // than its size can be considered.
                if (!IsValidAndFreeWithObjectIgnore(place, from)) return;
                Path path = _pathFinder.GetPath(place);
                // An achieved path without steps ranks as best only if the seeker stands on the
                // target tile itself; elsewhere it goes to the fallback.
                ClosestObjectResult& kept = path.Achieved && (path.Exist() || standsOnTarget) ? best : fallback;
                if (IsBetter(path, kept.Path)) kept = {object.Get(), std::move(path)};
            };
            // The shape around the target, tiles off the map included, is where it can be struck from.
            const TileMapArea shape = area.GetArea(*this, TileMapRectTransform(target), false);
            // Exact points, where the shape has them, replace its whole tiles; the two are not
            // mixed.
            if (!shape.FloatPositions.empty()) {
                for (const GridPoint point : shape.FloatPositions) consider(point);
            } else {
                for (const TilePosition tile : shape.TilesPositions) consider(tile.ToVector2());
            }
        }
    }
    return best.IsFound() ? best : fallback;
}

ClosestObjectResult TileMap::GetClosestTarget(const TileMapRectTransform& from, Faction faction,
                                              const IAreaCalculator& area) const {
    return GetClosestTarget(GetAllObjects(faction), from, area);
}

ClosestObjectResult TileMap::GetClosestTarget(const TileMapRectTransform& from, Faction faction, CombatType combatType,
                                              const IAreaCalculator& area) const {
    auto objects = GetAllObjects(faction);
    // Filtering before the search keeps a nearer object of another combat type from winning.
    std::erase_if(objects, [&](const auto& object) { return object->CombatType() != combatType; });
    return GetClosestTarget(objects, from, area);
}

ClosestObjectResult TileMap::GetClosestOccupantByFaction(const TileMapRectTransform& from, Faction faction) const {
    ClosestObjectResult best, fallback;
    for (const auto& object : GetAllObjects(faction)) {
        // Explores anew for each object, so the cost grows with the size of the faction.
        Path path = GetBestPath(from, object->Transform());
        ClosestObjectResult& kept = path.Achieved ? best : fallback;
        // An object with no free place beside it comes with an invalid path, yet it is kept while
        // there is nothing better. IsFound therefore doesn't promise a way to walk.
        if (IsBetter(path, kept.Path)) kept = {object.Get(), std::move(path)};
    }
    return best.IsFound() ? best : fallback;
}

ITileMapObject* TileMap::GetClosestTargetInArea(const TileMapRectTransform& center, const IAreaCalculator& area,
                                                Faction faction) const {
    const TileMapArea covered = area.GetArea(*this, center, true);
    ITileMapObject* closest = nullptr;
    float least = 0;
    for (const auto& object : GetAllObjects(faction)) {
        // Leaves out whoever has exactly the centre's rectangle. A large object counts only if the
        // one tile ToTile names is covered, not just some other part of it.
        if (object->Transform() == center || !covered.Contains(object->Transform().ToTile())) continue;
        const float distance = GetDistance(center, object->Transform());
        // Distance alone decides here, not the way there. The first object is taken without
        // comparing, as `least` means nothing yet.
        if (closest && distance >= least) continue;
        closest = object.Get();
        least = distance;
    }
    return closest;
}

bool TileMap::IsAreaContainTileOfObject(const TileMapRectTransform& transform, const TileMapArea& area) const {
    const TileRange tiles = transform.Tiles();
    // Here a single shared tile is enough, unlike in GetClosestTargetInArea.
    return std::ranges::any_of(area.TilesPositions, [&](TilePosition tile) { return tiles.Contains(tile); });
}

void TileMap::GetDirectionalArea(TilePosition fromTile, TilePosition toTile, const AreaInfo& areaInfo,
                                 std::vector<TilePosition>& results, int startOffset) const {
    // With other forms `results` stays as the caller passed it; it is not even cleared.
    if (areaInfo.Form == AreaForm::Line) GetDirectionalLine(fromTile, toTile, startOffset, areaInfo.Size, results);
}

void TileMap::GetDirectionalLine(TilePosition fromTile, TilePosition toTile, int startOffset, int size,
                                 std::vector<TilePosition>& results) const {
    results.clear();
    const TilePosition direction = (toTile - fromTile).Normalized();
    for (int i = startOffset; i < startOffset + size; ++i) {
        // From X 2 towards higher X, with offset 1 and size 3, this gives X 3, 4 and 5. On a map 5
        // wide, 5 is left out. Offset 0 includes the starting tile.
        const TilePosition tile = fromTile + direction * i;
        if (PositionIsValid(tile)) results.push_back(tile);
    }
}

std::vector<WorldPoint> TileMap::GetStayPoints(std::span<const TilePosition> tiles) const {
    std::vector<WorldPoint> points;
    points.reserve(tiles.size());
    // A tile off the map raises, so on return the points match the tiles one to one.
    for (const TilePosition tile : tiles) points.push_back((*this)[tile].StayPoint());
    return points;
}

std::vector<TileMapRectTransform> TileMap::GetVertexTransform(const ITileMapObject& object) const {
    const auto right = static_cast<float>(_size.X - 1), top = static_cast<float>(_size.Z - 1);
    const GridSize size = object.Size();
    // Goes round the corners in order. On a map of 8 by 6 they are (0, 0), (7, 0), (7, 5) and (0,
    // 5).
    return {{{0, 0}, size}, {{right, 0}, size}, {{right, top}, size}, {{0, top}, size}};
}

// Chance

TilePosition TileMap::GetRandomFreePosition(GridSize size, const PlaceValidator& validator) const {
    // Stands first so that the caller's validator sees only free places on the map; the check
    // stops at the first refusal.
    const PlaceValidator validators[] = {[this](const TileMapRectTransform& place) { return IsValidAndFree(place); },
                                         validator};
    const auto found = GetRandomPositions(size, 1, validators);
    if (found.empty()) throw NotFoundPositionException(size);
    return found.front();
}

std::vector<TilePosition> TileMap::GetRandomPositions(GridSize size, int count,
                                                      std::span<const PlaceValidator> validators) const {
    // Taken out while it is in use, so that a validator may draw too.
    std::vector<int> indexes = std::move(_shuffledTiles);
    // True on first use, and in a draw nested in a validator, which finds the member emptied by
    // the move.
    if (indexes.size() != _tiles.size()) {
        indexes.resize(_tiles.size());
        for (std::size_t i = 0; i < indexes.size(); ++i) indexes[i] = static_cast<int>(i);
    }
    std::vector<TilePosition> found;
    // Ends early once `count` places are found, and returns fewer if the tiles run out.
    for (std::size_t i = 0; i < indexes.size() && static_cast<int>(found.size()) < count; ++i) {
        // One tile at a time out of those that have not been drawn: most draws need only a few.
        std::swap(indexes[i],
                  indexes[i + static_cast<std::size_t>(_random.Below(static_cast<int>(indexes.size() - i)))]);
        // Undoes the grid order: with 4 tiles along Z, index 9 becomes X 2, Z 1.
        const TilePosition corner{.Z = indexes[i] % _size.Z, .X = indexes[i] / _size.Z};
        const TileMapRectTransform place = GetObjectPosition(size, corner);
        // An empty validator accepts everything. Places are judged one by one, so the rectangles
        // found may overlap each other.
        if (std::ranges::all_of(validators, [&](const auto& accepts) { return !accepts || accepts(place); })) {
            found.push_back(place.ToTile());
        }
    }
    // Needs no sorting, as any order is a good start for the next draw. If a validator raises,
    // this is skipped and the next call fills the list again.
    _shuffledTiles = std::move(indexes);
    return found;
}

}   // namespace battle
