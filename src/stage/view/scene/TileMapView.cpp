/*
 * Builds the arena from rented tile objects, converts between grid and world, and passes pointer
 * events to the player's input. TileView objects report pixels here; the tile under a pixel is
 * then looked up through ITileToScreenPoint, not taken from the sender. BuildArena appends to the
 * lists of tiles and rentals, so an old arena must be taken down with DestroyArena first.
 */
#include "stage/view/scene/TileMapView.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "platform/scene/Scene.h"
#include "rules/EnumText.h"
#include "rules/input/IPlayerInput.h"
#include "rules/map/ITileMap.h"

namespace battle {

void TileMapView::BuildArena(ITileMap& tileMap, const std::vector<TypedPresenter>& presenters,
                             const WorldPoint& tileCenterShift, IPlayerInput& playerInput,
                             const ITileToScreenPoint& tileToScreenPoint, engine::ISceneObjectPool& pool,
                             platform::SceneObject& parent) {
    _tileMap = &tileMap;
    // Whole-number halves: a width of 7 gives 3, so column 3 lies at x = 0 and, with tiles of size
    // 1, column 0 at -3.
    _halfSize = {tileMap.Width() / 2, tileMap.Length() / 2};
    _tileCenterShift = tileCenterShift;
    _playerInput = &playerInput;
    _tileToScreenPoint = &tileToScreenPoint;
    _pool = &pool;
    _arenaParent = parent.GetScene().Create("Arena", &parent);
    for (const auto& tile : tileMap.Tiles()) {
        const auto presenter = std::ranges::find(presenters, tile->Type(), &TypedPresenter::Type);
        if (presenter == presenters.end()) {
            throw std::invalid_argument(fmt::format(
                "There is no presenter with type {}. Add one to `tiles` in templates/scenes/BattleScene.xml.",
                EnumText(tile->Type())));
        }
        platform::SceneObject& object = pool.Rent(presenter->ViewTemplate, _arenaParent.Get());
        // Noted before the check below, so that DestroyArena can return the object even if that
        // check throws.
        _rented.push_back({presenter->ViewTemplate, object});
        TileView* view = object.Get<TileView>();
        if (!view) throw std::invalid_argument(presenter->ViewTemplate + ".xml needs a TileView at its root");

        const TilePosition position = tile->Position();
        if (tile->Type() == TileType::Ground) _tileSize = {view->Scale().x, view->Scale().z};
        object.SetName(fmt::format("Tile {}:{}", position.Z, position.X));
        view->Initialize(*tile, *this, position.Z == tileMap.Length() - 1);
        tile->SetView(view);
        _tiles.emplace_back(view);
    }
    // A second pass, since positions depend on _tileSize, which is settled once all ground tiles
    // have been read.
    for (const auto& tile : _tiles) {
        constexpr float kHalfHeight = 0.5f;   // units stand at height 0, on top of the tile
        const WorldPoint top = IndexToTileCenter(tile->TilePosition().ToVector2());
        tile->Owner().Place().SetPosition(top - WorldPoint(0, kHalfHeight, 0));
    }
}

void TileMapView::DestroyArena() {
    for (const auto& tile : _tiles) {
        if (tile) tile->Deinitialize();
    }
    _tiles.clear();
    // The rented objects were placed under _arenaParent, so they are returned before it is
    // destroyed.
    for (const auto& [name, object] : _rented) {
        if (object) _pool->Return(name, *object);
    }
    _rented.clear();
    if (_arenaParent) _arenaParent->Destroy();
    _tileMap = nullptr;
    // Without input the pointer methods return early, which also keeps them from using
    // _tileToScreenPoint once the arena is gone.
    _playerInput = nullptr;
}

WorldPoint TileMapView::IndexToTileCenter(GridPoint position) const {
    return {(position.X - static_cast<float>(_halfSize.X)) * _tileSize.x, 0,
            (position.Z - static_cast<float>(_halfSize.Z)) * _tileSize.y};
}

// Undoes IndexToTileCenter and keeps fractions: with _halfSize.X at 3 and tiles of size 1, x =
// -0.5 gives 2.5. _tileCenterShift plays no part here.
GridPoint TileMapView::WorldToIndex(const WorldPoint& point) const {
    return {point.x / _tileSize.x + static_cast<float>(_halfSize.X),
            point.z / _tileSize.y + static_cast<float>(_halfSize.Z)};
}

void TileMapView::OnClick(glm::vec2 pixel) {
    if (!_playerInput) return;
    if (const TileTouchData touch = _tileToScreenPoint->ScreenPointToTile(pixel); touch.Tile) {
        _playerInput->OnTileClick(touch);
    }
}
void TileMapView::OnPointerDown(glm::vec2 pixel) {
    if (!_playerInput) return;
    if (const TileTouchData touch = _tileToScreenPoint->ScreenPointToTile(pixel); touch.Tile) {
        _playerInput->OnTilePointerDown(touch);
    }
}
// What has begun on a tile may go on and end beside the map.
void TileMapView::OnPointerUp(glm::vec2 pixel) {
    if (_playerInput) _playerInput->OnTilePointerUp(_tileToScreenPoint->ScreenPointToTile(pixel));
}
void TileMapView::OnDrag(glm::vec2 pixel) {
    if (_playerInput) _playerInput->OnTileDrag(_tileToScreenPoint->ScreenPointToTile(pixel));
}

}   // namespace battle
