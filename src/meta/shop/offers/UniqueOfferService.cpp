/*
 * Sells one drawn card a day, at a price that depends on its rarity. Model calls Update, which
 * keeps the saved card until the reset hour and then rents a new one from the pool. The pool
 * remembers recently rented cards in the save and passes them to the draw as locked. A purchase
 * pays for the card as it was shown, and OnPurchased marks the offer as bought only if that card
 * is still the current one.
 */
#include "meta/shop/offers/UniqueOfferService.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>
#include <stdexcept>

#include "meta/cards/Collection.h"
#include "meta/player/Currency.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

constexpr int kOffersOfADay = 4;
// A rarity that can be drawn needs a price in CustomPrice, as Update throws when it is asked for
// the count of one without.
constexpr RarityValue kForSoft[] = {RarityValue::Common, RarityValue::Rare, RarityValue::Epic};
constexpr RarityValue kForHard[] = {RarityValue::Rare, RarityValue::Epic, RarityValue::Legendary};

}   // namespace

// DailyOfferPersistentPool

/// Where every card of these rarities is locked, the oldest come free.
std::vector<CardType> DailyOfferPersistentPool::Locked(std::span<const RarityValue> rarities) {
    auto& locked = _save.State.DailyOfferCardPersistentState.LockedCards;
    const auto isFree = [&](const CardDef& def) {
        return std::ranges::count(rarities, def.RarityValue) > 0 &&
               std::ranges::count(locked, def.Type, &DailyOfferCardPersistentState::InternalState::Type) == 0;
    };
    while (!locked.empty() && std::ranges::none_of(_cards.CardDefs(), isFree)) locked.pop_front();
    std::vector<CardType> types;
    for (const auto& entry : locked) types.push_back(entry.Type);
    return types;
}

CardReward DailyOfferPersistentPool::RentReward(const CardDropChance& chance, std::span<const RarityValue> rarities,
                                                const std::function<int(RarityValue)>& getCount) {
    const auto reward = _rewards.GetFromAllCardsRewardForOffer(getCount, chance, rarities, Locked(rarities));
    auto& locked = _save.State.DailyOfferCardPersistentState.LockedCards;
    // A count of 0 marks a card of the current round.
    locked.push_back({reward.CardType, 0});
    // Counted in the save, so that it also happens to who opens the shop once in each run of the program.
    if (std::ranges::count(locked, 0, &DailyOfferCardPersistentState::InternalState::RollCount) >= kOffersOfADay)
        Roll();
    _save.Save();
    return reward;
}

// A card stays locked for its own round and most of the next, unless Locked frees it earlier. The
// fourth rent takes the first four cards from 0 to 1; the eighth takes them to 2, which drops
// them, and the second four to 1.
void DailyOfferPersistentPool::Roll() {
    auto& locked = _save.State.DailyOfferCardPersistentState.LockedCards;
    for (auto& entry : locked) ++entry.RollCount;
    std::erase_if(locked, [](const auto& entry) { return entry.RollCount > 1; });
}

// UniqueOfferService

UniqueOfferService::UniqueOfferService(BoosterModel& booster, BoosterService& boosters,
                                       engine::SaveProvider<OffersState>& save, DailyOfferPersistentPool& pool,
                                       const ICardsService& cards, IPlayerCardsService& playerCards,
                                       ICurrencyService& currency, Clock& clock)
    : OfferService(booster, boosters),
      _save(save),
      _pool(pool),
      _cards(cards),
      _playerCards(playerCards),
      _currency(currency),
      _clock(clock),
      _prices(ParseCustomPrice(Def().CustomPrice)) {}

// "Common:100:5, Rare:400:2" gives a price of 100 for 5 Common cards and one of 400 for 2 Rare
// cards. An item that cannot be read is left out without an error, so the gap shows only when that
// rarity is needed.
std::vector<UniqueOfferService::Price> UniqueOfferService::ParseCustomPrice(std::string text) {
    std::vector<Price> prices;
    std::ranges::replace(text, ':', ' ');
    std::istringstream items(text);
    for (std::string item; std::getline(items, item, ',');) {
        std::istringstream fields(item);
        std::string rarity;
        Price price;
        if (fields >> rarity >> price.Cost >> price.Count && TryParseEnum(rarity, price.Rarity))
            prices.push_back(price);
    }
    return prices;
}
// Null for a rarity without a price; Update treats that as an error, while Model does not.
const UniqueOfferService::Price* UniqueOfferService::PriceOf(RarityValue rarity) const {
    const auto found = std::ranges::find(_prices, rarity, &Price::Rarity);
    return found == _prices.end() ? nullptr : &*found;
}

UniqueOfferState& UniqueOfferService::State() const {
    auto& states = _save.State.UniqueOfferStates;
    const auto found = std::ranges::find(states, Id(), &UniqueOfferState::OfferId);
    if (found != states.end()) return *found;
    // The first call for an offer adds its entry, without saving it here; Update saves after it
    // has drawn the card.
    auto& added = states.emplace_back();
    added.OfferId = Id();
    added.ResetCardRewardTime = _clock.Now().Ticks;
    return added;
}

/// Draws the card of the day: one, however many days have passed.
void UniqueOfferService::Update() {
    auto& state = State();
    const DateTime now = _clock.Now();
    const TimeSpan hour = TimeSpan::FromHours(Def().TimerDuration), day = TimeSpan::FromDays(1);
    const DateTime target{state.TargetTime};
    const auto& card = state.CurrentReward;   // an update may have taken it away
    const bool hasCard = card && std::ranges::count(_cards.CardDefs(), card->CardType, &CardDef::Type) > 0;
    // A reset that lies further away than a day was made before the clock was set back.
    const bool isSet = hasCard && target.TimeOfDay() == hour && target - now <= day;
    // Nothing changes between two resets, so repeated calls show the same card.
    if (isSet && now < target) return;

    const bool isHard = Def().CostType == CostType::Hard;
    const auto rarities = isHard ? std::span<const RarityValue>(kForHard) : std::span<const RarityValue>(kForSoft);
    // The count depends on the rarity, so the draw gets a function to look it up.
    state.CurrentReward = _pool.RentReward(Def().DropChance(), rarities, [this](RarityValue rarity) {
        const Price* price = PriceOf(rarity);
        if (!price) throw std::out_of_range(Id() + " has no price for a card that it can draw");
        return price->Count;
    });
    // The mark belongs to the card that was replaced, so it goes together with it.
    state.Purchased = false;
    const DateTime today = now.StartOfDay() + hour;
    // At the hour itself the target must already be tomorrow's; today's would equal now, and the
    // next call would draw again. With an hour of 6, 05:59 gives today at 06:00, and 06:00 gives
    // tomorrow at 06:00.
    state.TargetTime = (now >= today ? today + day : today).Ticks;
    _save.Save();
}

OfferModel UniqueOfferService::Model() {
    // Must come first: it makes sure that there is a card to read below, and it may replace the
    // old one.
    Update();
    const auto& state = State();
    OfferModel model = OfferService::Model();
    model.Card = *state.CurrentReward;
    model.CanBuy = !state.Purchased;
    model.TimeLeft = DateTime{state.TargetTime} - _clock.Now();
    // Without a price for this rarity, the cost value of the booster itself stays.
    if (const Price* price = PriceOf(_cards.GetDef(model.Card->CardType).RarityValue))
        model.Cost.CostValue = price->Cost;
    return model;
}

bool UniqueOfferService::IsCurrent(const OfferModel& shown) const {
    const auto& current = State().CurrentReward;
    // Compares the type alone, so a different count of the same card is still the current offer.
    return current && shown.Card && current->CardType == shown.Card->CardType;
}
bool UniqueOfferService::IsForSale(const OfferModel& shown) {
    // A card from the day before stays for sale while it is on the screen, even if today's has
    // been bought.
    return shown.Card && !(IsCurrent(shown) && State().Purchased);
}
Task<OfferPurchase> UniqueOfferService::TryPurchaseOffer(OfferModel shown) {
    // Works with the price and card that were shown and not with the saved state, so a new day in
    // between does not alter the deal. The offer must hold a card, which IsForSale requires.
    const CostType type = shown.Cost.CostType;
    if (type != CostType::Soft && type != CostType::Hard)
        throw std::out_of_range("This " + EnumText(type) + " is not supported in Unique offer");
    const auto purse = PaymentUtils::ToCurrencyType(type);
    // Payment comes first: if it fails, no card is added.
    if (!_currency.TryPay(purse, shown.Cost.CostValue, "For" + Id())) co_return OfferPurchase{};
    _playerCards.AddCard(shown.Card->CardType, shown.Card->Count, CardObtaining::Shop);
    co_return OfferPurchase{true, {*shown.Card}};
}
void UniqueOfferService::OnPurchased(const OfferModel& sold, const std::vector<CardReward>&) {
    if (!IsCurrent(sold)) return;   // yesterday's: today's is still to be had
    State().Purchased = true;
    _save.Save();
}

}   // namespace meta
