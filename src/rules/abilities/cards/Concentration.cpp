/*
 * Gives the hero a status that carries the card's main value; no points are added here. Use waits
 * for the cast moment of the animation, applies the status and then lets the animation finish.
 */
#include "rules/abilities/cards/Card.h"
#include "rules/records/ActionPoints.h"

namespace battle {

namespace {

/// More action points in the next turn.
class ConcentrationAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        DamageMarks marks(Services().Markers, useInfo.TargetArea);
        // Held until Use is left, so the aura also goes when an await throws.
        const ScopedDispose aura(View().PlayEffectAsync("concentration_cast", ct));
        const auto animation = co_await UntilCast(View().SelfCastAnimation(), ct);
        // The marks go before the status is applied, not with the end of the card.
        marks.Hide();
        co_await User().TryAddStatus(New<ConcentrationStatus>(2, Card().MainValue()), ct);
        co_await animation->EndOfAnimation();
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AbilityCalculator::AllMap(); }
};

}   // namespace

namespace cards {
Ref<AbilityController> Concentration(const AbilityServices& services) {
    return New<ConcentrationAbilityController>(services);
}
}   // namespace cards

}   // namespace battle
