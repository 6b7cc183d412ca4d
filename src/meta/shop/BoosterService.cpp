/*
 * Turns the booster table into models and hands out what is in them. Bought boosters come through
 * TryPurchase(), which asks for payment first; products restored from the store come through
 * RestoreInApp(), which does not; both end in Give(). Give() changes purses and cards itself, and
 * the list it returns is a report of that for display.
 */
#include "meta/shop/BoosterService.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "base/Json.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/cards/Collection.h"
#include "meta/shop/Offers.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

/// The parts of a text between separators.
std::vector<std::string_view> Split(std::string_view text, char separator) {
    // When no separator is left, `end + 1` wraps to 0, nothing is cut off and the loop ends. "a,"
    // gives "a" and an empty part, and an empty text gives one empty part, so `parts[0]` always
    // exists. The parts point into the caller's text, which must outlive them.
    std::vector<std::string_view> parts;
    for (std::size_t end = 0; end != std::string_view::npos; text.remove_prefix(std::min(end + 1, text.size()))) {
        end = text.find(separator);
        parts.push_back(text.substr(0, end));
    }
    return parts;
}

CardReward ParseCard(std::string_view item) {
    const auto parts = Split(item, ':');
    CardReward card{.Count = 1};
    // "FireBall:2" gives two copies, and "Healing" keeps the Count of 1. "FireBall:0",
    // "FireBall:2x", "FireBall:2:3" and a number too big for Count are refused.
    bool isGood = parts.size() <= 2 && TryParseEnum(parts[0], card.CardType);
    if (parts.size() > 1) {
        const auto [end, error] = std::from_chars(parts[1].begin(), parts[1].end(), card.Count);
        isGood = isGood && error == std::errc() && end == parts[1].end() && card.Count > 0;
    }
    if (!isGood) throw std::invalid_argument("BossterDef.MandatoryCards bad data: \"" + std::string(item) + "\"");
    return card;
}

}   // namespace

std::vector<CardReward> ParseMandatoryCards(std::string text) {
    std::vector<CardReward> cards;
    // Works on its own copy, so the spaces can go before splitting; the views from Split() point
    // into that copy and are used up before it dies.
    std::erase(text, ' ');
    if (text.empty()) return cards;
    for (const auto item : Split(text, ',')) cards.push_back(ParseCard(item));
    return cards;
}

BoosterModel::BoosterModel(const BoosterDef& def, Lazy<IPaymentService> payment)
    : PricedItem({def.Id, def.CostType, def.Cost}, payment),
      _def(def),
      _mandatoryCards(ParseMandatoryCards(def.MandatoryCards)) {}

BoosterService::BoosterService(engine::IJsonSettingLoader& tables, ICurrencyService& currency,
                               Lazy<IPaymentService> payment, ICardRewardService& rewards, IPlayerCardsService& cards,
                               Lazy<IOfferMetaService> offers)
    : _currency(currency), _payment(payment), _rewards(rewards), _cards(cards), _offers(offers) {
    for (const auto& def : tables.GetData<BoosterDef>()) {
        // Skipped rows are unknown to Find() as well, so GetBooster() raises for their ids and the
        // check for double ids leaves them out.
        if (def.OfferType == OfferType::EndlessBooster) continue;
        if (Find(def.Id)) throw std::invalid_argument("BoosterDef: " + def.Id + " has two rows");
        _boosters.push_back(New<BoosterModel>(def, payment));
    }
}

const Ref<BoosterModel>* BoosterService::Find(std::string_view id) const {
    const auto found = std::ranges::find_if(_boosters, [&](const auto& booster) { return booster->Id() == id; });
    return found == _boosters.end() ? nullptr : &*found;
}
BoosterModel& BoosterService::GetBooster(std::string_view id) const {
    if (const auto* booster = Find(id)) return **booster;
    throw std::out_of_range("The table BoosterDef has no booster \"" + std::string(id) + "\"");
}

std::vector<CardReward> BoosterService::Give(const BoosterModel& booster, CardObtaining obtaining) {
    const BoosterDef& def = booster.Def();
    _currency.ChangeSoft(def.Soft, "For" + def.Id);
    _currency.ChangeHard(def.Hard, "For" + def.Id);

    // What is free does not run ahead of the player's progress.
    auto rewards = def.CostType == CostType::Free
                       ? _rewards.GetAvailableRewardForCardOffer(def.RandomCardCount, booster.MandatoryCards(),
                                                                 booster.DropChance())
                       : _rewards.GetReward(def.RandomCardCount, booster.MandatoryCards(), booster.DropChance());
    for (const auto& reward : rewards) {
        // The price in the table decides, not forceFree: a priced booster given as a daily reward
        // still goes through GetReward() and AddCard().
        if (def.CostType == CostType::Free) _cards.AddGift(reward.CardType, reward.Count, obtaining);
        else _cards.AddCard(reward.CardType, reward.Count, obtaining);
    }
    // Added after the loop, so that these two stand in the report but are not handed out as cards;
    // the purses were changed above.
    if (def.Soft > 0) rewards.push_back({CardType::Soft, def.Soft});
    if (def.Hard > 0) rewards.push_back({CardType::Hard, def.Hard});
    return rewards;
}

Task<OfferPurchase> BoosterService::TryPurchase(Ref<BoosterModel> booster, bool forceFree, CardObtaining obtaining) {
    Payment payment = co_await _payment->TryPay(booster->Cost(), forceFree);
    if (!payment.Paid) co_return OfferPurchase{};
    co_return OfferPurchase{true, Give(*booster, obtaining), std::move(payment.Delivered)};
}

bool BoosterService::RestoreInApp(std::string_view productId) {
    const auto* booster = Find(productId);
    if (!booster) return false;
    // The argument is worked out before the call, so the player already has the goods when
    // OnDelivered() runs.
    _offers->OnDelivered(**booster, Give(**booster, CardObtaining::Shop));
    return true;
}

}   // namespace meta
