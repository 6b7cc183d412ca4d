/*
 * Gives the booster offers a common base: it holds the booster, builds a model from its current
 * cost, and leaves the reactions to showing, selecting and purchase empty for others to fill.
 */
#pragma once
#include "meta/shop/Offers.h"

namespace meta {

class BoosterService;

/// A booster that is always for sale. Other kinds change what is different about them.
class OfferService : public virtual IOfferService {
public:
    OfferService(BoosterModel& booster, BoosterService& boosters) : _booster(&booster), _boosters(boosters) {}

    // Built afresh at each call, so an override may change the result without touching the
    // booster.
    OfferModel Model() override { return {.Booster = _booster, .Cost = _booster->Cost()}; }
    bool IsForSale(const OfferModel&) override { return true; }
    Task<OfferPurchase> TryPurchaseOffer(OfferModel shown) override;
    void OnPurchased(const OfferModel&, const std::vector<CardReward>&) override {}

    void TryStartOffer(std::string_view) override {}
    void OnShow() override {}
    void OnSuggested() override {}
    void Select() override {}

protected:
    const BoosterDef& Def() const { return _booster->Def(); }
    const std::string& Id() const { return _booster->Id(); }

private:
    Ref<BoosterModel> _booster;
    BoosterService& _boosters;
};

}   // namespace meta
