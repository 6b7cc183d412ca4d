/*
 * Sells a card pack at its usual price, or for nothing while the count of purchased packs is
 * exactly one. That condition is asked anew when the offer is shown, checked and bought, so a
 * price on the screen may be out of date by then. A purchase puts its cards into the loot and
 * raises the saved count of this pack.
 */
#include "meta/shop/offers/CardsPackOfferService.h"

#include "meta/cards/Collection.h"

namespace meta {

CardsPackOfferService::CardsPackOfferService(BoosterModel& booster, BoosterService& boosters,
                                             const IOfferMetaService& offers, engine::SaveProvider<OffersState>& save,
                                             ICardRewardService& rewards)
    : OfferService(booster, boosters), _offers(offers), _save(save), _rewards(rewards) {}

OfferModel CardsPackOfferService::Model() {
    OfferModel model = OfferService::Model();
    if (IsFree()) model.Cost = {Id(), CostType::Free, 0};
    return model;
}

/// Two packs may have been shown as the free one, and the other was taken.
bool CardsPackOfferService::IsForSale(const OfferModel& shown) {
    return shown.Cost.CostType != CostType::Free || Def().CostType == CostType::Free || IsFree();
}
Task<OfferPurchase> CardsPackOfferService::TryPurchaseOffer(OfferModel shown) {
    // A pack that was shown with a price is still handed over free if it has become free since.
    if (IsFree()) shown.Cost.CostType = CostType::Free;
    return OfferService::TryPurchaseOffer(std::move(shown));
}

void CardsPackOfferService::OnPurchased(const OfferModel&, const std::vector<CardReward>& rewards) {
    std::vector<CardType> cards;
    for (const auto& reward : rewards) cards.push_back(reward.CardType);
    _rewards.AddToLoot(cards);
    _save.State.CardsPackOfferState.Purchased.Set(Id(), PurchasedCount() + 1);
    _save.Save();
}
int CardsPackOfferService::PurchasedCount() const {
    // A pack without an entry counts as 0.
    const int* known = _save.State.CardsPackOfferState.Purchased.Find(Id());
    return known ? *known : 0;
}

}   // namespace meta
