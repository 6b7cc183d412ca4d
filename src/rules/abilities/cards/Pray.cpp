#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"
#include "rules/records/Attack.h"

namespace battle {

namespace {

/// Raises the damage of attack cards until the end of the turn.
class PrayAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        const auto prayer = PlayOnce(View().PlayEffectAsync("pray", ct));
        const auto animation = co_await UntilCast(View().PrayAnimation(), ct);
        const auto buff =
            User().TryAddStatus(New<BuffDamageAbilityStatus>(Card().MainValue(), 1, EffectType::Attack), ct);
        User().UpdateCards();   // the hand shows the higher numbers at once, not when the buff has been shown
        co_await WhenAll(buff, animation->EndOfAnimation(), prayer);
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AbilityCalculator::AllMap(); }
};

}   // namespace

namespace cards {
Ref<AbilityController> Pray(const AbilityServices& services) { return New<PrayAbilityController>(services); }
}   // namespace cards

}   // namespace battle
