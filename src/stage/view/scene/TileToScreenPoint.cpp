/*
 * Translates between tiles and the screen. For a pixel, ScreenPointToTile sends a ray from the
 * camera and asks two questions: Below finds the tile that is meant, BodyOn the tile of the unit
 * whose body is seen. Meet, which tests a ray against the tiles' boxes, serves both Below and
 * WorldToTile. Once the camera is gone, the public methods return empty or zero results.
 */
#include "stage/view/scene/TileToScreenPoint.h"

#include "platform/input/BoxCollider.h"
#include "platform/scene/SceneObject.h"
#include "rules/map/ITileMapObject.h"
#include "stage/view/scene/TileMapView.h"

namespace battle {

glm::vec2 TileToScreenPoint::TileScreenPoint(const ITile& tile) const {
    return _camera ? glm::vec2(_camera->ToPixel(tile.StayPoint())) : glm::vec2(0);
}

glm::vec2 TileToScreenPoint::FloatTileToScreen(GridPoint position) const {
    return _camera ? glm::vec2(_camera->ToPixel(_tileMapView.IndexToTileCenter(position))) : glm::vec2(0);
}

TileTouchData TileToScreenPoint::ScreenPointToTile(glm::vec2 screenPoint) const {
    if (!_camera) return {};
    const platform::SceneRay ray = _camera->Through(screenPoint);
    TileTouchData touch = Below(screenPoint, ray);
    touch.Body = BodyOn(ray);
    // In the last row heads are seen before the wall.
    if (!touch.Tile && touch.Body) touch = {touch.Body, touch.Body->Position().ToVector2(), touch.Body};
    return touch;
}

TileTouchData TileToScreenPoint::Below(glm::vec2 screenPoint, const platform::SceneRay& ray) const {
    const TileTouchData floor = Meet(ray);
    const platform::PointerHit seen = _surface.HitTest(screenPoint);
    const auto* body = seen ? seen.Object->Get<IBodyOnTile>() : nullptr;
    const ITile* own = body ? body->OwnTile() : nullptr;
    const ITileMapObject* unit = own ? own->Object() : nullptr;   // none: it is dying
    // If the floor under the finger already belongs to the body's unit, the floor result is kept,
    // since it has the finer position.
    if (!unit || (floor.Tile && floor.Tile->Object() == unit)) return floor;
    // Over a free tile behind it, or the hero's, a body takes only the front edge: cards for free tiles
    // and the hero under a finger must be found there.
    const ITileMapObject* behind = floor.Tile ? floor.Tile->Object() : nullptr;
    const bool staysOpen = floor.Tile && (!behind || behind->Faction() == Faction::Hero);
    // FloatPosition goes in halves, so for a tile at Z 4 a hit at 3.8 counts as 4 and stays with
    // the floor, while 3.7 counts as 3.5 and goes to the body.
    if (staysOpen && floor.FloatPosition.Z >= floor.Tile->Position().ToVector2().Z) return floor;

    // Of a large one the tile nearest to the finger.
    const TileView* nearest = nullptr;
    const auto away = [&](const TileView& tile) { return glm::distance(tile.StayPoint(), seen.Point); };
    for (const auto& tile : _tileMapView.Tiles()) {
        if (tile && tile->Model().Object() == unit && (!nearest || away(*tile) < away(*nearest))) nearest = tile.Get();
    }
    return {&nearest->Model(), nearest->TilePosition().ToVector2()};
}

/// Who stands in front is seen.
ITile* TileToScreenPoint::BodyOn(const platform::SceneRay& ray) const {
    ITile* nearest = nullptr;
    std::pair<float, float> least;
    for (const auto& tile : _tileMapView.Tiles()) {
        const ITileMapObject* unit = tile ? tile->Model().Object() : nullptr;
        const auto* body = unit ? dynamic_cast<const ISeenBody*>(unit->View()) : nullptr;
        const auto seen = body ? body->Meet(ray) : std::nullopt;
        if (!seen) continue;
        // Pairs compare the distance to the eye first. A unit on several tiles meets the ray at
        // the same point for each of them, and then the tile nearest to that point wins.
        const std::pair away(glm::distance(*seen, ray.From), glm::distance(*seen, tile->StayPoint()));
        if (!nearest || away < least) nearest = &tile->Model(), least = away;
    }
    return nearest;
}

ITile* TileToScreenPoint::WorldToTile(WorldPoint position) const {
    if (!_camera) return nullptr;
    // The ray runs from the eye through the position, so the answer is the tile seen there, not
    // the one straight below.
    const WorldPoint eye = _camera->Owner().Place().Position();
    return Meet({eye, position - eye}).Tile;
}

TileTouchData TileToScreenPoint::Meet(const platform::SceneRay& ray) const {
    for (const auto& tile : _tileMapView.Tiles()) {
        if (!tile) continue;
        const auto hit = tile->Box().Hit(ray);
        if (!hit) continue;
        const GridPoint exact = _tileMapView.WorldToIndex(*hit);
        // Rounds to the nearest half: 2.3 is doubled to 4.6, rounded to 5 and halved to 2.5.
        const auto toHalf = [](float value) { return static_cast<float>(RoundHalfToEven(value * 2)) * 0.5f; };
        return {&tile->Model(), {toHalf(exact.X), toHalf(exact.Z)}};
    }
    return {};
}

}   // namespace battle
