#pragma once
// What surrounds a battle: what a run hands in, and what it gets back. The run implements the interfaces here.
#include <string>
#include <vector>

#include "base/tasks/Task.h"
#include "rules/CardStats.h"
#include "rules/Enums.h"
#include "rules/hazards/Obstacles.h"
#include "rules/records/Status.h"
#include "rules/view/IBattleScene.h"

namespace battle {

/// One enemy or destructible object to place.
struct SpawnInfo {
    battle::EnemyType EnemyType{};
    battle::EnemyMode EnemyMode{};
    battle::TilePosition TilePosition;   // the tile of lowest X and Z
    int Level = 1;
    EnemyCreationMethod CreationMethod{};
    std::string ToString() const;   // four lines
    BOOST_DESCRIBE_CLASS(SpawnInfo, (), (EnemyType, EnemyMode, TilePosition, Level, CreationMethod), (), ())
};

/// A barrel or a chest alone. Rooms write theirs as `SpawnInfo`.
struct SpecialObjectSpawnInfo {
    EnemyType ObjectType{};
    battle::TilePosition TilePosition;
    int Level = 1;
    BOOST_DESCRIBE_CLASS(SpecialObjectSpawnInfo, (), (ObjectType, TilePosition, Level), (), ())
};

/// The room: how large it is and what stands where. No two things may stand on one tile, except under a unit.
struct LevelTemplate {
    std::string Id;
    GridSize Size;
    std::vector<TilePosition> HeroSpawns;   // one of them is taken
    std::vector<SpawnInfo> SpawnInfos;
    std::vector<ObstacleSpawnInfo> ObstaclesSpawns;
    std::vector<SpawnInfo> SpecialObjectSpawns;   // barrels, chests: placed before the hero, without effects
    BOOST_DESCRIBE_CLASS(LevelTemplate, (), (Id, Size, HeroSpawns, SpawnInfos, ObstaclesSpawns, SpecialObjectSpawns),
                         (), ())
};

/// The pace of the first moments and of a lost battle. Seconds.
struct SpawnVisualSettings {
    float DelayBetweenMobSpawnMin = 0, DelayBetweenMobSpawnMax = 2;   // each enemy draws its own
    float DelayBetweenSpawnEffectAndAnimation = 0.5f;
    bool CycleEnemiesAnimation = false;   // the victors celebrate until the screen goes
    BOOST_DESCRIBE_CLASS(SpawnVisualSettings, (),
                         (DelayBetweenMobSpawnMin, DelayBetweenMobSpawnMax, DelayBetweenSpawnEffectAndAnimation,
                          CycleEnemiesAnimation),
                         (), ())
};

/// How the place looks; the texts name content.
struct DungeonVisual {
    std::string Background;               // a scene template
    std::string ObstacleViewsConfig;      // which views show which obstacle
    std::string EnemyTemplatesOverride;   // or empty: the usual ones
    battle::SpawnVisualSettings SpawnVisualSettings;
    std::string SoundId = "World1";   // the world whose music plays
    bool WorldBoss = false;
};

/// What the run says about its hero. The battle changes nothing here.
struct HeroModel : public virtual Object {
    std::vector<Ref<IStatus>> Statuses;   // those for enemies (IDungeonEnemyStatus) are not given to the hero
    int CurrentHp = 0, MaxHp = 0;
    int DropCost = 2;   // action points for a new hand
    std::vector<Ref<IReadonlyCardModel>> DeckModel;
    int CardHandCapacity = 4;
    HeroLook Look;
};

/// Values of the constant table and the player's settings.
struct BattleSettings {
    float DefaultBattleSpeed = 1;   // the first time scale; above 0
    float ClickHoldingThreshold = 0.2f,
          ClickHoldingDuration = 0.5f;   // seconds a tile is held before and while the mark grows
    bool UseConfirms = false;            // a clicked card asks before it is used
    BOOST_DESCRIBE_CLASS(BattleSettings, (),
                         (DefaultBattleSpeed, ClickHoldingThreshold, ClickHoldingDuration, UseConfirms), (), ())
};

/// What the run says about the whole battle.
struct BattleModel : public virtual Object {
    LevelTemplate Level;
    DungeonVisual Visual;
    std::vector<Ref<IStatus>> Statuses;   // hold for the whole battle; enemies receive those that are for them
    int DefaultEnemyLevel = 1;            // of what is summoned
    BattleSettings Settings;
    bool NeedResurrect = false;   // the hero comes in dead and is offered a resurrection first
};

struct Reward {
    int Soft = 0, Hard = 0, Cards = 0;
    BOOST_DESCRIBE_CLASS(Reward, (), (Soft, Hard, Cards), (), ())
};
struct DungeonRewards {
    Reward BattleReward, DungeonReward;
    int Soft() const noexcept { return BattleReward.Soft + DungeonReward.Soft; }
    int Hard() const noexcept { return BattleReward.Hard + DungeonReward.Hard; }
    int Cards() const noexcept { return BattleReward.Cards + DungeonReward.Cards; }
    BOOST_DESCRIBE_CLASS(DungeonRewards, (), (BattleReward, DungeonReward), (), ())
};

/// What a battle ends with.
struct BattleResult {
    bool Win = false;
    int CurrentHp = 0;
    DungeonRewards LevelRewards;
    bool IsExit = false;   // the player left
    /// For analytics: "Win", "Lose" or "Exit".
    const char* Text() const noexcept { return IsExit ? "Exit" : Win ? "Win" : "Lose"; }
};

class ILevelRewardService : public virtual Object {
public:
    virtual DungeonRewards Reward() const = 0;                        // so far in this battle
    virtual DungeonRewards AddReward(const IEnemyModel& enemy) = 0;   // credits a kill; the answer is for this one
};

/// Hears what happens in the battle. It outlives the battle; override what is of interest.
class IBattleProgressReceiver : public virtual Object {
public:
    // From the mode that plays the battle, before and after it
    virtual void BattleStart() {}
    virtual void BattleEnd(LevelResult) {}
    virtual void BattleDispose() {}   // no more battles follow
    // From the battle
    virtual void BattleWon(const BattleResult&) {}   // its ending is still to be seen
    virtual void OnUseAbility(CardType) {}
    virtual void EnemyDied(EnemyType) {}
    virtual void OnTurnEnd() {}
    virtual void OnDropHand() {}
    virtual void OnResurrect() {}
    virtual void UpdateHealth(int /*current*/, int /*maximum*/) {}
    virtual void SaveRewards() {}
    virtual void UpdateRewards() {}   // as they were saved last
};

/// The run's own steps around the end of a battle.
class IBattleObserver : public virtual Object {
public:
    virtual Task<> BeforeBattleFinish(BattleResult result) = 0;   // before the ending is played
    virtual void Resurrect(bool forHard) = 0;                     // the player paid, with hard currency or by an ad
    virtual void SaveProgress() = 0;
    virtual void LevelComplete(const BattleResult& result) = 0;
};

/// What the HUD counts: the floors of a dungeon, or the turns left in the endless mode.
class IBattleProgressCounter : public virtual Object {
public:
    virtual bool CountsTurns() const = 0;
    virtual int Current() const = 0;
    virtual int Last() const = 0;
    virtual Event<>& ChangedEvent() = 0;
};

/// Switches of the debug panel.
class IBattleDebugSwitches : public virtual Object {
public:
    virtual bool ResurrectAfterDeath() const = 0;   // enemies come back instead of dying
};

/// The notices at the start of a room: boss, auras, final battle.
class IBossNotification : public virtual Object {
public:
    /// `again`: the player asked to see it once more.
    virtual Task<> TryShowBossNotification(bool again) = 0;
    virtual void TryHideBossNotification() {}
};

}   // namespace battle
