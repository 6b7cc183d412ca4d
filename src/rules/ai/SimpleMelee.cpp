// Kinds that need nothing but their shapes.
#include "rules/ai/EnemyAIFactory.h"
#include "rules/ai/MeleeAIController.h"

namespace battle::EnemyAIs {

Ref<IAIController> SkeletonWarrior(Ref<IEnemyModel> model) {
    return New<MeleeAIController>(std::move(model), MeleeShapes::Neighbour(EffectAttribute::Physic));
}

Ref<IAIController> SkeletonBerserk(Ref<IEnemyModel> model) {
    // Xor drops what both areas share, here the unit's own tile in the middle of the cross.
    const auto arms = New<XorAreaCalculator>(New<CrossAreaCalculator>(2), AreaCalculator::SingleTile());
    // Reach and line both take 2, so change them together. The attribute stays at its default,
    // Physic.
    return New<MeleeAIController>(std::move(model), MeleeShapes{arms, New<LineAffectedAreaCalculator>(2, 1), "attack"});
}

Ref<IAIController> GhoulMiner(Ref<IEnemyModel> model) {
    // Names no effect, so MakeAttack plays none.
    return New<MeleeAIController>(
        std::move(model), MeleeShapes{New<CircleAreaCalculator>(3), AffectedAreaCalculator::TargetSingleTile()});
}

Ref<IAIController> RottingGhoul(Ref<IEnemyModel> model) {
    // As with the berserk, the 10 of the reach and the 10 of the line belong together.
    return New<MeleeAIController>(
        std::move(model), MeleeShapes{New<CrossAreaCalculator>(10), New<LineAffectedAreaCalculator>(10, 1), "attack"});
}

}   // namespace battle::EnemyAIs
