#pragma once
#include <functional>

#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemySpawner.h"
#include "rules/records/Units.h"

namespace battle {

/// Lets a `SummonMobStatus` bring a new enemy every so many turns. Does nothing when `statuses` hold none.
class SummonMobStatusObserver final : public virtual Object {
public:
    /// Only the first such status counts. `spawnPosition` may raise `NotFoundPositionException`.
    SummonMobStatusObserver(std::span<const Ref<IStatus>> statuses, std::function<int()> mobLevel,
                            std::function<TilePosition()> spawnPosition, std::function<TilePosition()> lookPosition,
                            bool playEffect);

    bool IsActive() const noexcept { return bool(_status); }
    const SummonMobStatus& Status() const noexcept { return *_status; }   // only while active

    /// Call it once per turn. None when it is not the time, or when there is no place.
    Task<Ref<EnemyController>> TrySpawn(IEnemySpawner& spawner, CancellationToken ct);

private:
    Ref<SummonMobStatus> _status;   // shared with the run
    std::function<int()> _mobLevel;
    std::function<TilePosition()> _spawnPosition, _lookPosition;
    bool _playEffect;
    int _turns = 0;
};

}   // namespace battle
