#pragma once
#include "rules/EnemyType.h"
#include "rules/ai/EnemyFactory.h"
#include "rules/run/BattleRun.h"

namespace battle {

/// How hard this battle's enemies hit: what a plain skeleton warrior of its level deals.
class LevelBalanceService final : public virtual Object {
public:
    LevelBalanceService(EnemyFactory& enemies, const BattleModel& battle) : _enemies(enemies), _battle(battle) {}

    int GetLevelDamage() const {
        return _enemies.CreateDefaultModel(EnemyType::SkeletonWarrior, _battle.DefaultEnemyLevel)->AttackDamage();
    }

private:
    EnemyFactory& _enemies;
    const BattleModel& _battle;
};

}   // namespace battle
