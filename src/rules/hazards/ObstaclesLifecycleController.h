#pragma once
#include <vector>

#include "base/Container.h"
#include "base/Event.h"
#include "base/Random.h"
#include "rules/hazards/Obstacles.h"

namespace battle {

/// Makes the obstacles of a battle, keeps them in the order of spawning, and plays their turn.
class ObstaclesLifecycleController final : public virtual IObstaclesLifecycleController, public virtual IDisposable {
public:
    ObstaclesLifecycleController(IObstacleViewFactory& viewFactory, IObstacleBalanceService& balanceService,
                                 ITileMap& tileMap, TurnController& turns, CancellationToken gameToken,
                                 Lazy<ILevelCompleteHandler> levelCompleteHandler, Random& random);

    void SpawnObstacle(const ObstacleSpawnInfo& spawnInfo, std::optional<int> damage,
                       Ref<ITileMapObject> owner) override;
    void SpawnObstacles(std::span<const ObstacleSpawnInfo> spawns) override;
    void TryStopTurnActions() override;
    // For the mine, which ends itself
    void RemoveFromMap(ObstaclePresenter& presenter);   // it stays in the roster, still showing
    void Destroy(ObstaclePresenter& presenter);         // the end of it
    /// Gives all views back, last obstacle first. The map is left as it is.
    void Dispose() override;

private:
    Ref<ObstaclePresenter> CreateObstacle(const ObstacleSpawnInfo& spawnInfo, std::optional<int> damage,
                                          Ref<ITileMapObject> owner);
    void DestroyObstacle(ObstaclePresenter& presenter);
    Task<> TakeTurnAsync();

    IObstacleViewFactory& _viewFactory;
    IObstacleBalanceService& _balanceService;
    ITileMap& _tileMap;
    TurnController& _turns;
    CancellationToken _gameToken;
    Lazy<ILevelCompleteHandler> _levelCompleteHandler;
    Random& _random;
    std::vector<Ref<ObstaclePresenter>> _presenters;
    std::optional<CancellationSource> _turnTokenSource;   // while an obstacle turn runs
    Subscription _turnStart;
};

}   // namespace battle
