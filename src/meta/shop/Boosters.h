#pragma once
// A booster is whatever the game sells or gives as one bundle: random cards, fixed cards and currency. Every offer and
// every day of the calendar is one.
#include <optional>
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "meta/balance/Constants.h"
#include "meta/cards/ICardsService.h"
#include "meta/player/PricedItem.h"

namespace meta {

enum class OfferType {
    StartedOffer = 0,
    Booster = 1,
    FreeOffer = 2,
    UniqueOffer = 3,
    CardOffer = 4,
    EndlessBooster = 5
};
BOOST_DESCRIBE_ENUM(OfferType, StartedOffer, Booster, FreeOffer, UniqueOffer, CardOffer, EndlessBooster)

struct BoosterDef {
    std::string Id;   // also the store's name, if it costs real money
    meta::OfferType OfferType{};
    int RandomCardCount = 0;
    std::string MandatoryCards;   // "FireBall:2, Healing"
    int Soft = 0, Hard = 0;
    float CommonDropChange = 0, RareDropChange = 0, EpicDropChange = 0, LegendaryDropChange = 0;   // weights
    int Cost = 0;
    meta::CostType CostType = meta::CostType::Free;
    int TimerDuration = 0;     // its unit depends on the offer: minutes, or an hour of the day
    DungeonName DungeonId;     // whose first pass starts the timer
    std::string CustomPrice;   // of a unique offer: "Common:30:5" is 5 copies for 30
    CardDropChance DropChance() const {
        return {CommonDropChange, RareDropChange, EpicDropChange, LegendaryDropChange, 0};
    }
    BOOST_DESCRIBE_CLASS(BoosterDef, (),
                         (Id, OfferType, RandomCardCount, MandatoryCards, Soft, Hard, CommonDropChange, RareDropChange,
                          EpicDropChange, LegendaryDropChange, Cost, CostType, TimerDuration, DungeonId, CustomPrice),
                         (), ())
};
/// What the endless mode gives to players of that rating.
struct EndlessBoosterDef {
    int MinRating = 0, MaxRating = 0;
    std::string BoosterId;
    BOOST_DESCRIBE_CLASS(EndlessBoosterDef, (), (MinRating, MaxRating, BoosterId), (), ())
};
/// A day of the calendar, from 1.
struct DailyRewardDef {
    int DayNumber = 0;
    std::string BoosterId;
    BOOST_DESCRIBE_CLASS(DailyRewardDef, (), (DayNumber, BoosterId), (), ())
};

/// The fixed cards of a booster, from such a text: "FireBall:2, Healing". Raises `std::invalid_argument` for another
/// one.
std::vector<CardReward> ParseMandatoryCards(std::string text);

class BoosterModel final : public PricedItem {
public:
    /// Raises for a list of fixed cards that cannot be read.
    BoosterModel(const BoosterDef& def, Lazy<IPaymentService> payment);

    const BoosterDef& Def() const { return _def; }
    const std::vector<CardReward>& MandatoryCards() const { return _mandatoryCards; }
    CardDropChance DropChance() const { return _def.DropChance(); }

private:
    BoosterDef _def;
    std::vector<CardReward> _mandatoryCards;
};

/// What came of buying one.
struct OfferPurchase {
    bool Success = false;
    /// What the player has got: his cards and purses have it already. Show it with `RewardScreen`, which must neither
    /// give nor count it again. Currency stands in it as cards.
    std::vector<CardReward> Rewards;
    /// Of real money: set it when everybody has taken his note.
    std::optional<CompletionSource<bool>> Delivered;
};

}   // namespace meta
