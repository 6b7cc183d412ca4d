#pragma once
#include "engine/runtime/SceneObjectPool.h"
#include "rules/view/IBattleScene.h"

namespace battle {

class BoardCamera;
class TileMapView;

/// What the views of units take from the scene they stand in. All of it outlives them, except `Stage` and `Camera`,
/// which go with the scene: keep a Handle.
struct SceneParts {
    TileMapView& TileMapView;
    ITileToScreenPoint& TileToScreenPoint;
    IAreaMarkerFactory& MarkerFactory;
    IBattleSounds& Sounds;
    engine::ISceneObjectPool& ObjectPool;
    platform::SceneObject& Stage;   // their parent
    BoardCamera& Camera;

    // Of the battle
    IPlayerInput& PlayerInput;
    ITimeModel& BattleTime;
    const DungeonVisual& DungeonVisual;
};

}   // namespace battle
