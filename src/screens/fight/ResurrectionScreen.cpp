/*
 * Offers a way back after a death, for gems or for an advertisement, while seconds run down. Show
 * starts a short rest with closed buttons, then ResumeTimer opens them and starts the countdown.
 * Paying or watching may pause it and resume it with the seconds that were left. All paths share
 * _secondsLeft and the token of _timer, and end in one Answer.
 */
#include "screens/fight/ResurrectionScreen.h"

#include <cmath>

#include <fmt/format.h>

#include "base/log/EngineLog.h"
#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/player/Screens.h"
#include "meta/run/Run.h"
#include "platform/device/IDevice.h"
#include "platform/input/PointerInput.h"

namespace screens {
namespace {

constexpr float kRestSeconds = 1;

}   // namespace

// The button stays hidden until an advertisement has been available once. After that it remains in
// place and is only disabled, with another text, when none is there.
void ResurrectionScreen::UpdateAdvertisementElements(bool isAvailable) {
    AdvertisementWasEnabled |= isAvailable;
    AdvertisementButton->Owner().SetActive(AdvertisementWasEnabled);
    AdvertisementButton->SetInteractable(isAvailable);
    AdvertisementText->SetTerm(isAvailable ? "KEY_RESURRECTION_AD_BUTTON" : "KEY_NO_VIDEO");
}

void ResurrectionScreenPresenter::Show() {
    // Seconds above zero are kept, so a screen shown again goes on from where it stopped.
    if (_secondsLeft == 0) {
        _secondsLeft = _resurrectionService.ResurrectionTimerDuration();
        View().AdvertisementWasEnabled = false;   // the view may come from another death
    }
    Forget(OpenAsync(), "the rest after a death");
}

/// He falls while the player taps on his cards, and one of these buttons costs gems. They stay closed until he stops,
/// and his seconds wait for them.
Task<> ResurrectionScreenPresenter::OpenAsync() {
    const CancellationToken ct = VisibilityCt();
    auto& view = View();
    ShowOffer();
    view.AdvertisementButton->SetInteractable(false);
    view.ResurrectionButton->SetInteractable(false);
    view.CancelButton->SetInteractable(false);
    // Unscaled time, so the rest passes even if the game's time is slowed or stopped.
    co_await _frames.DelayAsync(kRestSeconds, ct, TimeKind::Unscaled);
    while (_pointer.SecondsUntouched() < platform::PointerInput::kTappingSeconds) co_await _frames.NextAsync(ct);
    view.ResurrectionButton->SetInteractable(true);
    view.CancelButton->SetInteractable(true);
    ResumeTimer();
}

bool ResurrectionScreenPresenter::AdAvailable() const {
    // After a resurrection the advertisement is no longer offered; paying with gems does not
    // depend on this.
    return !_resurrectionService.Resurrected() && _advertisementService.IsRewardedAvailable() &&
           _device.IsNetworkReachable();
}

// The seconds

void ResurrectionScreenPresenter::ShowOffer() {
    auto& view = View();
    view.ResurrectionText->SetParameter("Price", std::to_string(_resurrectionService.CurrentResurrectionCost()));
    view.ResurrectionText->Localize();
    view.UpdateAdvertisementElements(AdAvailable());
    // The range starts anew from the seconds left: after a pause at 7 of 10 it runs from 0 to 7.
    view.Timer->SetRange(0, _secondsLeft);
    ShowSeconds();
}

void ResurrectionScreenPresenter::ShowSeconds() {
    // Rounded up, so 4.2 shows as 5, and 0 appears only when no time is left.
    View().TimerText->SetText(fmt::format("{}", static_cast<int>(std::ceil(_secondsLeft))));
}

void ResurrectionScreenPresenter::ResumeTimer() {
    // Linked to the visibility of the screen, so the countdown ends with a pause and also when the
    // screen goes.
    _timer = CancellationSource(VisibilityCt());
    const CancellationToken ct = _timer.Token();
    ShowOffer();
    auto& view = View();
    engine::OnClickForeach(
        *view.CancelButton, [this] { Answer({}); }, ct);
    // They stop the timer, which ends these subscriptions: what they start must not end with them.
    engine::OnClickForeach(
        *view.ResurrectionButton, [this] { Forget(PayWithHard(), "a resurrection for gems"); }, ct);
    engine::OnClickForeach(
        *view.AdvertisementButton, [this] { Forget(WatchAd(), "a resurrection for an advertisement"); }, ct);
    _audio.Play(view.TimerEvent, ct);
    Forget(RunTimer(_secondsLeft, ct), "the last seconds");
}

// The seconds come as a copy, because the steps change _secondsLeft and each step counts from the
// start. With 10 seconds and a share of 0.3, 7 are left and the bar stands at 3.
Task<> ResurrectionScreenPresenter::RunTimer(float seconds, CancellationToken ct) {
    const auto show = [this, seconds](float share) {
        _secondsLeft = seconds * (1 - share);
        View().Timer->SetValue(seconds - _secondsLeft);
        ShowSeconds();
        // Compared on each step, but the view is touched only when the state has changed.
        if (const bool isThere = AdAvailable(); isThere != View().AdvertisementButton->IsInteractable())
            View().UpdateAdvertisementElements(isThere);   // the next one is loaded
    };
    try {
        co_await engine::AsyncUpdate::ProgressUpdateAsync(_frames, show, seconds, ct, Timing::Update,
                                                          TimeKind::Unscaled);
    } catch (const OperationCancelled&) {
        // A pause or a closed screen ends here, without an answer. Only a countdown that ran to
        // its end reaches the answer below, the same one as the cancel button gives.
        EngineLog::Info("Timer cancelled.");
        co_return;
    }
    Answer({});
}

// Ends the countdown, its sound and the clicks together, as they share one token. _secondsLeft
// keeps the value of the last step for ResumeTimer.
void ResurrectionScreenPresenter::PauseTimer() { _timer.Cancel(); }

// The two ways back

bool ResurrectionScreenPresenter::TryResurrectByHard() {
    const int cost = _resurrectionService.CurrentResurrectionCost();
    // The payment comes first: if it fails, no resurrection is recorded and no answer is given.
    if (!_currencyService.TryPay(meta::CurrencyType::Hard, cost, "ForResurrection")) return false;
    _resurrectionService.OnResurrectionByHard();
    Answer({.Success = true, .ForHard = true});
    return true;
}

Task<> ResurrectionScreenPresenter::PayWithHard() {
    if (TryResurrectByHard()) co_return;
    PauseTimer();
    // The token of the screen, since the timer's own has just been cancelled.
    const CancellationToken ct = VisibilityCt();
    // However the offer ends, the player gets his seconds back.
    try {
        co_await meta::HardOfferScreen.AskAsync(Navigation(), ct, _resurrectionService.CurrentResurrectionCost());
    } catch (const std::exception&) {
        EngineLog::Error(std::current_exception(), "the offer of gems");
    } catch (const OperationCancelled&) {
        // A cancelled offer alone is no reason to stop; this throws only if the screen itself is
        // going.
        ct.ThrowIfCancelled();
    }
    ResumeTimer();
    // Tries once more, so gems gained in the offer are spent without another tap. If they still
    // don't suffice, the countdown is already running.
    TryResurrectByHard();
}

Task<> ResurrectionScreenPresenter::WatchAd() {
    // Asked again at the click, as the button shows only the state of the last step.
    if (!AdAvailable()) co_return;
    PauseTimer();
    const CancellationToken ct = VisibilityCt();
    bool isEarned = false;
    try {
        isEarned = co_await _advertisementService.ShowRewardAsync(ct);
    } catch (const std::exception&) {
        EngineLog::Error(std::current_exception(), "an advertisement");
    } catch (const OperationCancelled&) {}
    // A failed or cancelled advertisement counts as not earned, and the seconds go on. Only the
    // end of the screen stops the method here.
    ct.ThrowIfCancelled();
    ResumeTimer();
    if (!isEarned) co_return;
    _resurrectionService.OnResurrectionByAd();
    Answer({.Success = true});
}

}   // namespace screens
