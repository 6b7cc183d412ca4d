#pragma once
#include <functional>
#include <span>
#include <stdexcept>
#include <vector>

#include "base/tasks/Task.h"
#include "rules/map/ITile.h"
#include "rules/map/Path.h"
#include "rules/map/TileMapArea.h"

namespace battle {

/// No free place of the asked size exists.
class NotFoundPositionException : public std::runtime_error {
public:
    NotFoundPositionException() : std::runtime_error("Not found position") {}
    explicit NotFoundPositionException(GridSize size);
};

/// Answers whether a place will do.
using PlaceValidator = std::function<bool(const TileMapRectTransform&)>;

/// The grid of one battle: who stands where, ways, and every question about distances and targets.
///
/// Grid order is X in the outer loop and Z in the inner one. Searches try neighbours in the order of `kNeighbours`; of
/// equal answers the first one wins. Positions handed in lie on the map, except where an operation says so.
class ITileMap : public virtual Object {
public:
    // The grid
    virtual GridSize Size() const = 0;
    int Width() const { return Size().X; }
    int Length() const { return Size().Z; }
    virtual std::span<const Ref<ITile>> Tiles() const = 0;   // in grid order
    TilePosition MapCenter() const { return {.Z = Length() / 2, .X = Width() / 2}; }
    /// Any position may be asked for.
    bool PositionIsValid(TilePosition position) const {
        const GridSize size = Size();
        return position.X >= 0 && position.X < size.X && position.Z >= 0 && position.Z < size.Z;
    }
    /// Raises `std::out_of_range` off the map.
    virtual ITile& operator[](TilePosition position) const = 0;

    /// The tiles that a rectangle covers, also those off the map.
    static TileRange GetObjectTilesPosition(const TileMapRectTransform& transform) { return transform.Tiles(); }
    /// The rectangle of that size whose tile of lowest X and Z is `target`.
    static TileMapRectTransform GetObjectPosition(GridSize size, TilePosition target) {
        return {target.ToVector2() + TileMapRectTransform::GetObjectExtend(size), size};
    }

    // Who stands where. Grid objects call these; everybody else places and frees the object itself (ITileMapObject).
    /// Takes all tiles or, when one is held by another object or lies off the map, raises and takes none.
    virtual void OnSetTransform(ITileMapObject& object, const TileMapRectTransform& transform) = 0;
    /// As above, then lets what lies on the new tiles react, unless `ignoreEnvironment`. True: the object is to stop.
    virtual Task<bool> SetTransformAndGetEntryResultAsync(Ref<ITileMapObject> object, TileMapRectTransform oldTransform,
                                                          TileMapRectTransform newTransform, CancellationToken ct,
                                                          bool ignoreEnvironment = false) = 0;
    /// Lets the environment objects of the new tiles react, all at once. True when one of them asks the object to stop.
    virtual Task<bool> EntryTransformAsync(Ref<ITileMapObject> object, TileMapRectTransform oldTransform,
                                           TileMapRectTransform newTransform, CancellationToken ct) = 0;
    /// Empties the object's present tiles, as far as it still holds them.
    virtual void RemoveObject(ITileMapObject& object) = 0;

    /// Every covered tile is on the map and holds no object. Environment objects don't matter.
    virtual bool IsValidAndFree(const TileMapRectTransform& transform) const = 0;
    /// As above, but the object whose rectangle is `ignored` counts as air: a mover does not block itself.
    virtual bool IsValidAndFreeWithObjectIgnore(const TileMapRectTransform& transform,
                                                const TileMapRectTransform& ignored) const = 0;

    // Ways
    /// The shortest walk. To a place that cannot be reached (also one that is taken), the walk to the reachable place
    /// closest to it, not achieved.
    virtual Path GetPath(const TileMapRectTransform& from, const TileMapRectTransform& to) const = 0;
    /// The shortest walk to a free place beside `target`; no path when all such places are taken.
    virtual Path GetBestPath(const TileMapRectTransform& from, const TileMapRectTransform& target) const = 0;
    /// The steps of the walk towards the tile, achieved or not.
    virtual int GetPathLength(const TileMapRectTransform& from, TilePosition tile) const = 0;
    /// Up to `steps` steps, each to the neighbour farthest from `threat`, until `targetDistance` is reached or no step
    /// gains distance. Always achieved, maybe without a point.
    virtual Path GetRetreatPath(const TileMapRectTransform& self, const TileMapRectTransform& threat, int steps,
                                float targetDistance) const = 0;
    /// Fills `results` with the tiles within `steps` steps, nearest first, without the unit's own tile.
    virtual void GetReachableArea(const TileMapRectTransform& self, int steps,
                                  std::vector<TilePosition>& results) const = 0;

    // Questions
    /// The least Manhattan distance between a tile of one and a tile of the other. Raises when one covers no tile.
    virtual float GetDistance(const TileMapRectTransform& from, const TileMapRectTransform& to) const = 0;
    /// Each object of the faction once, by its first tile in grid order. A copy: objects may die while it is walked.
    virtual std::vector<Ref<ITileMapObject>> GetAllObjects(Faction faction) const = 0;
    /// The target that the unit at `from` can bring into its attack shape `area` with the shortest walk, and that walk.
    /// Standing in reach already counts only when no other such place is free.
    virtual ClosestObjectResult GetClosestTarget(std::span<const Ref<ITileMapObject>> objects,
                                                 const TileMapRectTransform& from,
                                                 const IAreaCalculator& area) const = 0;
    virtual ClosestObjectResult GetClosestTarget(const TileMapRectTransform& from, Faction faction,
                                                 const IAreaCalculator& area) const = 0;
    virtual ClosestObjectResult GetClosestTarget(const TileMapRectTransform& from, Faction faction,
                                                 CombatType combatType, const IAreaCalculator& area) const = 0;
    /// The object of the faction that can be walked to soonest.
    virtual ClosestObjectResult GetClosestOccupantByFaction(const TileMapRectTransform& from,
                                                            Faction faction) const = 0;
    /// The nearest object of the faction whose centre tile lies in the shape around `center`, or none. What stands at
    /// `center` itself does not count.
    virtual ITileMapObject* GetClosestTargetInArea(const TileMapRectTransform& center, const IAreaCalculator& area,
                                                   Faction faction) const = 0;
    /// Whether the area holds any tile of the rectangle.
    virtual bool IsAreaContainTileOfObject(const TileMapRectTransform& transform, const TileMapArea& area) const = 0;
    /// Fills `results` with a line as `GetDirectionalLine` of the map gives it. Other forms leave them as they are.
    virtual void GetDirectionalArea(TilePosition fromTile, TilePosition toTile, const AreaInfo& areaInfo,
                                    std::vector<TilePosition>& results, int startOffset) const = 0;
    virtual std::vector<WorldPoint> GetStayPoints(std::span<const TilePosition> tiles) const = 0;
    /// Rectangles of the object's size on the four corner tiles, round the map from (0, 0) along X.
    virtual std::vector<TileMapRectTransform> GetVertexTransform(const ITileMapObject& object) const = 0;

    // Chance. Each draw is uniform over the whole map.
    /// A free place; raises `NotFoundPositionException` when there is none.
    virtual TilePosition GetRandomFreePosition(GridSize size, const PlaceValidator& validator = {}) const = 0;
    /// At most `count` different places that please all validators, occupied ones included.
    virtual std::vector<TilePosition> GetRandomPositions(GridSize size, int count,
                                                         std::span<const PlaceValidator> validators) const = 0;
};

}   // namespace battle
