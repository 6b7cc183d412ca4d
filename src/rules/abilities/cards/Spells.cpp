/*
 * Holds four spells and the functions that create them. Fire wall and armageddon share the Blast
 * helper through inheritance and play it alongside the damage. Lightning shows its marks first and
 * then hits, and death roll only makes its sound.
 */
#include "rules/abilities/cards/Spells.h"

#include <glm/gtc/constants.hpp>

#include "base/tasks/Combine.h"
#include "rules/abilities/cards/Card.h"

namespace battle {

namespace {

// Strikes around a distant tile. It is left open for inheritance because armageddon builds on it.
class FireWallAbilityController : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        co_await View().AttackCast1Animation();
        marks.Hide();
        // Damage and blast start together, without waiting for the cast moment of the animation.
        co_await WhenAll(HitAll(useInfo, ct), Blast("fire_ball", AimedTile(useInfo.TargetArea), ct));
    }

protected:
    // The circle around the hero is cut out of the map, so he cannot aim there; the second circle
    // is laid around the aimed tile.
    Ref<AbilityAreaCalculator> Aim() const override {
        return New<AbilityAreaCalculator>(
            New<XorAreaCalculator>(AreaCalculator::AllMap(), New<CircleAreaCalculator>(1)),
            New<AroundTargetAffectedAreaCalculator>(New<CircleAreaCalculator>(1)));
    }

    // Not a coroutine: it passes on the task of PlayOnce, and ct can be moved because it is not
    // needed afterwards. The rotation turns +Z into +Y, so the effect stands upright.
    Task<> Blast(std::string_view effectId, TilePosition tile, CancellationToken ct) const {
        const WorldRotation upwards = glm::angleAxis(-glm::half_pi<float>(), WorldPoint(1, 0, 0));
        return PlayOnce(View().SpawnEffectAsync(effectId, TileMapRectTransform(tile), upwards, std::move(ct)));
    }
};

// Takes only Blast from its base; how it is used and where it aims are its own.
class ArmageddonAbilityController final : public FireWallAbilityController {
public:
    using FireWallAbilityController::FireWallAbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        co_await View().AttackCast1Animation();
        marks.Hide();
        // The targets are turned to the hero before the first hit, not one by one as they are
        // struck.
        for (const auto& target : useInfo.Damageables()) TurnToHero(*target);
        co_await WhenAll(HitAll(useInfo, ct), Blast("armageddon", AimedTile(useInfo.TargetArea), ct));
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override { return AbilityCalculator::AllMap(); }
};

// Aims along a cross of 2 and damages a circle of 3 around the chosen tile.
class LightningAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        {
            // The block takes the marks away before any damage is dealt.
            const DamageMarks marks(Services().Markers, useInfo.TargetArea);
            co_await View().AttackAnimation();
        }
        co_await HitAll(useInfo, ct);
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override {
        return New<AbilityAreaCalculator>(New<XorCrossAreaCalculator>(2),
                                          New<AroundTargetAffectedAreaCalculator>(New<CircleAreaCalculator>(3)),
                                          AimRules{.DamageCenterInAimArea = true});
    }
};

class DeathRollAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    // Nothing is awaited, so it hands back a finished task instead of being a coroutine.
    Task<> Use(AbilityUseInfo, CancellationToken ct) override {
        PlaySound(Stats().CastSound, ct);
        return Task<>::Done();
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override {
        return New<AbilityAreaCalculator>(New<DeathRollAreaCalculator>(), AffectedAreaCalculator::TargetSingleTile());
    }
};

}   // namespace

namespace cards {
// Each of these functions makes a new controller, so no state is shared between two calls.
Ref<AbilityController> FireWall(const AbilityServices& services) { return New<FireWallAbilityController>(services); }
Ref<AbilityController> Armageddon(const AbilityServices& services) {
    return New<ArmageddonAbilityController>(services);
}
Ref<AbilityController> Lightning(const AbilityServices& services) { return New<LightningAbilityController>(services); }
Ref<AbilityController> DeathRoll(const AbilityServices& services) { return New<DeathRollAbilityController>(services); }
}   // namespace cards

}   // namespace battle
