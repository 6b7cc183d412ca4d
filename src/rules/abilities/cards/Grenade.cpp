/*
 * Throws a grenade object from the hero's hand and damages the area where it lands. The blast, the
 * damage and the rest of the throwing animation then run side by side.
 */
#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// Thrown at a tile within reach; the blast hits everybody around it, the hero too.
class GrenadeAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        // Relies on the target area having a centre, which is where the grenade flies and the
        // explosion appears.
        const TileMapRectTransform target = *useInfo.TargetArea.CenterTransform;
        const auto animation = co_await UntilCast(View().ThrowAnimation(), ct);
        const auto grenade = View().SpawnEffectAsync("grenade_object", "hand", ct);
        {
            // The grenade is disposed at the end of this block, so it is gone before the explosion
            // is spawned, and also if the flight throws.
            const ScopedDispose gone(grenade);
            // It must leave the hand first, or it would stay bound to the hero's movement.
            grenade->Detach();
            co_await View().ThrowAsync(target, grenade);
            marks.Hide();
        }
        const auto explosion = PlayOnce(View().SpawnEffectAsync("grenade_explosion", target, {}, ct));
        PlaySound("event:/Combat/Abilities/grenade_blast", ct);
        co_await WhenAll(explosion, HitAll(useInfo, ct), animation->EndOfAnimation());
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override {
        return New<AbilityAreaCalculator>(New<RangeAreaCalculator>(4),
                                          New<AroundTargetAffectedAreaCalculator>(New<CircleAreaCalculator>(3)),
                                          AimRules{.DamageCenterInAimArea = true});
    }
};

}   // namespace

namespace cards {
Ref<AbilityController> Grenade(const AbilityServices& services) { return New<GrenadeAbilityController>(services); }
}   // namespace cards

}   // namespace battle
