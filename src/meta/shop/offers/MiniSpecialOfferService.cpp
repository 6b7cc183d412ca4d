/*
 * Offers one configured booster if the starting offer ran out without a purchase. It first waits
 * for a pause, then stays available without a clock until OnSuggested starts one, and ends when
 * that clock runs out or the booster is bought. It raises events of its own, from which listeners
 * learn when the timer will end and that a purchase was made.
 */
#include "meta/shop/offers/MiniSpecialOfferService.h"

#include "platform/services/Analytics.h"

namespace meta {

MiniSpecialOfferService::MiniSpecialOfferService(IOfferMetaService& offers, IOfferNotifier& notifier,
                                                 engine::SaveProvider<MiniSpecialOfferState>& save,
                                                 const IConstantBalanceService& constants, Clock& clock,
                                                 platform::IAnalytics& analytics)
    : TimedOffer(offers),
      _constants(constants.Values()),
      _duration(TimeSpan::FromMinutes(offers.GetOfferModel(OfferId()).Booster->Def().TimerDuration)),
      _started(offers.GetOfferModel<IStartedOfferModel>(offers.StartedOfferId())),
      _save(save),
      _clock(clock),
      _analytics(analytics) {
    notifier.EventOfferPurchased.SubscribeForever([this](const std::string& id) {
        if (id == OfferId()) OnPurchased();
    });
}

DateTime MiniSpecialOfferService::GetFinishTime() const {
    const auto& state = _save.State;
    // A purchase ends the offer early, so a pause that counts from here starts at the purchase.
    return state.Purchased ? state.PurchasedTime : state.StartTime + _duration;
}
bool MiniSpecialOfferService::OfferAvailable() const {
    const DateTime now = _clock.Now();
    if (_save.State.Purchased || _started.Purchased() || !_started.TimerIsOver()) return false;
    // With a timeout of 60 minutes, a starting offer that ended at 12:00 holds this one back until
    // 13:00.
    if (now - _started.FinishTime() < TimeSpan::FromMinutes(_constants.MiniSpecialOfferTimeout)) return false;
    return !Suggested() || now <= GetFinishTime();
}
std::optional<OfferModel> MiniSpecialOfferService::CurrentModel() {
    if (!OfferAvailable()) return {};
    return Choose(OfferId(), Suggested() ? GetFinishTime() - _clock.Now() : TimeSpan());
}

void MiniSpecialOfferService::OnSuggested() {
    if (std::exchange(_save.State.Suggested, true)) return;
    EventOfferSuggested.Raise(OfferId());
    _save.State.StartTime = _clock.Now();
    // The start time must be set before this, as GetFinishTime adds the duration to it.
    EventTimerStart.Raise(OfferId(), GetFinishTime());
    _save.Save();
}
void MiniSpecialOfferService::OnPurchased() {
    _analytics.LogEvent("offer_purchased_" + OfferId());
    _save.State.Purchased = true;
    _save.State.PurchasedTime = _clock.Now();
    _save.Save();
    // Raised last, so that listeners already find the purchase in the state.
    EventOfferPurchased.Raise(OfferId());
}

}   // namespace meta
