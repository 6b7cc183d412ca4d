/*
 * Plays a strike at a neighbouring tile: mark and turn, wait for the cast moment, start the
 * effect, hit, then let clip and effect run out. Two factories at the end share the controller and
 * differ only in gesture and effect.
 */
#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// A strike at a neighbour. The exile is the same with another gesture; what makes it special stands in its row.
class BasicAttackAbilityController final : public AbilityController {
public:
    using Gesture = PlayingAnimation (IHeroAnimationsPresenter::*)();
    // The id is kept as a view, so its text has to outlive the controller; the literals passed
    // below do.
    BasicAttackAbilityController(const AbilityServices& services, Gesture gesture, std::string_view effectId) noexcept
        : AbilityController(services), _gesture(gesture), _effectId(effectId) {}

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        const auto animation = co_await UntilCast((View().*_gesture)(), ct);
        // Starts before the hit and is awaited only at the end. It gets an empty token, so
        // cancelling `ct` does not reach it.
        const auto effect = PlayOnce(View().PlayEffectAsync(_effectId, {}));
        marks.Hide();
        // The target is looked up only now, after the wait, so somebody who has left the tile
        // meanwhile is not hit. Without a target the clip still plays to its end.
        if (const auto target = useInfo.TryGetDamageable()) {
            TurnToHero(*target);
            co_await target->InflictDamage(useInfo.DamageInfo, ct);
        }
        co_await WhenAll(animation->EndOfAnimation(), effect);
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return New<XorCrossAbilityAreaCalculator>(1, false); }

private:
    Gesture _gesture;
    std::string_view _effectId;
};

}   // namespace

namespace cards {
Ref<AbilityController> BasicAttack(const AbilityServices& services) {
    return New<BasicAttackAbilityController>(services, &IHeroView::AttackAnimation, "basic_attack");
}
Ref<AbilityController> Exile(const AbilityServices& services) {
    return New<BasicAttackAbilityController>(services, &IHeroView::ExileAnimation, "exile");
}
}   // namespace cards

}   // namespace battle
