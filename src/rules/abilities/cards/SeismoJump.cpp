/*
 * Pushes all targets around the hero at the cast moment of his jump, while the earthquake effect
 * plays.
 */
#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// Throws everybody around the hero one tile back.
class SeismoJumpAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        // The sound and the marks are set up here by hand instead of through BeginAttack.
        DamageMarks marks(Services().Markers, useInfo.TargetArea);
        co_await UntilCast(View().JumpAnimation(), ct);
        marks.Hide();
        const auto earthquake = PlayOnce(View().PlayEffectAsync("earthquake", ct));
        // The 1 is the distance in tiles; the card ends when both pushes and effect are over.
        co_await WhenAll(PushAll(useInfo, 1, ct), earthquake);
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AroundHero(); }
};

}   // namespace

namespace cards {
Ref<AbilityController> SeismoJump(const AbilityServices& services) {
    return New<SeismoJumpAbilityController>(services);
}
}   // namespace cards

}   // namespace battle
