/*
 * Finds the tiles that the hero's current points can reach.
 */
#include "battle/input/AreaInteractor.h"

#include "battle/flow/IHeroPresenter.h"
#include "battle/map/ITileMap.h"

namespace battle {

const std::vector<TilePosition>& AreaInteractor::MoveArea() {
    // Each call refills the one buffer, so an earlier result changes too.
    _tileMap.GetReachableArea(_hero.Transform(), _hero.ActionPointsService().Point(), _moveArea);
    return _moveArea;
}

}   // namespace battle
