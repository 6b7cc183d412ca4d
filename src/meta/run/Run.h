#pragma once
#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "base/Event.h"
#include "base/tasks/Sources.h"
#include "meta/cards/ICardsService.h"
#include "meta/worlds/Worlds.h"
#include "rules/map/Health.h"
#include "rules/records/Choices.h"
#include "rules/run/BattleRun.h"

// A run leads from room to room through one dungeon. `IDungeonProgressService` is the only one that changes it:
//
//     progress.DungeonEntry(dungeon);                        // the first room is the one with the id 0
//     for (const auto& room : progress.CurrentDungeon()->Levels())
//         if (room->Available()) ...                         // the player may go there now
//     progress.OnStartLevel(*room);                          // from here on a restart leads back into this room
//     progress.ApplyLevelResult(*room, result);              // or LevelPassWithoutBattle; changes all rooms' status
//     progress.DungeonLeave(*progress.CurrentDungeon(), won);

namespace meta {

enum class LevelModelStatus { None = 0, OnNextFloor = 1, Open = 2, Available = 3, Passed = 4 };

/// What decides about the loot of a room.
struct RoomRewardTerms {
    int EnemyLevel = 1;         // of chests
    float HardToSoft = 1;       // so many coins are worth a gem
    int ChestCardDrop = 0;      // cards in a chest that holds cards
    float CardDropChance = 0;   // for each kill, in percent
    bool WithoutReward = false;
};

/// One room on the map of a run.
class IDungeonLevelModel : public virtual Object {
public:
    virtual int Id() const = 0;
    virtual int FloorId() const = 0;
    virtual DungeonLevelType LevelType() const = 0;
    virtual LevelModelStatus Status() const = 0;              // bits
    virtual const std::vector<int>& NextLevels() const = 0;   // the ids of the rooms that it leads to
    virtual const DungeonFloor& Floor() const = 0;
    virtual RoomRewardTerms RewardTerms() const = 0;
    /// After each step of the run, whether this room has changed or not.
    virtual Event<>& EventChange() = 0;

    bool Is(LevelModelStatus all) const { return (int(Status()) & int(all)) == int(all); }
    bool Open() const { return Is(LevelModelStatus::Open); }             // shown on the map
    bool Available() const { return Is(LevelModelStatus::Available); }   // can be entered now
    bool Passed() const { return Is(LevelModelStatus::Passed); }
};

/// The run that is under way, or the last one.
class IDungeonInProgressModel : public virtual Object {
public:
    virtual IDungeonModel& DungeonInfo() const = 0;
    virtual const DungeonStructure& Structure() const = 0;
    /// In the order of the structure: the way in comes first, the boss last.
    virtual const std::vector<Ref<IDungeonLevelModel>>& Levels() const = 0;
    virtual IDungeonLevelModel* GetLevel(int id) const = 0;   // or none
    virtual IDungeonLevelModel* LastPassed() const = 0;       // where the hero stands, or none
    virtual int LastFloorIndex() const = 0;
    virtual std::optional<int> GetNextFloor() const = 0;   // none: the last one is cleared
    virtual const ReactiveProperty<HealthPointsPack>& Health() const = 0;
    virtual const ReactiveProperty<DungeonRewards>& Rewards() const = 0;
    virtual std::vector<Ref<IStatus>> Statuses() const = 0;   // the run's, the dungeon's and the hero's
    virtual int LevelsCountCompleted() const = 0;
    virtual int TurnsCountMade() const = 0;
    /// Once `OnPreShowReward` has fixed them: a restart shows the same again.
    virtual const std::optional<std::vector<CardReward>>& CardRewards() const = 0;
    /// The reward for the whole dungeon is in `Rewards` already. Set it before `OnPreShowReward`, which saves it.
    virtual bool DungeonRewardApplied() const = 0;
    virtual void SetDungeonRewardApplied() = 0;
    /// The choice that followed the room last finished was taken: a restart must not offer it again.
    virtual bool ChoiceTaken() const = 0;
    bool IsHeroDead() const { return Health().Value().CurrentPoints < 1; }
};

/// Changes the run and saves each change. Also hears of the run's battles.
class IDungeonProgressService : public virtual IBattleProgressReceiver {
public:
    /// None before the first run. The last one stays when it has ended.
    virtual Ref<IDungeonInProgressModel> CurrentDungeon() const = 0;
    const Ref<IDungeonLevelModel>& FirstLevel() const { return CurrentDungeon()->Levels().front(); }   // the way in
    const Ref<IDungeonLevelModel>& LastLevel() const { return CurrentDungeon()->Levels().back(); }     // the boss
    virtual bool HasUnCompletedBattle() const = 0;   // there is a saved run
    virtual bool PausedInBattle() const = 0;         // a room was entered and not left
    virtual int LastStartedLevelId() const = 0;
    /// The fight in that room, when the game was closed after the last blow and before its ending had been seen.
    virtual std::optional<BattleResult> UnseenVictory() const = 0;

    virtual void DungeonEntry(Ref<IDungeonModel> dungeon) = 0;
    virtual void OnStartLevel(IDungeonLevelModel& room) = 0;
    /// Won or lost. Statuses that were gained in the run end with it.
    virtual void ApplyLevelResult(IDungeonLevelModel& room, const BattleResult& result) = 0;
    virtual void LevelPassWithoutBattle(IDungeonLevelModel& room) = 0;
    virtual void DealDamage(int damage) = 0;
    virtual void DealHeal(int heal) = 0;
    virtual Reward GetChestReward(const IDungeonLevelModel& room) = 0;   // drawn anew, not yet given
    virtual void ApplyChestReward(const Reward& reward) = 0;
    // Statuses gained in the run; those of the dungeon and of the hero are not among them
    virtual void AddStatus(Ref<IStatus> status) = 0;
    virtual void DropStatus(const std::function<bool(const IStatus&)>& which) = 0;
    bool AnyStatus(const std::function<bool(const IStatus&)>& which) const { return FirstOrDefault(which) != nullptr; }
    virtual Ref<IStatus> FirstOrDefault(const std::function<bool(const IStatus&)>& which) const = 0;
    virtual void OnChoiceTaken() = 0;
    virtual void OnPreShowReward(std::vector<CardReward> cards, const DungeonRewards& rewards) = 0;
    virtual void DungeonLeave(IDungeonInProgressModel& run, bool passed) = 0;   // the end of it
    virtual void ResetCurrentDungeon() = 0;                                     // only forgets the saved run

    int NumberOfLosses = 0;   // in a row, since the program began
    bool LossPopupShown = false;
};

/// What is offered between two floors.
class IChoiceService : public virtual Object {
public:
    virtual std::vector<Ref<IChoiceStatus>> GetModels() = 0;   // the heal first; drawn anew
    /// A heal acts at once, all others in the next battles until another choice is taken.
    virtual void ApplyStatus(Ref<IChoiceStatus> choice) = 0;
    virtual Ref<IChoiceStatus> Held() const = 0;   // what the next one replaces, or none: a battle ends it

    // A battle ends the run's statuses, but a choice lasts over floors that offer none.
    virtual void RegisterLastChoice() = 0;     // before a battle's result is applied
    virtual void TryReapplyLastChoice() = 0;   // after a floor without a choice

    /// Amounts of health, or the translated name of a card, as the description of the choice numbers them.
    virtual std::vector<std::variant<int, std::string>> GetDescriptionValues(const IChoiceStatus& choice) const = 0;
    virtual std::string GetUsedChoices() const = 0;   // for analytics: ["Healing","FastStart"]
    virtual void ClearAnalyticsData() = 0;
};

/// An ad revives only who has not come back in this run yet; hard currency always, at a price that doubles.
class IResurrectionService : public virtual Object {
public:
    virtual bool Resurrected() const = 0;   // in this run
    virtual int CurrentResurrectionCost() const = 0;
    virtual float ResurrectionTimerDuration() const = 0;   // seconds
    virtual void OnResurrectionByHard() = 0;               // it was paid for
    virtual void OnResurrectionByAd() = 0;
    virtual void ResetState() = 0;   // the run has ended
};

/// The run as its map sees it.
class IDungeonGameplay : public virtual Object {
public:
    virtual void StartLevel(Ref<IDungeonLevelModel> room) = 0;
    virtual void Exit() = 0;
    virtual bool BattleTutorialAhead() const = 0;
    virtual bool DungeonTutorialAhead() const = 0;
};

struct DungeonResult {
    bool FirstPassed = false;
    Ref<IDungeonModel> Dungeon;
};

}   // namespace meta
