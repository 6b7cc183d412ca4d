#pragma once
#include <vector>

#include "base/Event.h"
#include "base/Random.h"
#include "rules/Enums.h"
#include "rules/map/AStarPathFinder.h"
#include "rules/map/ITileMap.h"
#include "rules/map/ITileMapObject.h"
#include "rules/map/ITileMapObjectView.h"

namespace battle {

class Tile final : public ITile {
public:
    Tile(TilePosition position, TileType type) noexcept : _position(position), _type(type) {}

    TilePosition Position() const override { return _position; }
    TileType Type() const override { return _type; }
    bool IsOccupied() const override { return bool(_object); }
    ITileMapObject* Object() const override { return _object.Get(); }
    bool HasEnvironment() const override { return bool(_environment); }
    IEnvironmentObject* EnvironmentObject() const override { return _environment.Get(); }
    TileData& Data() const override { return _data; }
    WorldPoint StayPoint() const override;
    WorldPoint WorldPosition() const override;
    void SetView(ITileView* view) override { _view = view; }

    /// Lets go of what stands here, and tells it with the tile's view, or none.
    void Dispose();
    Event<ITile&, ITileView*>& PresentableDisposeEvent() noexcept { return _presentableDispose; }

private:
    friend class TileMap;
    TilePosition _position;
    TileType _type;
    // What stands here stays alive while it does; the map lets go of everybody when it is disposed.
    Ref<ITileMapObject> _object;
    Ref<IEnvironmentObject> _environment;
    mutable TileData _data;
    WeakRef<ITileView> _view;
    Event<ITile&, ITileView*> _presentableDispose;
};

/// The map of one battle. Its searches keep their memory, so a search must not start inside another one's validator.
class TileMap final : public virtual ITileMap {
public:
    TileMap(GridSize size, Random& random);

    GridSize Size() const override { return _size; }
    std::span<const Ref<ITile>> Tiles() const override { return _tiles; }
    ITile& operator[](TilePosition position) const override;

    void OnSetTransform(ITileMapObject& object, const TileMapRectTransform& transform) override;
    Task<bool> SetTransformAndGetEntryResultAsync(Ref<ITileMapObject> object, TileMapRectTransform oldTransform,
                                                  TileMapRectTransform newTransform, CancellationToken ct,
                                                  bool ignoreEnvironment) override;
    Task<bool> EntryTransformAsync(Ref<ITileMapObject> object, TileMapRectTransform oldTransform,
                                   TileMapRectTransform newTransform, CancellationToken ct) override;
    void RemoveObject(ITileMapObject& object) override;
    bool IsValidAndFree(const TileMapRectTransform& transform) const override;
    bool IsValidAndFreeWithObjectIgnore(const TileMapRectTransform& transform,
                                        const TileMapRectTransform& ignored) const override;

    Path GetPath(const TileMapRectTransform& from, const TileMapRectTransform& to) const override;
    Path GetBestPath(const TileMapRectTransform& from, const TileMapRectTransform& target) const override;
    int GetPathLength(const TileMapRectTransform& from, TilePosition tile) const override;
    Path GetRetreatPath(const TileMapRectTransform& self, const TileMapRectTransform& threat, int steps,
                        float targetDistance) const override;
    void GetReachableArea(const TileMapRectTransform& self, int steps,
                          std::vector<TilePosition>& results) const override;

    float GetDistance(const TileMapRectTransform& from, const TileMapRectTransform& to) const override;
    std::vector<Ref<ITileMapObject>> GetAllObjects(Faction faction) const override;
    ClosestObjectResult GetClosestTarget(std::span<const Ref<ITileMapObject>> objects, const TileMapRectTransform& from,
                                         const IAreaCalculator& area) const override;
    ClosestObjectResult GetClosestTarget(const TileMapRectTransform& from, Faction faction,
                                         const IAreaCalculator& area) const override;
    ClosestObjectResult GetClosestTarget(const TileMapRectTransform& from, Faction faction, CombatType combatType,
                                         const IAreaCalculator& area) const override;
    ClosestObjectResult GetClosestOccupantByFaction(const TileMapRectTransform& from, Faction faction) const override;
    ITileMapObject* GetClosestTargetInArea(const TileMapRectTransform& center, const IAreaCalculator& area,
                                           Faction faction) const override;
    bool IsAreaContainTileOfObject(const TileMapRectTransform& transform, const TileMapArea& area) const override;
    void GetDirectionalArea(TilePosition fromTile, TilePosition toTile, const AreaInfo& areaInfo,
                            std::vector<TilePosition>& results, int startOffset) const override;
    std::vector<WorldPoint> GetStayPoints(std::span<const TilePosition> tiles) const override;
    std::vector<TileMapRectTransform> GetVertexTransform(const ITileMapObject& object) const override;

    TilePosition GetRandomFreePosition(GridSize size, const PlaceValidator& validator) const override;
    std::vector<TilePosition> GetRandomPositions(GridSize size, int count,
                                                 std::span<const PlaceValidator> validators) const override;

    /// Lays the object on all tiles of the rectangle, beneath whoever stands there, or raises and takes none.
    void PlaceEnvironmentObject(IEnvironmentObject& object, const TileMapRectTransform& transform);
    /// Fills `results` with `size` tiles from `fromTile` (after `startOffset` steps) straight or diagonally towards
    /// `toTile`, as far as the map goes.
    void GetDirectionalLine(TilePosition fromTile, TilePosition toTile, int startOffset, int size,
                            std::vector<TilePosition>& results) const;

    /// Lets go of everything that stands on the map. The last service of a battle to go.
    void Dispose();

private:
    Tile& At(TilePosition position) const noexcept {
        return static_cast<Tile&>(*_tiles[static_cast<std::size_t>(position.X * _size.Z + position.Z)]);
    }
    /// Whether every covered tile lies on the map; an empty rectangle does.
    bool Holds(const TileRange& tiles) const noexcept {
        return tiles.IsEmpty() || (PositionIsValid(tiles.First()) && PositionIsValid(tiles.Last()));
    }

    /// Puts the object on all tiles, or raises what `refusal` says of a taken one and puts it on none.
    template <class T>
    void Take(const TileRange& tiles, Ref<T> Tile::*slot, T& object, std::string (*refusal)(const Tile&));

    GridSize _size;
    std::vector<Ref<ITile>> _tiles;   // in grid order
    Random& _random;
    mutable AStarPathFinder _pathFinder{*this};
    mutable std::vector<int> _shuffledTiles;   // every index once, in whatever order the last draw left
};

}   // namespace battle
