#pragma once
// Names that the fight's headers use of each other. `using namespace base` lets tasks, references and events read
// plainly.
#include <glm/fwd.hpp>

namespace base {}

namespace battle {

using namespace base;

/// A point of the scene; the grid has `GridPoint`.
using WorldPoint = glm::vec3;
using WorldRotation = glm::quat;

// map
class HealthService;
class ActionPointsService;
class IActionPointsRead;
class IAreaCalculator;
class IDamageable;
class IDamageCalculator;
class IDamageModificator;
class IEnvironmentObject;
class IHealthServiceReadOnly;
class IObstacleModel;
class IObstaclesLifecycleController;
class IStatus;
class IStatusable;
class ITile;
class ITileMap;
class ITileMapMovable;
class ITileMapObject;
class StatusPresenter;
class TileMapArea;
struct DamageInfo;
struct HealthPointsPack;
struct ObstacleSpawnInfo;
struct Path;
struct TileMapRectTransform;
struct TilePosition;

// flow
class IBattleProgressReceiver;
class IHeroPresenter;
class ILevelCompleteHandler;
class ITimeModel;
class ITurn;
class ITutorialController;
struct BattleResult;
struct DungeonRewards;
struct DungeonVisual;
struct HeroModel;
struct SpawnInfo;

// abilities
class IAbilityAreaCalculator;
class IAbilityCard;
class IAbilityController;
class IAbilityDamageCalculator;
class IAbilityDamageModificator;
class IAffectedAreaCalculator;
struct CardStats;
class IHandSlot;
struct AbilityUseInfo;
struct CardKey;

// enemies
class IAIController;
class IAttackDamageCalculator;
class IEnemyController;
class IEnemyDeathTrigger;
class IEnemyModel;
class IEnemyObserver;
class IEnemySpawner;
struct EnemyDeath;

// input
class IPlayerInput;
class IPlayerInputController;
class IPlayerMarkersPresenter;

// view
class IAnimationsPresenter;
class IAreaMarkerFactory;
class IBattleSounds;
class IEffectHandler;
class IEffectPresenter;
class IEnemyView;
class IHeroView;
class IObstacleView;
class IPathDrawer;
class IPlayingAnimationHandle;
class ISpawnedEffectHandler;
class ITileMapObjectView;
class ITileMapView;
class ITileToScreenPoint;
class ITileView;

// ui
class IBattleCardInfoPopup;
class IBattleScreen;
class INotificationView;

}   // namespace battle
