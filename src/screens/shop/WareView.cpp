#include "screens/shop/WareView.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <span>

#include "engine/ui/Controls.h"
#include "meta/cards/ICardsService.h"
#include "meta/shop/Boosters.h"
#include "meta/shop/InApp.h"
#include "meta/shop/Offers.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/localization/Localization.h"
#include "rules/EnumText.h"
#include "rules/abilities/CardType.h"
#include "screens/shop/WareInfoScreen.h"

namespace screens {

std::string WareTexts::Price(const meta::PricedItem& item) const {
    return platform::FillNumbered(_formats.GetFormat(item.Cost().CostType, _texts), {item.LocalizedCostValue()});
}

std::string WareTexts::Price(const meta::OfferModel& offer) const {
    const auto& cost = offer.Cost;
    const auto value =
        cost.CostType == meta::CostType::InApp ? offer.Booster->LocalizedCostValue() : std::to_string(cost.CostValue);
    return platform::FillNumbered(_formats.GetFormat(cost.CostType, _texts), {value});
}

WareInfo WareTexts::Info(const meta::OfferModel& offer) const {
    if (!offer.Card)
        return {"item:" + offer.Id(), Name(*offer.Booster), Amount(*offer.Booster), Lines(*offer.Booster),
                Price(offer)};
    const auto& card = _cards.GetDef(offer.Card->CardType);
    return {"card:" + std::string(EnumText(card.Type)),
            _texts.Text(card.Name),
            "x" + std::to_string(offer.Card->Count),
            {},
            Price(offer)};
}

std::string WareTexts::Name(const meta::BoosterModel& booster) const {
    std::string id = booster.Id();
    std::ranges::transform(id, id.begin(),
                           [](unsigned char letter) { return static_cast<char>(std::toupper(letter)); });
    return _texts.Text("KEY_OFFER_" + id);
}

std::string WareTexts::Amount(const meta::BoosterModel& booster) const {
    std::string amount;
    const auto add = [&amount](const std::string& format, int count) {
        if (count <= 0) return;
        if (!amount.empty()) amount += "  ";
        amount += platform::FillNumbered(format, {std::to_string(count)});
    };
    add(_formats.GetCardFormat(), booster.Def().RandomCardCount);
    add(_formats.GetFormat(meta::CurrencyType::Soft), booster.Def().Soft);
    add(_formats.GetFormat(meta::CurrencyType::Hard), booster.Def().Hard);
    return amount;
}

std::string WareTexts::Amount(const meta::CurrencyPackModel& pack) const {
    return platform::FillNumbered(_formats.GetFormat(pack.CurrencyType()), {std::to_string(pack.Value())});
}

std::vector<std::string> WareTexts::Lines(const meta::BoosterModel& booster) const {
    std::vector<std::string> lines;
    for (const auto& card : booster.MandatoryCards()) {
        lines.push_back(_texts.Text(_cards.GetDef(card.CardType).Name) + " <color=saffron>x" +
                        std::to_string(card.Count));
    }
    if (!lines.empty()) return lines;
    const auto chance = booster.DropChance();
    const float all =
        chance.CommonDropChange + chance.RareDropChange + chance.EpicDropChange + chance.LegendaryDropChange;
    const auto add = [&](const char* term, const char* name, float weight) {
        const auto percent = std::lround(100 * weight / std::max(all, 1.f));
        if (percent > 0) lines.push_back(platform::FillNamed(_texts.Text(term), {{name, std::to_string(percent)}}));
    };
    add("KEY_CHANCE_LEGENDARY", "LegendaryCards", chance.LegendaryDropChange);
    add("KEY_CHANCE_EPIC", "EpicCards", chance.EpicDropChange);
    add("KEY_CHANCE_RARE", "RareCards", chance.RareDropChange);
    return lines;
}

void WareView::Show(const meta::OfferModel& offer, const WareTexts& texts) {
    auto info = texts.Info(offer);
    Show(std::move(info.Picture), std::move(info.Amount), info.Lines, std::move(info.Price));
    Button->SetInteractable(offer.CanBuy);
}
void WareView::ShowTime(TimeSpan left) {
    Time->SetActive(left > TimeSpan());
    Countdown->Show(left);
}
void WareView::Show(const meta::CurrencyPackModel& pack, const WareTexts& texts) {
    Show("item:" + pack.Id(), texts.Amount(pack), {}, texts.Price(pack));
}

void WareView::Show(std::string picture, std::string amount, const std::vector<std::string>& lines, std::string price) {
    Picture->SetSprite(std::move(picture));
    Amount->Owner().SetActive(!amount.empty());
    Amount->SetText(std::move(amount));
    Price->SetText(std::move(price));
    const auto first = std::span(lines).first(std::min(Lines.size(), lines.size()));   // its popup tells the rest
    engine::ShowItems(Lines, first, [](platform::Text& text, const std::string& line) { text.SetText(line); });
}

}   // namespace screens
