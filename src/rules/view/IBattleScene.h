#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "rules/Disposable.h"
#include "rules/map/TileTouchData.h"
#include "rules/view/IEnemyView.h"
#include "rules/view/IHeroView.h"
#include "rules/view/IMarkers.h"
#include "rules/view/IObstacleView.h"

namespace battle {

/// Between screen points (in pixels) and the map, through the battle's camera.
class ITileToScreenPoint : public virtual Object {
public:
    virtual glm::vec2 TileScreenPoint(const ITile& tile) const = 0;   // where a unit on the tile stands
    virtual glm::vec2 FloatTileToScreen(GridPoint position) const = 0;
    /// The tile under the point; without one the touch data is empty.
    virtual TileTouchData ScreenPointToTile(glm::vec2 screenPoint) const = 0;
    virtual ITile* WorldToTile(WorldPoint position) const = 0;   // or none
};

/// The loot of a killed enemy. Only shown: it has been credited already.
class IRewardDropper : public virtual Object {
public:
    virtual void DropReward(const TileMapRectTransform& place, const DungeonRewards& reward, CancellationToken ct) = 0;
};

/// Which hero stands in the scene.
struct HeroLook {
    std::string HeroId, SkinId;
};
class IHeroViewFactory : public virtual Object {
public:
    virtual Ref<IHeroView> GetView(const HeroLook& look) = 0;
};

/// The picture of a battle. Made before the fight and bound to it once; a battle without a picture has one that
/// completes everything at once.
class IBattleScene : public virtual IDisposable {
public:
    /// Builds the tiles at once; the task ends when the background is there too.
    virtual Task<> Bind(ITileMap& tileMap, const DungeonVisual& visual, IPlayerInput& input,
                        ITimeModel& battleTime) = 0;
    virtual void Unbind() = 0;

    virtual IHeroViewFactory& HeroViewFactory() = 0;
    virtual IEnemyViewFactory& EnemyViewFactory() = 0;
    virtual IObstacleViewFactory& ObstacleViewFactory() = 0;
    virtual IAreaMarkerFactory& AreaMarkerFactory() = 0;
    virtual IPathDrawer& PathDrawer() = 0;
    virtual IRewardDropper& RewardDropper() = 0;
    virtual ITileToScreenPoint& TileToScreenPoint() = 0;
    virtual IBattleSounds& Sounds() = 0;
    virtual IBattleSoundController& Music() = 0;

    virtual void ShowTileMarker(TilePosition tile) = 0;   // there is one; showing it again moves it
    virtual void HideTileMarker() = 0;
};

}   // namespace battle
