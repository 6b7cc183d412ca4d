#pragma once
#include <vector>

#include "base/Object.h"
#include "rules/map/TilePosition.h"

namespace battle {

/// Where the hero can walk with the action points he has now.
class AreaInteractor : public virtual Object {
public:
    AreaInteractor(ITileMap& tileMap, HeroPresenter& hero) noexcept : _tileMap(tileMap), _hero(hero) {}
    /// Valid until the next call.
    const std::vector<TilePosition>& MoveArea();

private:
    ITileMap& _tileMap;
    HeroPresenter& _hero;
    std::vector<TilePosition> _moveArea;
};

}   // namespace battle
