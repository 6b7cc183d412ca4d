#include "screens/shop/UniqueOfferView.h"

#include "meta/cards/Collection.h"
#include "meta/shop/Offers.h"
#include "screens/shop/WareView.h"

namespace screens {

void UniqueOfferView::Show(const meta::OfferModel& offer, bool canPay, const meta::IPlayerCardsService& cards,
                           const WareTexts& texts) {
    Card->SetAllData(cards.GetCardOrDefault(offer.Card->CardType)->GetStats());
    Card->SetCardColor(offer.CanBuy ? platform::Colour{} : platform::Colour(0x9E9EA8));
    More->SetActive(offer.CanBuy);
    Sold->SetActive(!offer.CanBuy);
    Count->SetText("+" + std::to_string(offer.Card->Count));
    Button->Owner().SetActive(offer.CanBuy);
    Button->SetInteractable(canPay);
    Price->SetText(texts.Price(offer));
    Timer->SetText(texts.Time(offer.TimeLeft));
}

}   // namespace screens
