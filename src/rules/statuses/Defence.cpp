/*
 * Runs the defensive statuses: each gives its protection or healing at a turn or status event and
 * keeps look and sound in step with it. Effects that last are held in a `LastingEffect`, so they
 * must be ended by hand when the status ends or the stance is dropped. The turn start methods do
 * their own work first and then hand over to the base class, whose result they return.
 */
#include "rules/statuses/Defence.h"

#include <algorithm>

#include "base/Numbers.h"
#include "base/tasks/Combine.h"
#include "rules/StatusType.h"
#include "rules/map/Health.h"
#include "rules/records/StatusDef.h"
#include "rules/records/Stun.h"
#include "rules/view/AnimatedEffects.h"
#include "rules/view/IHeroView.h"

namespace battle {

ShieldStatusController::ShieldStatusController(Ref<ShieldStatus> status, HealthService& health,
                                               IEffectPresenter& effects, IBattleSounds& sounds)
    : TunableStatusOnTurnStartController(std::move(status)), _health(health), _effects(effects), _sounds(sounds) {}

bool ShieldStatusController::IsActing() const { return _health.CurrentShield() > 0; }

Task<> ShieldStatusController::OnStatusStart(CancellationToken ct) {
    _health.AddShield(Status().Count);
    _effect.Show(_effects.PlayEffectAsync(StatusTypeUtils::ToEffectName(StatusType::Shield), std::move(ct)));
    _sound = _sounds.StartLoop(Status().SoundEvent);
    // Hits can use up the points long before the duration is over, so the end of the effects hangs
    // on health, not on turns.
    _healthChanged = _health.HealthChangedEvent().Subscribe([this](const HealthPointsPack& health) {
        if (health.CurrentShield < 1) StopEffects();
    });
    return Task<>::Done();
}

Task<> ShieldStatusController::OnStatusEnd() {
    // Removed first, so a health change raised by `RemoveShield` no longer reaches the handler.
    _healthChanged.Remove();
    _health.RemoveShield(Status().Count);
    StopEffects();
    return Task<>::Done();
}

void ShieldStatusController::Dispose() {
    _healthChanged.Remove();
    StopEffects();
}

void ShieldStatusController::StopEffects() {
    _effect.End();
    // The exchange empties the member, so a second call, as when the shield breaks and the status
    // ends later, does nothing.
    if (const auto sound = std::exchange(_sound, nullptr)) sound->Dispose();
}

BlockFrontDamageStatusController::BlockFrontDamageStatusController(Ref<BlockFrontDamageStatus> status, IHeroView& view,
                                                                   const StatusPresenter& statuses)
    : TunableStatusOnTurnStartController(std::move(status)), _view(view), _statuses(statuses) {}

Task<bool> BlockFrontDamageStatusController::OnTurnEnd() {
    // The flag stays false for a stunned hero, so the next turn start has no stance to lower.
    if (_statuses.HasStatus<StunStatus>()) co_return false;
    _blockPoseEnabled = true;
    // Both lambdas hold a `Ref` to the controller, which keeps it alive until the animation has
    // called them.
    const auto raise = [self = Ref(this)] { return self->_view.BlockPoseTransitionAnimation(); };
    const auto ward = [self = Ref(this)] {
        self->_effect.Show(self->_view.PlayEffectAsync("buff_shield", {}));
        return Task<>::Done();
    };
    co_await _view
        .PlayEffectAsync("shield_show", {}, CreateAnimationHandleParameter(raise, AnimationEventType::Cast, ward))
        ->ShowingEnds();
    co_await _view.SetFightPose(FightPose::Defence);
    co_return false;
}

Task<bool> BlockFrontDamageStatusController::OnTurnStart() {
    if (std::exchange(_blockPoseEnabled, false)) {
        // Both are requested before either is awaited, so the shield goes down while the pose
        // relaxes.
        const Task<> hidden = _view.PlayEffectAsync("shield_hide", {})->ShowingEnds();
        const Task<> relaxed = _view.SetFightPose(FightPose::Default);
        _effect.End();
        co_await WhenAll(hidden, relaxed);
    }
    co_return co_await TunableStatusOnTurnStartController::OnTurnStart();
}

Task<bool> KingOfUndeadAuraStatusController::OnTurnStart() {
    if (!IsHealthy(_holder)) {
        // With a maximum of 45 and 10 percent this is 4; a result of 0 becomes 1 below.
        const int heal = FloorPercent(_holder.MaxHp(), static_cast<float>(Status().GetHpPercent()));
        co_await _holder.Heal(std::max(1, heal), {});
    }
    co_return co_await TunableStatusOnTurnStartController::OnTurnStart();
}

}   // namespace battle
