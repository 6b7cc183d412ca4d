/*
 * Turns touches on the map into walks of the hero. Both inputs work through HeroWalk, which keeps
 * the tiles in reach and shows path and cost together. The click input races the release of the
 * finger against drags and frames to tell a tap from a hold, while the drag input follows the
 * finger until it is lifted. ShowMoveArea has to run before CanReach, which searches the list
 * stored there. Both inputs close the gate for a walk and open it once the tutorial has been told
 * of its end.
 */
#include "rules/input/HeroMoveInputs.h"

#include <algorithm>

#include "base/tasks/Combine.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/input/AreaInteractor.h"
#include "rules/map/Health.h"
#include "rules/map/ITileMap.h"
#include "rules/run/BattleRun.h"
#include "rules/turns/ITutorialController.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/IPlayerMarkersPresenter.h"

namespace battle {

// HeroWalk

void HeroWalk::ShowMoveArea() {
    _moveArea = _areaInteractor.MoveArea();
    _markersPresenter.ShowMoveArea(_moveArea);
}

// Null counts as out of reach, so callers may dereference the tile once this has returned true.
bool HeroWalk::CanReach(const ITile* tile) const {
    return tile && std::ranges::find(_moveArea, tile->Position()) != _moveArea.end();
}

void HeroWalk::ShowPath(TilePosition target) {
    // The path length is shown as the price: a length of 3 appears as 3 points.
    _battleScreen.UpdatePossibleAp(_tileMap.GetPathLength(_hero.Transform(), target));
    _pathDrawer.DrawPath(_hero.Transform(), target, _hero.ActionPointsService().Point());
}

void HeroWalk::HidePath() {
    _battleScreen.UpdatePossibleAp(0);
    _pathDrawer.ClearPath();
}

// Leaves the gate closed; the caller opens it again after its last calls to the tutorial.
Task<> HeroWalk::GoAsync(TilePosition target) {
    _sync.SetCanInterrupt(false);
    HidePath();
    _markersPresenter.HideMoveArea();
    co_await _hero.MoveByPathAsync(target, {});
}

// HeroClickMoveInput

HeroClickMoveInput::HeroClickMoveInput(Ref<HeroWalk> walk, PlayerInput& playerInput, IPathDrawer& pathDrawer,
                                       ITutorialController& tutorialController, Frames& frames, BattleModel& battle)
    : _walk(std::move(walk)),
      _playerInput(playerInput),
      _pathDrawer(pathDrawer),
      _tutorialController(tutorialController),
      _frames(frames),
      _holdingThreshold(battle.Settings.ClickHoldingThreshold),
      _holdingDuration(battle.Settings.ClickHoldingDuration) {}

Task<> HeroClickMoveInput::StartAsync(CancellationToken ct) {
    _walk->ShowMoveArea();
    const TileTouchData press = co_await _playerInput.ChannelTilePointerDown.NextAsync(ct);
    _pressed = _underFinger = press.Seen();
    // Has to be set before TapAsync starts, which waits on it.
    _release = ReleaseAsync(ct);
    const Task<bool> tap = TapAsync(ct);
    // A held finger draws the path, a finger lifted on its tile goes on as a tap, and one that
    // slid off early ends the routine. Holding is also false when the tutorial forbids the tile,
    // yet a tap still reaches TryMove, which can describe a unit.
    if (co_await Holding(tap, ct)) co_await DrawPathAsync(ct);
    else if (!co_await tap) co_return;
    const TileTouchData release = co_await _release;
    co_await TryMove(release.Seen(), ct);
}

/// Waits from the press on, so that no release is missed while the tutorial is asked.
Task<TileTouchData> HeroClickMoveInput::ReleaseAsync(CancellationToken ct) {
    co_return co_await _playerInput.ChannelTilePointerUp.NextAsync(ct);
}

/// False when the finger leaves its tile before it is lifted. A finger that only trembles still taps.
Task<bool> HeroClickMoveInput::TapAsync(CancellationToken ct) {
    while (_underFinger == _pressed) {
        auto next = co_await FirstOf(_release, _playerInput.ChannelTileDrag.NextAsync(ct));
        if (next.Is<0>()) co_return true;
        _underFinger = next.Get<1>().Seen();
    }
    co_return false;
}

/// True when the finger has stayed long enough. Meanwhile the finish mark grows under it.
Task<bool> HeroClickMoveInput::Holding(Task<bool> tap, CancellationToken ct) {
    const bool allowed = co_await _tutorialController.CanMoveAsync(_pressed->Position());
    ct.ThrowIfCancelled();
    if (!allowed) co_return false;

    // The destructor clears the mark on each way out, be it a tap, the full time or an exception
    // from a cancelled wait.
    struct FinishMark {
        IPathDrawer& Drawer;
        ~FinishMark() { Drawer.ClearFinish(); }
    } const finish{_pathDrawer};
    // With a threshold of 0.2 and a duration of 0.5, say, nothing is drawn for the first 0.2
    // seconds, the mark is half grown at 0.45, and the hold counts from 0.7. A duration of 0 never
    // reaches the division, as the loop then ends at the threshold.
    const float total = _holdingThreshold + _holdingDuration;
    float timer = 0;
    while (timer < total) {
        if (timer >= _holdingThreshold && _sync.CanInterrupt() && _walk->CanReach(_pressed)) {
            _pathDrawer.DrawFinish(_pressed->StayPoint(), (timer - _holdingThreshold) / _holdingDuration);
        }
        const auto first = co_await FirstOf(tap, _frames.NextAsync(ct));
        if (first.Is<0>()) co_return false;
        timer += _frames.DeltaTime();
    }
    co_return true;
}

/// Shows the way to the finger until it is lifted. Whoever has pressed a unit asks about it and will not walk.
Task<> HeroClickMoveInput::DrawPathAsync(CancellationToken ct) {
    if (_pressed->IsOccupied()) co_return;
    // A finger at rest sends no drag, so the first path is drawn without waiting for one.
    if (_walk->CanReach(_underFinger)) _walk->ShowPath(_underFinger->Position());
    for (;;) {
        auto next = co_await FirstOf(_release, _playerInput.ChannelTileDrag.NextAsync(ct));
        if (next.Is<0>()) break;
        const ITile* tile = next.Get<1>().Seen();
        // Reach is tested first, which keeps a null tile from being dereferenced and spares the
        // tutorial questions about tiles he cannot walk to.
        const bool allowed = _walk->CanReach(tile) && co_await _tutorialController.CanMoveAsync(tile->Position());
        ct.ThrowIfCancelled();
        if (allowed) _walk->ShowPath(tile->Position());
        else _walk->HidePath();
    }
    _walk->HidePath();
}

Task<> HeroClickMoveInput::TryMove(ITile* tile, CancellationToken ct) {
    if (!tile || !_sync.CanInterrupt()) co_return;
    if (_pressed->IsOccupied()) {
        // Objects are compared, not tiles, so a held finger may be lifted on another tile of the
        // same large unit.
        if (tile->Object() == _pressed->Object()) co_await _playerInput.ShowDescription(Ref(tile->Object()));
        co_return;
    }
    if (!_walk->CanReach(tile) || !co_await _tutorialController.CanMoveAsync(tile->Position())) co_return;
    ct.ThrowIfCancelled();
    if (!_sync.CanInterrupt()) co_return;   // something else has begun meanwhile

    // GoAsync closes the gate too, but only after the wait for the tutorial, during which another
    // action could begin.
    _sync.SetCanInterrupt(false);
    co_await _tutorialController.MoveClickAsync();
    co_await _walk->GoAsync(tile->Position());
    co_await _tutorialController.ClickMoveEndAsync();
    co_await _tutorialController.MoveEndAsync();
    ct.ThrowIfCancelled();
    _sync.SetCanInterrupt(true);
}

// HeroDragMoveInput

/// A large foe hides whole tiles, which only a finger on him can mean. On a small one it means him, and nobody walks.
static ITile* GoalOf(const TileTouchData& touch) {
    const ITileMapObject* foe = touch.Body ? touch.Body->Object() : nullptr;
    return foe && foe->Size() == GridSize{1, 1} ? touch.Body : touch.Tile;
}

Task<> HeroDragMoveInput::StartAsync(CancellationToken ct) {
    // Listens before the tutorial is asked: a finger lifted during that wait would otherwise be
    // missed, and the loop below would go on waiting for it.
    const Task<TileTouchData> release = ReleaseAsync(ct);
    co_await _tutorialController.MoveDragAsync();
    // Stays on the token after this routine: the tutorial hears of a drag that came to nothing when the next mode
    // begins.
    auto notMoved = ct.Register([&tutorial = _tutorialController] {
        Forget(tutorial.MoveDragEndAsync(false), "the tutorial after a cancelled drag of the hero");
    });
    ct.ThrowIfCancelled();
    _walk->ShowMoveArea();

    const ITile* target = nullptr;
    for (bool dragged = true; dragged;) {
        auto next = co_await FirstOf(release, _playerInput.ChannelHeroDrag.NextAsync(ct));
        ct.ThrowIfCancelled();
        _sync.SetCanInterrupt(false);
        dragged = next.Is<1>();
        // The release sets the goal as well, so he walks to where the finger was lifted and not to
        // the last dragged tile.
        target = GoalOf(dragged ? next.Get<1>() : next.Get<0>());
        if (dragged && _walk->CanReach(target)) _walk->ShowPath(target->Position());
        else _walk->HidePath();
    }

    if (_walk->CanReach(target) && co_await _tutorialController.CanMoveAsync(target->Position())) {
        ct.ThrowIfCancelled();
        co_await _walk->GoAsync(target->Position());
        co_await _tutorialController.MoveDragEndAsync(true);
        co_await _tutorialController.MoveEndAsync();
        // After a finished walk the tutorial has already heard of success, so the later end of
        // this token must not report a failure.
        notMoved.Remove();
    }
    ct.ThrowIfCancelled();
    _sync.SetCanInterrupt(true);
}

Task<TileTouchData> HeroDragMoveInput::ReleaseAsync(CancellationToken ct) {
    co_return co_await _playerInput.ChannelHeroDragEnd.NextAsync(ct);
}

}   // namespace battle
