/*
 * Keeps an object's rectangle, the map's record of it and its view in step. Every change of place
 * goes through SetTransform, which frees the old tiles, claims the new ones and restores the old
 * ones if the claim throws. Movement runs through TryPathMove: the view makes a step, then the
 * tiles change, then the map handles the entry. A result of true means that the way was cut short
 * by the object's removal or by what an entry reported; false covers a finished way as well as one
 * that could not begin or go on.
 */
#include "rules/map/TileMapObject.h"

#include <stdexcept>

#include "rules/map/Damage.h"

namespace battle {

// Null for an object that is not IDamageable, so the result has to be tested.
IDamageable* ITileMapObject::AsDamageable() noexcept { return dynamic_cast<IDamageable*>(this); }

TileMapObject::TileMapObject(ITileMap& tileMap, Ref<ITileMapObjectView> view, battle::Faction faction,
                             battle::CombatType combatType, GridSize size)
    : _tileMap(tileMap), _view(std::move(view)), _faction(faction), _combatType(combatType), _size(size) {}

void TileMapObject::LookAt(const TileMapRectTransform& target) {
    // This test also guards the view: the dummy object has none and answers false.
    if (CanRotate()) _view->LookAt(target);
}

void TileMapObject::LookAt(TilePosition target) {
    if (CanRotate()) _view->LookAt(target, false);
}

void TileMapObject::Place(const TileMapRectTransform& transform) {
    SetTransform(transform);
    if (_view) _view->SetIndexPosition(_transform.FloatPosition);
}

Task<> TileMapObject::PlaceAsync(TileMapRectTransform transform, CancellationToken ct) {
    // Read before Place overwrites it. On a first placement there is no old rectangle, so the new
    // one stands for both.
    const TileMapRectTransform oldTransform = _transform.Valid ? _transform : transform;
    Place(transform);
    co_await _tileMap.EntryTransformAsync(Ref<ITileMapObject>(this), oldTransform, transform, ct);
}

TileMapRectTransform TileMapObject::GetTransformForPosition(TilePosition position) const {
    return ITileMap::GetObjectPosition(_size, position);
}

void TileMapObject::FreeTransform() {
    // The map is told while the rectangle is still known; only then is it cleared. An object off
    // the map skips the call, so freeing twice does no harm.
    if (_transform.Valid) _tileMap.RemoveObject(*this);
    _transform = {};
}

void TileMapObject::SetTransform(const TileMapRectTransform& newTransform) {
    if (newTransform.Size != _size) throw std::invalid_argument("Wrong size");
    const TileMapRectTransform target = newTransform;   // may be our own rectangle, which is about to be cleared
    const TileMapRectTransform before = _transform;
    FreeTransform();
    try {
        // During this call Transform() is not Valid; the new rectangle is stored only once the map
        // has accepted it.
        _tileMap.OnSetTransform(*this, target);
    } catch (...) {
        // Somebody was quicker. A living unit without a tile could never be beaten.
        if (before.Valid) {
            _tileMap.OnSetTransform(*this, before);
            _transform = before;
            if (_view) _view->SetIndexPosition(before.FloatPosition);
        }
        throw;
    }
    _transform = target;
}

Task<bool> TileMapObject::SetTransformAndGetEntryResultAsync(TileMapRectTransform newTransform, CancellationToken ct,
                                                             bool ignoreEnvironment) {
    const TileMapRectTransform oldTransform = _transform.Valid ? _transform : newTransform;
    SetTransform(newTransform);
    // The tiles are taken either way; only the map's entry handling is skipped.
    if (ignoreEnvironment) co_return false;
    co_return co_await _tileMap.EntryTransformAsync(Ref<ITileMapObject>(this), oldTransform, newTransform, ct);
}

TileMapMovable::TileMapMovable(ITileMap& tileMap, Ref<ITileMapMovableView> view, battle::Faction faction,
                               battle::CombatType combatType, GridSize size)
    : TileMapObject(tileMap, view, faction, combatType, size), _movableView(std::move(view)) {}

Task<> TileMapMovable::MoveWithoutPlaceAsync(TileMapRectTransform to, float speed, CancellationToken ct) {
    return _movableView->MoveAsync(to.FloatPosition, speed, std::move(ct));
}

Task<bool> TileMapMovable::MoveAsync(TileMapRectTransform to, float speed, CancellationToken ct) {
    return MoveAsync(Map().GetPath(Transform(), to), speed, std::move(ct));
}

Task<bool> TileMapMovable::MoveAsync(Path path, float speed, CancellationToken ct) {
    // Captured by value, because the steps run after this function has returned. The object itself
    // must outlive the task.
    const auto walk = [this, speed, ct](TileMapRectTransform point) {
        LookAt(point);
        StepAction();
        return _movableView->MoveAsync(point.FloatPosition, speed, ct);
    };
    return TryPathMove(std::move(path), walk, ct);
}

Task<bool> TileMapMovable::TryJumpMoveAsync(Path path, ITimeModel& time, CancellationToken ct) {
    // The time model is held by reference and must live until the last jump has ended.
    const auto jump = [this, &time, ct](TileMapRectTransform point) { return JumpStepAsync(point, time, ct); };
    return TryPathMove(std::move(path), jump, ct);
}

Task<> TileMapMovable::JumpStepAsync(TileMapRectTransform point, ITimeModel& time, CancellationToken ct) {
    co_await _movableView->JumpAsync(point.FloatPosition, time, ct);
    StepAction();
}

Task<bool> TileMapMovable::TryPathMove(Path path, Step step, CancellationToken ct) {
    if (path.NoPath()) co_return false;
    for (const TileMapRectTransform& point : path.Points) {
        // Asked anew before each step, since the step before may have used up what it needs.
        if (!CanMove()) co_return false;
        co_await step(point);
        // Without this test, SetTransform would put the removed object back on the map.
        if (!Transform().Valid) co_return true;   // it died on the way, and the dead take no tiles
        // On a way of three points a flyer skips the entry of the first two and meets only what
        // lies on the third.
        const bool flyOver = point != path.Points.back() && Flies();
        if (co_await SetTransformAndGetEntryResultAsync(point, ct, flyOver)) co_return true;
    }
    co_return false;
}

Task<> TileMapMovable::RollAsync(TileMapRectTransform to, float speed, CancellationToken ct) {
    LookAt(to);
    co_await _movableView->MoveAsync(to.FloatPosition, speed, ct);
    // As in TryPathMove, the object may have left the map while its view was moving.
    if (Transform().Valid) co_await SetTransformAndGetEntryResultAsync(to, ct, false);
}

}   // namespace battle
