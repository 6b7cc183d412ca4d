#pragma once
// The numbers stand in saves, tables and level templates: never change or reuse one.
#include <boost/describe/enum.hpp>

namespace battle {

// Each in a header of its own, since new ones come often and few files need their names: `CardType.h`, `EnemyType.h`,
// `StatusType.h`
enum class CardType;
enum class EnemyType;
enum class StatusType;

// The grid

enum class TileType { Ground = 0, Water = 1 };   // all rooms are plain ground
BOOST_DESCRIBE_ENUM(TileType, Ground, Water)

enum class DirectionType { None = 0, Up = 1, Down = 2, Right = 3, Left = 4 };
BOOST_DESCRIBE_ENUM(DirectionType, None, Up, Down, Right, Left)

enum class AreaForm { All = -1, Cross = 0, Circle = 1, Line = 2 };
BOOST_DESCRIBE_ENUM(AreaForm, All, Cross, Circle, Line)

/// Which part of an object a given position names.
enum class TileMapObjectAnchorPosition {
    Center = 1,
    Top = 2,
    Bottom = 4,
    Left = 8,
    Right = 16,
    TopLeft = 10,
    TopRight = 18,
    BottomLeft = 12,
    BottomRight = 20
};
BOOST_DESCRIBE_ENUM(TileMapObjectAnchorPosition, Center, Top, Bottom, Left, Right, TopLeft, TopRight, BottomLeft,
                    BottomRight)

/// Obstacles belong to nobody (`None`).
enum class Faction { None = -1, Neutral = 0, Villain = 1, Hero = 2 };
BOOST_DESCRIBE_ENUM(Faction, None, Neutral, Villain, Hero)

enum class CombatType { None = 0, Mixed = 1, Range = 2, Melee = 3 };
BOOST_DESCRIBE_ENUM(CombatType, None, Mixed, Range, Melee)

enum class ObstacleType { Wall = 1, Crystal = 2, Trap = 3, Mine = 4, Ice = 5, LightningStella = 6, FireDragon = 7 };
BOOST_DESCRIBE_ENUM(ObstacleType, Wall, Crystal, Trap, Mine, Ice, LightningStella, FireDragon)

// Damage and statuses

/// The element of a hit. Nothing resists `Pure`.
enum class EffectAttribute {
    Physic = 0,
    Magic = 1,
    Fire = 2,
    Lightning = 3,
    Earth = 4,
    Water = 5,
    Dark = 6,
    Light = 7,
    Mental = 8,
    Pure = 100
};
BOOST_DESCRIBE_ENUM(EffectAttribute, Physic, Magic, Fire, Lightning, Earth, Water, Dark, Light, Mental, Pure)

enum class ModifierType { Multiplier = 0, Sum = 1 };
BOOST_DESCRIBE_ENUM(ModifierType, Multiplier, Sum)

/// What the player chooses between two floors.
enum class ChoiceType {
    Healing = 0,
    FastStart = 1,
    RandomCardInDeck = 2,
    RandomUpgrade = 3,
    Decomposition = 4,
    Stiffening = 5
};
BOOST_DESCRIBE_ENUM(ChoiceType, Healing, FastStart, RandomCardInDeck, RandomUpgrade, Decomposition, Stiffening)

// Cards

/// The category of a card.
enum class EffectType { Attack = 0, Defence = 1, Support = 2 };
BOOST_DESCRIBE_ENUM(EffectType, Attack, Defence, Support)

/// A `Special` card has its own values for each of its levels 1 to 3.
enum class RarityValue { Common = 0, Rare = 1, Epic = 2, Legendary = 3, Special = 4, Currency = 5 };
BOOST_DESCRIBE_ENUM(RarityValue, Common, Rare, Epic, Legendary, Special, Currency)

// Enemies

enum class EnemyMode { Default = 0, Elite = 1 };
BOOST_DESCRIBE_ENUM(EnemyMode, Default, Elite)

/// `Default` was placed by the level; `Summoned` came during the fight and counts neither as reward nor as kill.
enum class EnemyCreationMethod { Default = 0, Summoned = 1 };
BOOST_DESCRIBE_ENUM(EnemyCreationMethod, Default, Summoned)

// The fight and its room

enum class LevelResult { Lose = 2, Win = 4 };
BOOST_DESCRIBE_ENUM(LevelResult, Lose, Win)

enum class DungeonLevelType { Tutorial = 0, Default = 1, Peaceful = 2, Hard = 3, Random = 4, Boss = 5 };
BOOST_DESCRIBE_ENUM(DungeonLevelType, Tutorial, Default, Peaceful, Hard, Random, Boss)

// Views

/// The look of marked tiles.
enum class MarkType {
    Movement = 1,
    Damage = 2,
    ChooseTarget = 3,
    ValidDamageArea = 4,
    InvalidDamageArea = 5,
    EnemyAim = 6,
    EnemyDamage = 7,
    Fireball = 8,
    StellaAim = 9,
    DragonAim = 10
};
BOOST_DESCRIBE_ENUM(MarkType, Movement, Damage, ChooseTarget, ValidDamageArea, InvalidDamageArea, EnemyAim, EnemyDamage,
                    Fireball, StellaAim, DragonAim)

enum class MarkLayer { Hero = 0, Enemy = 1, DamageArea = 2 };
BOOST_DESCRIBE_ENUM(MarkLayer, Hero, Enemy, DamageArea)

/// The moments that a clip raises. `Cast` is the frame in which a strike or a spell takes effect.
enum class AnimationEventType { Damage = 0, BeginCast = 1, Cast = 2, CastEnd = 3 };
BOOST_DESCRIBE_ENUM(AnimationEventType, Damage, BeginCast, Cast, CastEnd)

enum class FightPose { Default = 1, Defence = 2 };
BOOST_DESCRIBE_ENUM(FightPose, Default, Defence)

/// The battle's toasts.
enum class NotificationType {
    ActionPointChanges = 0,
    UltimateMagicMessage = 1,
    DeadLordAura = 2,
    PlayerTurn = 3,
    EnemyTurn = 4,
    CleanFloor = 5,
    Defeat = 6,
    MineLordAura = 7,
    Trick = 8,
    TitanWrath = 9,
    Concentration = 10,
    AltarBuff = 11,
    AltarDeBuff = 12,
    ImpSummon = 13,
    FinalBattle = 14,
    PlotEnemyMessage = 15,
    InstructorMessage = 16
};
BOOST_DESCRIBE_ENUM(NotificationType, ActionPointChanges, UltimateMagicMessage, DeadLordAura, PlayerTurn, EnemyTurn,
                    CleanFloor, Defeat, MineLordAura, Trick, TitanWrath, Concentration, AltarBuff, AltarDeBuff,
                    ImpSummon, FinalBattle, PlotEnemyMessage, InstructorMessage)

}   // namespace battle
