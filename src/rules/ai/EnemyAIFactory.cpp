/*
 * Turns the kind of a unit into its mind. CreateAI reads the type from the model and hands that
 * model to the matching function in EnemyAIs, which builds the controller. Kinds that behave alike
 * share a function, so what sets them apart has to come from the model.
 */
#include "rules/ai/EnemyAIFactory.h"

#include <stdexcept>

#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/enemies/IEnemyModel.h"

namespace battle {

// `random` goes only to the priest; the other minds are made from the model alone.
Ref<IAIController> EnemyAIFactory::CreateAI(const Ref<IEnemyModel>& model, Random& random) {
    using namespace EnemyAIs;
    // There is no `default` on purpose of the check it allows: a compiler that warns about
    // unhandled enumerators can then point at a new kind that has no case.
    switch (model->Type()) {
        case EnemyType::SkeletonWarrior:
        case EnemyType::TutorialMelee:
            return SkeletonWarrior(model);
        case EnemyType::SkeletonArcher:
        case EnemyType::TutorialRange:
        // Shares the mind of the plain archer.
        case EnemyType::SkeletonArcherFire:
            return SkeletonArcher(model);
        case EnemyType::SkeletonBerserk:
            return SkeletonBerserk(model);
        case EnemyType::GhoulMiner:
            return GhoulMiner(model);
        case EnemyType::RottingGhoul:
            return RottingGhoul(model);
        case EnemyType::Chest:
            return Chest(model);
        case EnemyType::Barrel:
            return Barrel(model);
        case EnemyType::Bomb:
            return Bomb(model);
        case EnemyType::Wall:
            return Wall(model);
        case EnemyType::SkeletonPriest:
            return SkeletonPriest(model, random);
        case EnemyType::SkeletonWizard:
            return SkeletonWizard(model);
        case EnemyType::UndeadKing:
            return UndeadKing(model);
        case EnemyType::GhoulFighter:
            return GhoulFighter(model);
        case EnemyType::GhoulWarden:
            return GhoulWarden(model);
        case EnemyType::MineLord:
            return MineLord(model);
        case EnemyType::ZombieMurderer:
            return ZombieMurderer(model);
        case EnemyType::DemonImp:
            return DemonImp(model);
        case EnemyType::DemonLord:
            return DemonLord(model);
        case EnemyType::DemonGrunt:
            return DemonGrunt(model);
        case EnemyType::DemonBomb:
            return DemonBomb(model);
        case EnemyType::DemonFatty:
        case EnemyType::DemonFattyBoss:
            return DemonFatty(model);
    }
    // Reached by a kind without a case and by a number outside the enum. Raising here stops
    // EnemyFactory::CreateEnemy before it makes a controller without a mind.
    throw std::invalid_argument("There is no AI controller for " + EnumText(model->Type()));
}

}   // namespace battle
