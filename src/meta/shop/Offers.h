#pragma once
// The shop's offers as the rest of the game sees them.
#include <optional>
#include <string_view>
#include <vector>

#include "base/Clock.h"
#include "base/Object.h"
#include "meta/shop/Boosters.h"

namespace meta {

/// What is sold, and for how much. Show it, and hand the same back to buy it: then the player gets what he has seen at
/// that price, whatever has taken its place since.
struct OfferModel {
    Ref<BoosterModel> Booster;
    std::optional<CardReward> Card;   // sold in place of what is in the booster
    meta::Cost Cost;
    bool CanBuy = true;   // false: shown as taken, until the next one comes

    const std::string& Id() const { return Booster->Id(); }
};

class IOffer : public virtual Object {
public:
    virtual std::optional<OfferModel> CurrentModel() = 0;   // none: there is nothing to show
    virtual TimeSpan TimeLeft() = 0;      // until it ends, or the next one comes; 0 when it has no end yet
    virtual bool Suggested() const = 0;   // the player has been shown it
};

enum class TimedOffer { Started, MiniSpecial, Personal, DailySpecial, Free };

class IOfferMetaService : public virtual Object {
public:
    virtual void OnDungeonPass(std::string_view dungeonId) = 0;
    virtual int PacksPurchasedCount() const = 0;
    virtual bool FreeOfferAvailable() const = 0;   // the badge of the shop's tab
    virtual void OnFreeOfferSeen() = 0;            // the player has opened the shop

    virtual IOffer& GetOffer(TimedOffer offer) = 0;
    virtual void OnOfferSuggested(TimedOffer offer) = 0;   // the player is shown it: the time of some begins with it
    virtual const std::vector<Ref<IOffer>>& DailyCards() const = 0;
    virtual OfferModel GetOfferModel(std::string_view id) const = 0;   // of what is always for sale

    struct Purchase {
        bool Success = false;
        std::vector<CardReward> Rewards;   // the player has them already
    };
    /// One at a time: while one is under way, others fail.
    virtual Task<Purchase> TryPurchaseOffer(OfferModel shown) = 0;
    /// The store has delivered it long after it was paid.
    virtual void OnDelivered(const BoosterModel& booster, const std::vector<CardReward>& rewards) = 0;
};
/// Watches how the player fights, to offer what fits.
class IPersonalOfferCalculationService : public virtual Object {
public:
    virtual void OnUseAbility(CardType card) = 0;
    virtual void OnLevelComplete(bool win) = 0;
};

}   // namespace meta
