/*
 * Launches a spear effect along a line and strikes all targets on it at the same time.
 */
#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// A spear through a whole line: it hits everybody there and stuns who survives.
class SpearsLightningAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        // Awaited without UntilCast, so that the aura can start before the cast moment.
        const auto animation = co_await View().AttackCast2Animation();
        const ScopedDispose aura(View().PlayEffectAsync("spears_lightning_cast", ct));
        co_await animation->WaitEvent(AnimationEventType::Cast, ct);

        const auto spear = View().SpawnEffectAsync("spears_lightning", "hand", ct);
        spear->Detach();
        // Once detached, the spear no longer takes its direction from the hand, so it is given the
        // hero's.
        spear->SetRotation(View().Rotation());
        // The spear and the hits share one list and are awaited together: three targets make four
        // tasks, and the slowest decides when Use goes on.
        std::vector<Task<>> ends{PlayOnce(spear)};
        marks.Hide();
        for (const auto& target : useInfo.Damageables()) {
            ends.push_back(HitAndStun(target, useInfo.DamageInfo, Stats().AdditionValue, ct));
        }
        co_await WhenAll(std::move(ends));
        co_await animation->EndOfAnimation();
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AlongLine(kLength); }

private:
    static constexpr int kLength = 10;
};

}   // namespace

namespace cards {
Ref<AbilityController> SpearsLightning(const AbilityServices& services) {
    return New<SpearsLightningAbilityController>(services);
}
}   // namespace cards

}   // namespace battle
