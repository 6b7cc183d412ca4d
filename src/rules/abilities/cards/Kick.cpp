/*
 * Pushes the adjacent target away at the cast moment of the kick, then lets the animation finish.
 */
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// Knocks a neighbour away and hurts him.
class KickAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        const auto animation = co_await UntilCast(View().KickAnimation(), ct);
        const auto effect = View().SpawnEffectAsync("kick", "right_leg", ct);
        // Detached so that the effect stays where the blow fell instead of following the leg.
        effect->Detach();
        // Nobody waits for this effect, so the card may end before it does.
        Forget(PlayOnce(effect), "kick");
        marks.Hide();
        // The addition value is the distance in tiles.
        co_await PushAll(useInfo, Stats().AdditionValue, ct);
        co_await animation->EndOfAnimation();
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return New<XorCrossAbilityAreaCalculator>(1, false); }
};

}   // namespace

namespace cards {
Ref<AbilityController> Kick(const AbilityServices& services) { return New<KickAbilityController>(services); }
}   // namespace cards

}   // namespace battle
