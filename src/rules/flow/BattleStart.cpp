/*
 * Fills the map and leads the battle up to the hero's first turn. StartAsync builds the level,
 * stops with false if a needed resurrection fails, and otherwise runs the notices, the level's
 * start and the tutorial, one awaited after the other.
 */
#include "rules/flow/BattleStart.h"

#include "rules/flow/BattleEnd.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/input/PlayerInputController.h"
#include "rules/turns/ITutorialController.h"
#include "rules/turns/PlayStep.h"

namespace battle {

Task<> LevelBuilder::Build(bool resurrect) {
    const LevelTemplate& level = _battle.Level;
    _obstacles.SpawnObstacles(level.ObstaclesSpawns);
    // Drawn before anything is spawned, because both waves of enemies get this tile as the
    // position to look at.
    const TilePosition heroTile = LevelBuilderUtils::GetRandom(_random, level.HeroSpawns);
    co_await _enemies.SpawnEnemies(level.SpecialObjectSpawns, heroTile, _ct, {});
    co_await _hero.SpawnHero(heroTile, _ct, !resurrect);
    const auto visual = resurrect ? std::nullopt : std::optional(_battle.Visual.SpawnVisualSettings);
    co_await _enemies.SpawnEnemies(level.SpawnInfos, heroTile, _ct, visual);
}

Task<bool> BattleStart::StartAsync() {
    _sync.SetCanInterrupt(false);   // until the first turn opens
    _scene.Music().Play();
    {
        // The inner block limits this guard to the building; it is gone before the resurrection
        // begins.
        const ScopedUse noDrags(_playerInputController.DragGate().Use());
        co_await _levelBuilder.Build(_battle.NeedResurrect);
    }
    // Without NeedResurrect the job is not even started, and the battle goes on.
    if (_battle.NeedResurrect && !co_await _resurrectJob.ResurrectAsync()) co_return false;
    co_await StartBattleAsync();
    co_return true;
}

Task<> BattleStart::StartBattleAsync() {
    co_await PlayStep([this] { return _bossNotification.TryShowBossNotification(false); }, {},
                      "the notices of the room");
    co_await _playerInputController.StartLevelBattle();
    co_await PlayStep([this] { return _tutorial.FirstPlayerTurnStartAsync(); }, {}, "the tutorial's first turn");
}

}   // namespace battle
