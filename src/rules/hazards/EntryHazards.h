#pragma once
// What lies under the units and acts on whoever enters its tile.
#include "rules/hazards/Obstacles.h"

namespace battle {

class ObstaclesLifecycleController;

/// A unit of one tile slides on by a step in the direction it came.
class IceEnvironmentPresenter final : public ObstaclePresenter, public virtual IEnvironmentObject {
public:
    using ObstaclePresenter::ObstaclePresenter;
    Task<bool> ObjectEntryAsync(TileMapRectTransform oldTransform, Ref<ITileMapObject> object,
                                CancellationToken ct) override;
};

/// Blows up once. It spares its owner, if it has one.
class MineEnvironmentPresenter final : public ObstaclePresenter, public virtual IEnvironmentObject {
public:
    MineEnvironmentPresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view, Ref<ITileMapObject> owner,
                             ObstaclesLifecycleController& destroyer);
    Task<bool> ObjectEntryAsync(TileMapRectTransform oldTransform, Ref<ITileMapObject> object,
                                CancellationToken ct) override;

private:
    WeakRef<ITileMapObject> _obstacleOwner;
    ObstaclesLifecycleController& _obstacleDestroyer;
};

/// Wounds everyone who steps on it, and stays.
class TrapEnvironmentPresenter final : public ObstaclePresenter, public virtual IEnvironmentObject {
public:
    using ObstaclePresenter::ObstaclePresenter;
    Task<bool> ObjectEntryAsync(TileMapRectTransform oldTransform, Ref<ITileMapObject> object,
                                CancellationToken ct) override;
};

}   // namespace battle
