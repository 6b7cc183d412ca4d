/*
 * Hands the hero's place and current action points to the map, which writes the reachable tiles
 * into one reused vector.
 */
#include "rules/input/AreaInteractor.h"

#include "rules/hero/HeroPresenter.h"
#include "rules/map/Health.h"
#include "rules/map/ITileMap.h"

namespace battle {

const std::vector<TilePosition>& AreaInteractor::MoveArea() {
    _tileMap.GetReachableArea(_hero.Transform(), _hero.ActionPointsService().Point(), _moveArea);
    return _moveArea;
}

}   // namespace battle
