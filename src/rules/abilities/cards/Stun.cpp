/*
 * Plays the swing up to its cast moment, then starts the stun effect and the hit, and ends once
 * the hit and the swing are both over.
 */
#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// Strikes a neighbour, who skips his next turns if he survives.
class StunAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        const DamageMarks marks = BeginAttack(useInfo, ct);
        const auto animation = co_await UntilCast(View().AttackAnimation(), ct);
        const auto effect = View().SpawnEffectAsync("stun_attack", "before_torso", ct);
        effect->Detach();
        // Not waited for, so the card may end while the effect is still showing.
        Forget(PlayOnce(effect), "stun attack");
        // With nobody on the aimed tile this stays a finished task, and the card still plays its
        // animation to the end.
        Task<> strike = Task<>::Done();
        if (const auto target = useInfo.TryGetDamageable()) {
            TurnToHero(*target);
            strike = HitAndStun(target, useInfo.DamageInfo, Card().MainValue(), ct);
        }
        co_await WhenAll(strike, animation->EndOfAnimation());
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return New<XorCrossAbilityAreaCalculator>(1, false); }
};

}   // namespace

namespace cards {
Ref<AbilityController> Stun(const AbilityServices& services) { return New<StunAbilityController>(services); }
}   // namespace cards

}   // namespace battle
