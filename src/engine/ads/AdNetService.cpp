#include "engine/ads/AdNetService.h"

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "platform/services/Ads.h"

namespace engine {

/// What has become of it. Its events come on any thread; they are heard on the main one, one frame later and in their
/// order.
struct AdController::Ad {
    Ref<platform::IRewardedAd> Outside;
    CompletionSource<std::string> Loaded;   // empty, or why it has failed
    CompletionSource<std::string> Ended;
    std::shared_ptr<Handler> Shown;
    bool HasReward = false;

    ~Ad() { Outside->Destroy(); }
};

struct AdController::Handler {
    CompletionSource<> Show, Open, Close, Impression;

    void Fail(const std::exception_ptr& error) {
        for (auto* source : {&Show, &Close, &Open, &Impression}) source->TrySetException(error);
    }
};

AdController::AdController(platform::IAds& ads, Frames& frames, AdNetAdapterConfig config)
    : _ads(ads), _frames(frames), _config(std::move(config)) {
    TryPreload();
}

bool AdController::Loaded() const { return _ad && _ad->Outside->IsLoaded(); }

void AdController::TryPreload() {
    if (_config.Preload) Forget(LoadAsync(), "loading an advertisement");
}

Task<> AdController::LoadAsync() {
    if (Loaded()) return Task<>::Done();
    if (_loading.IsDone()) _loading = Load();
    return _loading;
}

Task<> AdController::Load() {
    const auto ad = _ad = std::make_shared<Ad>();
    ad->Outside = _ads.CreateRewarded(_config.AdUnitId);
    const auto hear = [&frames = _frames, seen = std::weak_ptr(ad)](auto then) {
        return [&frames, seen, then](const auto&... args) {
            frames.Post([seen, then, args...] {
                if (const auto ad = seen.lock()) then(*ad, args...);
            });
        };
    };
    auto& events = *ad->Outside;
    events.Loaded.SubscribeForever(hear([](Ad& it) { it.Loaded.TrySetResult(""); }));
    events.FailedToLoad.SubscribeForever(hear([](Ad& it, const platform::AdLoadError& error) {
        it.Loaded.TrySetResult("Error code: " + std::to_string(error.Code) + ", " + error.Message + ", " + error.Domain);
    }));
    events.Opening.SubscribeForever(hear([](Ad& it) { it.Shown->Open.TrySetResult(); }));
    events.Impression.SubscribeForever(hear([](Ad& it) { it.Shown->Impression.TrySetResult(); }));
    events.RewardEarned.SubscribeForever(hear([](Ad& it, const platform::AdReward&) { it.HasReward = true; }));
    events.FailedToShow.SubscribeForever(
        hear([](Ad& it, const std::string& why) { it.Ended.TrySetResult(why.empty() ? "no reason" : why); }));
    events.Closed.SubscribeForever(hear([](Ad& it) {
        it.Shown->Close.TrySetResult();
        it.Ended.TrySetResult("");
    }));

    events.Load();
    const std::string failure = co_await ad->Loaded.WaitAsync(_life.Token());
    if (failure.empty() && Loaded()) co_return;
    EngineLog::Info("[AD NET] " + _config.Id + " could not be loaded: " + failure);
    _ad = nullptr;
    if (_config.PreloadAfterFail) Forget(LoadAgain(), "loading an advertisement again");
}

Task<> AdController::LoadAgain() {
    co_await _frames.DelayAsync(_config.PreloadDelay, _life.Token());
    co_await LoadAsync();
}

IAdNetService::Showing AdController::Show(CancellationToken ct, float timeout) {
    const auto handler = std::make_shared<Handler>();
    Forget(ShowAsync(handler, std::move(ct), timeout), "an advertisement");
    return {handler->Show.GetTask(), handler->Open.GetTask(), handler->Close.GetTask(), handler->Impression.GetTask()};
}

/// Whatever happens, the caller learns of it through his handler alone, and the next one is loaded.
Task<> AdController::ShowAsync(std::shared_ptr<Handler> handler, CancellationToken ct, float timeout) {
    std::exception_ptr failure;
    try {
        co_await ShowLoaded(handler, std::move(ct), timeout);
    } catch (...) {
        failure = std::current_exception();
    }
    if (failure) handler->Fail(failure);
    else handler->Show.TrySetResult();
    if (!_life.Token().IsCancelled()) TryPreload();
}

Task<> AdController::ShowLoaded(std::shared_ptr<Handler> handler, CancellationToken ct, float timeout) {
    if (!Loaded()) {
        const auto first = co_await FirstOf(LoadAsync(), _frames.DelayAsync(timeout, ct, TimeKind::Unscaled));
        if (!first.Is<0>()) throw AdShowTimeoutException();
        if (!Loaded()) throw AdShowFailedException("nothing could be loaded");
    }
    const auto ad = std::exchange(_ad, nullptr);   // it is gone after this
    ad->Shown = std::move(handler);
    ad->Outside->Show();
    const std::string failure = co_await ad->Ended.WaitAsync(ct);
    if (!failure.empty()) throw AdShowFailedException(failure);
    if (!ad->HasReward) throw AdUserCanceledException();
}

AdNetService::AdNetService(const AdNetSettings& settings, platform::IAds& ads, Frames& frames)
    : _units(std::make_shared<std::map<std::string, Ref<AdController>, std::less<>>>()) {
    // The answer may come on any thread, and after the end of this service.
    ads.Initialize([&frames, &ads, &settings, seen = std::weak_ptr(_units)] {
        frames.Post([&frames, &ads, &settings, seen] {
            const auto units = seen.lock();
            if (!units) return;
            for (const auto& config : settings.AdUnitConfigs)
                units->emplace(config.Id, New<AdController>(ads, frames, config));
        });
    });
}

AdNetService::~AdNetService() {
    for (const auto& [id, unit] : *_units) unit->End();
}

bool AdNetService::GetAdAvailability(std::string_view id) const {
    const auto unit = _units->find(id);
    return unit != _units->end() && unit->second->Loaded();
}

IAdNetService::Showing AdNetService::Show(std::string_view id, CancellationToken ct, float timeout) {
    const auto unit = _units->find(id);
    if (unit == _units->end()) throw AdNotFoundAdapter(id);
    return unit->second->Show(std::move(ct), timeout);
}

}   // namespace engine
