#include "base/tasks/Combine.h"
#include "base/tasks/Frames.h"
#include "rules/abilities/cards/Card.h"
#include "rules/records/ActionPoints.h"

namespace battle {

namespace {

/// A heavy blow at a neighbour that leaves the hero fewer action points in his next turn, whether it hits or not.
class TitansWrathController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        const auto aura = PlayOnce(View().PlayEffectAsync("titans_wrath_aura", ct));
        const auto animation = co_await View().TitanAttackAnimation();
        const auto blow =
            View().SpawnEffectAsync("titans_wrath_damage", TileMapRectTransform(AimedTile(useInfo.TargetArea)), {}, ct);
        const ScopedDispose gone(blow);
        // The clip has no moment of its own: the titan's fist comes down with the effect.
        co_await Services().Frames.DelayAsync(kBlowSeconds, ct);
        marks.Hide();
        if (const auto target = useInfo.TryGetDamageable()) co_await target->InflictDamage(useInfo.DamageInfo, ct);
        co_await User().TryAddStatus(New<RollbackStatus>(Stats().AdditionValue), ct);
        co_await WhenAll(animation->EndOfAnimation(), aura, blow->ShowingEnds());
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return New<XorCrossAbilityAreaCalculator>(1, false); }

private:
    static constexpr float kBlowSeconds = 1.5f;
};

}   // namespace

namespace cards {
Ref<AbilityController> TitansWrath(const AbilityServices& services) { return New<TitansWrathController>(services); }
}   // namespace cards

}   // namespace battle
