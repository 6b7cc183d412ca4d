#pragma once
// What units ask of the roster that owns them.
#include <optional>

#include "base/Event.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/run/BattleRun.h"

namespace battle {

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
    virtual Task<Ref<EnemyController>> SpawnEnemy(SpawnInfo spawnInfo, TilePosition lookPosition, CancellationToken ct,
                                                  Options options) = 0;
};

/// Told by the units of the roster.
class IEnemyObserver : public virtual Object {
public:
    /// `position` is the first tile it stood on. Afterwards the unit is disposed.
    virtual Task<> EnemyDeath(Ref<EnemyController> enemy, bool selfDeath, TilePosition position) = 0;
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

}   // namespace battle
