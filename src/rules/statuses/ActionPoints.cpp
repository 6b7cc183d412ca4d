/*
 * Runs the statuses that change action points, either the maximum or the current points, and shows
 * them with effects and toasts. The work hangs on the start of the status, each turn start and the
 * end of the status. Derived controllers build on the turn start of their base, and visuals that
 * are awaited there come before the points change.
 */
#include "rules/statuses/ActionPoints.h"

#include "base/tasks/Combine.h"
#include "rules/StatusType.h"
#include "rules/map/Health.h"
#include "rules/records/StatusDef.h"
#include "rules/view/IHeroView.h"
#include "rules/view/INotificationView.h"

namespace battle {
namespace {

// Runs both displays side by side and finishes when the slower one does.
Task<> ShowChange(INotificationView& toasts, NotificationType type, int points) {
    return WhenAll(toasts.TellAsync(type, points), toasts.ShowActionPointChanges(points));
}

}   // namespace

ApStatusController::ApStatusController(Ref<IChangeApStatus> status, ActionPointsService& points,
                                       IEffectPresenter& effects, INotificationView& toasts)
    : TunableStatusOnTurnStartController(std::move(status)), _points(points), _effects(effects), _toasts(toasts) {}

// Raises the maximum at the first turn start and takes the same amount back at the last. With 2
// points and Duration 2, the first start adds 2 and the second removes 2. If the first is also the
// last, both changes run and cancel out.
Task<bool> ApStatusController::OnTurnStart() {
    const int ap = Status().GetAp();
    if (!LastTurn()) {
        co_await WhenAll(PlayOnce(_effects.PlayEffectAsync("trick", {})), ShowChange(_toasts, Toast(), ap));
    }
    const bool ended = co_await TunableStatusOnTurnStartController::OnTurnStart();
    if (TurnPass() == 1) _points.ChangeMaxPoints(ap);
    if (ended) _points.ChangeMaxPoints(-ap);
    co_return ended;
}

Task<> ConcentrationStatusController::OnStatusStart(CancellationToken ct) {
    return _effect
        .Show(Effects().PlayEffectAsync(StatusTypeUtils::ToEffectName(StatusType::Concentration), std::move(ct)))
        ->ShowingEnds();
}

Task<bool> ConcentrationStatusController::OnTurnStart() {
    const bool ended = co_await ApStatusController::OnTurnStart();
    // Asked after the base has counted this turn start, so the answer can differ from the one the
    // base got before counting.
    if (LastTurn()) _effect.End();
    co_return ended;
}

Task<> ConcentrationStatusController::OnStatusEnd() {
    _effect.End();   // of one that lasts a single turn start
    return Task<>::Done();
}

Task<bool> ChangeApStatusController::OnTurnStart() {
    // Changes the current points, not the maximum, so there is nothing to take back later.
    _points.ChangePoints(Status().GetAp());
    return Task<bool>::FromResult(false);
}

Task<bool> RollbackStatusController::OnTurnStart() {
    co_await ShowChange(_toasts, NotificationType::TitanWrath, Status().GetAp());
    const auto effect = _view.PlayEffectAsync("titans_wrath_debaff", {});
    // Disposes of the effect however the coroutine ends, even by an exception.
    const ScopedDispose<IEffectHandler> ends(effect);
    co_await WhenAll(_view.DamageAnimation({}), effect->ShowingEnds());
    co_return co_await ChangeApStatusController::OnTurnStart();
}

Task<> ChangeMaxApStatusController::OnStatusStart(CancellationToken) {
    _points.ChangeMaxPoints(Status().DeltaAp);
    return Task<>::Done();
}

Task<> UltimateMagicStatusController::OnStatusStart(CancellationToken ct) {
    co_await _effect
        .Show(_effects.PlayEffectAsync(StatusTypeUtils::ToEffectName(StatusType::UltimateMagic), std::move(ct)))
        ->ShowingEnds();
    // The message waits until the effect has finished showing.
    co_await _toasts.TellAsync(NotificationType::UltimateMagicMessage);
}

Task<> UltimateMagicStatusController::OnStatusEnd() {
    _effect.End();
    return Task<>::Done();
}

}   // namespace battle
