/*
 * Assembles the picture of one battle and feeds it into the frames of the world. The constructor
 * makes the parts that need no view, Entry makes those that depend on the view's camera and
 * settings and subscribes to the collecting of frames, and Bind builds the arena and hands the
 * parts to the unit factories. Collect then adds marks and effects whenever the world collects a
 * frame. Unbind takes the level down again, Dispose ends the collecting and hides the view, and
 * the destructor destroys it.
 */
#include "stage/view/scene/BattleScene.h"

#include "base/log/EngineLog.h"
#include "looks/UnitLooks.h"
#include "platform/input/BoxCollider.h"
#include "platform/scene/Scene.h"
#include "platform/templates/Templates.h"
#include "platform/world/World.h"
#include "rules/map/ITileMap.h"
#include "rules/run/BattleRun.h"
#include "stage/view/effects/ParticleSystem.h"
#include "stage/view/effects/WorldOverlay.h"
#include "stage/view/scene/AreaMarkers.h"
#include "stage/view/scene/BoardCamera.h"
#include "stage/view/scene/RewardDropper.h"
#include "stage/view/scene/SceneParts.h"
#include "stage/view/units/UnitViewFactories.h"

namespace battle {

struct BattleObjectPool::Config : engine::SceneObjectPoolCompositeConfig {
    Config() {
        PoolName = "BattlePool";
        DefaultMaxCount = 64;   // idle views only cost memory until the battle ends
    }
};

// The base class needs the config at construction, so it is made here as an argument and handed on
// to the private constructor.
BattleObjectPool::BattleObjectPool(platform::Scene& scene, platform::Templates& templates)
    : BattleObjectPool(New<Config>(), scene.Create("BattleObjects"), templates) {}
// Bases are initialised before members, so *config is still valid when the base takes it; only
// afterwards is the reference moved into _config.
BattleObjectPool::BattleObjectPool(Ref<Config> config, platform::SceneObject& root, platform::Templates& templates)
    : SceneObjectPoolComposite(*config, templates, root), _config(std::move(config)), _root(root) {}
BattleObjectPool::~BattleObjectPool() {
    // The root may already have gone together with its scene.
    if (_root) _root->Destroy();
}

// The marker factory is given *_tileMapView, so _tileMapView must stay declared before it in the
// class: members are initialised in the order of their declaration. The tile-to-screen converter,
// the path drawer and the reward dropper stay empty until Entry.
BattleScenePresenter::BattleScenePresenter(platform::Scene& scene, platform::Templates& templates,
                                           platform::World& world, platform::SceneSurface& surface,
                                           ParticleStage& particles, WorldOverlay& overlay, platform::Audio& audio,
                                           platform::Tweens& tweens, BattleSoundConfig& soundConfig,
                                           AreaMarkersConfig& markersConfig, UnitLooks& looks)
    : _templates(templates),
      _world(world),
      _surface(surface),
      _particles(particles),
      _overlay(overlay),
      _tweens(tweens),
      _objectPool(New<BattleObjectPool>(scene, templates)),
      _tileMapView(New<TileMapView>()),
      _markerControllerFactory(New<AreaMarkerControllerFactory>(markersConfig, *_tileMapView)),
      _sounds(New<BattleSounds>(audio)),
      _music(New<BattleSoundController>(audio, soundConfig)),
      _units(New<UnitViewFactories>(looks)) {}

BattleScenePresenter::~BattleScenePresenter() {
    if (View()) View()->Owner().Destroy();
}

// Must run once the view exists and before Bind. The accessors PathDrawer, RewardDropper and
// TileToScreenPoint also dereference what is made here.
void BattleScenePresenter::Entry() {
    // The namespace is spelled out because the accessor of the same name hides the class inside
    // this one.
    _tileToScreenPoint =
        New<battle::TileToScreenPoint>(*View()->_camera->Owner().Get<platform::SceneCamera>(), *_tileMapView, _surface);
    _pathDrawer = New<battle::PathDrawer>(*_tileMapView, _overlay, _templates, View()->_pathDrawerConfig);
    _rewardDropper = New<battle::RewardDropper>(*_units, _tweens, View()->_rewardDropper);
    _world.SetEffects(&_particles.Known());
    // The handler holds a bare this, so the subscription must not outlast the presenter; Dispose
    // removes it.
    _onCollecting = _world.Collecting.Subscribe(
        [this](platform::SceneFrame& frame, const platform::Camera& camera) { Collect(frame, camera); });
}

// Everything happens before the return, and the task handed back is already complete. The units
// are initialised after the arena, the path drawer and the music have been given their level.
Task<> BattleScenePresenter::Bind(ITileMap& tileMap, const DungeonVisual& visual, IPlayerInput& input,
                                  ITimeModel& battleTime) {
    platform::SceneObject& stage = *View()->_stage;
    _tileMapView->BuildArena(tileMap, View()->_tiles, View()->_tileCenterShift, input, *_tileToScreenPoint,
                             *_objectPool, stage);
    _pathDrawer->EntryLevel(tileMap);
    _music->SetWorld(visual.SoundId, visual.WorldBoss);
    _units->Initialize({.TileMapView = *_tileMapView,
                        .TileToScreenPoint = *_tileToScreenPoint,
                        .MarkerFactory = *_markerControllerFactory,
                        .Sounds = *_sounds,
                        .ObjectPool = *_objectPool,
                        .Stage = stage,
                        .Camera = *View()->_camera,
                        .PlayerInput = input,
                        .BattleTime = battleTime,
                        .DungeonVisual = visual});
    SetBackground(visual.Background);
    return Task<>::Done();
}

/// A battle can be fought without its room.
void BattleScenePresenter::SetBackground(const std::string& name) {
    // An exception derived from std::exception is logged and goes no further, so Bind still
    // completes and only the room is absent.
    try {
        _templates.Instantiate(name, View()->_stage.Get());
    } catch (const std::exception&) {
        EngineLog::Error(std::current_exception(), "the room of a battle");
    }
}

// Undoes Bind but not Entry: the subscription and the parts made there stay. The units, which were
// set up after the arena, are disposed before the marks are cleared and the arena is destroyed.
void BattleScenePresenter::Unbind() {
    _units->Dispose();
    _markerControllerFactory->ClearAll();
    _pathDrawer->ClearPath();
    _tileMarker.reset();
    _tileMapView->DestroyArena();
}

/// Nothing is seen any more, but the views stay as long as a routine of the battle may still touch them.
void BattleScenePresenter::Dispose() {
    // Collecting ends first, so no later frame asks this presenter for marks. The view is only
    // switched off here; the destructor destroys it.
    _onCollecting.Remove();
    if (View()) View()->Owner().SetActive(false);
    Precedent::Dispose();
}

void BattleScenePresenter::Collect(platform::SceneFrame& frame, const platform::Camera& camera) {
    _markerControllerFactory->AddTo(frame.Marks);
    _pathDrawer->AddTo(frame.Marks);
    // The marker is stored as a tile and turned into a place anew for each frame. It consists of
    // two marks at the same centre, the aimed tile and the cross on it.
    if (_tileMarker) {
        const WorldPoint centre = platform::ToPicture(_tileMapView->IndexToTileCenter(_tileMarker->ToVector2()));
        frame.Marks.push_back({{centre.x, centre.z}, platform::MarkKind::Aimed});
        frame.Marks.push_back({{centre.x, centre.z}, platform::MarkKind::AimMiddle});
    }
    _particles.AddTo(frame.Effects, platform::EffectView::Of(camera.View));
}

// One object serves as the factory of heroes, enemies and obstacles, so all three share what Bind
// gave it.
IHeroViewFactory& BattleScenePresenter::HeroViewFactory() { return *_units; }
IEnemyViewFactory& BattleScenePresenter::EnemyViewFactory() { return *_units; }
IObstacleViewFactory& BattleScenePresenter::ObstacleViewFactory() { return *_units; }
IAreaMarkerFactory& BattleScenePresenter::AreaMarkerFactory() { return *_markerControllerFactory; }

}   // namespace battle
