#pragma once
#include <functional>

#include "rules/map/ITileMap.h"
#include "rules/map/ITileMapObject.h"
#include "rules/map/ITileMapObjectView.h"

namespace battle {

/// The base of everything that stands on the map. Its place on the map and its view's place in the scene are two
/// things: placing sets both at once, moving lets the view arrive first. A placement that fails leaves it where it was.
class TileMapObject : public virtual ITileMapObject {
public:
    TileMapObject(ITileMap& tileMap, Ref<ITileMapObjectView> view, battle::Faction faction,
                  battle::CombatType combatType, GridSize size);

    ITileMapObjectView* View() const final { return _view.Get(); }
    battle::Faction Faction() const final { return _faction; }
    battle::CombatType CombatType() const final { return _combatType; }
    GridSize Size() const final { return _size; }
    const TileMapRectTransform& Transform() const final { return _transform; }

    void LookAt(const TileMapRectTransform& target) final;
    void LookAt(TilePosition target) final;
    using ITileMapObject::Place;
    using ITileMapObject::PlaceAsync;
    void Place(const TileMapRectTransform& transform) final;
    Task<> PlaceAsync(TileMapRectTransform transform, CancellationToken ct) final;
    TileMapRectTransform GetTransformForPosition(TilePosition position) const final;
    void FreeTransform() final;

protected:
    virtual bool CanRotate() const { return true; }
    ITileMap& Map() const noexcept { return _tileMap; }
    void SetTransform(const TileMapRectTransform& newTransform);
    Task<bool> SetTransformAndGetEntryResultAsync(TileMapRectTransform newTransform, CancellationToken ct,
                                                  bool ignoreEnvironment);

private:
    ITileMap& _tileMap;
    Ref<ITileMapObjectView> _view;   // also held by the scene; the view itself refers back weakly
    battle::Faction _faction;
    battle::CombatType _combatType;
    GridSize _size;
    TileMapRectTransform _transform;
};

/// Holds one tile and does nothing: on nobody's side, and nothing to be seen.
class DummyTileMapObject final : public TileMapObject {
public:
    explicit DummyTileMapObject(ITileMap& tileMap)
        : TileMapObject(tileMap, nullptr, Faction::Neutral, CombatType::None, {1, 1}) {}

private:
    bool CanRotate() const override { return false; }
};

/// The base of everything that walks. A step on foot is paid before the view moves, a jump after it has landed.
class TileMapMovable : public TileMapObject, public virtual ITileMapMovable {
public:
    TileMapMovable(ITileMap& tileMap, Ref<ITileMapMovableView> view, battle::Faction faction,
                   battle::CombatType combatType, GridSize size);

    Task<> MoveWithoutPlaceAsync(TileMapRectTransform to, float speed, CancellationToken ct) final;
    Task<bool> MoveAsync(TileMapRectTransform to, float speed, CancellationToken ct) final;
    Task<bool> MoveAsync(Path path, float speed, CancellationToken ct) final;
    Task<bool> TryJumpMoveAsync(Path path, ITimeModel& time, CancellationToken ct) final;

protected:
    /// Whether it meets only what lies on the last tile of a way.
    virtual bool Flies() const { return false; }
    /// Pays for one step.
    virtual void StepAction() = 0;
    /// Slides onto the place unpaid, and meets what lies there.
    Task<> RollAsync(TileMapRectTransform to, float speed, CancellationToken ct);

private:
    using Step = std::function<Task<>(TileMapRectTransform point)>;
    Task<bool> TryPathMove(Path path, Step step, CancellationToken ct);
    Task<> JumpStepAsync(TileMapRectTransform point, ITimeModel& time, CancellationToken ct);

    Ref<ITileMapMovableView> _movableView;
};

}   // namespace battle
