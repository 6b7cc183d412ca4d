/*
 * Strikes all targets around the hero at the cast moment, with a damage that grows with their
 * number.
 */
#include "base/Numbers.h"
#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// Hits everybody around the hero, and each the harder the more they are.
class MassAttackAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        // The animation is begun before the effect and awaited after it, so both run together.
        const auto begun = View().MassiveAttackAnimation();
        const auto effect = PlayOnce(View().PlayEffectAsync("mass_attack", ct));
        const auto animation = co_await UntilCast(begun, ct);
        marks.Hide();
        co_await WhenAll(effect, animation->EndOfAnimation(), HitAll(useInfo, ct));
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AroundHero(); }
    // Three targets at a damage of 10 take 30 each, and no targets give 0. The product is made in
    // 64 bits, so it cannot overflow before Saturate brings it back into range.
    int GetDamageValue(std::span<const Ref<IDamageable>> targets) const override {
        return Saturate(std::int64_t{Damage()} * static_cast<std::int64_t>(targets.size()));
    }
};

}   // namespace

namespace cards {
Ref<AbilityController> MassiveAttack(const AbilityServices& services) {
    return New<MassAttackAbilityController>(services);
}
}   // namespace cards

}   // namespace battle
