/*
 * Declares the battle's classes and structs by name alone, so that headers can hold pointers and
 * references to them without including each other. A file that calls a member, creates an object
 * or derives from one of them must include the defining header. The same holds for the two
 * aliases: the glm header included here only declares its types, so using their values takes glm's
 * full headers.
 */
#pragma once
// Names that the fight's headers use of each other. `using namespace base` lets tasks, references and events read
// plainly.
#include <glm/fwd.hpp>

namespace base {
// Declared in their own namespace: the same line inside `battle` would create a second, unrelated
// class.
class Frames;
class Random;
}   // namespace base

namespace battle {

using namespace base;

/// A point of the scene; the grid has `GridPoint`.
using WorldPoint = glm::vec3;
using WorldRotation = glm::quat;

// map
class ActionPointsService;
class DamageCalculator;
class HealthService;
class IActionPointsRead;
class IAreaCalculator;
// The names alone show no inheritance: converting a reference to a base class needs the definition
// of the derived class.
class IDamageable;
class IDamageModificator;
class IEnvironmentObject;
class IHealthServiceReadOnly;
class IObstaclesLifecycleController;
class IStatus;
class IStatusable;
class ITile;
class ITileMap;
class ITileMapMovable;
class ITileMapObject;
class StatusPresenter;
class TileMapArea;
class Unit;
struct DamageInfo;
struct HealthPointsPack;
struct ObstacleSpawnInfo;
struct Path;
struct TileMapRectTransform;
struct TilePosition;

// flow
class BattleStartCardSet;
class HeroPresenter;
class IBattleProgressReceiver;
class IHeroObserver;
class ILevelCompleteHandler;
class ITimeModel;
class ITutorialController;
class Turn;
class TurnController;
struct BattleResult;
struct DungeonRewards;
struct DungeonVisual;
struct HeroModel;
struct SpawnInfo;

// abilities
class AbilitiesHandler;
class AbilityAreaCalculator;
class AbilityController;
class AbilityDamageCalculator;
class CardDeckService;
class CardHandService;
class IAbilityCard;
class IAbilityDamageModificator;
class IAffectedAreaCalculator;
class ICardsService;
class IHandSlot;
class PossibleDamageView;
struct AbilityUseInfo;
// A function may be declared with this struct by value while only its name is known; defining or
// calling it needs `CardKey.h`.
struct CardKey;
struct CardStatsModel;

// enemies
class AttackDamageCalculator;
class EnemyController;
class EnemyFactory;
class EnemyLifecycleController;
class IAIController;
class IEnemyBalanceService;
class IEnemyDeathTrigger;
class IEnemyModel;
class IEnemyObserver;
class IEnemySpawner;
struct EnemyDeath;

// input
class InputsFactory;
class IPlayerInput;
class PlayerInput;
class IPlayerMarkersPresenter;
class PlayerInputController;

// view
class IAnimationsPresenter;
class IAreaMarkerFactory;
class IBattleScene;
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
class IUnitView;

// ui
class IBattleCardInfoPopup;
class IBattleScreen;
class INotificationView;

}   // namespace battle
