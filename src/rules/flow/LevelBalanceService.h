#pragma once
#include "rules/BattleRun.h"
#include "rules/enemies/EnemyType.h"
#include "rules/enemies/IEnemyModel.h"

namespace battle {

/// How hard this battle's enemies hit: what a plain skeleton warrior of its level deals.
class LevelBalanceService final : public virtual Object {
public:
    LevelBalanceService(IEnemyModelCreator& enemyModelCreator, const BattleModel& battle)
        : _enemyModelCreator(enemyModelCreator), _battle(battle) {}

    int GetLevelDamage() const {
        return _enemyModelCreator.CreateDefaultModel(EnemyType::SkeletonWarrior, _battle.DefaultEnemyLevel)
            ->AttackDamage();
    }

private:
    IEnemyModelCreator& _enemyModelCreator;
    const BattleModel& _battle;
};

}   // namespace battle
