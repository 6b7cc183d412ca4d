/*
 * Keeps the roster of enemies from their spawning to their disposal and plays their turn.
 * SpawnEnemies fills the roster and sorts it by tile. The start event of the enemy turn launches
 * TakeTurn, which lets a copy of the roster act, then runs the after-turn steps and the summons,
 * and ends the turn. Deaths and failed arrivals leave the roster through DespawnEnemy. The roster
 * can change while a task is suspended, and a cancelled turn never reaches EndTurn.
 */
#include "rules/flow/EnemyLifecycleController.h"

#include "base/Numbers.h"
#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "base/tasks/Frames.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/records/Units.h"
#include "rules/turns/ITutorialController.h"
#include "rules/turns/PlayStep.h"
#include "rules/view/IBattleScene.h"
#include "rules/view/IEnemyView.h"

namespace battle {

namespace {

// Shorter turns would look as if nothing had happened.
constexpr float MinEnemyTurnDurationSec = 1;

}   // namespace

// The callbacks given to the observer and to the start event capture `this`, so the controller has
// to stay where it is while they are in use. The subscription is the last member and therefore the
// first to be destroyed.
EnemyLifecycleController::EnemyLifecycleController(EnemyFactory& factory, TurnController& turns, ITileMap& tileMap,
                                                   IBattleScene& scene, Frames& frames, Random& random,
                                                   BattleModel& battle, ILevelRewardService& rewards,
                                                   IBattleProgressReceiver& progress, ITutorialController& tutorial,
                                                   IBattleDebugSwitches& debug, EnemyDeathTrigger& deaths,
                                                   Lazy<ILevelCompleteHandler> levelComplete,
                                                   CancellationToken gameToken)
    : _factory(factory),
      _turn(turns.EnemyTurn()),
      _tileMap(tileMap),
      _scene(scene),
      _frames(frames),
      _random(random),
      _battle(battle),
      _rewards(rewards),
      _progress(progress),
      _tutorial(tutorial),
      _debug(debug),
      _deaths(deaths),
      _levelComplete(levelComplete),
      _gameToken(std::move(gameToken)),
      _summons(New<SummonMobStatusObserver>(
          battle.Statuses, [this] { return _battle.DefaultEnemyLevel; },
          [this] {
              return _tileMap.GetRandomFreePosition({1, 1});
          },
          [this] { return HeroPosition(); }, true)),
      _startOfTurn(_turn.StartOfTurnEvent().Subscribe([this](Turn&) { Forget(TakeTurn(), "enemy turn"); })) {}

// The subscription goes first, so that no new turn can begin while the units are taken away.
// DespawnEnemy erases an entry before disposing it, so the loop gets shorter with each pass.
void EnemyLifecycleController::Dispose() {
    _startOfTurn.Remove();
    TryStopTurnActions();
    while (!_enemies.empty()) DespawnEnemy(*_enemies.back());
}

// The turn

Task<> EnemyLifecycleController::TakeTurn() {
    TryStopTurnActions();
    // Made from the game token, so the end of the battle reaches the turn as well as
    // TryStopTurnActions does.
    const CancellationToken ct = _turnSource.emplace(_gameToken).Token();
    // Begun before the first action and awaited after the last: actions of 0.4 s leave 0.6 s to
    // wait, actions of 3 s leave nothing.
    const Task<> minimumDuration = Delay(MinEnemyTurnDurationSec, ct);

    const auto enemies = _enemies;   // who comes meanwhile acts from the next turn on
    for (const auto& enemy : enemies) {
        co_await PlayStep(enemy->TakeATurn(ct), ct, enemy->ToString());
        // Also after one that died in its own action: it may have been the last.
        co_await _levelComplete->TryCompleteLevelAsync();
        // Leaves by exception once the turn was cancelled, so that nobody else acts and the turn
        // is not ended from here.
        ct.ThrowIfCancelled();
    }
    // A second pass, after everybody has acted. The copy still holds those who died meanwhile, so
    // they can be asked and skipped.
    for (const auto& enemy : enemies) {
        if (enemy->IsDead()) continue;
        co_await PlayStep(AfterTurn(enemy, ct), ct, enemy->ToString());
    }
    co_await PlayStep(Summon(ct), ct, "the summons of the enemies' turn");
    co_await minimumDuration;

    Forget(_tutorial.EnemyTurnsEnded(), "tutorial after the enemies' turn");
    co_await _levelComplete->TryCompleteLevelAsync();
    ct.ThrowIfCancelled();   // the end of the battle decides what follows
    // Before EndTurn, whose listeners may start further turns: a stop after it could cancel the
    // source of the next enemy turn.
    TryStopTurnActions();
    _turn.EndTurn();
}

// Death and cancellation are logged and end here, so they cost only this enemy's step. The enemy
// is taken as a Ref by value, which keeps it alive while the coroutine is suspended.
Task<> EnemyLifecycleController::AfterTurn(Ref<EnemyController> enemy, CancellationToken ct) {
    try {
        co_await enemy->AfterTurn(ct);
    } catch (const EnemyDeadException&) {
        EngineLog::Info("Enemy is dead.");
    } catch (const OperationCancelled&) {
        EngineLog::Info(EnumText(enemy->Model().Type()) + " after turn cancelled");
    }
}

Task<> EnemyLifecycleController::Summon(CancellationToken ct) { co_await _summons->TrySpawn(*this, ct); }

void EnemyLifecycleController::TryStopTurnActions() {
    // Taken out first: who is cancelled may come back here.
    if (auto source = std::exchange(_turnSource, std::nullopt)) source->Cancel();
}

Task<> EnemyLifecycleController::Delay(float seconds, CancellationToken ct) {
    co_await _frames.DelayAsync(seconds, ct);
}

// Coming

Task<> EnemyLifecycleController::SpawnEnemies(std::vector<SpawnInfo> spawns, TilePosition lookPosition,
                                              CancellationToken ct, std::optional<SpawnVisualSettings> visual) {
    std::vector<Task<Ref<EnemyController>>> arrivals;
    for (const SpawnInfo& spawn : spawns) {
        arrivals.push_back(visual ? SpawnLater(spawn, lookPosition, ct, *visual)
                                  : SpawnEnemy(spawn, lookPosition, ct, {}));
    }
    // The sorting has to wait for the last arrival, because a unit may end on another tile than
    // the one it was sent to.
    co_await WhenAll(std::move(arrivals));

    const auto actingOrder = [width = _tileMap.Width()](const Ref<EnemyController>& enemy) {
        const TilePosition tile = enemy->Transform().ToTile();
        // Row by row: with a width of 8, tile X 3, Z 2 gives 19 and acts before X 0, Z 3 with 24.
        // The whole roster is sorted, including units that were there before.
        return tile.X + tile.Z * width;
    };
    std::ranges::stable_sort(_enemies, {}, actingOrder);
}

Task<Ref<EnemyController>> EnemyLifecycleController::SpawnLater(SpawnInfo spawnInfo, TilePosition lookPosition,
                                                                CancellationToken ct, SpawnVisualSettings visual) {
    // The enemy is created only after this delay; until then the roster does not know it.
    co_await Delay(_random.Range(visual.DelayBetweenMobSpawnMin, visual.DelayBetweenMobSpawnMax), ct);
    const Options options{.PlayEffect = true,
                          .DelayBetweenEffectAndAnimation = visual.DelayBetweenSpawnEffectAndAnimation};
    co_return co_await SpawnEnemy(spawnInfo, lookPosition, ct, options);
}

Task<Ref<EnemyController>> EnemyLifecycleController::SpawnEnemy(SpawnInfo spawnInfo, TilePosition lookPosition,
                                                                CancellationToken ct, Options options) {
    const auto enemy = _factory.CreateEnemy(spawnInfo, DungeonStatuses(), options.DefOverride);
    // Enrolled before it appears, so that EnemyDeath can find and remove a unit that dies while
    // arriving.
    _enemies.push_back(enemy);
    try {
        co_await Appear(enemy, spawnInfo.TilePosition, lookPosition, ct, options);
    } catch (const std::exception&) {
        DespawnEnemy(*enemy);   // one without a place could never be beaten
        throw;
    }
    // Null means that the unit died on arrival. Whoever uses the result has to check for it.
    if (enemy->IsDead()) co_return nullptr;
    co_return enemy;
}

Task<> EnemyLifecycleController::Appear(Ref<EnemyController> enemy, TilePosition tile, TilePosition lookPosition,
                                        CancellationToken ct, Options options) {
    const TileMapRectTransform place = enemy->GetTransformForPosition(tile);
    const auto look = [enemy, lookPosition, wanted = options.LookAt] {
        if (wanted) enemy->LookAt(lookPosition);
    };
    if (options.PlayEffect) {
        // Hidden first, then placed and turned, so that it is not seen standing there before its
        // effect. The effect gets `show` to bring the view back.
        enemy->EnemyView().DisableView();
        enemy->Place(place);
        look();
        const auto show = [enemy] { enemy->EnemyView().EnableView(); };
        co_await enemy->PlaySpawnEffect(ct, options.DelayBetweenEffectAndAnimation, show);
        // Killed during its effect, it is not placed again.
        if (enemy->IsDead()) co_return;
    }
    co_await enemy->PlaceAsync(place, ct);
    if (!enemy->IsDead()) look();   // ice may have carried it on
}

std::vector<Ref<IStatus>> EnemyLifecycleController::DungeonStatuses() const {
    std::vector<Ref<IStatus>> statuses;
    // Picks the statuses of the run that are meant for enemies. The list refers to the run's own
    // objects, not to copies.
    std::ranges::copy_if(_battle.Statuses, std::back_inserter(statuses),
                         [](const auto& status) { return As<IDungeonEnemyStatus>(status.Get()) != nullptr; });
    return statuses;
}

TilePosition EnemyLifecycleController::HeroPosition() const {
    const auto heroes = _tileMap.GetAllObjects(Faction::Hero);
    // The first hero found, or the centre of the map while there is none.
    return heroes.empty() ? _tileMap.MapCenter() : heroes.front()->Transform().ToTile();
}

// Going

Task<> EnemyLifecycleController::EnemyDeath(Ref<EnemyController> enemy, bool selfDeath, TilePosition position) {
    const IEnemyModel& model = enemy->Model();
    // Raised before the unit is removed, so the dying one still counts: a roster of 1 gives
    // IsLast, a roster of 2 does not. Barrels and other special objects count too.
    _deaths.DeathEvent().Raise({.Type = model.Type(), .SelfDeath = selfDeath, .IsLast = _enemies.size() <= 1});
    // Units created in another way, and those that died by their own doing, bring neither reward
    // nor progress.
    if (model.CreationMethod() == EnemyCreationMethod::Default && !selfDeath) {
        const DungeonRewards rewards = _rewards.AddReward(model);
        _scene.RewardDropper().DropReward({position.ToVector2(), {1, 1}}, rewards, _gameToken);
        _progress.EnemyDied(model.Type());
    }
    // Comes last, because `model` belongs to the enemy that is disposed here.
    DespawnEnemy(*enemy);
    return Task<>::Done();
}

void EnemyLifecycleController::DespawnEnemy(const EnemyController& enemy) {
    const auto found =
        std::ranges::find(_enemies, &enemy, [](const auto& known) -> const EnemyController* { return known.Get(); });
    // A second removal does nothing, as when a unit dies on arrival and its arrival then fails as
    // well.
    if (found == _enemies.end()) return;
    // Keeps the unit alive past the erase, which may drop the last other reference. It is disposed
    // after leaving the roster, so whatever that sets off no longer finds it there.
    const Ref<EnemyController> leaving = *found;
    _enemies.erase(found);
    leaving->Dispose();
}

Task<> EnemyLifecycleController::AimAsync(TilePosition position) { return _tutorial.ArcherAimAsync(position); }

bool EnemyLifecycleController::ResurrectEnemies() const { return _debug.ResurrectAfterDeath(); }

// The end of the battle

std::vector<Ref<EnemyController>> EnemyLifecycleController::DefaultEnemy() const {
    auto enemies = _enemies;
    std::erase_if(enemies, [](const auto& enemy) { return enemy->Model().IsSpecialObject(); });
    return enemies;
}

std::vector<Ref<EnemyController>> EnemyLifecycleController::SpecialEnemy() const {
    auto enemies = _enemies;
    std::erase_if(enemies, [](const auto& enemy) { return !enemy->Model().IsSpecialObject(); });
    return enemies;
}

bool EnemyLifecycleController::EnemiesAreDead() const {
    // A living barrel does not hold up the end, but a dead one that is still in the roster does,
    // until it is removed.
    return DefaultEnemy().empty() &&
           std::ranges::none_of(SpecialEnemy(), [](const auto& enemy) { return enemy->IsDead(); });
}

Task<> EnemyLifecycleController::KillAll(CancellationToken ct, bool checkLevelComplete) {
    for (bool killed = true; killed;) {   // some leave others behind when they die
        auto victims = DefaultEnemy();
        std::erase_if(victims, [](const auto& enemy) { return enemy->IsDead(); });
        std::vector<Task<>> hits;
        for (const auto& enemy : victims) {
            // Health and shield together: 30 and 5 make a hit of 35. The sum is formed in 64 bits
            // and then limited to the range of int, so large values cannot overflow.
            const int all = Saturate(std::int64_t{enemy->CurrentHp()} + enemy->HealthModel().CurrentShield());
            hits.push_back(enemy->InflictDamage({all, {}, EffectAttribute::Pure}, ct));
        }
        co_await WhenAll(std::move(hits));
        // A round in which nobody died ends the loop, so units that survive the hit cannot keep it
        // going. Without victims it ends at once.
        killed = std::ranges::any_of(victims, [](const auto& enemy) { return enemy->IsDead(); });
    }
    if (checkLevelComplete) co_await _levelComplete->TryCompleteLevelAsync();
}

// The celebrations run side by side, and the returned task is done when the last of them is. For
// other results it is done at once.
Task<> EnemyLifecycleController::CompleteBattle(LevelResult result, CancellationToken ct, bool cycleEnemiesAnimation) {
    if (result != LevelResult::Lose) return Task<>::Done();
    std::vector<Task<>> victories;
    for (const auto& enemy : _enemies) {
        if (!enemy->Model().UnAffectedByMockeryObject()) {   // chests, barrels and the like
            victories.push_back(enemy->CompleteBattle(ct, cycleEnemiesAnimation));
        }
    }
    return WhenAll(std::move(victories));
}

}   // namespace battle
