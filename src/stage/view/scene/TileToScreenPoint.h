#pragma once
#include <optional>

#include "platform/scene/Handle.h"
#include "platform/scene/SceneCamera.h"
#include "rules/view/IBattleScene.h"

namespace platform {
class SceneSurface;
}

namespace battle {

class TileMapView;

/// A body that hides the floor behind it: who points at its face means the tile it stands on.
class IBodyOnTile : public virtual Object {
public:
    virtual ITile* OwnTile() const = 0;   // one of them, if it stands on several
};

/// What is seen of a unit, from foot to head.
class ISeenBody : public virtual Object {
public:
    /// Where the ray comes upon it; none if it passes by.
    virtual std::optional<WorldPoint> Meet(const platform::SceneRay& ray) const = 0;
};

/// Asks the camera and the tiles' boxes. Of what stands on them only bodies with a tile of their own count.
class TileToScreenPoint final : public virtual ITileToScreenPoint {
public:
    TileToScreenPoint(platform::SceneCamera& camera, const TileMapView& tileMapView,
                      const platform::SceneSurface& surface)
        : _camera(camera), _tileMapView(tileMapView), _surface(surface) {}

    glm::vec2 TileScreenPoint(const ITile& tile) const override;
    glm::vec2 FloatTileToScreen(GridPoint position) const override;
    TileTouchData ScreenPointToTile(glm::vec2 screenPoint) const override;
    ITile* WorldToTile(WorldPoint position) const override;

private:
    TileTouchData Meet(const platform::SceneRay& ray) const;
    TileTouchData Below(glm::vec2 screenPoint, const platform::SceneRay& ray) const;
    ITile* BodyOn(const platform::SceneRay& ray) const;

    platform::Handle<platform::SceneCamera> _camera;
    const TileMapView& _tileMapView;
    const platform::SceneSurface& _surface;
};

}   // namespace battle
