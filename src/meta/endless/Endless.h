#pragma once
// The endless mode as the rest of the game sees it.
#include <string>
#include <vector>

#include "base/Clock.h"
#include "engine/ui/ScreenUtils.h"
#include "meta/Fwd.h"
#include "meta/shop/Boosters.h"
#include "rules/run/BattleRun.h"

namespace screens {
class EndlessDungeonScreenPresenter;
}

namespace meta {

class EndlessDungeonGameplay;   // one battle, as a flow: ends with an EndlessBattleResult

/// What a battle has changed. All of it has been given already; the lobby only shows it.
struct EndlessBattleResult {
    bool Win = false;
    int RatingBefore = 0, Rating = 0;   // the second is the change
    int TurnsLeft = 0, MaxTurns = 0;
    DungeonRewards Rewards;                // of the enemies
    std::vector<CardReward> Cards;         // those of them that were cards
    std::vector<CardReward> RatingCards;   // kinds that come with a rating
};

class IEndlessDungeonService : public virtual Object {
public:
    virtual bool IsUnlocked() const = 0;
    virtual std::string DungeonIdWhenUnlock() const = 0;   // passing it opens the tower
    virtual Task<> ShowResult(EndlessBattleResult result, engine::IPrecedentNavigation& navigation,
                              CancellationToken ct) = 0;

    bool IsBattlePopupShowed = false;   // since the program began
};

/// What players get who have a rating of this league.
struct EndlessBooster {
    int MinRating = 0, MaxRating = 0;   // both included
    BoosterDef Def;
    std::vector<CardReward> MandatoryCards;
    bool Holds(int rating) const { return MinRating <= rating && rating <= MaxRating; }
};

/// A league in figures alone.
struct EndlessRewardModel {
    int MinRate = 0, MaxRate = 0, CardCount = 0, CurrencyValue = 0;
    BOOST_DESCRIBE_CLASS(EndlessRewardModel, (), (MinRate, MaxRate, CardCount, CurrencyValue), (), ())
};

/// Victories fill a counter. When it is full, the reward of the player's league is his; after that, victories do not
/// count for some hours, unless he pays.
class IEndlessBattleBoosterService : public virtual Object {
public:
    virtual const std::vector<EndlessBooster>& Models() const = 0;   // the lowest league first
    virtual int NumberOfWins() const = 0;
    virtual int MaxNumberOfWins() const = 0;
    /// What the victories lead to. A full counter keeps the league in which it was filled.
    virtual const EndlessBooster& CurrentBooster() const = 0;
    virtual TimeSpan Cooldown() const = 0;   // what is left of it; 0: victories count
    virtual int PriceToReset() const = 0;    // in gems; 0 without a cooldown
    bool HasReward() const { return Cooldown() == TimeSpan() && NumberOfWins() >= MaxNumberOfWins(); }

    virtual void ProcessLevelResult(LevelResult result) = 0;
    /// Gives the reward and begins the cooldown, in one write. The answer is what the player has got, with currency as
    /// cards; nothing if there is no reward yet.
    virtual std::vector<CardReward> OpenCurrentBooster() = 0;
    virtual std::vector<CardReward> GetRewardForBattle(int count) = 0;   // drawn, not given
    virtual void ResetCooldown() = 0;

    // Once in each cooldown, the player is asked whether he will fight for the rating alone.
    virtual bool IsOpenBeforeFightPopup() const = 0;
    virtual void MarkOpenPopupBeforeFight() = 0;
};

/// The tower's page as the lesson about it leads through it.
class IEndlessDungeonScreenPresenter : public virtual engine::IScreen {
public:
    virtual Task<> WaitForPlay() = 0;   // the battle begins right afterwards
    virtual Task<> WaitForRewardTouch() = 0;
    virtual Task<> WaitForReceiveReward() = 0;   // which opens with that touch
    virtual void ShowVictoriesHint() = 0;
    virtual void HideVictoriesHint() = 0;
};
inline constexpr engine::ScreenOf<screens::EndlessDungeonScreenPresenter, void()> EndlessDungeonScreen;

}   // namespace meta
