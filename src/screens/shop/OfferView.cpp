/*
 * Paints one timed offer and hides the view while there is none. Show keeps the current model in
 * _shown, so that what is bought can be what was seen, and passes its booster to ShowContents for
 * the cards, amounts and lines.
 */
#include "screens/shop/OfferView.h"

#include "engine/ui/Controls.h"
#include "platform/ui/Canvas.h"
#include "screens/shop/WareView.h"

namespace screens {

std::vector<platform::Handle<OfferView>> OfferView::AllOf(const platform::SceneObject& page) {
    std::vector<OfferView*> views;
    page.CollectInChildren(views, true);
    return {views.begin(), views.end()};
}

void OfferView::Show(const meta::IOfferMetaService& offers, const WareTexts& texts) {
    _shown = offers.GetTimedOffer(Offer).CurrentModel();
    Owner().SetActive(_shown.has_value());
    if (!_shown) return;
    ShowContents(*_shown->Booster, texts);
    Price->SetText(texts.Price(*_shown));
    Button->Owner().SetActive(_shown->CanBuy);
    Time->SetActive(_shown->TimeLeft > TimeSpan());
    Timer->SetText(texts.Time(_shown->TimeLeft));
    if (Body) Body->SetTone({}, _shown->CanBuy ? 0.f : 0.85f);
    if (News) News->SetActive(_shown->CanBuy && _shown->Cost.CostType == meta::CostType::Free);
}

void OfferView::ShowContents(const meta::BoosterModel& booster, const WareTexts& texts) {
    const auto cards = texts.Cards(booster);
    for (std::size_t i = 0; i < Cards.size(); ++i) {
        // Slots beyond the offer's cards are switched off: with three slots and two cards the
        // third is hidden.
        Cards[i]->Owner().SetActive(i < cards.size());
        if (i < cards.size()) Cards[i]->SetAllData(cards[i]);
    }
    // A view with Words takes its title and description from the first card, so the booster must
    // have one; at(0) throws otherwise.
    Title->SetText(Words ? texts.Text(cards.at(0).Name) : texts.Name(booster));
    if (Words) Words->SetText(texts.Text(cards.at(0).FullDescription));
    if (Picture) Picture->SetSprite("item:" + booster.Id());
    // Without a matching ground the light keeps the accent it had. Light is needed only when one
    // matches.
    for (const Ground& ground : Grounds)
        if (ground.Id == booster.Id()) Light->SetAccent(ground.Accent);

    const auto amounts = texts.Amounts(booster, "+");
    for (std::size_t i = 0; i < Amounts.size(); ++i) {
        // The parent is the chip round the text, so an unused chip goes as a whole.
        Amounts[i]->Owner().Parent()->SetActive(i < amounts.size());
        if (i < amounts.size()) Amounts[i]->SetText(amounts[i]);
    }
    const auto lines = cards.empty() ? std::vector<std::string>() : texts.Lines(booster);
    engine::ShowItems(Lines, lines, [](platform::Text& text, const std::string& line) { text.SetText(line); });
}

}   // namespace screens
