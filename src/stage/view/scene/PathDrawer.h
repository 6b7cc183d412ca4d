#pragma once
#include <optional>
#include <string>
#include <vector>

#include "platform/render/SceneFrame.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "rules/view/IMarkers.h"

namespace platform {
class Templates;
}

namespace battle {

class TileMapView;
class WorldOverlay;

/// The previewed walk: a ribbon over the tiles, a ring at its end and beside it what the walk costs.
class PathDrawer final : public virtual IPathDrawer {
public:
    /// `costTemplate` is a text for the world's overlay.
    PathDrawer(const TileMapView& tileMapView, WorldOverlay& overlay, platform::Templates& templates,
               std::string costTemplate)
        : _tileMapView(tileMapView), _overlay(overlay), _templates(templates), _costTemplate(std::move(costTemplate)) {}
    ~PathDrawer() override;

    void EntryLevel(const ITileMap& tileMap) { _tileMap = &tileMap; }
    void DrawPath(const TileMapRectTransform& start, TilePosition end, int steps) override;
    void ClearPath() override;
    void DrawFinish(WorldPoint position, float progress) override;
    void ClearFinish() override;

    /// Also moves the cost to where the walk's end is seen now.
    void AddTo(std::vector<platform::TileMark>& marks) const;

private:
    void ShowCost(int cost);

    const TileMapView& _tileMapView;
    WorldOverlay& _overlay;
    platform::Templates& _templates;
    std::string _costTemplate;
    const ITileMap* _tileMap = nullptr;

    std::vector<platform::TileMark> _path;
    std::optional<platform::TileMark> _finish;
    WorldPoint _end{0};
    platform::Handle<platform::SceneObject> _cost;
};

}   // namespace battle
