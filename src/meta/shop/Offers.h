#pragma once
// The shop's offers as the rest of the game sees them.
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "base/Clock.h"
#include "base/Collections.h"
#include "base/Event.h"
#include "meta/shop/Boosters.h"

namespace meta {

class ITimedOffer;

/// What is sold, and for how much. Show it, and hand the same back to buy it: then the player gets what he has seen at
/// that price, whatever has taken its place since.
struct OfferModel {
    Ref<BoosterModel> Booster;
    std::optional<CardReward> Card;   // sold in place of what is in the booster
    meta::Cost Cost;
    bool CanBuy = true;          // false: shown as taken, until the next one comes
    TimeSpan TimeLeft;           // until it ends, or the next one comes; 0 when it has no end yet
    Ref<ITimedOffer> ChosenBy;   // who has put it on sale; none: it looks after itself

    const std::string& Id() const { return Booster->Id(); }
};

/// Sells one booster and knows what follows from that. There is one for each row of the table, by its `OfferType`.
class IOfferService : public virtual Object {
public:
    virtual OfferModel Model() = 0;   // as it is now
    /// Whether the shown thing may still be sold. One that has turned over may, one that was bought may not.
    virtual bool IsForSale(const OfferModel& shown) = 0;
    virtual Task<OfferPurchase> TryPurchaseOffer(OfferModel shown) = 0;
    /// The player has it: bought just now, or delivered by the store long after it was paid.
    virtual void OnPurchased(const OfferModel& sold, const std::vector<CardReward>& rewards) = 0;

    virtual void TryStartOffer(std::string_view passedDungeonId) = 0;
    virtual void OnShow() = 0;        // the player sees it in the shop
    virtual void OnSuggested() = 0;   // it has come to him by itself
    virtual void Select() = 0;        // he has touched it
};

/// What is on sale for a while. Templates show it by the name under which it is registered.
class ITimedOffer : public virtual Object {
public:
    virtual std::optional<OfferModel> CurrentModel() = 0;   // none: there is nothing to show
    virtual bool Suggested() const = 0;                     // it has come to the player by itself
    virtual void OnSuggested() = 0;                         // it does now: the time of some begins with it

    virtual bool IsForSale(const OfferModel& shown) = 0;   // as that of the service, for what it has chosen itself
    virtual void OnDeclined() {}                           // the player has looked at it and does not want it
};

/// Tells what happens to offers, by their ids.
class IOfferNotifier : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    Event<const std::string&, DateTime> EventTimerStart;   // and when it will end
    Event<const std::string&> EventOfferSuggested, EventOfferPurchased;
};

// What some services tell of themselves: ask for them with `GetOfferModel`.

class IStartedOfferModel : public virtual Object {
public:
    virtual bool Purchased() const = 0;
    virtual bool TimerIsOver() const = 0;
    virtual DateTime FinishTime() const = 0;      // of its time, whether it was bought or not
    virtual DateTime PurchasedTime() const = 0;   // the latest one
};
class IFreeOfferModel : public virtual Object {
public:
    virtual bool Available() = 0;
    virtual bool Shown() const = 0;   // since it is available
};
class ICardsPackOfferModel : public virtual Object {
public:
    virtual int PurchasedCount() const = 0;
};

class IOfferMetaService : public virtual Object {
public:
    using OfferServices = ZKDictionary<std::string, Ref<IOfferService>>;

    virtual const std::string& StartedOfferId() const = 0;
    virtual const std::string& FreeOfferId() const = 0;
    virtual const std::string& UniqueOfferId() const = 0;   // the card of the day beside those of the list

    virtual const OfferServices& Services() const = 0;   // by the ids of their boosters, in the order of the table
    virtual ITimedOffer& GetTimedOffer(std::string_view name) const = 0;
    virtual std::vector<std::string> TimedOffers() const = 0;   // their names
    virtual int PacksPurchasedCount() const = 0;

    virtual void OnDungeonPass(std::string_view dungeonId) = 0;
    /// One at a time: while one is under way, others fail. The player has the rewards already.
    virtual Task<OfferPurchase> TryPurchaseOffer(OfferModel shown) = 0;
    /// The store has delivered it long after it was paid.
    virtual void OnDelivered(const BoosterModel& booster, const std::vector<CardReward>& rewards) = 0;

    void OnOfferSelect(const std::string& id) const { GetService(id).Select(); }
    void OnOfferSuggested(const std::string& id) const { GetService(id).OnSuggested(); }
    void OnOfferShow(const std::string& id) const { GetService(id).OnShow(); }
    OfferModel GetOfferModel(const std::string& id) const { return GetService(id).Model(); }

    /// What one service tells of itself beyond its `OfferModel`.
    template <class T>
    T& GetOfferModel(const std::string& id) const {
        if (auto* model = dynamic_cast<T*>(&GetService(id))) return *model;
        FailToFind(id);
    }
    template <class T>
    std::vector<T*> GetOfferModels() const {
        std::vector<T*> models;
        for (const auto& [id, service] : Services()) {
            if (auto* model = dynamic_cast<T*>(service.Get())) models.push_back(model);
        }
        return models;
    }

private:
    IOfferService& GetService(const std::string& id) const {
        if (const auto* service = Services().Find(id)) return **service;
        FailToFind(id);
    }
    [[noreturn]] static void FailToFind(const std::string& id) {
        throw std::out_of_range("Not found model for " + id + " id");
    }
};

/// Watches how the player fights, to offer what fits.
class IPersonalOfferCalculationService : public virtual Object {
public:
    virtual void OnUseAbility(CardType card) = 0;
    virtual void OnLevelComplete(bool win) = 0;
};

}   // namespace meta
