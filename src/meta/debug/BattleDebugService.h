#pragma once
#include <optional>

#include "base/Container.h"
#include "base/tasks/Frames.h"
#include "engine/diagnostics/DebugOptions.h"
#include "meta/Fwd.h"
#include "rules/map/TilePosition.h"

namespace battle {
class BattleGameplay;
class EnemyController;
class EnemyLifecycleController;
class HeroPresenter;
class ITileMap;
}   // namespace battle

namespace meta {

class IDebugService;

/// Plays an effect on all enemies of a battle, again and again, turns them and makes them walk. Gives the hero what the
/// battle's switches say. Gives the battle up. One for each battle.
class BattleDebugService final : public virtual Object {
public:
    BattleDebugService(engine::DebugOptions& options, IDebugService& debugService,
                       battle::EnemyLifecycleController& enemies, battle::HeroPresenter& hero,
                       battle::ITileMap& tileMap, Frames& frames, Lazy<battle::BattleGameplay> gameplay);

    void StartAnimation();   // whichever the developer has chosen
    void StopAnimation();    // and puts everybody back
    void Turn(battle::GridPoint direction);
    void MakeStep(battle::GridPoint direction);

private:
    using Enemy = Ref<battle::EnemyController>;
    CancellationToken Restart();
    Task<> StartEffect(Enemy enemy, CancellationToken ct);
    Task<> Loop(std::function<Task<>()> play, CancellationToken ct);
    Task<> Walk(Enemy enemy, battle::TileMapRectTransform to, CancellationToken ct);
    Task<> StartPatrol(Enemy enemy, CancellationToken ct);
    Task<> MakeStep(Enemy enemy, battle::GridPoint shift, CancellationToken ct);
    void ResetEffects(battle::EnemyController& enemy);

    IDebugService& _debugService;
    battle::EnemyLifecycleController& _enemies;
    battle::ITileMap& _tileMap;
    Frames& _frames;
    std::optional<CancellationSource> _test;   // the one that runs
    Subscription _rows;
};

}   // namespace meta
