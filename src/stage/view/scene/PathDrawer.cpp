/*
 * Keeps the marks of a previewed walk as plain data: DrawPath and DrawFinish fill them, and AddTo
 * copies them into the caller's list. The cost label is an object of its own, made for the first
 * path, then hidden and shown again. Until EntryLevel has set the tile map, DrawPath does no more
 * than clear.
 */
#include "stage/view/scene/PathDrawer.h"

#include <algorithm>

#include "platform/scene/SceneCamera.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Text.h"
#include "rules/map/ITileMap.h"
#include "stage/view/effects/WorldOverlay.h"
#include "stage/view/scene/TileMapView.h"

namespace battle {

namespace {

glm::vec2 InPicture(const WorldPoint& point) {
    const WorldPoint place = platform::ToPicture(point);
    return {place.x, place.z};
}

}   // namespace

PathDrawer::~PathDrawer() {
    if (_cost) _cost->Destroy();
}

void PathDrawer::DrawPath(const TileMapRectTransform& start, TilePosition end, int steps) {
    ClearPath();
    if (!_tileMap) return;
    std::vector<TilePosition> reachable;
    _tileMap->GetReachableArea(start, steps, reachable);
    std::vector<glm::ivec2> places;
    const auto add = [&](TilePosition tile) {
        // Each added tile overwrites _end, so it ends up at the last one, where the label is
        // placed.
        _end = _tileMapView.IndexToTileCenter(tile.ToVector2());
        places.emplace_back(glm::round(InPicture(_end)));
    };
    add(start.ToTile());
    for (const TileMapRectTransform& step : _tileMap->GetPath(start, TileMapRectTransform(end)).Points) {
        for (const TilePosition tile : step.Tiles()) {
            // Tiles out of reach are dropped, so a path longer than the steps allow is cut short.
            if (std::ranges::find(reachable, tile) != reachable.end()) add(tile);
        }
    }
    // The start is among the places but costs nothing: four places make a cost of 3, the start
    // alone makes 0 and leaves no marks.
    const int cost = static_cast<int>(places.size()) - 1;
    if (cost == 0) return;
    platform::MarkPath(_path, places);
    for (platform::TileMark& mark : _path) mark.Centre += InPicture(_config.MarkerShift);
    _end += _config.MarkerShift;
    ShowCost(cost);
}

void PathDrawer::ShowCost(int cost) {
    if (!_cost) _cost = _templates.Instantiate(_config.CostTemplate, &_overlay.Root());
    _cost->SetActive(true);
    if (auto* text = _cost->GetInChildren<platform::Text>()) text->SetText(std::to_string(cost));
    _overlay.Place(*_cost, _end);
}

void PathDrawer::ClearPath() {
    _path.clear();
    if (_cost) _cost->SetActive(false);
    ClearFinish();
}

void PathDrawer::DrawFinish(WorldPoint position, float progress) {
    // The place is taken from the first call and kept until ClearFinish. Later calls change the
    // size alone: with the default sizes, half the progress gives 0.6.
    if (!_finish) _finish = {InPicture(position + _config.MarkerShift), platform::MarkKind::PathEnd};
    _finish->Size = glm::mix(_config.MinMaxSize.x, _config.MinMaxSize.y, std::clamp(progress, 0.0f, 1.0f));
}

void PathDrawer::ClearFinish() { _finish.reset(); }

void PathDrawer::AddTo(std::vector<platform::TileMark>& marks) const {
    marks.insert(marks.end(), _path.begin(), _path.end());
    if (_finish) marks.push_back(*_finish);
    if (_cost && _cost->IsActive()) _overlay.Place(*_cost, _end);
}

}   // namespace battle
