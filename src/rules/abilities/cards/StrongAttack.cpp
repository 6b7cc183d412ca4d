#include "base/RandomUtils.h"
#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"
#include "rules/records/Attack.h"
#include "rules/records/Stun.h"

namespace battle {

namespace {

/// Pierces the two tiles ahead. The hero's skills may push back who stands on the far one, and stun by chance.
class StrongAttackAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        const auto pierce = View().PlayEffectAsync("pierce_attack", ct);
        const ScopedDispose gone(pierce);
        const auto animation = co_await View().StrongAttackAnimation();
        marks.Hide();
        co_await animation->WaitEvent(AnimationEventType::Cast, ct);

        std::vector<Task<>> ends;
        for (const auto& target : useInfo.Damageables()) ends.push_back(Strike(target, useInfo.DamageInfo, ct));
        // While the hits are shown; who has been pushed off the line meanwhile is out of reach.
        if (const Ref stun(User().GetStatus<StunningStrongAttackStatus>()); stun) {
            for (const auto& target : useInfo.Damageables()) co_await TryStun(target, stun, ct);
        }
        ends.push_back(animation->EndOfAnimation());
        ends.push_back(pierce->ShowingEnds());
        co_await WhenAll(std::move(ends));
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AlongLine(kLength); }

private:
    static constexpr int kLength = 2;

    Task<> Strike(const Ref<IDamageable>& target, const DamageInfo& damage, const CancellationToken& ct) const {
        // The blow at the first one may have killed the second: a barrel explodes.
        if (target->IsDead()) return Task<>::Done();
        const auto* push = User().GetStatus<MovingStrongAttackStatus>();
        const auto* unit = As<ITileMapObject>(target.Get());
        if (push && unit && unit->Size() == GridSize{1, 1} &&
            TileMap().GetDistance(unit->Transform(), User().Transform()) == kLength) {
            return target->TryMoveAndDamage([damage] { return damage; }, User().Transform(), ct, push->MovingDistance);
        }
        return target->InflictDamage(damage, ct);
    }

    Task<> TryStun(Ref<IDamageable> target, Ref<StunningStrongAttackStatus> stun, CancellationToken ct) {
        auto* holder = As<IStatusable>(target.Get());
        if (target->IsDead() || !holder || !RandomUtils::RandomThrow(Services().Random, stun->Chance)) co_return;
        co_await holder->TryAddStatus(New<StunStatus>(stun->StunDuration), ct);
    }
};

}   // namespace

namespace cards {
Ref<AbilityController> StrongAttack(const AbilityServices& services) {
    return New<StrongAttackAbilityController>(services);
}
}   // namespace cards

}   // namespace battle
