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
#include "rules/BattleRun.h"
#include "rules/map/Health.h"

namespace meta {

enum class LevelModelStatus { None = 0, OnNextFloor = 1, Open = 2, Available = 3, Passed = 4 };

class IDungeonLevelModel : public virtual Object {
public:
    virtual int Id() const = 0;
    virtual int FloorId() const = 0;
    virtual DungeonLevelType LevelType() const = 0;
    virtual LevelModelStatus Status() const = 0;   // bits
    bool Is(LevelModelStatus all) const { return (int(Status()) & int(all)) == int(all); }
    virtual const DungeonFloor& Floor() const = 0;
    virtual Event<>& EventChange() = 0;
};

/// The run that is under way, or the last one.
class IDungeonInProgressModel : public virtual Object {
public:
    virtual IDungeonModel& DungeonInfo() const = 0;
    virtual const DungeonStructure& Structure() const = 0;
    virtual const std::vector<Ref<IDungeonLevelModel>>& Levels() const = 0;
    virtual int LastFloorIndex() const = 0;
    virtual std::optional<int> NextFloor() const = 0;   // none: the last one is cleared
    virtual const ReactiveProperty<HealthPointsPack>& Health() const = 0;
    virtual const ReactiveProperty<DungeonRewards>& Rewards() const = 0;
    virtual std::vector<Ref<IStatus>> Statuses() const = 0;   // the run's, the dungeon's and the hero's
    virtual int LevelsCountCompleted() const = 0;
    virtual int TurnsCountMade() const = 0;
    virtual const std::optional<std::vector<CardReward>>& CardRewards() const = 0;
    bool IsHeroDead() const { return Health().Value().CurrentPoints < 1; }
};

class IDungeonProgressService : public virtual IBattleProgressReceiver {
public:
    virtual Ref<IDungeonInProgressModel> CurrentDungeon() const = 0;   // none before the first run
    virtual bool HasUnCompletedBattle() const = 0;
    virtual bool PausedInBattle() const = 0;   // a room was entered and not left
    virtual int LastStartedLevelId() const = 0;

    virtual void DungeonEntry(Ref<IDungeonModel> dungeon) = 0;
    virtual void OnStartLevel(IDungeonLevelModel& room) = 0;
    virtual void ApplyLevelResult(IDungeonLevelModel& room, const BattleResult& result) = 0;
    virtual void LevelPassWithoutBattle(IDungeonLevelModel& room) = 0;
    virtual void DealDamage(int damage) = 0;
    virtual void DealHeal(int heal) = 0;
    virtual Reward GetChestReward(const IDungeonLevelModel& room) = 0;   // drawn anew
    virtual void ApplyChestReward(const Reward& reward) = 0;
    virtual void AddStatus(Ref<IStatus> status) = 0;
    virtual void DropStatus(const std::function<bool(const IStatus&)>& which) = 0;
    virtual Ref<IStatus> FindStatus(const std::function<bool(const IStatus&)>& which) const = 0;
    virtual void OnPreShowReward(std::vector<CardReward> cards, const DungeonRewards& rewards) = 0;
    virtual void DungeonLeave(IDungeonInProgressModel& run, bool passed) = 0;
    virtual void ResetCurrentDungeon() = 0;

    int NumberOfLooses = 0;   // in a row, since the program began
    bool LoosePopupShowed = false;
};

/// What is offered between two floors.
class IChoiceService : public virtual Object {
public:
    virtual std::vector<Ref<IStatus>> GetModels() = 0;   // the heal first; drawn anew
    virtual void ApplyStatus(Ref<IStatus> choice) = 0;
    virtual void RegisterLastChoice() = 0;
    virtual void TryReapplyLastChoice() = 0;
    virtual std::vector<std::variant<int, std::string>> GetDescriptionValues(const IStatus& choice) const = 0;
    virtual std::vector<ChoiceType> GetUsedChoices() const = 0;   // for analytics
    virtual void ClearAnalyticsData() = 0;
};

class IResurrectionService : public virtual Object {
public:
    virtual bool Resurrected() const = 0;
    virtual int CurrentResurrectionCost() const = 0;
    virtual float ResurrectionTimerDuration() const = 0;
    virtual void OnResurrection() = 0;
    virtual void ResetState() = 0;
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
