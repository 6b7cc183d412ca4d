/*
 * Puts a shield status on the hero at the cast moment, built from the card's numbers.
 */
#include "rules/abilities/cards/Card.h"
#include "rules/records/Defence.h"

namespace battle {

namespace {

/// Absorbs damage for some turns.
class ShieldAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        // Started before the animation and never awaited, so it does not hold up the card.
        ForgetCosmetic(PlayOnce(View().PlayEffectAsync("shield_cast", {})), "shield cast");
        const auto animation = co_await UntilCast(View().SelfCastAnimation(), ct);
        // The additional sound is not played here but handed to the status along with its values.
        co_await User().TryAddStatus(
            New<ShieldStatus>(Card().MainValue(), Stats().AdditionValue, Stats().AdditionalCastSound), ct);
        co_await animation->EndOfAnimation();
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AbilityCalculator::AllMap(); }
};

}   // namespace

namespace cards {
Ref<AbilityController> Shield(const AbilityServices& services) { return New<ShieldAbilityController>(services); }
}   // namespace cards

}   // namespace battle
