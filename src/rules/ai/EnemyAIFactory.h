#pragma once
#include "base/Random.h"
#include "rules/enemies/IAIController.h"

namespace battle {

namespace EnemyAIFactory {
/// A new mind for a unit of the model's kind. Raises `std::invalid_argument` for a kind that has none.
Ref<IAIController> CreateAI(const Ref<IEnemyModel>& model, Random& random);
}   // namespace EnemyAIFactory

/// The minds. A new one needs a line here and one in EnemyAIFactory.cpp.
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
Ref<IAIController> SkeletonPriest(Ref<IEnemyModel> model, Random& random);
Ref<IAIController> SkeletonWizard(Ref<IEnemyModel> model);
Ref<IAIController> UndeadKing(Ref<IEnemyModel> model);
Ref<IAIController> GhoulFighter(Ref<IEnemyModel> model);
Ref<IAIController> GhoulWarden(Ref<IEnemyModel> model);
Ref<IAIController> MineLord(Ref<IEnemyModel> model);
Ref<IAIController> ZombieMurderer(Ref<IEnemyModel> model);
Ref<IAIController> DemonImp(Ref<IEnemyModel> model);
Ref<IAIController> DemonLord(Ref<IEnemyModel> model);
Ref<IAIController> DemonGrunt(Ref<IEnemyModel> model);
Ref<IAIController> DemonBomb(Ref<IEnemyModel> model);
Ref<IAIController> DemonFatty(Ref<IEnemyModel> model);
}   // namespace EnemyAIs

}   // namespace battle
