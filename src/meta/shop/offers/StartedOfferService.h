/*
 * Declares the one-time starting offer, on whose outcome other offers base their own beginning.
 * They read it through Purchased, TimerIsOver, FinishTime and PurchasedTime, while the state
 * itself lies in the shared OffersState.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/shop/State.h"
#include "meta/shop/offers/OfferService.h"

namespace platform {
class IAnalytics;
}

namespace meta {

class ICurrencyService;

/// Once, for some days after the first pass of its dungeon. Its `TimerDuration` is in minutes.
class StartedOfferService final : public OfferService, public virtual ITimedOffer, public virtual IStartedOfferModel {
public:
    StartedOfferService(BoosterModel& booster, BoosterService& boosters, engine::SaveProvider<OffersState>& save,
                        const ICurrencyService& currency, IOfferNotifier& notifier, Clock& clock,
                        platform::IAnalytics& analytics);

    OfferModel Model() override;
    // Still true after the timer has run out, so an offer that is on the screen at that moment can
    // be bought.
    bool IsForSale(const OfferModel&) override { return !State().Purchased; }
    Task<OfferPurchase> TryPurchaseOffer(OfferModel shown) override;
    void OnPurchased(const OfferModel& sold, const std::vector<CardReward>& rewards) override;
    void TryStartOffer(std::string_view passedDungeonId) override;
    void OnShow() override;
    void OnSuggested() override;

    std::optional<OfferModel> CurrentModel() override;
    bool Suggested() const override { return State().OfferSuggested; }

    bool Purchased() const override { return State().Purchased; }
    // A timer that never started is not over; without the first test its unset start time would be
    // taken for a real one.
    bool TimerIsOver() const override { return State().TimerStarted && _clock.Now() >= FinishTime(); }
    DateTime FinishTime() const override;
    // Has a meaning only once Purchased is true.
    DateTime PurchasedTime() const override { return DateTime{State().PurchasedTime}; }

private:
    StartedOfferState& State() const { return _save.State.StartedOfferState; }

    engine::SaveProvider<OffersState>& _save;
    const ICurrencyService& _currency;
    IOfferNotifier& _notifier;
    Clock& _clock;
    platform::IAnalytics& _analytics;
};

}   // namespace meta
