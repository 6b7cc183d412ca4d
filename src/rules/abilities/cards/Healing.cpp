/*
 * Heals the hero by the card's main value once the animation reaches its cast moment.
 */
#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

// The card needs nothing from the use info, since it acts on its user alone.
class HealingAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    // Use heals by this same number, so what callers read here matches what is applied.
    int HealValue() const override { return Card().MainValue(); }

    Task<> Use(AbilityUseInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        const auto effect = View().PlayEffectAsync("first_ad_cast", ct);
        const ScopedDispose gone(effect);
        const auto animation = co_await UntilCast(View().SelfCastAnimation(), ct);
        // Healing and effect overlap; the effect is disposed when Use is left.
        co_await WhenAll(User().Heal(HealValue(), ct), effect->ShowingEnds());
        co_await animation->EndOfAnimation();
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AbilityCalculator::AllMap(); }
};

}   // namespace

namespace cards {
Ref<AbilityController> Healing(const AbilityServices& services) { return New<HealingAbilityController>(services); }
}   // namespace cards

}   // namespace battle
