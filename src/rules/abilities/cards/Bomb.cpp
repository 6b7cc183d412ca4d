/*
 * Throws a bomb that enters the battle as a summoned enemy. Use marks the aimed tile, starts the
 * effect there, lets the flight time pass and then has the enemy spawner create the bomb from the
 * card's numbers. Aim decides which tiles can be chosen.
 */
#include "base/tasks/Frames.h"
#include "rules/EnemyType.h"
#include "rules/abilities/cards/Card.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemySpawner.h"
#include "rules/records/Attack.h"

namespace battle {

namespace {

/// Puts a bomb with the card's damage, health and countdown on a free tile nearby.
class BombAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        const TilePosition target = AimedTile(useInfo.TargetArea);
        co_await View().ThrowAnimation();
        marks.Hide();
        const auto effect =
            PlayOnce(View().SpawnEffectAsync("bomb_spawn_effect", TileMapRectTransform(target), {}, ct));
        // The effect is already running during this half second, so the bomb appears in the middle
        // of it.
        co_await Services().Frames.DelayAsync(kFlightSeconds, ct);

        EnemyDefOverride bomb{
            .Damage = Damage(), .Hp = Stats().AdditionValue, .AdditionSpellValue = Stats().AdditionValue1};
        // A hero with this status hands the same status object to the bomb; without it the list of
        // additional statuses stays empty.
        if (const Ref elementalist(User().GetStatus<ElementalistStatus>()); elementalist) {
            bomb.AdditionalStatuses.push_back(elementalist);
        }
        const auto spawning = Services().Enemies.SpawnEnemy(
            {.EnemyType = EnemyType::Bomb, .TilePosition = target, .CreationMethod = EnemyCreationMethod::Summoned},
            User().Transform().ToTile(), ct, {.DefOverride = bomb, .LookAt = false});
        // The card is over only when the bomb has been spawned and the effect has ended, whichever
        // takes longer.
        co_await spawning;
        co_await effect;
    }

protected:
    Ref<AbilityAreaCalculator> Aim() const override {
        // Xor keeps the tiles that lie in exactly one circle, so the inner one is cut out of the
        // outer.
        const auto square = New<XorAreaCalculator>(New<CircleAreaCalculator>(5), New<CircleAreaCalculator>(1));
        return New<AbilityAreaCalculator>(New<IgnoreObstaclesAreaCalculator>(square, true, false),
                                          AffectedAreaCalculator::TargetSingleTile());
    }

private:
    static constexpr float kFlightSeconds = 0.5f;
};

}   // namespace

namespace cards {
Ref<AbilityController> Bomb(const AbilityServices& services) { return New<BombAbilityController>(services); }
}   // namespace cards

}   // namespace battle
