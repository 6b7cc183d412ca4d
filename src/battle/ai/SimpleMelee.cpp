// Kinds that need nothing but their shapes.
#include "battle/ai/EnemyAIFactory.h"
#include "battle/ai/MeleeAIController.h"

namespace battle::EnemyAIs {

namespace {

// The xor flips the unit's own tile, so a cross that contains it loses its middle and keeps the
// four arms.
Ref<IAreaCalculator> Arms(int length) {
    return New<XorAreaCalculator>(New<CrossAreaCalculator>(length), AreaCalculator::SingleTile());
}

}   // namespace

Ref<IAIController> SkeletonWarrior(Ref<IEnemyModel> model) {
    return New<MeleeAIController>(std::move(model), MeleeShapes{Arms(1), AffectedAreaCalculator::TargetSingleTile()});
}

// The line of damage is as long as the arms, 2, so change both together. The third value names the
// effect that MakeAttack plays; a kind that leaves it empty plays none.
Ref<IAIController> SkeletonBerserk(Ref<IEnemyModel> model) {
    return New<MeleeAIController>(std::move(model),
                                  MeleeShapes{Arms(2), New<LineAffectedAreaCalculator>(2, 1), "attack"});
}

Ref<IAIController> GhoulMiner(Ref<IEnemyModel> model) {
    return New<MeleeAIController>(
        std::move(model), MeleeShapes{New<CircleAreaCalculator>(3), AffectedAreaCalculator::TargetSingleTile()});
}

// Reach and line of damage share the length 10 here too.
Ref<IAIController> RottingGhoul(Ref<IEnemyModel> model) {
    return New<MeleeAIController>(
        std::move(model), MeleeShapes{New<CrossAreaCalculator>(10), New<LineAffectedAreaCalculator>(10, 1), "attack"});
}

}   // namespace battle::EnemyAIs
