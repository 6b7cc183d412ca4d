/*
 * Puts one pack of a configured list on sale each day, after the starting, mini and personal
 * offers have made room. CurrentModel drives it: HasBegun decides whether there is anything to
 * offer, then the saved index, start time and purchase mark are moved on if the day has changed,
 * and the remaining time is worked out. A purchase is heard from the notifier and closes the offer
 * for that day.
 */
#include "meta/shop/offers/DailySpecialOfferService.h"

#include <algorithm>

#include "meta/worlds/Worlds.h"
#include "platform/services/Analytics.h"

namespace meta {

DailySpecialOfferService::DailySpecialOfferService(IOfferMetaService& offers, IOfferNotifier& notifier,
                                                   engine::SaveProvider<DailySpecialOfferState>& save,
                                                   const IConstantBalanceService& constants,
                                                   const MiniSpecialOfferService& mini,
                                                   PersonalOfferCalculationService& personal,
                                                   const IUniverseService& universe, Clock& clock,
                                                   platform::IAnalytics& analytics)
    : TimedOffer(offers),
      _constants(constants.Values()),
      _started(offers.GetOfferModel<IStartedOfferModel>(offers.StartedOfferId())),
      _save(save),
      _mini(mini),
      _personal(personal),
      _universe(universe),
      _clock(clock),
      _analytics(analytics) {
    // The handler keeps this, so the service must live as long as the notifier can raise the
    // event.
    notifier.EventOfferPurchased.SubscribeForever([this](const std::string& id) { OnPurchased(id); });
}

/// The list may have become shorter with an update.
const std::string& DailySpecialOfferService::CurrentId() const {
    const auto& ids = _constants.DailySpecialOfferOrderList;
    // A saved index of 5 with 3 ids left gives 5 % 3 = 2. The list must not be empty here.
    return ids.at(static_cast<std::size_t>(_save.State.CurrentOfferIndex) % ids.size());
}

bool DailySpecialOfferService::HasBegun() {
    const DateTime now = _clock.Now();
    const TimeSpan timeout = TimeSpan::FromMinutes(_constants.DailySpecialOfferTimeout);
    if (!_started.Purchased() && !_started.TimerIsOver()) return false;
    // The pause counts from the purchase if there was one, and otherwise from the end of the
    // timer.
    const DateTime startedEnd = _started.Purchased() ? _started.PurchasedTime() : _started.FinishTime();
    // The personal offer is asked last, as its CurrentModel may change and save state of its own.
    return now - startedEnd > timeout && !_mini.OfferAvailable() && now - _mini.GetFinishTime() > timeout &&
           _universe.IsDungeonPassed(_constants.DailySpecialOfferDungeonId) && !_personal.CurrentModel();
}

std::optional<OfferModel> DailySpecialOfferService::CurrentModel() {
    const auto& ids = _constants.DailySpecialOfferOrderList;
    if (ids.empty() || !HasBegun()) return {};
    auto& state = _save.State;
    const DateTime now = _clock.Now();
    if (state.StartTime == DateTime()) {
        state.StartTime = now;   // the first of all
        _save.Save();
    } else if (now.StartOfDay() != state.StartTime.StartOfDay()) {   // an earlier one, too: the clock was set back
        // Moves one step however many days were missed, and wraps: with 3 ids, index 2 is followed
        // by 0.
        state.CurrentOfferIndex = (state.CurrentOfferIndex + 1) % static_cast<int>(ids.size());
        state.StartTime = now;
        state.Purchased = false;
        _save.Save();
    }
    // The time runs from the first look of the day. With a timer of 120 minutes, a start at 23:00
    // would end at 01:00, so midnight cuts it to 60 minutes.
    const DateTime end = std::min(state.StartTime + TimeSpan::FromMinutes(_constants.DailySpecialOfferTimer),
                                  now.StartOfDay() + TimeSpan::FromDays(1));   // then the next one comes
    const TimeSpan left = end - now;
    if (state.Purchased || left <= TimeSpan()) return {};
    return Choose(CurrentId(), left);
}

void DailySpecialOfferService::OnSuggested() {
    _analytics.LogEvent("offer_show_" + CurrentId());
    _save.State.Suggested = true;
    _save.Save();
}
void DailySpecialOfferService::OnPurchased(const std::string& id) {
    const auto& ids = _constants.DailySpecialOfferOrderList;
    // The same event reports other offers too. This test also keeps an empty list away from
    // CurrentId.
    if (std::ranges::count(ids, id) == 0) return;
    _analytics.LogEvent("offer_purchased_" + id);
    if (id != CurrentId()) return;   // yesterday's: today's is still to be had
    _save.State.Suggested = false;
    _save.State.Purchased = true;
    _save.Save();
}

}   // namespace meta
