#pragma once
#include "battle/view/IBattleScene.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneCamera.h"

namespace battle {

class TileMapView;

/// Asks the camera and the tiles' boxes; what stands on the tiles hides none of them.
class TileToScreenPoint final : public virtual ITileToScreenPoint {
public:
    TileToScreenPoint(platform::SceneCamera& camera, const TileMapView& tileMapView)
        : _camera(camera), _tileMapView(tileMapView) {}

    glm::vec2 TileScreenPoint(const ITile& tile) const override;
    glm::vec2 FloatTileToScreen(GridPoint position) const override;
    TileTouchData ScreenPointToTile(glm::vec2 screenPoint) const override;
    ITile* WorldToTile(WorldPoint position) const override;

private:
    TileTouchData Meet(const platform::SceneRay& ray) const;

    platform::Handle<platform::SceneCamera> _camera;
    const TileMapView& _tileMapView;
};

}   // namespace battle
