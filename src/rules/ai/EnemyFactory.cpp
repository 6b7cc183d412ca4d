/*
 * Puts a unit together from its parts. The type selects the row and the statuses for the model,
 * the model selects the AI, and type and mode select the view; the controller receives them all.
 */
#include "rules/ai/EnemyFactory.h"

#include "rules/ai/EnemyAIFactory.h"
#include "rules/enemies/EnemyModel.h"
#include "rules/view/IBattleScene.h"

namespace battle {

// Keeps references only, so the services must outlive the factory. The two Lazy values are stored
// unopened.
EnemyFactory::EnemyFactory(IEnemyBalanceService& balance, IBattleScene& scene, ITileMap& tileMap,
                           ITimeModel& battleTime, Frames& frames, Random& random, Lazy<IEnemySpawner> spawner,
                           Lazy<IEnemyObserver> observer)
    : _balance(balance),
      _scene(scene),
      _tileMap(tileMap),
      _battleTime(battleTime),
      _frames(frames),
      _random(random),
      _spawner(spawner),
      _observer(observer) {}

Ref<EnemyController> EnemyFactory::CreateEnemy(const SpawnInfo& spawnInfo,
                                               std::span<const Ref<IStatus>> dungeonStatuses,
                                               const std::optional<EnemyDefOverride>& defOverride) {
    const EnemyType type = spawnInfo.EnemyType;
    const auto model = New<EnemyModel>(_balance.GetDef(type), _balance.GetStatuses(type), spawnInfo.Level,
                                       spawnInfo.CreationMethod, spawnInfo.EnemyMode, defOverride);
    // Here the Lazy values are opened, so the first unit can be made only once spawner and
    // observer can be resolved.
    const EnemySurroundings surroundings{_tileMap, _battleTime, _frames, _scene.Sounds(), *_spawner, *_observer};
    // C++ leaves the order of these arguments open, so making the AI and fetching the view must
    // not depend on each other.
    return New<EnemyController>(surroundings, model, EnemyAIFactory::CreateAI(model, _random),
                                _scene.EnemyViewFactory().GetView(type, spawnInfo.EnemyMode), dungeonStatuses);
}

// Needs neither AI nor view, so it also works for a kind that CreateAI refuses.
Ref<IEnemyModel> EnemyFactory::CreateDefaultModel(EnemyType type, int level) {
    return New<EnemyModel>(_balance.GetDef(type), _balance.GetStatuses(type), level, EnemyCreationMethod::Default,
                           EnemyMode::Default, std::nullopt);
}

}   // namespace battle
