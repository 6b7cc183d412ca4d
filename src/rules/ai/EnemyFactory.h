#pragma once
#include "base/Container.h"
#include "base/Random.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemySpawner.h"

namespace battle {

/// Makes units from their rows. The roster owns, places and ends them.
class EnemyFactory final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    /// Spawner and observer are the roster, which itself needs the factory.
    EnemyFactory(IEnemyBalanceService& balance, IBattleScene& scene, ITileMap& tileMap, ITimeModel& battleTime,
                 Frames& frames, Random& random, Lazy<IEnemySpawner> spawner, Lazy<IEnemyObserver> observer);

    /// Raises for a kind without a row or without an AI.
    Ref<EnemyController> CreateEnemy(const SpawnInfo& spawnInfo, std::span<const Ref<IStatus>> dungeonStatuses,
                                     const std::optional<EnemyDefOverride>& defOverride = {});
    /// A unit's numbers as its kind has them at that level.
    Ref<IEnemyModel> CreateDefaultModel(EnemyType type, int level);

private:
    IEnemyBalanceService& _balance;
    IBattleScene& _scene;
    ITileMap& _tileMap;
    ITimeModel& _battleTime;
    Frames& _frames;
    Random& _random;
    Lazy<IEnemySpawner> _spawner;
    Lazy<IEnemyObserver> _observer;
};

}   // namespace battle
