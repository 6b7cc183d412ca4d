/*
 * Places a mine obstacle on a tile of the cross next to the hero. Use hides the marks, creates the
 * obstacle and then plays the effect over it.
 */
#include "rules/abilities/cards/Card.h"
#include "rules/hazards/Obstacles.h"

namespace battle {

namespace {

/// Lays a mine beside the hero. It belongs to nobody, so it spares nobody.
class MineAbilityController final : public AbilityController {
public:
    using AbilityController::AbilityController;

    Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) override {
        DamageMarks marks = BeginAttack(useInfo, ct);
        const TilePosition target = AimedTile(useInfo.TargetArea);
        co_await View().ThrowAnimation();
        marks.Hide();
        // The damage is worked out now and handed over with the mine. The mine is spawned before
        // the effect is awaited, so it is already there while the effect plays.
        Services().Obstacles.SpawnObstacle({.ObstacleType = ObstacleType::Mine, .TilePosition = target}, Damage());
        co_await PlayOnce(View().SpawnEffectAsync("mine_spawn_effect", TileMapRectTransform(target), {}, ct));
    }

protected:
    // The cross of 1 limits the choice to the adjacent tiles.
    Ref<AbilityAreaCalculator> Aim() const override {
        return New<AbilityAreaCalculator>(
            New<IgnoreObstaclesAreaCalculator>(New<XorCrossAreaCalculator>(1), true, true),
            AffectedAreaCalculator::TargetSingleTile());
    }
};

}   // namespace

namespace cards {
Ref<AbilityController> Mine(const AbilityServices& services) { return New<MineAbilityController>(services); }
}   // namespace cards

}   // namespace battle
