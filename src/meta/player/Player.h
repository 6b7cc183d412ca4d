#pragma once
// Small services that keep one record of the save each.
#include <algorithm>
#include <optional>
#include <string>

#include "base/Clock.h"
#include "base/Event.h"
#include "base/tasks/Sources.h"
#include "meta/Enums.h"
#include "meta/balance/IPlayerStatsModel.h"
#include "rules/turns/ITutorialController.h"

namespace meta {

/// All the experience at which a level's way begins, and at which the level is reached.
struct ExperienceThreshold {
    int Low = 0, Up = 0;
};
class IExperienceLevelService;
struct ExperienceChangedEventArgs {
    const IExperienceLevelService& ExperienceModel;
    int CurrentLevel = 0, CurrentLevelHp = 0;
};

/// The level rises by experience alone, and experience comes from upgrades of cards.
class IExperienceLevelService : public virtual IPlayerStatsModel {
public:
    virtual void ExperienceUp(int value) = 0;
    virtual Event<const ExperienceChangedEventArgs&>& ExperienceChangedEvent() = 0;
    virtual Event<>& LevelUpEvent() = 0;

    virtual int MaxLevel() const = 0;
    virtual int CurrentExperience() const = 0;                            // since the beginning of the game
    virtual ExperienceThreshold CurrentExperienceThreshold() const = 0;   // on the way to the next level
    virtual int CalculateHpByLevel(int level) const = 0;
    virtual int GetRewardValue(int level) const = 0;

    int PrevLevel() const { return std::max(CurrentLevel() - 1, 1); }
    int NextLevel() const { return std::min(CurrentLevel() + 1, MaxLevel()); }
    int PrevLevelHp() const { return CalculateHpByLevel(PrevLevel()); }
    int CurrentLevelHp() const { return CalculateHpByLevel(CurrentLevel()); }
    int NextLevelHp() const { return CalculateHpByLevel(NextLevel()); }
    int UpHpValue() const { return NextLevelHp() - CurrentLevelHp(); }
    int CurrentHardRewardValue() const { return GetRewardValue(CurrentLevel()); }
    int NextHardRewardValue() const { return GetRewardValue(NextLevel()); }
    // The last level shows the way to itself, as a full bar.
    int LevelExperienceCurrent() const { return CurrentExperience() - CurrentExperienceThreshold().Low; }
    int LevelExperienceMax() const { return CurrentExperienceThreshold().Up - CurrentExperienceThreshold().Low; }
};

struct EventEnergyChangedParam {
    EventEnergyChangedParam(int currentValue, int oldValue)
        : CurrentValue(currentValue), OldValue(oldValue), DeltaValue(currentValue - oldValue) {}
    int CurrentValue, OldValue, DeltaValue;
};

class IEnergyService : public virtual Object {
public:
    struct Offer {
        int Cost = 0, Value = 0;
    };
    virtual int Energy() const = 0;           // grows with the clock
    virtual int RestoredEnergy() const = 0;   // what of it has come back since the last change
    virtual int MaxEnergy() const = 0;
    virtual int EnergyForDungeon() const = 0;
    virtual int OneEnergyRestoreTime() const = 0;                // seconds
    virtual std::int64_t SecondsBeforeRestoreNext() const = 0;   // 0 when full
    virtual std::int64_t SecondsBeforeFullRestore() const = 0;   // as if the next point began now
    virtual bool EnoughEnergyToBattle() const = 0;
    virtual int LostEnergyAdRepairCountForDay() = 0;   // begins a new day
    virtual int EnergyAdRepairValue() const = 0;
    virtual Offer GetEnergyOfferData(bool bigPack) const = 0;
    bool FullEnergy() const { return Energy() >= MaxEnergy(); }

    virtual void OnStartDungeon() = 0;
    virtual void AddEnergy(int count) = 0;
    virtual bool TryBuyForCurrency(int cost, int value) = 0;
    virtual void BuyForFree(bool bigPack) = 0;
    virtual Task<bool> TryBuyEnergyForAds() = 0;
    /// Spent, bought or given. What comes back with the clock is not told.
    virtual Event<const EventEnergyChangedParam&>& EventEnergyChanged() = 0;
};

class IAdvertisementService : public virtual Object {
public:
    virtual bool IsRewardedAvailable() const = 0;
    /// True: watched to the reward. Whatever else became of it is false. `timeout`: the seconds that it may take to
    /// load, if none is there.
    virtual Task<bool> ShowRewardAsync(CancellationToken ct = {}, float timeout = 0) = 0;

    // For developers.
    virtual int AdvertisementCounter() const = 0;   // how many the player may still watch
    virtual TimeSpan RemainingTime() const = 0;     // of the window in which they are counted
    virtual void ResetCounter() = 0;
};

/// What was learnt or shown once and for all.
class ITutorialService : public virtual ITutorialFlags {
public:
    // The first time, `Set` also does what belongs to the end of a lesson: the deck of the first fight gives way to a
    // whole one.

    /// All lessons up to the first dungeon count as passed. False: they were.
    virtual bool TrySkipTutorial() = 0;
    /// Replaces a deck that the lesson about the deck cannot be had with. Any other is the player's own.
    virtual void StartDeckTutorial() = 0;
};

/// A session is one run of the program.
class ISessionService : public virtual Object {
public:
    virtual DateTime FirstSessionStart() const = 0;
    virtual DateTime PreviousDaysLastSessionStart() const = 0;   // of the last day before this one
    /// The start of the last session of ten minutes or more; none before there was one.
    virtual const ReactiveProperty<std::optional<DateTime>>& LastLongSessionStart() const = 0;
    virtual const ReactiveProperty<DateTime>& LastSessionEnd() const = 0;   // follows the clock, by the minute
};

class IUpdateHandleService : public virtual Object {
public:
    virtual bool WasUpdate() const = 0;   // the player has not seen yet what is new
    virtual void OnUpdateShow() = 0;
    virtual Task<bool> HasUpdate() = 0;   // a newer version has been published; false without a network
};

class ISettingService : public virtual Object {
public:
    virtual bool UseConforms() const = 0;   // a tapped card asks before it is used
    virtual void SetUseConforms(bool use) = 0;
    virtual bool AutoPlay() const = 0;
    virtual void SetAutoPlay(bool play) = 0;
};

class IPolicyService : public virtual Object {
public:
    virtual bool PolicyApplied() const = 0;
    virtual void ApplyPolicy() = 0;
    virtual Event<>& EventPolicyApplied() = 0;
};

class IScreenInfoService : public virtual Object {
public:
    virtual bool ScreenWasOpen(ScreenType type) const = 0;
    virtual void ScreenOpened(ScreenType type) = 0;
};

/// Who the player is in the endless mode.
class IUserService : public virtual Object {
public:
    virtual const ReactiveProperty<std::string>& Nickname() const = 0;
    virtual const ReactiveProperty<int>& Rating() const = 0;
    virtual void SetNickname(std::string nickname) = 0;
    virtual void AddRating(int change) = 0;
    virtual const std::string& CloudDocumentId() const = 0;   // of the player's entry in the leaderboard, or empty
    virtual void SetCloudDocumentId(std::string id) = 0;
};

}   // namespace meta
