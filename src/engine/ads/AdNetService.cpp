#include "engine/ads/AdNetService.h"

#include <boost/uuid/detail/md5.hpp>

#include <fmt/format.h>

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "base/tasks/Sources.h"
#include "platform/services/Ads.h"

namespace engine {
namespace {

// Nobody waits for ever for a service that has fallen silent.
constexpr float kLoadSeconds = 60, kOpenSeconds = 10, kWatchSeconds = 120;

}   // namespace

AdLoadFailedException::AdLoadFailedException(const platform::AdLoadError& error)
    : runtime_error(fmt::format("Error code: {}\nMessage: {}\nDomain: {}", error.Code, error.Message, error.Domain)) {}

std::string GetTestDeviceId(std::string_view deviceId) {
    std::string ascii;
    for (const char byte : deviceId) {
        const auto value = static_cast<unsigned char>(byte);
        if (value < 0x80) ascii += byte;
        else if (value >= 0xC0) ascii += value < 0xF0 ? "?" : "??";   // one for each unit of UTF-16
    }
    boost::uuids::detail::md5 hash;
    hash.process_bytes(ascii.data(), ascii.size());
    boost::uuids::detail::md5::digest_type digest;
    hash.get_digest(digest);
    std::string text;
    for (const auto word : digest) text += fmt::format("{:08X}", word);
    return text;
}

/// What has become of it. Its events come on any thread; they are heard on the main one, one frame later and in their
/// order.
struct AdController::Ad {
    Ref<platform::IRewardedAd> Outside;
    CompletionSource<> Loaded, Ended;
    std::shared_ptr<Handler> Shown;   // none until it is shown
    bool HasReward = false;

    ~Ad() { Outside->Destroy(); }
};

struct AdController::Handler {
    CompletionSource<> Show, Open, Close, Impression;

    void Fail(const std::exception_ptr& error) {
        for (auto* source : {&Show, &Close, &Open, &Impression}) source->TrySetException(error);
    }
};

AdController::AdController(platform::IAds& ads, Frames& frames, const AdNetAdapterConfig& config, const bool& logging)
    : _ads(ads), _frames(frames), _config(config), _logging(logging) {
    TryPreload();
}

void AdController::Log(std::string_view message) const {
    if (_logging) EngineLog::Info(fmt::format("[AD NET] {}: {}", _config.Id, message));
}

bool AdController::Loaded() const { return _ad && _ad->Outside->IsLoaded(); }

// ---- Loading

void AdController::TryPreload() {
    if (_config.Preload) Forget(LoadAsync(), "loading an advertisement");
}

Task<> AdController::LoadAsync() {
    if (Loaded()) return Task<>::Done();
    if (_loading.IsDone()) _loading = Load();
    return _loading;
}

Task<> AdController::Load() {
    Log("loading");
    const auto ad = _ad = std::make_shared<Ad>();
    ad->Outside = _ads.CreateRewarded(_config.UseTestId ? _config.TestAdUnitId : _config.AdUnitId);
    const auto hear = [&frames = _frames, seen = std::weak_ptr(ad)](auto then) {
        return [&frames, seen, then](const auto&... args) {
            frames.Post([seen, then, args...] {
                if (const auto ad = seen.lock()) then(*ad, args...);
            });
        };
    };
    const auto tell = [](Ad& it, CompletionSource<> Handler::*what) {
        if (it.Shown) ((*it.Shown).*what).TrySetResult();
    };
    auto& events = *ad->Outside;
    events.Loaded.SubscribeForever(hear([](Ad& it) { it.Loaded.TrySetResult(); }));
    events.FailedToLoad.SubscribeForever(hear([](Ad& it, const platform::AdLoadError& error) {
        it.Loaded.TrySetException(std::make_exception_ptr(AdLoadFailedException(error)));
    }));
    events.Opening.SubscribeForever(hear([tell](Ad& it) { tell(it, &Handler::Open); }));
    events.Impression.SubscribeForever(hear([tell](Ad& it) { tell(it, &Handler::Impression); }));
    events.RewardEarned.SubscribeForever(hear([](Ad& it, const platform::AdReward&) { it.HasReward = true; }));
    events.FailedToShow.SubscribeForever(hear([](Ad& it, const std::string& why) {
        it.Ended.TrySetException(std::make_exception_ptr(AdShowFailedException(why)));
    }));
    events.Closed.SubscribeForever(hear([tell](Ad& it) {
        tell(it, &Handler::Close);
        it.Ended.TrySetResult();
    }));

    events.Load();
    try {
        co_await FirstOf(ad->Loaded.WaitAsync(_life.Token()),
                         _frames.DelayAsync(kLoadSeconds, _life.Token(), TimeKind::Unscaled));
    } catch (const AdLoadFailedException& failure) {
        Log(failure.what());
    }
    Log(Loaded() ? "loaded" : "not loaded");
    if (Loaded()) co_return;
    _ad = nullptr;
    if (_config.PreloadAfterFail) Forget(LoadAgain(), "loading an advertisement again");
}

Task<> AdController::LoadAgain() {
    co_await _frames.DelayAsync(_config.PreloadDelay, _life.Token());
    co_await LoadAsync();
}

// ---- Showing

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
    } catch (const std::exception& error) {
        Log(error.what());
        failure = std::current_exception();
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
    Log("showing");
    const auto ad = std::exchange(_ad, nullptr);   // it is gone after this
    ad->Shown = std::move(handler);
    ad->Outside->Show();
    co_await WaitForEnd(*ad, std::move(ct));
    if (!ad->HasReward) throw AdUserCanceledException();
    Log("rewarded");
}

Task<> AdController::WaitForEnd(Ad& ad, CancellationToken ct) {
    const auto wait = [&](float seconds) { return _frames.DelayAsync(seconds, ct, TimeKind::Unscaled); };
    const auto opening = co_await FirstOf(ad.Ended.WaitAsync(ct), ad.Shown->Open.WaitAsync(ct), wait(kOpenSeconds));
    if (opening.Is<0>()) co_return;
    if (opening.Is<2>()) throw AdShowFailedException("it does not open");
    co_await FirstOf(ad.Ended.WaitAsync(ct), wait(kWatchSeconds));   // who has earned the reward by then gets it
}

// ---- All of them

AdNetService::AdNetService(const AdNetSettings& settings, platform::IAds& ads, Frames& frames) {
    if (settings.SetAsTestDevice) ads.SetTestDevices({GetTestDeviceId(ads.DeviceId())});
    // The answer may come on any thread, and after the end of this service.
    ads.Initialize([&frames, &ads, &settings, seen = std::weak_ptr(_units)] {
        frames.Post([&frames, &ads, &settings, seen] {
            if (const auto units = seen.lock()) InitializeAdUnits(*units, settings, ads, frames);
        });
    });
}

AdNetService::~AdNetService() {
    for (const auto& [id, unit] : *_units) unit->End();
}

void AdNetService::InitializeAdUnits(Units& units, const AdNetSettings& settings, platform::IAds& ads, Frames& frames) {
    for (const auto& config : settings.Configs) {
        if (config.AdType != AdType::Reward || units.contains(config.Id))
            return EngineLog::Error("[AD NET] Not found adapter for " + config.Id + " config");
        units.emplace(config.Id, New<AdController>(ads, frames, config, settings.Logging));
    }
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
