#pragma once
#include <boost/describe/class.hpp>
#include <optional>
#include <vector>

#include "platform/render/SceneFrame.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/templates/ContentName.h"
#include "rules/view/IMarkers.h"

namespace platform {
class Templates;
}

namespace battle {

class TileMapView;
class WorldOverlay;

struct PathDrawerConfig {
    platform::TemplateName CostTemplate;   // a text for the world's overlay
    WorldPoint MarkerShift{0};             // of all that is drawn
    glm::vec2 MinMaxSize{0.2f, 1};         // of the ring that grows while a finger is held, in tiles
    BOOST_DESCRIBE_CLASS(PathDrawerConfig, (), (CostTemplate, MarkerShift, MinMaxSize), (), ())
};

/// The previewed walk: a ribbon over the tiles, a ring at its end and beside it what the walk costs.
class PathDrawer final : public virtual IPathDrawer {
public:
    PathDrawer(const TileMapView& tileMapView, WorldOverlay& overlay, platform::Templates& templates,
               PathDrawerConfig config)
        : _tileMapView(tileMapView), _overlay(overlay), _templates(templates), _config(std::move(config)) {}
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
    const PathDrawerConfig _config;
    const ITileMap* _tileMap = nullptr;

    std::vector<platform::TileMark> _path;
    std::optional<platform::TileMark> _finish;
    WorldPoint _end{0};
    platform::Handle<platform::SceneObject> _cost;
};

}   // namespace battle
