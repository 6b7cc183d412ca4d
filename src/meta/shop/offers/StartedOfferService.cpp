/*
 * Runs a one-time offer that starts when a certain dungeon is passed. TryStartOffer saves the
 * start time and announces the end, Model and CurrentModel work out the remaining time from it,
 * and OnPurchased closes the offer. The marks for started, shown and suggested are tested before
 * they are set, so their events and log entries do not repeat.
 */
#include "meta/shop/offers/StartedOfferService.h"

#include <algorithm>

#include "meta/player/Currency.h"
#include "platform/services/Analytics.h"

namespace meta {

StartedOfferService::StartedOfferService(BoosterModel& booster, BoosterService& boosters,
                                         engine::SaveProvider<OffersState>& save, const ICurrencyService& currency,
                                         IOfferNotifier& notifier, Clock& clock, platform::IAnalytics& analytics)
    : OfferService(booster, boosters),
      _save(save),
      _currency(currency),
      _notifier(notifier),
      _clock(clock),
      _analytics(analytics) {}

DateTime StartedOfferService::FinishTime() const {
    return DateTime{State().TimerStartTime} + TimeSpan::FromMinutes(Def().TimerDuration);
}
OfferModel StartedOfferService::Model() {
    OfferModel model = OfferService::Model();
    // Held at zero, as a model can still be asked for after the end.
    if (State().TimerStarted) model.TimeLeft = std::max(FinishTime() - _clock.Now(), TimeSpan());
    return model;
}
std::optional<OfferModel> StartedOfferService::CurrentModel() {
    if (!State().TimerStarted || Purchased() || TimerIsOver()) return {};
    return Model();
}

void StartedOfferService::TryStartOffer(std::string_view passedDungeonId) {
    // Passing the dungeon again does not restart the timer.
    if (passedDungeonId != std::string_view(Def().DungeonId) || State().TimerStarted || Purchased()) return;
    State().TimerStarted = true;
    State().TimerStartTime = _clock.Now().Ticks;
    _save.Save();
    // The start time must be in the state by now, since FinishTime is derived from it.
    _notifier.EventTimerStart.Raise(Id(), FinishTime());
}
void StartedOfferService::OnShow() {
    if (std::exchange(State().OfferShown, true)) return;
    _save.Save();
    _analytics.LogEvent("offer_shown");
}
void StartedOfferService::OnSuggested() {
    if (std::exchange(State().OfferSuggested, true)) return;
    _save.Save();
    _analytics.LogEvent("offer_suggested");
    _notifier.EventOfferSuggested.Raise(Id());
}

Task<OfferPurchase> StartedOfferService::TryPurchaseOffer(OfferModel shown) {
    // Read before the purchase, which may change the balances that go into the log.
    const int soft = _currency.Soft().Value(), hard = _currency.Hard().Value();
    auto purchase = co_await OfferService::TryPurchaseOffer(std::move(shown));
    if (purchase.Success) _analytics.LogEvent("offer_accepted", {{"SoftCurrency", soft}, {"HardCurrency", hard}});
    co_return purchase;
}
void StartedOfferService::OnPurchased(const OfferModel&, const std::vector<CardReward>&) {
    State().Purchased = true;
    State().PurchasedTime = _clock.Now().Ticks;
    _save.Save();
}

}   // namespace meta
