/*
 * Shoots a fireball at the aimed tile and damages the area around it. The steps follow each other:
 * cast, flight, then fire and damage together.
 */
#include <glm/gtc/constants.hpp>

#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

/// Burns everybody around any tile of the map, the hero too.
class FireBallAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        const TilePosition target = AimedTile(useInfo.TargetArea);
        {
            // The block ends the cast effect at the cast moment, before the ball flies.
            const ScopedDispose cast(View().PlayEffectAsync("fire_cast", {}));
            co_await UntilCast(View().AttackCast2Animation(), ct);
        }
        co_await View().ShootFireballAsync(TileMap()[target].StayPoint());
        marks.Hide();
        // Minus 90 degrees about the X axis turns +Z into +Y, so an effect that points along Z
        // stands upright.
        const WorldRotation upwards = glm::angleAxis(-glm::half_pi<float>(), WorldPoint(1, 0, 0));
        const auto fire = View().SpawnEffectAsync("fire_ball", TileMapRectTransform(target), upwards, ct);
        const ScopedDispose gone(fire);
        // The fire is disposed only after both its showing and the hits are over.
        co_await WhenAll(fire->ShowingEnds(), HitAll(useInfo, ct));
    }

protected:
    // Aiming is free over the map; the circle of 3 is laid around the chosen tile, not around the
    // hero.
    Ref<AbilityAreaCalculator> Aim() const override {
        return New<AbilityAreaCalculator>(AreaCalculator::AllMap(),
                                          New<AroundTargetAffectedAreaCalculator>(New<CircleAreaCalculator>(3)),
                                          AimRules{.DamageCenterInAimArea = true});
    }
};

}   // namespace

namespace cards {
Ref<AbilityController> FireBall(const AbilityServices& services) { return New<FireBallAbilityController>(services); }
}   // namespace cards

}   // namespace battle
