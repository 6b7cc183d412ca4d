#pragma once
#include "engine/precedents/ScenePrecedent.h"
#include "stage/view/scene/BattleSounds.h"
#include "stage/view/scene/PathDrawer.h"
#include "stage/view/scene/RewardDropper.h"
#include "stage/view/scene/TileMapView.h"
#include "stage/view/scene/TileToScreenPoint.h"

namespace platform {
class SceneSurface;
class Tweens;
class World;
struct Camera;
struct SceneFrame;
}   // namespace platform

namespace battle {

class AreaMarkerControllerFactory;
class AreaMarkersConfig;
class BattleScenePresenter;
class BoardCamera;
class ParticleStage;
class UnitLooks;
class UnitViewFactories;

/// The root of the battle's scene and what is authored about it.
class BattleScene final : public engine::SceneView<BattleScenePresenter> {
private:
    friend class BattleScenePresenter;
    std::vector<TypedPresenter> _tiles;
    WorldPoint _tileCenterShift{0};   // of what stands on a tile
    PathDrawerConfig _pathDrawerConfig;
    RewardDropperConfig _rewardDropper;
    platform::Handle<BoardCamera> _camera;
    platform::Handle<platform::SceneObject> _stage;   // where units, obstacles and the room stand
    BOOST_DESCRIBE_CLASS(BattleScene, (), (), (),
                         (_tiles, _tileCenterShift, _pathDrawerConfig, _rewardDropper, _camera, _stage))
};

/// The pool of a battle's views. It goes with its last user, after the scene: what a closing battle still gives back is
/// taken.
class BattleObjectPool final : public engine::SceneObjectPoolComposite {
public:
    BattleObjectPool(platform::Scene& scene, platform::Templates& templates);
    ~BattleObjectPool() override;

private:
    struct Config;
    BattleObjectPool(Ref<Config> config, platform::SceneObject& root, platform::Templates& templates);
    Ref<Config> _config;
    platform::Handle<platform::SceneObject> _root;
};

/// The picture of one battle: arena, marks, sounds and the views of all units.
class BattleScenePresenter final : public engine::ScenePrecedent<BattleScene>, public virtual IBattleScene {
public:
    BattleScenePresenter(platform::Scene& scene, platform::Templates& templates, platform::World& world,
                         platform::SceneSurface& surface, ParticleStage& particles, WorldOverlay& overlay,
                         platform::Audio& audio, platform::Tweens& tweens, BattleSoundConfig& soundConfig,
                         AreaMarkersConfig& markersConfig, UnitLooks& looks);
    ~BattleScenePresenter() override;

    void Entry();
    Task<> Bind(ITileMap& tileMap, const DungeonVisual& visual, IPlayerInput& input, ITimeModel& battleTime) override;
    void Unbind() override;
    void Dispose() override;

    IHeroViewFactory& HeroViewFactory() override;
    IEnemyViewFactory& EnemyViewFactory() override;
    IObstacleViewFactory& ObstacleViewFactory() override;
    IAreaMarkerFactory& AreaMarkerFactory() override;
    IPathDrawer& PathDrawer() override { return *_pathDrawer; }
    IRewardDropper& RewardDropper() override { return *_rewardDropper; }
    ITileToScreenPoint& TileToScreenPoint() override { return *_tileToScreenPoint; }
    IBattleSounds& Sounds() override { return *_sounds; }
    IBattleSoundController& Music() override { return *_music; }

    void ShowTileMarker(TilePosition tile) override { _tileMarker = tile; }
    void HideTileMarker() override { _tileMarker.reset(); }

private:
    void SetBackground(const std::string& name);
    void Collect(platform::SceneFrame& frame, const platform::Camera& camera);

    platform::Templates& _templates;
    platform::World& _world;
    platform::SceneSurface& _surface;
    ParticleStage& _particles;
    WorldOverlay& _overlay;
    platform::Tweens& _tweens;

    // They stay usable after the scene has gone, for those who are closed after it.
    Ref<BattleObjectPool> _objectPool;
    Ref<TileMapView> _tileMapView;
    Ref<battle::TileToScreenPoint> _tileToScreenPoint;
    Ref<AreaMarkerControllerFactory> _markerControllerFactory;
    Ref<battle::PathDrawer> _pathDrawer;
    Ref<BattleSounds> _sounds;
    Ref<BattleSoundController> _music;
    Ref<UnitViewFactories> _units;
    Ref<IRewardDropper> _rewardDropper;

    std::optional<TilePosition> _tileMarker;
    Subscription _onCollecting;
};

}   // namespace battle
