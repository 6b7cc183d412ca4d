/*
 * Counts turns for a summoning status and asks the spawner for a mob when enough have passed.
 * Place, level and look direction come from callbacks asked at that moment, so they fit the battle
 * as it is then.
 */
#include "rules/enemies/SummonMobStatusObserver.h"
#include "rules/records/Units.h"

#include "base/log/EngineLog.h"

namespace battle {

SummonMobStatusObserver::SummonMobStatusObserver(std::span<const Ref<IStatus>> statuses, std::function<int()> mobLevel,
                                                 std::function<TilePosition()> spawnPosition,
                                                 std::function<TilePosition()> lookPosition, bool playEffect)
    : _status(FirstStatus<SummonMobStatus>(statuses)),
      _mobLevel(std::move(mobLevel)),
      _spawnPosition(std::move(spawnPosition)),
      _lookPosition(std::move(lookPosition)),
      _playEffect(playEffect) {}

Task<Ref<EnemyController>> SummonMobStatusObserver::TrySpawn(IEnemySpawner& spawner, CancellationToken ct) {
    // The count moves only when there is a status. With NumberOfTurns 3, two calls give none and
    // the third summons; with 1 or less, each call does.
    if (!_status || ++_turns < _status->NumberOfTurns) co_return nullptr;
    // Reset before the attempt, so a failed one costs the full wait too: with 3, a crowded third
    // turn is followed by a new try on the sixth.
    _turns = 0;
    try {
        // Built inside the try block because asking for the position can already raise the
        // exception caught below.
        const SpawnInfo mob{.EnemyType = _status->EnemyType,
                            .TilePosition = _spawnPosition(),
                            .Level = _mobLevel(),
                            .CreationMethod = _status->CreationMethod};
        co_return co_await spawner.SpawnEnemy(mob, _lookPosition(), ct, {.PlayEffect = _playEffect});
    } catch (const NotFoundPositionException& crowded) {
        EngineLog::Warning(std::string("An enemy cannot be summoned: ") + crowded.what());
    }
    co_return nullptr;
}

}   // namespace battle
