/*
 * Strikes one adjacent target and refunds action points for a kill. Use deals the damage first and
 * then looks at the outcome, with AnyEnemyLeft deciding whether a refund still makes sense.
 */
#include <algorithm>

#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemyModel.h"

namespace battle {

namespace {

/// A strike at a neighbour that pays back when it kills, as long as there is somebody left to use the points on.
class FeintAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        const auto animation = co_await UntilCast(View().AttackAnimation(), ct);
        // The effect gets an empty token, so cancelling ct does not reach it.
        const auto effect = PlayOnce(View().PlayEffectAsync("basic_attack", {}));
        marks.Hide();
        if (const auto target = useInfo.TryGetDamageable()) {
            co_await target->InflictDamage(useInfo.DamageInfo, ct);
            // Checked after the damage has been awaited, because the hero may have died in the
            // meantime too.
            if (target->IsDead() && !User().IsDead() && AnyEnemyLeft()) {
                const auto trick = PlayOnce(View().PlayEffectAsync("trick", ct));
                PlaySound(Stats().AdditionalCastSound, ct);
                co_await WhenAll(trick, User().AddActionPoint(kActionPoints, true));
            }
        }
        // Reached with or without a target, so a blow at nothing still plays to its end.
        co_await WhenAll(effect, animation->EndOfAnimation());
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return New<XorCrossAbilityAreaCalculator>(1, false); }

private:
    static constexpr int kActionPoints = 2;   // at every level of the card

    // Special objects do not count, nor do villains that are no EnemyController. If only such
    // objects remain after the kill, no points are given.
    bool AnyEnemyLeft() const {
        return std::ranges::any_of(TileMap().GetAllObjects(Faction::Villain), [](const auto& object) {
            const auto* enemy = As<EnemyController>(object.Get());
            return enemy && !enemy->Model().IsSpecialObject();
        });
    }
};

}   // namespace

namespace cards {
Ref<AbilityController> Feint(const AbilityServices& services) { return New<FeintAbilityController>(services); }
}   // namespace cards

}   // namespace battle
