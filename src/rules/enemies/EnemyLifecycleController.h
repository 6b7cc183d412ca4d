/*
 * Keeps a battle's enemies in one list that is both their ownership and their acting order. The
 * rest of the battle spawns, lists and stops them through IEnemyRoster, while the units report
 * deaths and aiming back through IEnemyObserver. Deaths are announced on a trigger object that is
 * handed in, so a listener needs the trigger and not the roster. Summoning is left to an observer
 * that counts the turns between two mobs.
 */
#pragma once
#include "rules/ITurn.h"
#include "rules/LevelEnd.h"
#include "rules/enemies/EnemyFactory.h"
#include "rules/enemies/SummonMobStatusObserver.h"

namespace battle {

class EnemyDeathTrigger final : public virtual IEnemyDeathTrigger {
public:
    Event<const EnemyDeath&>& DeathEvent() override { return _death; }

private:
    Event<const EnemyDeath&> _death;
};

/// The enemies of a battle and their turn: one after the other acts, row by row as they were placed; who came later
/// acts last. The roster owns the units, from their making to their death or its own disposal.
class EnemyLifecycleController final : public virtual IEnemyRoster, public virtual IEnemyObserver {
public:
    EnemyLifecycleController(EnemyFactory& factory, ITurnController& turns, ITileMap& tileMap, IBattleScene& scene,
                             Frames& frames, Random& random, BattleModel& battle, ILevelRewardService& rewards,
                             IBattleProgressReceiver& progress, ITutorialController& tutorial,
                             IBattleDebugSwitches& debug, EnemyDeathTrigger& deaths,
                             Lazy<ILevelCompleteHandler> levelComplete, CancellationToken gameToken);

    // Each entry is converted to its interface type in a new list, so a caller that waits between
    // two units can still hold one that has died and left the roster since.
    std::vector<Ref<IEnemyController>> Enemies() const override { return {_enemies.begin(), _enemies.end()}; }
    // Counts barrels, bombs and walls too: with one wall standing this is 1, although
    // EnemiesAreDead may be true.
    int AllEnemiesLeft() const override { return static_cast<int>(_enemies.size()); }
    bool EnemiesAreDead() const override;

    Task<Ref<IEnemyController>> SpawnEnemy(SpawnInfo spawnInfo, TilePosition lookPosition, CancellationToken ct,
                                           Options options) override;
    Task<> SpawnEnemies(std::vector<SpawnInfo> spawns, TilePosition lookPosition, CancellationToken ct,
                        std::optional<SpawnVisualSettings> visual) override;
    void TryStopTurnActions() override;
    Task<> CompleteBattle(LevelResult result, CancellationToken ct, bool cycleEnemiesAnimation) override;
    Task<> KillAll(CancellationToken ct, bool checkLevelComplete) override;

    // Inside this class the name means the method and hides the struct, which has to be written
    // battle::EnemyDeath here.
    Task<> EnemyDeath(Ref<IEnemyController> enemy, bool selfDeath, TilePosition position) override;
    Task<> AimAsync(TilePosition position) override;
    bool ResurrectEnemies() const override;

    void Dispose();

private:
    Task<> TakeTurn();
    Task<> Summon(CancellationToken ct);
    Task<> Delay(float seconds, CancellationToken ct);
    Task<Ref<IEnemyController>> SpawnLater(SpawnInfo spawnInfo, TilePosition lookPosition, CancellationToken ct,
                                           SpawnVisualSettings visual);
    Task<> Appear(Ref<EnemyController> enemy, TilePosition tile, TilePosition lookPosition, CancellationToken ct,
                  Options options);
    void DespawnEnemy(const IEnemyController& enemy);
    std::vector<Ref<IStatus>> DungeonStatuses() const;
    TilePosition HeroPosition() const;

    EnemyFactory& _factory;
    ITurn& _turn;
    ITileMap& _tileMap;
    IBattleScene& _scene;
    Frames& _frames;
    Random& _random;
    BattleModel& _battle;
    ILevelRewardService& _rewards;
    IBattleProgressReceiver& _progress;
    ITutorialController& _tutorial;
    IBattleDebugSwitches& _debug;
    EnemyDeathTrigger& _deaths;
    // Lazy because the handler that completes a level is itself built with a reference to this
    // roster; needing it in the constructor would close the circle.
    Lazy<ILevelCompleteHandler> _levelComplete;
    CancellationToken _gameToken;

    std::vector<Ref<EnemyController>> _enemies;   // in acting order
    // Holds the count of turns since the last mob, so the same object has to last from turn to
    // turn; a new one begins at 0.
    Ref<SummonMobStatusObserver> _summons;
    std::optional<CancellationSource> _turnSource;   // while the enemies act
    Subscription _startOfTurn;
};

}   // namespace battle
