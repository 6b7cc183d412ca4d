/*
 * Builds the obstacles of a battle, keeps them in a roster and plays their turn. Spawning goes
 * from table row to model, view, presenter and map, and only then into the roster. The start of
 * the obstacle turn launches TakeTurnAsync, which works through a copy of the roster under a token
 * of its own and ends the turn only if that token was not cancelled. A presenter leaves the roster
 * before its view goes back to the factory, so a later Destroy for it finds nothing to do.
 */
#include "rules/hazards/ObstaclesLifecycleController.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "base/log/EngineLog.h"
#include "rules/EnumText.h"
#include "rules/LevelEnd.h"
#include "rules/hazards/EntryHazards.h"
#include "rules/hazards/StrategicHazards.h"
#include "rules/turns/PlayStep.h"
#include "rules/turns/TurnController.h"

namespace battle {

ObstaclesLifecycleController::ObstaclesLifecycleController(IObstacleViewFactory& viewFactory,
                                                           IObstacleBalanceService& balanceService, ITileMap& tileMap,
                                                           TurnController& turns, CancellationToken gameToken,
                                                           Lazy<ILevelCompleteHandler> levelCompleteHandler,
                                                           Random& random)
    : _viewFactory(viewFactory),
      _balanceService(balanceService),
      _tileMap(tileMap),
      _turns(turns),
      _gameToken(std::move(gameToken)),
      _levelCompleteHandler(std::move(levelCompleteHandler)),
      _random(random),
      _turnStart(turns.ObstacleTurn().StartOfTurnEvent().Subscribe(
          [this](Turn&) { Forget(TakeTurnAsync(), "the obstacles' turn"); })) {}

Ref<ObstaclePresenter> ObstaclesLifecycleController::CreateObstacle(const ObstacleSpawnInfo& spawnInfo,
                                                                    std::optional<int> damage,
                                                                    Ref<ITileMapObject> owner) {
    // The table is asked before a view is fetched: an unknown type throws while there is nothing
    // to give back.
    ObstacleModel model(_balanceService.GetDef(spawnInfo.ObstacleType), spawnInfo.Level, damage);
    Ref<IObstacleView> view = _viewFactory.GetView(spawnInfo);
    switch (spawnInfo.ObstacleType) {
        case ObstacleType::Trap:
            return New<TrapEnvironmentPresenter>(_tileMap, std::move(model), std::move(view));
        case ObstacleType::Mine:
            // The mine alone gets the owner and this controller, because it spares the one and
            // removes itself through the other.
            return New<MineEnvironmentPresenter>(_tileMap, std::move(model), std::move(view), std::move(owner), *this);
        case ObstacleType::Ice:
            return New<IceEnvironmentPresenter>(_tileMap, std::move(model), std::move(view));
        case ObstacleType::LightningStella:
            return New<LightningStellaPresenter>(_tileMap, std::move(model), std::move(view));
        case ObstacleType::FireDragon:
            return New<FireDragonPresenter>(_tileMap, std::move(model), std::move(view), _random);
        default:
            return New<ObstaclePresenter>(_tileMap, std::move(model), std::move(view));
    }
}

void ObstaclesLifecycleController::DestroyObstacle(ObstaclePresenter& presenter) {
    presenter.Dispose();   // before its view goes back to the pool, from where it may serve another one
    _viewFactory.DestroyView(presenter.ObstacleView());
}

void ObstaclesLifecycleController::SpawnObstacle(const ObstacleSpawnInfo& spawnInfo, std::optional<int> damage,
                                                 Ref<ITileMapObject> owner) {
    // An occupied tile is logged here, and the placing is still tried.
    if (_tileMap[spawnInfo.TilePosition].IsOccupied()) {
        EngineLog::Error(fmt::format("Position: {} is occupied", spawnInfo.TilePosition.ToString()));
    }
    const Ref<ObstaclePresenter> presenter = CreateObstacle(spawnInfo, damage, std::move(owner));
    try {
        presenter->Place(spawnInfo.TilePosition);
    } catch (...) {
        // The presenter is not in the roster yet, so Dispose would not find it and its view has to
        // go back here.
        DestroyObstacle(*presenter);
        throw;
    }
    _presenters.push_back(presenter);
}

void ObstaclesLifecycleController::SpawnObstacles(std::span<const ObstacleSpawnInfo> spawns) {
    for (const ObstacleSpawnInfo& spawn : spawns) SpawnObstacle(spawn, {}, nullptr);
}

void ObstaclesLifecycleController::RemoveFromMap(ObstaclePresenter& presenter) { presenter.FreeTransform(); }

void ObstaclesLifecycleController::Destroy(ObstaclePresenter& presenter) {
    const auto found = std::ranges::find(_presenters, &presenter, &Ref<ObstaclePresenter>::Get);
    if (found == _presenters.end()) return;   // it went with the battle
    // The roster may hold the last reference, and erasing it would leave `presenter` dangling for
    // the calls below.
    const Ref<ObstaclePresenter> keep = *found;
    _presenters.erase(found);
    // A mine has already been through this in RemoveFromMap, so the call has to work a second
    // time.
    presenter.FreeTransform();
    DestroyObstacle(presenter);
}

Task<> ObstaclesLifecycleController::TakeTurnAsync() {
    // The token is kept as a local because TryStopTurnActions empties the member while this
    // coroutine may be waiting.
    const CancellationToken token = _turnTokenSource.emplace(_gameToken).Token();
    // The copy also keeps the presenters alive, and the loop valid, when the roster changes during
    // a wait.
    const std::vector<Ref<ObstaclePresenter>> presenters = _presenters;   // those who come later act in the next turn
    for (const auto& presenter : presenters) {
        if (auto* turnable = As<ITurnable>(presenter.Get())) {
            co_await PlayStep(turnable->TakeATurn(token), token, EnumText(presenter->Model().Type));
            co_await _levelCompleteHandler->TryCompleteLevelAsync();
        }
        // Asked after obstacles that do not act as well, so a stopped turn goes no further down
        // the list.
        token.ThrowIfCancelled();
    }
    // This one also covers a roster in which nobody acts, where the loop never asks.
    co_await _levelCompleteHandler->TryCompleteLevelAsync();
    token.ThrowIfCancelled();
    TryStopTurnActions();   // ends what the hazards still had running
    // Comes after the old source is gone: if a new obstacle turn begins inside this call, it makes
    // its own source, and nothing here cancels that one.
    _turns.ObstacleTurn().EndTurn();
}

void ObstaclesLifecycleController::TryStopTurnActions() {
    // The member is emptied before the cancelling, so a callback that comes back here finds
    // nothing left to cancel.
    if (auto source = std::exchange(_turnTokenSource, std::nullopt)) source->Cancel();
}

void ObstaclesLifecycleController::Dispose() {
    // Goes first, so that no new turn starts while the roster is being emptied. The handler also
    // holds `this`.
    _turnStart.Remove();
    TryStopTurnActions();
    while (!_presenters.empty()) {
        const Ref<ObstaclePresenter> last = std::move(_presenters.back());
        // Popped before it is destroyed, so a mine that finishes late finds no entry in Destroy
        // and stops there.
        _presenters.pop_back();
        DestroyObstacle(*last);
    }
}

}   // namespace battle
