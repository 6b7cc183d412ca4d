/*
 * Shows rewarded advertisements and counts them against an allowance that the save keeps together
 * with the time of its renewal. A request first checks the allowance, then watches through the
 * network service, and only a watch that ends without failure reaches CountView. The renewal is
 * worked out from the clock whenever the counter is read, and is written to the save with the next
 * counted view.
 */
#include "meta/player/AdvertisementService.h"

#include <algorithm>

#include "base/log/EngineLog.h"
#include "engine/ads/AdNetService.h"
#include "meta/State.h"
#include "meta/balance/Constants.h"
#include "meta/player/State.h"
#include "platform/services/Analytics.h"

namespace meta {
namespace {

constexpr std::string_view kRewardId = "Reward_1";

}   // namespace

TimeSpan AdvertisementService::RemainingTime() const {
    // A time already past gives zero and not a negative span, which AdvertisementCounter relies on
    // when it compares with an empty TimeSpan.
    return {std::max<Ticks>(_save.State.RestoreAdvShowTimestamp - _clock.Now().Ticks, 0)};
}

int AdvertisementService::AdvertisementCounter() const {
    const int left = _save.State.AdvShowCounter;
    // Only an allowance that is used up and whose time has run out reads as full again. With 3 a
    // window, a saved 0 reads as 0 until the end and as 3 after it, while a saved 2 stays 2.
    return left == 0 && RemainingTime() == TimeSpan() ? _constants.Values().AdvertisementCount : left;
}

void AdvertisementService::ResetCounter() {
    _save.State.AdvShowCounter = _constants.Values().AdvertisementCount;
    _save.Save();
}

bool AdvertisementService::GetAdAvailability(std::string_view id) const { return _ads.GetAdAvailability(id); }

bool AdvertisementService::IsRewardedAvailable() const {
    // The allowance and a loaded advertisement are separate conditions, and both must hold.
    return IsAdvertisementAvailable() && GetAdAvailability(kRewardId);
}

// True means that the advertisement was watched and counted. The failures caught here become false
// and leave the allowance as it was; the general handler stands last so that the named ones keep
// their own messages.
Task<bool> AdvertisementService::ShowRewardAsync(CancellationToken ct, float timeout) {
    if (!IsAdvertisementAvailable()) co_return false;
    try {
        co_await WatchAsync(std::move(ct), timeout);
    } catch (const engine::InternetConnectionFailedException&) {
        _adSettings.Log("Internet Connection Failed");
        co_return false;
    } catch (const engine::AdFailedInitializeException&) {
        _adSettings.Log("Ad Initialization Failed");
        co_return false;
    } catch (const engine::AdUserCanceledException&) {
        EngineLog::Info("User cancelled");
        co_return false;
    } catch (const engine::AdShowTimeoutException&) {
        _adSettings.Log("Ad Show Timeout");
        co_return false;
    } catch (const std::exception& error) {
        EngineLog::Info("An advertisement brought no reward: " + std::string(error.what()));
        co_return false;
    }
    CountView();
    co_return true;
}

Task<> AdvertisementService::WatchAsync(CancellationToken ct, float timeout) {
    const auto handler = _ads.Show(kRewardId, std::move(ct), timeout);
    // The report runs beside the watching, so the reward does not wait for it.
    Forget(ReportImpression(handler->ImpressionTask()), "the report of an advertisement");
    const Task<> watching = handler->ShowTask();
    // First waits for the end, then disposes of the handler, and only then asks for the result. A
    // failed show thus raises after the Dispose, and ShowRewardAsync turns it into false.
    co_await watching.EndAsync();
    handler->Dispose();
    co_await watching;
}

void AdvertisementService::CountView() {
    AdvertisementState& state = _save.State;
    const auto& constants = _constants.Values();
    // Writes down a renewal that so far was only worked out, before anything is taken off.
    state.AdvShowCounter = AdvertisementCounter();
    // A full allowance means that this is the first view of a window, so the window's end is set
    // now. With 3 views and 24 hours, the first view sets the end a day ahead and leaves 2; the
    // next two leave that time alone.
    if (state.AdvShowCounter == constants.AdvertisementCount) {
        // Reckoned in floating point because the hours may be a fraction: 0.5 gives thirty
        // minutes.
        const double ticks = double{constants.AdvertisementTimeHours} * TimeSpan::FromHours(1).Ticks;
        state.RestoreAdvShowTimestamp = _clock.Now().Ticks + static_cast<Ticks>(ticks);
    }
    // Keeps the counter from going below zero when the constants allow no views at all.
    if (state.AdvShowCounter > 0) --state.AdvShowCounter;
    _save.Save();
}

Task<> AdvertisementService::ReportImpression(Task<> seen) {
    try {
        co_await seen;
    } catch (const std::exception&) {
        co_return;   // nobody saw it
    }
    if (_social.IsInitialized()) _social.LogEvent("AdImpression", {}, {{"AdType", "reward_video"}});
}

}   // namespace meta
