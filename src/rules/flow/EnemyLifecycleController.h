#pragma once
#include "rules/LevelEnd.h"
#include "rules/ai/EnemyFactory.h"
#include "rules/enemies/SummonMobStatusObserver.h"
#include "rules/turns/TurnController.h"

namespace battle {

class EnemyDeathTrigger final : public virtual IEnemyDeathTrigger {
public:
    Event<const EnemyDeath&>& DeathEvent() override { return _death; }

private:
    Event<const EnemyDeath&> _death;
};

/// The enemies of a battle and their turn: one after the other acts, row by row as they were placed; who came later
/// acts last. The roster owns the units, from their making to their death or its own disposal.
class EnemyLifecycleController final : public virtual IEnemySpawner, public virtual IEnemyObserver {
public:
    static constexpr bool kIsRegistered = true;

    EnemyLifecycleController(EnemyFactory& factory, TurnController& turns, ITileMap& tileMap, IBattleScene& scene,
                             Frames& frames, Random& random, BattleModel& battle, ILevelRewardService& rewards,
                             IBattleProgressReceiver& progress, ITutorialController& tutorial,
                             IBattleDebugSwitches& debug, EnemyDeathTrigger& deaths,
                             Lazy<ILevelCompleteHandler> levelComplete, CancellationToken gameToken);

    /// In the order in which they act. A copy: enemies come and go while it is walked. Includes barrels, bombs and
    /// walls.
    std::vector<Ref<EnemyController>> Enemies() const { return _enemies; }
    std::vector<Ref<EnemyController>> DefaultEnemy() const;   // those that have to be beaten
    std::vector<Ref<EnemyController>> SpecialEnemy() const;   // the others
    int AllEnemiesLeft() const noexcept { return static_cast<int>(_enemies.size()); }
    /// No enemy is left that has to be beaten, and no barrel is just exploding.
    bool EnemiesAreDead() const;
    const CancellationToken& GameToken() const noexcept { return _gameToken; }   // cancelled when the battle ends

    Task<Ref<EnemyController>> SpawnEnemy(SpawnInfo spawnInfo, TilePosition lookPosition, CancellationToken ct,
                                          Options options) override;
    /// Places all and puts them into acting order. With `visual`, each appears after a delay of its own, with its
    /// effect.
    Task<> SpawnEnemies(std::vector<SpawnInfo> spawns, TilePosition lookPosition, CancellationToken ct,
                        std::optional<SpawnVisualSettings> visual);
    /// Cuts the running enemy turn short; it is not ended then. Harmless when none runs.
    void TryStopTurnActions();
    /// After a lost battle the enemies celebrate.
    Task<> CompleteBattle(LevelResult result, CancellationToken ct, bool cycleEnemiesAnimation);
    Task<> KillAll(CancellationToken ct, bool checkLevelComplete);   // tutorials and debug tools

    Task<> EnemyDeath(Ref<EnemyController> enemy, bool selfDeath, TilePosition position) override;
    Task<> AimAsync(TilePosition position) override;
    bool ResurrectEnemies() const override;

    void Dispose();

private:
    Task<> TakeTurn();
    static Task<> AfterTurn(Ref<EnemyController> enemy, CancellationToken ct);
    Task<> Summon(CancellationToken ct);
    Task<> Delay(float seconds, CancellationToken ct);
    Task<Ref<EnemyController>> SpawnLater(SpawnInfo spawnInfo, TilePosition lookPosition, CancellationToken ct,
                                          SpawnVisualSettings visual);
    Task<> Appear(Ref<EnemyController> enemy, TilePosition tile, TilePosition lookPosition, CancellationToken ct,
                  Options options);
    void DespawnEnemy(const EnemyController& enemy);
    std::vector<Ref<IStatus>> DungeonStatuses() const;
    TilePosition HeroPosition() const;

    EnemyFactory& _factory;
    Turn& _turn;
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
    Lazy<ILevelCompleteHandler> _levelComplete;
    CancellationToken _gameToken;

    std::vector<Ref<EnemyController>> _enemies;   // in acting order
    Ref<SummonMobStatusObserver> _summons;
    std::optional<CancellationSource> _turnSource;   // while the enemies act
    Subscription _startOfTurn;
};

}   // namespace battle
