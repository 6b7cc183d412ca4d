#pragma once
#include <string>
#include <vector>

#include "engine/runtime/SceneObjectPool.h"
#include "platform/templates/ContentName.h"
#include "rules/view/IBattleScene.h"
#include "stage/view/scene/TileView.h"

namespace battle {

/// Which template shows a kind of tile.
struct TypedPresenter {
    TileType Type{};
    platform::TemplateName ViewTemplate;
    BOOST_DESCRIBE_CLASS(TypedPresenter, (), (Type, ViewTemplate), (), ())
};

/// The arena: a touchable tile for each cell of the battle's grid, and the way from the grid to the scene. The middle
/// cell lies at the world's origin. Tiles are as large as the template of those of the ground: a unit, as in the rooms.
class TileMapView final : public virtual ITileMapView, public virtual IObserverTileClick {
public:
    void BuildArena(ITileMap& tileMap, const std::vector<TypedPresenter>& presenters, const WorldPoint& tileCenterShift,
                    IPlayerInput& playerInput, const ITileToScreenPoint& tileToScreenPoint,
                    engine::ISceneObjectPool& pool, platform::SceneObject& parent);
    /// Harmless without an arena.
    void DestroyArena();

    ITileMap* TileMap() const override { return _tileMap; }
    glm::vec2 TileSize() const noexcept { return _tileSize; }   // along x and z
    GridSize HalfSize() const noexcept { return _halfSize; }
    /// In grid order.
    const std::vector<platform::Handle<TileView>>& Tiles() const noexcept { return _tiles; }
    WorldPoint IndexToWorldPosition(GridPoint position) const override {
        return IndexToTileCenter(position) + _tileCenterShift;
    }
    WorldPoint IndexToTileCenter(GridPoint position) const override;
    /// The way back, also for points off the map.
    GridPoint WorldToIndex(const WorldPoint& point) const;

    void OnClick(glm::vec2 pixel) override;
    void OnPointerDown(glm::vec2 pixel) override;
    void OnPointerUp(glm::vec2 pixel) override;
    void OnDrag(glm::vec2 pixel) override;

private:
    struct Rented {
        std::string Template;
        platform::Handle<platform::SceneObject> Object;
    };
    ITileMap* _tileMap = nullptr;
    GridSize _halfSize;
    glm::vec2 _tileSize{1};
    WorldPoint _tileCenterShift{0};
    IPlayerInput* _playerInput = nullptr;   // while there is an arena
    const ITileToScreenPoint* _tileToScreenPoint = nullptr;
    engine::ISceneObjectPool* _pool = nullptr;
    platform::Handle<platform::SceneObject> _arenaParent;
    std::vector<platform::Handle<TileView>> _tiles;
    std::vector<Rented> _rented;
};

}   // namespace battle
