/*
 * Damages one enemy, makes him take a turn out of order and then gives him a status that skips
 * turns. GetDamageables filters out enemies on whom this would not work, and Use stops as soon as
 * the enemy is dead.
 */
#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/records/Stun.h"
#include "rules/view/IEnemyView.h"

namespace battle {

namespace {

/// Provokes one enemy anywhere: he acts at once, and then skips his next turns.
class MockeryAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        // Kept until Use is left, so the mark stays through the enemy's whole turn.
        const DamageMarks marks = BeginAttack(useInfo, ct);
        co_await UntilCast(View().MockeryAnimation(), ct);
        const auto effect = PlayOnce(View().PlayEffectAsync("mockery", ct));
        const Ref enemy(As<EnemyController>(useInfo.TryGetDamageable().Get()));
        // The target may be missing or be something other than an enemy; then only the hero's part
        // is played.
        if (!enemy) co_return;
        try {
            co_await enemy->InflictDamage(useInfo.DamageInfo, ct);
            if (enemy->IsDead()) co_return;
            co_await WhenAll(PlayOnce(enemy->EnemyView().PlayEffectAsync("mockery", ct)), effect);
            // The turn comes before the status, which would otherwise already lie on him while he
            // acts.
            co_await enemy->MakeTurn(ct);
            if (enemy->IsDead()) co_return;
            co_await enemy->TryAddStatus(New<SkipTurnStatus>(Stats().AdditionValue), ct);
        } catch (const EnemyDeadException&) {
            // In the turn that he was made to take.
        }
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override {
        return New<AbilityAreaCalculator>(
            New<XorAreaCalculator>(AreaCalculator::AllMap(), AreaCalculator::SingleTile()),
            AffectedAreaCalculator::TargetSingleTile());
    }
    // Looking at the first target is enough because the card affects a single tile. An enemy who
    // already skips turns is refused, so the status cannot be stacked by playing the card again.
    std::vector<Ref<IDamageable>> GetDamageables(const TileMapArea& affectedArea) const override {
        auto targets = AbilityController::GetDamageables(affectedArea);
        const auto* enemy = targets.empty() ? nullptr : As<EnemyController>(targets.front().Get());
        if (!enemy || enemy->Model().UnAffectedByMockeryObject() || enemy->HasStatus<SkipTurnStatus>()) return {};
        return targets;
    }
};

}   // namespace

namespace cards {
Ref<AbilityController> Mockery(const AbilityServices& services) { return New<MockeryAbilityController>(services); }
}   // namespace cards

}   // namespace battle
