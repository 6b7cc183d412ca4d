/*
 * Shows stuns and refused stuns on a unit through effects and animations, and decides nothing
 * about whether a stun takes hold. Each stun has its own effect, while the animation is common to
 * all stuns of the holder. A start is therefore simple, but an end must look at the stuns that
 * remain.
 */
#include "rules/statuses/Stun.h"

#include "rules/StatusType.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/map/Health.h"
#include "rules/records/StatusDef.h"
#include "rules/view/IAnimations.h"

namespace battle {

StunStatusController::StunStatusController(Ref<StunStatus> status, IEffectPresenter& effects,
                                           IAnimationsPresenter& animations, const IHealthServiceReadOnly& health,
                                           const StatusPresenter& statuses)
    : TunableStatusOnTurnEndController(std::move(status)),
      _effects(effects),
      _animations(animations),
      _health(health),
      _statuses(statuses) {}

Task<> StunStatusController::OnStatusStart(CancellationToken ct) {
    // A dead holder gets neither effect nor animation.
    if (_health.IsDead()) return Task<>::Done();
    _effect.Show(_effects.PlayEffectAsync(StatusTypeUtils::ToEffectName(StatusType::Stun), std::move(ct),
                                          {{"duration", Status().Duration}}));
    _animations.StartStunAnimation();
    return Task<>::Done();
}

Task<> StunStatusController::OnStatusEnd() {
    _effect.End();
    // Relies on the ending stun having left the count: of two stuns, the first to end sees 1 and
    // the second 0.
    if (_statuses.GetStatusCount<StunStatus>() == 0) _animations.StopStunAnimation();   // all stuns share it
    return Task<>::Done();
}

StunResistanceStatusController::StunResistanceStatusController(Ref<StunResistanceStatus> status,
                                                               StatusPresenter& statuses, IEffectPresenter& effects,
                                                               const IEnemyModel& model)
    : StatusController(std::move(status)), _statuses(statuses), _effects(effects), _model(model) {}

Task<> StunResistanceStatusController::OnStatusStart(CancellationToken) {
    // The handler holds a bare `this`, so `Dispose` must remove the subscription before the
    // controller goes.
    _resist = _statuses.StunResistEvent().Subscribe([this] {
        if (!_model.IsSpecialObject())
            ForgetCosmetic(PlayOnce(_effects.PlayEffectAsync("stun_resist", {})), "resisted stun");
    });
    return Task<>::Done();
}

}   // namespace battle
