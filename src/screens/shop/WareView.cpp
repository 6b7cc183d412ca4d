#include "screens/shop/WareView.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <span>

#include "engine/ui/Controls.h"
#include "meta/cards/Collection.h"
#include "meta/shop/Boosters.h"
#include "meta/shop/InApp.h"
#include "meta/shop/Offers.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/localization/Localization.h"
#include "rules/CardType.h"
#include "screens/shop/WareInfoScreen.h"

namespace screens {

std::string WareTexts::Text(std::string_view term) const { return _texts.Text(term); }

std::string WareTexts::Price(const meta::PricedItem& item) const {
    return platform::FillNumbered(_formats.GetFormat(item.Cost().CostType, _texts), {item.LocalizedCostValue()});
}

std::string WareTexts::Price(const meta::OfferModel& offer) const {
    const auto& cost = offer.Cost;
    const auto value =
        cost.CostType == meta::CostType::InApp ? offer.Booster->LocalizedCostValue() : std::to_string(cost.CostValue);
    return platform::FillNumbered(_formats.GetFormat(cost.CostType, _texts), {value});
}

std::string WareTexts::Time(TimeSpan left) const { return _formats.FormatTimer(left); }

WareInfo WareTexts::Info(const meta::OfferModel& offer) const {
    if (offer.Card) {
        const auto card = _playerCards.GetCardOrDefault(offer.Card->CardType)->GetStats();
        return {.Name = _texts.Text(card.Name),
                .Question = _texts.Text(card.FullDescription),
                .Amount = platform::FillNumbered(_formats.GetCardFormat(), {"+" + std::to_string(offer.Card->Count)}),
                .Price = Price(offer),
                .Card = card};
    }
    const auto& booster = *offer.Booster;
    WareInfo info{.Picture = "item:" + offer.Id(),
                  .Name = Name(booster),
                  .Amount = Amount(booster, "+"),
                  .Lines = Lines(booster),
                  .Price = Price(offer)};
    if (const auto cards = Cards(booster); !cards.empty()) info.Card = cards.front();
    return info;
}

WareInfo WareTexts::Info(const meta::CurrencyPackModel& pack) const {
    const bool isSoft = pack.CurrencyType() == meta::CurrencyType::Soft;
    return {.Picture = "item:" + pack.Id(),
            .Name = _texts.Text(isSoft ? "KEY_CURRENCYPACKINFOSCREEN_TITLE" : "KEY_CURRENCYPACK_BUYCRYSTALS"),
            .Question =
                _texts.Text(isSoft ? "KEY_CURRENCYPACKINFOSCREEN_QUESTION" : "KEY_CURRENCYPACK_BUYCRYSTALS_QUESTION"),
            .Amount = Amount(pack),
            .Price = Price(pack)};
}

std::string WareTexts::NameTerm(std::string id) {
    std::ranges::transform(id, id.begin(),
                           [](unsigned char letter) { return static_cast<char>(std::toupper(letter)); });
    return "KEY_OFFER_" + id;
}
std::string WareTexts::Name(const meta::BoosterModel& booster) const { return _texts.Text(NameTerm(booster.Id())); }

std::vector<std::string> WareTexts::Amounts(const meta::BoosterModel& booster, std::string_view sign) const {
    std::vector<std::string> amounts;
    const auto add = [&](const std::string& format, int count, std::string_view before) {
        if (count > 0) amounts.push_back(platform::FillNumbered(format, {std::string(before) + std::to_string(count)}));
    };
    const auto& cards = _formats.GetCardFormat();
    const int randomCards = booster.Def().RandomCardCount;
    if (booster.MandatoryCards().empty()) add(cards, randomCards, sign);
    else add(platform::FillNumbered(cards, {_texts.Text("KEY_OFFER_MORE_CARDS")}), randomCards, {});   // no "+6 more"
    add(_formats.GetFormat(meta::CurrencyType::Soft), booster.Def().Soft, sign);
    add(_formats.GetFormat(meta::CurrencyType::Hard), booster.Def().Hard, sign);
    return amounts;
}
std::string WareTexts::Amount(const meta::BoosterModel& booster, std::string_view sign) const {
    return fmt::format("{}", fmt::join(Amounts(booster, sign), "  "));
}
std::string WareTexts::Amount(const meta::CurrencyPackModel& pack) const {
    return platform::FillNumbered(_formats.GetFormat(pack.CurrencyType()), {std::to_string(pack.Value())});
}

std::vector<battle::CardStatsModel> WareTexts::Cards(const meta::BoosterModel& booster) const {
    std::vector<battle::CardStatsModel> cards;
    for (const auto& card : meta::CardRewardUtils::Grouping(booster.MandatoryCards()))
        cards.push_back(_cards.GetStats(card.CardType, 1));
    return cards;
}

std::vector<std::string> WareTexts::Lines(const meta::BoosterModel& booster) const {
    std::vector<std::string> lines;
    for (const auto& card : meta::CardRewardUtils::Grouping(booster.MandatoryCards())) {
        lines.push_back(
            fmt::format("+ {} <color=saffron>×{}", _texts.Text(_cards.GetDef(card.CardType).Name), card.Count));
    }
    if (!lines.empty()) return lines;
    const auto chance = booster.DropChance();
    const float all =
        chance.CommonDropChange + chance.RareDropChange + chance.EpicDropChange + chance.LegendaryDropChange;
    const auto add = [&](meta::RarityValue rarity, const char* name, float weight) {
        const float percent = std::round(1000 * weight / std::max(all, 1.f)) / 10;
        lines.push_back(
            platform::FillNamed(_texts.Text(_formats.GetFormat(rarity)), {{name, fmt::format("{}", percent)}}));
    };
    add(meta::RarityValue::Legendary, "LegendaryCards", chance.LegendaryDropChange);
    add(meta::RarityValue::Epic, "EpicCards", chance.EpicDropChange);
    add(meta::RarityValue::Rare, "RareCards", chance.RareDropChange);
    return lines;
}

void WareView::Show(const meta::OfferModel& offer, bool canPay, const WareTexts& texts) {
    auto info = texts.Info(offer);
    Show(info.Picture, std::move(info.Amount), info.Lines, WareTexts::Toned(std::move(info.Price), canPay));
    Button->SetInteractable(offer.CanBuy);
}
void WareView::Show(const meta::CurrencyPackModel& pack, const WareTexts& texts) {
    Show("item:" + pack.Id(), texts.Amount(pack), {}, WareTexts::Toned(texts.Price(pack), pack.CanPay()));
}

void WareView::Show(const std::string& picture, std::string amount, const std::vector<std::string>& lines,
                    std::string price) {
    Picture->SetSprite(picture);
    Amount->Owner().SetActive(!amount.empty());
    Amount->SetText(std::move(amount));
    Price->SetText(std::move(price));
    const auto first = std::span(lines).first(std::min(Lines.size(), lines.size()));   // its popup tells the rest
    engine::ShowItems(Lines, first, [](platform::Text& text, const std::string& line) { text.SetText(line); });
}

}   // namespace screens
