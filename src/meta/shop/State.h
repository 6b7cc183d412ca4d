/*
 * Holds what the shop writes to the save, as plain structs without behaviour. The offers reach
 * them through a `SaveProvider`, change the fields in place and then call `Save`.
 * `BOOST_DESCRIBE_CLASS` lists the fields for reflection, so a new field must be added to that
 * list too, or code that walks the description will not see it. Times are kept as `Ticks` in some
 * structs and as `DateTime` in others, and a default value often stands for "not yet".
 */
#pragma once
#include <utility>

#include "base/Collections.h"
#include "meta/CardReward.h"
#include "meta/State.h"
#include "rules/CardKey.h"

namespace meta {

struct UniqueOfferState : ISingletonState {
    std::string OfferId;
    bool Purchased = false;
    std::optional<CardReward> CurrentReward;
    Ticks ResetCardRewardTime = 0, TargetTime = 0;
    BOOST_DESCRIBE_CLASS(UniqueOfferState, (), (OfferId, Purchased, CurrentReward, ResetCardRewardTime, TargetTime), (),
                         ())
};
// `StartedOffer` only ever sets these flags and does not clear them, which is what makes the offer
// happen once.
struct StartedOfferState {
    bool Purchased = false;
    Ticks PurchasedTime = 0;
    bool TimerStarted = false;
    // Means something only while `TimerStarted` is true; 0 is not a start time.
    Ticks TimerStartTime = 0;
    bool OfferShown = false, OfferSuggested = false;
    BOOST_DESCRIBE_CLASS(StartedOfferState, (),
                         (Purchased, PurchasedTime, TimerStarted, TimerStartTime, OfferShown, OfferSuggested), (), ())
};
// Unlike the started offer this one repeats: `FreeOffer::HasTimer` clears the three flags when the
// wait is over.
struct FreeOfferState {
    bool TimerStarted = false;
    // `TargetTime` stays after the timer has ended. 0 therefore means that no target was ever set,
    // and `FreeOffer::OnPurchased` tells the first purchase from later ones by it.
    Ticks TimerStartTime = 0, TargetTime = 0;
    bool OfferSelected = false, OfferShown = false;
    BOOST_DESCRIBE_CLASS(FreeOfferState, (), (TimerStarted, TimerStartTime, TargetTime, OfferSelected, OfferShown), (),
                         ())
};
struct CardsPackOfferState {
    ZKDictionary<std::string, int> Purchased;
    BOOST_DESCRIBE_CLASS(CardsPackOfferState, (), (Purchased), (), ())
};
struct DailyOfferCardPersistentState {
    struct InternalState {
        CardType Type = battle::kAnyCard;
        int RollCount = 0;
        BOOST_DESCRIBE_CLASS(InternalState, (), (Type, RollCount), (), ())
    };
    std::list<InternalState> LockedCards;
    BOOST_DESCRIBE_CLASS(DailyOfferCardPersistentState, (), (LockedCards), (), ())
};
struct OffersState : ISingletonState {
    // The fields bear the names of their types, so the types are written with `meta::`; without it
    // the name would come to mean the field.
    std::optional<meta::UniqueOfferState> UniqueOfferState;   // only in old files
    meta::StartedOfferState StartedOfferState;
    meta::FreeOfferState FreeOfferState;
    meta::CardsPackOfferState CardsPackOfferState;
    meta::DailyOfferCardPersistentState DailyOfferCardPersistentState;
    // A list, so references to one entry stay valid when others are added.
    std::list<meta::UniqueOfferState> UniqueOfferStates;
    BOOST_DESCRIBE_CLASS(OffersState, (),
                         (UniqueOfferState, StartedOfferState, FreeOfferState, CardsPackOfferState,
                          DailyOfferCardPersistentState, UniqueOfferStates),
                         (), ())
};
struct DailyRewardState : ISingletonState {
    int CurrentDayNumber = 0;
    bool CurrentDayRewardGet = false;
    DateTime CurrentDayRewardGetTime;
    BOOST_DESCRIBE_CLASS(DailyRewardState, (), (CurrentDayNumber, CurrentDayRewardGet, CurrentDayRewardGetTime), (), ())
};
struct PersonalOfferState : ISingletonState {
    bool CanStartCount = false;
    int WinCount = 0;
    std::string CurrentActiveOfferId;
    DateTime StartTime;
    ZKDictionary<std::string, int> Counters;   // in the order in which they began
    std::vector<std::pair<std::string, DateTime>> OffersToWait;
    bool Suggested = false;
    BOOST_DESCRIBE_CLASS(PersonalOfferState, (),
                         (CanStartCount, WinCount, CurrentActiveOfferId, StartTime, Counters, OffersToWait, Suggested),
                         (), ())
};
// A default `StartTime` means that no daily pack has begun yet. After that its date decides when
// `DailySpecialOffer` moves on to the next pack.
struct DailySpecialOfferState : ISingletonState {
    DateTime StartTime;
    bool Suggested = false, Purchased = false;
    // May lie beyond the end of a list that has since shrunk, so it is taken modulo the length
    // when read.
    int CurrentOfferIndex = 0;
    BOOST_DESCRIBE_CLASS(DailySpecialOfferState, (), (StartTime, Suggested, Purchased, CurrentOfferIndex), (), ())
};
// `StartTime` is set by the first suggestion and counts only once `Suggested` is true.
// `PurchasedTime` likewise goes with `Purchased`.
struct MiniSpecialOfferState : ISingletonState {
    bool Suggested = false;
    DateTime StartTime;
    bool Purchased = false;
    DateTime PurchasedTime;
    bool TimerStarted = false;
    Ticks TimerStartTime = 0;
    BOOST_DESCRIBE_CLASS(MiniSpecialOfferState, (),
                         (Suggested, StartTime, Purchased, PurchasedTime, TimerStarted, TimerStartTime), (), ())
};
struct InAppState : ISingletonState {
    std::vector<std::string> DeliveredPurchases;   // the store's ids of the latest ones
    BOOST_DESCRIBE_CLASS(InAppState, (), (DeliveredPurchases), (), ())
};

}   // namespace meta
