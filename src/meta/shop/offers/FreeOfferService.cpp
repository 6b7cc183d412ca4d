/*
 * Hands out a booster and then makes the player wait for a fixed hour of the day. A purchase
 * starts the timer and sets the target time; HasTimer ends it once the target is reached and
 * clears the shown and selected marks, so that the offer counts as new again. Model and IsForSale
 * both go through HasTimer, so merely asking can change and save the state.
 */
#include "meta/shop/offers/FreeOfferService.h"

namespace meta {

FreeOfferService::FreeOfferService(BoosterModel& booster, BoosterService& boosters,
                                   engine::SaveProvider<OffersState>& save, Clock& clock)
    : OfferService(booster, boosters), _save(save), _clock(clock) {
    if (State().TimerStarted) InitializeStateTime();   // the hour may have changed with an update
}

void FreeOfferService::InitializeStateTime() {
    const TimeSpan hour = TimeSpan::FromHours(Def().TimerDuration);
    const DateTime target{State().TargetTime}, now = _clock.Now();
    // A target at the right hour is kept, even one that has passed.
    if (target != DateTime() && target.TimeOfDay() == hour) return;
    // With an hour of 10, a call at 12:00 gives tomorrow at 10:00, and one at 08:00 gives today at
    // 10:00.
    const DateTime today = now.StartOfDay() + hour;
    State().TargetTime = (now > today ? today + TimeSpan::FromDays(1) : today).Ticks;
}

bool FreeOfferService::HasTimer() {
    auto& state = State();
    // The longest real wait is just under two days: after a purchase at 00:00 with an hour of 23
    // it is 47 hours.
    const TimeSpan left = DateTime{state.TargetTime} - _clock.Now();
    // It never lies further away than tomorrow, unless the clock was set back.
    if (state.TimerStarted && (left <= TimeSpan() || left > TimeSpan::FromDays(2))) {
        state.TimerStarted = state.OfferSelected = state.OfferShown = false;
        _save.Save();
    }
    return state.TimerStarted;
}
OfferModel FreeOfferService::Model() {
    OfferModel model = OfferService::Model();
    model.CanBuy = !HasTimer();
    if (!model.CanBuy) model.TimeLeft = DateTime{State().TargetTime} - _clock.Now();
    return model;
}

void FreeOfferService::OnShow() {
    if (std::exchange(State().OfferShown, true)) return;
    _save.Save();
}
void FreeOfferService::Select() {
    if (std::exchange(State().OfferSelected, true)) return;
    _save.Save();
}
void FreeOfferService::OnPurchased(const OfferModel&, const std::vector<CardReward>&) {
    auto& state = State();
    state.TimerStarted = true;
    if (state.TargetTime == 0) {
        InitializeStateTime();
    } else {
        const auto hour = TimeSpan::FromHours(Def().TimerDuration);
        // Tomorrow even if today's hour is still ahead: bought at 09:00 with an hour of 10, the
        // wait is 25 hours.
        state.TargetTime = (_clock.Now().StartOfDay() + TimeSpan::FromDays(1) + hour).Ticks;
    }
    _save.Save();
}

}   // namespace meta
