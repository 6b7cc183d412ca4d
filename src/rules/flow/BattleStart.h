#pragma once
#include <stdexcept>
#include <vector>

#include "base/Random.h"
#include "rules/input/PlayerInput.h"
#include "rules/run/BattleRun.h"

namespace battle {

class ResurrectJob;

namespace LevelBuilderUtils {
/// One of them, each equally likely.
template <class T>
const T& GetRandom(Random& random, const std::vector<T>& items) {
    if (items.empty()) throw std::out_of_range("There is nothing to choose from; the list needs at least one entry");
    return items[static_cast<std::size_t>(random.Below(static_cast<int>(items.size())))];
}
}   // namespace LevelBuilderUtils

/// Puts everything of the level template in its place.
class LevelBuilder final : public virtual Object {
public:
    LevelBuilder(BattleModel& battle, EnemyLifecycleController& enemies, IObstaclesLifecycleController& obstacles,
                 HeroPresenter& hero, Random& random, CancellationToken battleToken)
        : _battle(battle),
          _enemies(enemies),
          _obstacles(obstacles),
          _hero(hero),
          _random(random),
          _ct(std::move(battleToken)) {}
    /// Without effects when the hero comes in dead.
    Task<> Build(bool resurrect);

private:
    BattleModel& _battle;
    EnemyLifecycleController& _enemies;
    IObstaclesLifecycleController& _obstacles;
    HeroPresenter& _hero;
    Random& _random;
    CancellationToken _ct;
};

/// From the empty map to the first turn of the hero.
class BattleStart final : public virtual Object {
public:
    BattleStart(BattleModel& battle, LevelBuilder& levelBuilder, ResurrectJob& resurrectJob,
                IBossNotification& bossNotification, PlayerInputController& playerInputController,
                PlayerInput& playerInput, ITutorialController& tutorial, IBattleScene& scene)
        : _battle(battle),
          _levelBuilder(levelBuilder),
          _resurrectJob(resurrectJob),
          _bossNotification(bossNotification),
          _playerInputController(playerInputController),
          _sync(playerInput),
          _tutorial(tutorial),
          _scene(scene) {}
    /// False when the hero came in dead and stays so: no turn begins.
    Task<bool> StartAsync();

private:
    Task<> StartBattleAsync();

    BattleModel& _battle;
    LevelBuilder& _levelBuilder;
    ResurrectJob& _resurrectJob;
    IBossNotification& _bossNotification;
    PlayerInputController& _playerInputController;
    PlayerInputSyncToken _sync;
    ITutorialController& _tutorial;
    IBattleScene& _scene;
};

}   // namespace battle
