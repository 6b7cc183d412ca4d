/*
 * Puts a status on the hero at the cast moment of the animation, then refreshes his cards. The use
 * info is ignored, because the spell acts on its user wherever it is aimed.
 */
#include "rules/abilities/cards/Card.h"
#include "rules/records/ActionPoints.h"

namespace battle {

namespace {

/// Makes magic cards cheaper for some turns.
class UltimateMagicController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        const ScopedDispose aura(View().PlayEffectAsync("ultimate_magic_cast", ct));
        const auto animation = co_await UntilCast(View().SelfCastAnimation(), ct);
        co_await User().TryAddStatus(New<UltimateMagicStatus>(Card().MainValue(), Stats().AdditionValue), ct);
        // Comes after the wait for the status, so that the cards are refreshed with it already in
        // place.
        User().UpdateCards();
        co_await animation->EndOfAnimation();
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AbilityCalculator::AllMap(); }
};

}   // namespace

namespace cards {
Ref<AbilityController> UltimateMagic(const AbilityServices& services) { return New<UltimateMagicController>(services); }
}   // namespace cards

}   // namespace battle
