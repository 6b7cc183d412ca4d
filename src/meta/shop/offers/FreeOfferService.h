/*
 * Declares a booster offer that comes back after a wait and has a model to show at any time, as
 * CurrentModel returns one even while the timer runs.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/shop/State.h"
#include "meta/shop/offers/OfferService.h"

namespace meta {

/// Once a day, from the same hour on, which is its `TimerDuration`.
class FreeOfferService final : public OfferService, public virtual ITimedOffer, public virtual IFreeOfferModel {
public:
    FreeOfferService(BoosterModel& booster, BoosterService& boosters, engine::SaveProvider<OffersState>& save,
                     Clock& clock);

    OfferModel Model() override;
    bool IsForSale(const OfferModel&) override { return !HasTimer(); }
    void OnPurchased(const OfferModel& sold, const std::vector<CardReward>& rewards) override;
    void OnShow() override;
    void OnSuggested() override {}
    void Select() override;

    std::optional<OfferModel> CurrentModel() override { return Model(); }
    bool Suggested() const override { return true; }   // it waits to be found

    // Stays true until the offer has been both shown and selected; one of the two is not enough.
    bool Available() override { return !HasTimer() && !(State().OfferSelected && State().OfferShown); }
    bool Shown() const override { return State().OfferShown; }

private:
    bool HasTimer();
    void InitializeStateTime();
    // Const, yet it gives out a state that can be changed, because the save is held by reference.
    FreeOfferState& State() const { return _save.State.FreeOfferState; }

    engine::SaveProvider<OffersState>& _save;
    Clock& _clock;
};

}   // namespace meta
