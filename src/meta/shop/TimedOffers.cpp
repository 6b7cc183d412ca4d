/*
 * Decides from the saved state and the clock which timed offers can be had now. Three of them form
 * a chain: `StartedOffer` begins with a dungeon, `MiniSpecialOffer` follows if that one ran out
 * unbought, and `DailySpecialOffer` waits until both are over and no personal offer is active.
 * `FreeOffer` stands apart and comes back daily. No timer calls into this code: an offer ends or
 * turns over when somebody asks for it, so even a query such as `CurrentModel` or `HasTimer` may
 * change and save the state.
 */
#include "meta/shop/TimedOffers.h"

#include <algorithm>

#include "meta/worlds/Worlds.h"

namespace meta {
namespace {

TimeSpan NotBelowZero(TimeSpan time) { return std::max(time, TimeSpan()); }

}   // namespace

// StartedOffer

DateTime StartedOffer::FinishTime() const {
    // `TimerDuration` is in minutes here, so 4320 gives three days. Before the timer has started
    // this is no real date, which is why `TimerIsOver` tests `TimerStarted` first.
    return DateTime{State().TimerStartTime} + TimeSpan::FromMinutes(_booster->Def().TimerDuration);
}
std::optional<DateTime> StartedOffer::EndTime() const {
    // A purchase comes first: an offer bought on its first day ended then, not when its timer
    // would have run out.
    if (State().Purchased) return DateTime{State().PurchasedTime};
    if (TimerIsOver()) return FinishTime();
    return {};
}

std::optional<OfferModel> StartedOffer::CurrentModel() {
    if (!State().TimerStarted || State().Purchased || TimerIsOver()) return {};
    return ModelOf(_booster);
}
TimeSpan StartedOffer::TimeLeft() {
    return State().TimerStarted ? NotBelowZero(FinishTime() - _clock.Now()) : TimeSpan();
}

// True only for the call that starts the timer. Passing the dungeon again returns false and leaves
// the start time alone, so the offer cannot be prolonged.
bool StartedOffer::TryStart(std::string_view dungeonId) {
    auto& state = State();
    if (dungeonId != std::string_view(_booster->Def().DungeonId) || state.TimerStarted || state.Purchased) return false;
    state.TimerStarted = true;
    state.TimerStartTime = _clock.Now().Ticks;
    _save.Save();
    return true;
}
void StartedOffer::OnShow() {
    // `std::exchange` sets the flag and gives back its old value, so the save and the event happen
    // the first time only.
    if (std::exchange(State().OfferShown, true)) return;
    _save.Save();
    _analytics.LogEvent("offer_shown");
}
void StartedOffer::OnSuggested() {
    if (std::exchange(State().OfferSuggested, true)) return;
    _save.Save();
    _analytics.LogEvent("offer_suggested");
}
void StartedOffer::OnPurchased(const OfferModel&) {
    State().Purchased = true;
    State().PurchasedTime = _clock.Now().Ticks;
    _save.Save();
}

// FreeOffer

FreeOffer::FreeOffer(Ref<BoosterModel> booster, engine::SaveProvider<OffersState>& save, Clock& clock)
    : _booster(std::move(booster)), _save(save), _clock(clock) {
    if (State().TimerStarted) InitializeStateTime();   // the hour may have changed with an update
}

// Here `TimerDuration` is an hour of the day, not a length. With 8, a call at 06:00 on Monday
// gives Monday 08:00, and one at 10:00 gives Tuesday 08:00. It does not save; `OnPurchased` does
// that afterwards.
void FreeOffer::InitializeStateTime() {
    const TimeSpan hour = TimeSpan::FromHours(_booster->Def().TimerDuration);
    const DateTime target{State().TargetTime}, now = _clock.Now();
    // A target that already lies at the right hour is kept, even one in the past: `HasTimer` will
    // end it.
    if (target != DateTime() && target.TimeOfDay() == hour) return;
    const DateTime today = now.StartOfDay() + hour;
    State().TargetTime = (now > today ? today + TimeSpan::FromDays(1) : today).Ticks;
}

// Also ends the wait: once the target is reached it clears the flags and saves, although it is
// const. `TargetTime` is left as it is.
bool FreeOffer::HasTimer() const {
    auto& state = State();
    // The limit of two days has to leave room for the longest real wait. Bought at 00:30 with the
    // hour 23, the target is 23:00 tomorrow, 46.5 hours away.
    const TimeSpan left = DateTime{state.TargetTime} - _clock.Now();
    // It never lies further away than tomorrow, unless the clock was set back.
    if (state.TimerStarted && (left <= TimeSpan() || left > TimeSpan::FromDays(2))) {
        state.TimerStarted = state.OfferSelected = state.OfferShown = false;
        _save.Save();
    }
    return state.TimerStarted;
}
// Never empty: during the wait the offer stays visible and only `CanBuy` is false.
std::optional<OfferModel> FreeOffer::CurrentModel() {
    auto model = ModelOf(_booster);
    model.CanBuy = !HasTimer();
    return model;
}
TimeSpan FreeOffer::TimeLeft() { return HasTimer() ? DateTime{State().TargetTime} - _clock.Now() : TimeSpan(); }

void FreeOffer::OnShow() {
    if (std::exchange(State().OfferShown, true)) return;
    _save.Save();
}
void FreeOffer::OnPurchased(const OfferModel&) {
    auto& state = State();
    state.TimerStarted = state.OfferSelected = true;
    // The first purchase ever may wait only until the hour on the same day; later ones wait until
    // tomorrow. With the hour 8, buying at 06:00 on Monday opens it again on Monday at 08:00 the
    // first time, and on Tuesday at 08:00 after that.
    if (state.TargetTime == 0) {
        InitializeStateTime();
    } else {
        const auto hour = TimeSpan::FromHours(_booster->Def().TimerDuration);
        state.TargetTime = (_clock.Now().StartOfDay() + TimeSpan::FromDays(1) + hour).Ticks;
    }
    _save.Save();
}

// MiniSpecialOffer

DateTime MiniSpecialOffer::GetFinishTime() const {
    // If it was neither bought nor suggested, this counts from the default `StartTime`, long ago.
    // `DailySpecialOffer` then finds its pause long over, and so must ask `OfferAvailable` as
    // well.
    const auto& state = _save.State;
    return state.Purchased ? state.PurchasedTime
                           : state.StartTime + TimeSpan::FromMinutes(_booster->Def().TimerDuration);
}
bool MiniSpecialOffer::OfferAvailable() const {
    const DateTime now = _clock.Now();
    if (_save.State.Purchased || _started.Purchased() || !_started.TimerIsOver()) return false;
    // Until it is suggested it stays available without an end, as its own time has not begun.
    // Suggested at 12:00 with a duration of 60, it lasts up to and including 13:00.
    return now - _started.FinishTime() >= _timeout && (!Suggested() || now <= GetFinishTime());
}
std::optional<OfferModel> MiniSpecialOffer::CurrentModel() {
    if (!OfferAvailable()) return {};
    return ModelOf(_booster);
}
TimeSpan MiniSpecialOffer::TimeLeft() {
    // Zero before the suggestion too, so zero alone does not mean that the offer is over.
    return Suggested() ? NotBelowZero(GetFinishTime() - _clock.Now()) : TimeSpan();
}
void MiniSpecialOffer::OnSuggested() {
    // Only the first suggestion starts the time; repeating it must not move `StartTime`.
    if (std::exchange(_save.State.Suggested, true)) return;
    _save.State.StartTime = _clock.Now();
    _save.Save();
}
void MiniSpecialOffer::OnPurchased(const OfferModel&) {
    _save.State.Purchased = true;
    _save.State.PurchasedTime = _clock.Now();
    _save.Save();
}

// DailySpecialOffer

DailySpecialOffer::DailySpecialOffer(std::vector<Ref<BoosterModel>> orderList,
                                     engine::SaveProvider<DailySpecialOfferState>& save,
                                     const OfferConstants& constants, const StartedOffer& started,
                                     const MiniSpecialOffer& mini, IOffer& personal, IUniverseService& universe,
                                     Clock& clock, platform::IAnalytics& analytics)
    : _orderList(std::move(orderList)),
      _save(save),
      _timer(TimeSpan::FromMinutes(constants.DailySpecialOfferTimer)),
      _timeout(TimeSpan::FromMinutes(constants.DailySpecialOfferTimeout)),
      _dungeonId(constants.DailySpecialOfferDungeonId),
      _started(started),
      _mini(mini),
      _personal(personal),
      _universe(universe),
      _clock(clock),
      _analytics(analytics) {}

/// The list may have become shorter with an update.
const Ref<BoosterModel>& DailySpecialOffer::Current() const {
    // The list must not be empty, or this divides by zero; `CurrentModel` tests that before it
    // gets here. With a saved index of 5 and three packs left it takes number 2.
    return _orderList.at(static_cast<std::size_t>(_save.State.CurrentOfferIndex) % _orderList.size());
}

bool DailySpecialOffer::HasBegun() {
    const DateTime now = _clock.Now();
    const auto started = _started.EndTime();
    // `started` is tested before it is read. The personal offer is asked last, so its
    // `CurrentModel` runs only if all the rest holds.
    return started && now - *started > _timeout && !_mini.OfferAvailable() && now - _mini.GetFinishTime() > _timeout &&
           _universe.IsDungeonPassed(_dungeonId) && !_personal.CurrentModel();
}

std::optional<OfferModel> DailySpecialOffer::CurrentModel() {
    if (_orderList.empty() || !HasBegun()) return {};
    auto& state = _save.State;
    const DateTime now = _clock.Now();
    if (state.StartTime == DateTime()) {
        state.StartTime = now;   // the first of all
        _save.Save();
    } else if (now.StartOfDay() != state.StartTime.StartOfDay()) {   // an earlier one, too: the clock was set back
        // One step, however many days have passed, and from the last pack back to the first: with
        // three packs, 2 becomes 0.
        state.CurrentOfferIndex = (state.CurrentOfferIndex + 1) % static_cast<int>(_orderList.size());
        state.StartTime = now;
        state.Purchased = false;
        _save.Save();
    }
    // Must follow the turnover above, as both tests read the state of the new day. With a timer of
    // 120 minutes, a pack first asked for at 10:00 is gone at 12:00, and the next comes with the
    // first look on another date.
    if (state.Purchased || TimeLeft() == TimeSpan()) return {};
    return ModelOf(Current());
}
TimeSpan DailySpecialOffer::TimeLeft() { return NotBelowZero(_save.State.StartTime + _timer - _clock.Now()); }

void DailySpecialOffer::OnSuggested() {
    _analytics.LogEvent("offer_show_" + Current()->Id());
    _save.State.Suggested = true;
    _save.Save();
}
void DailySpecialOffer::OnPurchased(const OfferModel& sold) {
    if (sold.Id() != Current()->Id()) return;   // yesterday's: today's is still to be had
    _save.State.Suggested = false;
    _save.State.Purchased = true;
    _save.Save();
}

}   // namespace meta
