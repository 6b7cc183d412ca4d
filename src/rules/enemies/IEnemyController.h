#pragma once
#include <optional>

#include "rules/BattleRun.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/map/Health.h"
#include "rules/map/ITileMapObject.h"
#include "rules/statuses/Status.h"
#include "rules/view/IEnemyView.h"

namespace battle {

/// What an enemy hits with: the model's damage, changed by the modificators that statuses put on it.
class IAttackDamageCalculator : public virtual IDamageModificatorContainer {
public:
    virtual const ReactiveProperty<int>& Damage() const = 0;
};

/// Makes new enemies in the running battle; they act from the next enemy turn on.
class IEnemySpawner : public virtual Object {
public:
    struct Options {
        std::optional<EnemyDefOverride> DefOverride;
        bool LookAt = true;
        bool PlayEffect = false;
        float DelayBetweenEffectAndAnimation = 0;   // seconds
    };
    /// None when it died on what lay on its tiles. A taken place raises, and leaves no unit behind.
    virtual Task<Ref<IEnemyController>> SpawnEnemy(SpawnInfo spawnInfo, TilePosition lookPosition, CancellationToken ct,
                                                   Options options) = 0;
};

/// An enemy, or something that can be destroyed like one. It may die in any action, its own included: ask `IsDead` (an
/// AI calls `ThrowIfDead`) after each wait. A dead unit answers its last numbers and does nothing.
class IEnemyController : public virtual ITileMapMovable,
                         public virtual IDamageable,
                         public virtual IStatusable,
                         public virtual IPresentableEnemy {
public:
    static constexpr float EnemySpeed = 6.0f;

    virtual IEnemyView& EnemyView() const = 0;   // also plays its effects and marks its danger tiles

    // The turn
    virtual Task<> TakeATurn(CancellationToken ct) = 0;   // statuses, points and action
    virtual Task<> MakeTurn(CancellationToken ct) = 0;    // points and action only: the mockery card calls it
    virtual Task<> AfterTurn(CancellationToken ct) = 0;   // after all enemies have acted
    virtual ActionPointsService& MovementPoints() = 0;
    virtual ActionPointsService& AttackPoints() = 0;

    // For its AI
    /// With the walking animation. True when something stopped it. Raises EnemyDeadException when it died on the way.
    virtual Task<bool> TryMoveAsync(Path path, CancellationToken ct) = 0;
    virtual void SetIgnoreMovementPoints(bool ignore) = 0;   // walks as far as the path goes, for nothing
    virtual Task<> AimAsync(TilePosition tile) = 0;          // tells the tutorial
    virtual IEnemySpawner& Spawner() const = 0;
    virtual IBattleSounds& Sounds() const = 0;
    virtual Task<> DelayAsync(float seconds, CancellationToken ct) const = 0;   // game time
    virtual Task<> SelfDeathAsync(CancellationToken ct) = 0;                    // gives no reward

    /// The health it would be left with, shown until the handle is disposed.
    virtual Ref<IEffectHandler> ShowPossibleDamage(const DamageInfo& damage, CancellationToken ct) = 0;
};

/// The mind of one unit. Between `Initialize` and `Deinitialize` it drives that unit.
class IAIController : public virtual ITurnable {
public:
    virtual void Initialize(ITileMap& tileMap, IEnemyController& controller) = 0;
    virtual void Deinitialize() = 0;
    virtual Task<> AfterTurn(CancellationToken) { return Task<>::Done(); }

    // Around a hit and around the death of the unit
    virtual Task<> BeforeDamageAsync(CancellationToken) { return Task<>::Done(); }
    virtual Task<> AfterDamageAsync(CancellationToken) { return Task<>::Done(); }
    virtual Task<> BeforeDeathAsync(CancellationToken) { return Task<>::Done(); }
    /// The unit has left its tiles, which are given here.
    virtual Task<> AfterDeathAsync(CancellationToken, TileRange) { return Task<>::Done(); }
};

/// Told by the units of the roster.
class IEnemyObserver : public virtual Object {
public:
    /// `position` is the first tile it stood on. Afterwards the unit is disposed.
    virtual Task<> EnemyDeath(Ref<IEnemyController> enemy, bool selfDeath, TilePosition position) = 0;
    virtual Task<> AimAsync(TilePosition position) = 0;
    virtual bool ResurrectEnemies() const = 0;   // a debug switch
};

struct EnemyDeath {
    EnemyType Type{};
    bool SelfDeath = false;
    bool IsLast = false;   // nothing else is left in the roster, barrels and walls included
};

/// Raised for each death, before the unit leaves the roster.
class IEnemyDeathTrigger : public virtual Object {
public:
    virtual Event<const EnemyDeath&>& DeathEvent() = 0;
};

/// The enemies of a battle, in the order in which they act.
class IEnemyRoster : public virtual IEnemySpawner {
public:
    /// A copy: enemies come and go while it is walked. Includes barrels, bombs and walls.
    virtual std::vector<Ref<IEnemyController>> Enemies() const = 0;
    virtual int AllEnemiesLeft() const = 0;
    /// No enemy is left that has to be beaten, and no barrel is just exploding.
    virtual bool EnemiesAreDead() const = 0;

    /// Places all and puts them into acting order. With `visual`, each appears after a delay of its own, with its
    /// effect.
    virtual Task<> SpawnEnemies(std::vector<SpawnInfo> spawns, TilePosition lookPosition, CancellationToken ct,
                                std::optional<SpawnVisualSettings> visual) = 0;
    /// Cuts the running enemy turn short; it is not ended then. Harmless when none runs.
    virtual void TryStopTurnActions() = 0;
    /// After a lost battle the enemies celebrate.
    virtual Task<> CompleteBattle(LevelResult result, CancellationToken ct, bool cycleEnemiesAnimation) = 0;
    virtual Task<> KillAll(CancellationToken ct, bool checkLevelComplete) = 0;   // tutorials and debug tools
};

}   // namespace battle
