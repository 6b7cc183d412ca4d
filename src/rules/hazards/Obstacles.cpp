/*
 * Works out an obstacle's numbers from its table row and ties its view to the map object.
 */
#include "rules/hazards/Obstacles.h"

#include <cmath>

namespace battle {

ObstacleModel::ObstacleModel(const ObstacleDef& def, int level, std::optional<int> damage)
    : Type(def.Type),
      Level(level),
      AttackDamage(damage ? *damage
                          : static_cast<int>(std::floor(def.Damage + def.DamageUp * static_cast<float>(level - 1)))),
      AdditionValue1(def.AdditionValue1),
      AdditionValue2(def.AdditionValue2),
      Title(def.Title),
      Description(def.Description) {}

// The base gets a copy of the view, whose size is still read there; the member takes it
// afterwards.
ObstaclePresenter::ObstaclePresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view)
    : TileMapObject(tileMap, view, Faction::None, CombatType::None, view->Size()),
      _model(std::move(model)),
      _obstacleView(std::move(view)) {}

void ObstaclePresenter::Dispose() { _obstacleView->Dispose(); }

}   // namespace battle
