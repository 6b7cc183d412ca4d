/*
 * Declares a pack offer that replaces the price, the check and the purchase of the plain booster
 * offer, and keeps its count in the shared OffersState.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/shop/State.h"
#include "meta/shop/offers/OfferService.h"

namespace meta {

class ICardRewardService;

/// A pack with fixed cards. After the first one, whichever it was, the next is free.
class CardsPackOfferService final : public OfferService, public virtual ICardsPackOfferModel {
public:
    CardsPackOfferService(BoosterModel& booster, BoosterService& boosters, const IOfferMetaService& offers,
                          engine::SaveProvider<OffersState>& save, ICardRewardService& rewards);

    OfferModel Model() override;
    bool IsForSale(const OfferModel& shown) override;
    Task<OfferPurchase> TryPurchaseOffer(OfferModel shown) override;
    void OnPurchased(const OfferModel& sold, const std::vector<CardReward>& rewards) override;
    int PurchasedCount() const override;

private:
    // Holds at a count of 1 only: at 0 the first pack has its price, and from 2 on the price is
    // back.
    bool IsFree() const { return _offers.PacksPurchasedCount() == 1; }

    const IOfferMetaService& _offers;
    engine::SaveProvider<OffersState>& _save;
    ICardRewardService& _rewards;
};

}   // namespace meta
