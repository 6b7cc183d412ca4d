#pragma once
#include "base/Random.h"
#include "battle/enemies/IEnemyController.h"

namespace battle {

namespace EnemyAIFactory {
/// A new mind for a unit of the model's kind. Raises `std::invalid_argument` for a kind that has none.
Ref<IAIController> CreateAI(const Ref<IEnemyModel>& model, Random& random);
}   // namespace EnemyAIFactory

/// The minds, each in its own file. A new one needs a line here and one in the factory's table.
namespace EnemyAIs {
Ref<IAIController> SkeletonWarrior(Ref<IEnemyModel> model);
Ref<IAIController> SkeletonBerserk(Ref<IEnemyModel> model);
Ref<IAIController> GhoulMiner(Ref<IEnemyModel> model);
Ref<IAIController> RottingGhoul(Ref<IEnemyModel> model);
Ref<IAIController> SkeletonArcher(Ref<IEnemyModel> model);
Ref<IAIController> Wall(Ref<IEnemyModel> model);
Ref<IAIController> Barrel(Ref<IEnemyModel> model);
Ref<IAIController> Bomb(Ref<IEnemyModel> model);
Ref<IAIController> Chest(Ref<IEnemyModel> model);
}   // namespace EnemyAIs

}   // namespace battle
