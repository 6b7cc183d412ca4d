/*
 * Loads rewarded advertisements ahead of time, shows them and reports the outcome through a
 * handler. AdNetService makes one AdController for each configured place once the outside service
 * has answered. A controller holds at most one waiting Ad, whose outside events Listen turns into
 * completed tasks on the main thread. Show takes that Ad out, waits until it has ended, judges it
 * by its reward and then preloads the next if the configuration asks for it. Settings, frames and
 * the outside service are held by reference and must outlive the controllers.
 */
#include "engine/ads/AdNetService.h"

#include <algorithm>

#include <fmt/format.h>
#include <boost/uuid/detail/md5.hpp>

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "base/tasks/Sources.h"
#include "platform/device/IDevice.h"
#include "platform/services/Ads.h"

namespace engine {
namespace {

// Nobody waits for ever for a service that has fallen silent.
constexpr float kLoadSeconds = 60, kOpenSeconds = 10, kWatchSeconds = 120;

}   // namespace

AdLoadFailedException::AdLoadFailedException(const platform::AdLoadError& error)
    : runtime_error(fmt::format("Error code: {}\nMessage: {}\nDomain: {}", error.Code, error.Message, error.Domain)) {}

// With duplicate ids the first one is found; InitializeAdUnits relies on that. The pointer leads
// into Configs and dies when the vector changes.
const AdNetAdapterConfig* AdNetSettings::GetConfigById(std::string_view id) const {
    const auto found = std::ranges::find(Configs, id, &AdNetAdapterConfig::Id);
    return found == Configs.end() ? nullptr : &*found;
}

void AdNetSettings::Log(std::string_view message) const {
    if (Logging) EngineLog::Info(fmt::format("[AD NET] {}", message));
}

// Reduces the id to ASCII, then returns its MD5 in upper-case hexadecimal.
std::string GetTestDeviceId(std::string_view deviceId) {
    std::string ascii;
    for (const char byte : deviceId) {
        const auto value = static_cast<unsigned char>(byte);
        // Continuation bytes add nothing, so C3 A9 becomes one "?" and a character of four bytes
        // becomes two.
        if (value < 0x80) ascii += byte;
        else if (value >= 0xC0) ascii += value < 0xF0 ? "?" : "??";   // one for each unit of UTF-16
    }
    boost::uuids::detail::md5 hash;
    hash.process_bytes(ascii.data(), ascii.size());
    boost::uuids::detail::md5::digest_type digest;
    hash.get_digest(digest);
    std::string text;
    // The width keeps leading zeros: 8 digits for a word of four bytes, 2 for a single byte, 32 in
    // all either way.
    for (const auto part : digest) text += fmt::format("{:0{}X}", part, 2 * sizeof part);   // words or bytes
    return text;
}

class AdvertisementAsyncHandler final : public virtual IAdvertisementAsyncHandler {
public:
    // Cancelling the caller's token ends all four tasks as cancelled, until Dispose or the
    // destructor removes the registration.
    explicit AdvertisementAsyncHandler(const CancellationToken& ct)
        : _registration(ct.Register([this] {
              for (auto* source : {&Show, &Open, &Close, &Impression}) source->TrySetCancelled();
          })) {}
    // The callback holds a bare `this`, so it must not outlive the handler.
    ~AdvertisementAsyncHandler() override { _registration.Remove(); }

    Task<> ShowTask() const override { return Show.GetTask(); }
    Task<> OpenTask() const override { return Open.GetTask(); }
    Task<> CloseTask() const override { return Close.GetTask(); }
    Task<> ImpressionTask() const override { return Impression.GetTask(); }
    void Dispose() override { _registration.Remove(); }

    void TrySetException(const std::exception_ptr& error) {
        for (auto* source : {&Show, &Close, &Open, &Impression}) source->TrySetException(error);
    }

    // Declared before _registration and thus built before it, so they exist even if the token
    // calls back during registration.
    CompletionSource<> Show, Open, Close, Impression;

private:
    CancellationRegistration _registration;
};

/// What has become of it. Its events come on any thread; they are heard on the main one, one frame later and in their
/// order.
struct AdController::Ad {
    explicit Ad(const AdNetSettings& settings) : Settings(settings) {}
    Ad(const Ad&) = delete;
    // The outside ad is destroyed when the last shared_ptr to this goes, so dropping the pointer
    // is all that freeing takes.
    ~Ad() { Outside->Destroy(); }

    const AdNetSettings& Settings;
    Ref<platform::IRewardedAd> Outside;
    CompletionSource<> Loaded, Ended;
    Ref<AdvertisementAsyncHandler> Shown;   // none until it is shown
    bool HasReward = false;
};

// Keeps a reference to its own entry in the settings, so the list of configurations must not
// change while controllers live.
AdController::AdController(platform::IAds& ads, Frames& frames, const AdNetSettings& settings,
                           const AdNetAdapterConfig& config)
    : _ads(ads), _frames(frames), _settings(settings), _config(config) {
    TryPreload();
}

// Asks the outside ad each time instead of remembering an event, so an ad that is no longer ready
// counts as not loaded.
bool AdController::Loaded() const { return _ad && _ad->Outside->IsLoaded(); }

// ---- Loading

void AdController::TryPreload() {
    if (_config.Preload) Preload();
}
void AdController::Preload() { Forget(LoadAsync(), "loading an advertisement"); }

Task<> AdController::LoadAsync() {
    if (Loaded()) {
        _settings.Log("Advertisement " + _config.Id + " is loaded");
        return Task<>::Done();
    }
    // _loading begins as a finished task, so the first call starts a load. Callers that come
    // during a load share its task.
    if (_loading.IsDone()) _loading = Load();
    else _settings.Log("Advertisement " + _config.Id + " is already loading");
    return _loading;
}

// Ends normally after a failed or timed-out load, so callers have to check Loaded() afterwards.
// Other exceptions pass through and skip the retry.
Task<> AdController::Load() {
    _settings.Log("Start load " + _config.Id + " advertisement");
    std::string reason;
    try {
        co_await LoadAd();
    } catch (const AdLoadFailedException& failure) {
        reason = failure.what();
    }
    // Loaded() decides, not the way the wait ended: a timeout raises nothing and shows up here as
    // a failure without a reason.
    _settings.Log("Advertisement Load " + _config.Id + (Loaded() ? "  complete" : "  Fail"));
    if (!reason.empty()) _settings.Log(reason);
    if (Loaded()) co_return;
    FreeReward(std::move(_ad));
    // Must not be awaited: _loading would stay unfinished, and LoadAsync inside LoadAgain would
    // return the very task that is waiting for it.
    if (_config.PreloadAfterFail) Forget(LoadAgain(), "loading an advertisement again");
}

Task<> AdController::LoadAd() {
    const std::string& unit = _config.UseTestId ? _config.TestAdUnitId : _config.AdUnitId;
    _settings.Log("Start loading ad " + _config.Id + " " + unit);
    // The local pointer keeps the ad alive through the wait, whatever happens to _ad meanwhile.
    const auto ad = _ad = std::make_shared<Ad>(_settings);
    ad->Outside = _ads.CreateRewarded(unit);
    // Subscribed before Load, so that an early answer is not missed.
    Listen(ad);
    ad->Outside->Load();
    co_await FirstOf(ad->Loaded.WaitAsync(_life.Token()),
                     _frames.DelayAsync(kLoadSeconds, _life.Token(), TimeKind::Unscaled));
}

void AdController::Listen(const std::shared_ptr<Ad>& ad) const {
    // Wraps a listener so that it copies the event's arguments and runs from the frame loop. The
    // weak pointer drops events of an ad already freed, and avoids a cycle, since the ad itself
    // owns the object that keeps these listeners.
    const auto hear = [&frames = _frames, seen = std::weak_ptr(ad)](auto then) {
        return [&frames, seen, then](const auto&... args) {
            frames.Post([seen, then, args...] {
                if (const auto ad = seen.lock()) then(*ad, args...);
            });
        };
    };
    // The member pointer picks which task to complete; before a show there is no handler and
    // nothing happens.
    const auto tell = [](Ad& it, CompletionSource<> AdvertisementAsyncHandler::*what) {
        if (it.Shown) ((*it.Shown).*what).TrySetResult();
    };
    auto& events = *ad->Outside;
    events.Loaded.SubscribeForever(hear([](Ad& it) { it.Loaded.TrySetResult(); }));
    events.FailedToLoad.SubscribeForever(hear([](Ad& it, const platform::AdLoadError& error) {
        it.Loaded.TrySetException(std::make_exception_ptr(AdLoadFailedException(error)));
    }));
    events.Opening.SubscribeForever(hear([tell](Ad& it) {
        it.Settings.Log("Reward adv opened.");
        tell(it, &AdvertisementAsyncHandler::Open);
    }));
    events.Impression.SubscribeForever(hear([tell](Ad& it) { tell(it, &AdvertisementAsyncHandler::Impression); }));
    // The reward is only noted here. ShowLoaded reads it after the ad has ended.
    events.RewardEarned.SubscribeForever(hear([](Ad& it, const platform::AdReward& reward) {
        it.Settings.Log(fmt::format("Reward: {} {}", reward.Type, reward.Amount));
        it.HasReward = true;
    }));
    // Failing and closing both settle Ended, the one with an exception and the other normally;
    // WaitForEnd waits for it.
    events.FailedToShow.SubscribeForever(hear([](Ad& it, const std::string& why) {
        it.Ended.TrySetException(std::make_exception_ptr(AdShowFailedException(why)));
    }));
    events.Closed.SubscribeForever(hear([tell](Ad& it) {
        it.Settings.Log("Reward adv closed;");
        tell(it, &AdvertisementAsyncHandler::Close);
        it.Ended.TrySetResult();
    }));
}

Task<> AdController::LoadAgain() {
    co_await _frames.DelayAsync(_config.PreloadDelay, _life.Token());
    co_await LoadAsync();
}

void AdController::FreeReward(std::shared_ptr<Ad> ad) const {
    _settings.Log("Free Reward");
    ad.reset();
}

// ---- Showing

Ref<IAdvertisementAsyncHandler> AdController::Show(CancellationToken ct, float timeout) {
    // The handler is returned while ShowAsync still runs, so even an immediate failure is reported
    // through its tasks and not raised here.
    const auto handler = New<AdvertisementAsyncHandler>(ct);
    Forget(ShowAsync(handler, std::move(ct), timeout), "an advertisement");
    return handler;
}

/// Whatever happens, the caller learns of it through his handler alone, and the next one is loaded.
Task<> AdController::ShowAsync(Ref<AdvertisementAsyncHandler> handler, CancellationToken ct, float timeout) {
    std::exception_ptr failure;
    try {
        co_await ShowLoaded(handler, std::move(ct), timeout);
    } catch (const std::exception& error) {
        _settings.Log(error.what());
        failure = std::current_exception();
    } catch (...) {
        failure = std::current_exception();
    }
    // A failure goes to all four tasks. On success just Show is completed here, as the other three
    // follow the ad's own events.
    if (failure) handler->TrySetException(failure);
    else handler->Show.TrySetResult();
    // After End no further load may start.
    if (!_life.Token().IsCancelled()) TryPreload();
}

Task<> AdController::ShowLoaded(Ref<AdvertisementAsyncHandler> handler, CancellationToken ct, float timeout) {
    if (!Loaded()) {
        // The timeout covers the loading alone. If it wins, the load goes on and may serve a later
        // show; with the default of 0 there is practically no waiting.
        const auto first = co_await FirstOf(LoadAsync(), _frames.DelayAsync(timeout, ct, TimeKind::Unscaled));
        if (!first.Is<0>()) {
            _settings.Log("Timeout.");
            throw AdShowTimeoutException();
        }
        // LoadAsync also ends well when nothing was loaded, hence the second check.
        if (!Loaded()) throw AdShowFailedException("nothing could be loaded");
    }
    _settings.Log("Start showing.");
    // Emptying _ad makes Loaded() false, so the next advertisement can load while this one is on
    // screen.
    auto ad = std::exchange(_ad, nullptr);   // it can be shown once
    // Set before Show, because the events find the handler through this field.
    ad->Shown = std::move(handler);
    ad->Outside->Show();
    const Task<> showing = WaitForEnd(*ad, std::move(ct));
    // Waits for the end without raising, so the ad is freed before any failure goes on. WaitForEnd
    // uses the ad by reference, and HasReward is read from it, so both must come before the
    // release.
    co_await showing.EndAsync();
    const bool hasReward = ad->HasReward;
    FreeReward(std::move(ad));
    co_await showing;   // raises what went wrong
    _settings.Log("Showing completed.");
    if (!hasReward) {
        _settings.Log("User canceled reward.");
        throw AdUserCanceledException();
    }
    _settings.Log("Reward showing completed.");
}

// Waits in two stages, first for the opening and then for the end. An ad that opens after 3
// seconds is given up at second 123.
Task<> AdController::WaitForEnd(Ad& ad, CancellationToken ct) {
    const auto wait = [&](float seconds) { return _frames.DelayAsync(seconds, ct, TimeKind::Unscaled); };
    const auto opening = co_await FirstOf(ad.Ended.WaitAsync(ct), ad.Shown->Open.WaitAsync(ct), wait(kOpenSeconds));
    // The index tells who came first: 0 the end, 1 the opening, 2 the time limit. An ad may end
    // without an opening having been heard.
    if (opening.Is<0>()) co_return;
    if (opening.Is<2>()) throw AdShowFailedException("it does not open");
    // Running out of time is no error here; ShowLoaded then decides by the reward alone.
    co_await FirstOf(ad.Ended.WaitAsync(ct), wait(kWatchSeconds));   // who has earned the reward by then gets it
}

// ---- All of them

AdNetService::AdNetService(const AdNetSettings& settings, platform::IAds& ads, Lazy<platform::IDevice> device,
                           Frames& frames)
    : _device(device) {
    settings.Log("Start Initialization");
    settings.Log("Try set test id");
    // Has to precede Initialize, so that the device is known as a test device before anything
    // loads.
    if (settings.SetAsTestDevice) {
        const std::string id = GetTestDeviceId(ads.DeviceId());
        settings.Log("Test device ID " + id);
        ads.SetTestDevices({id});
    }
    // The answer may come on any thread, and after the end of this service.
    ads.Initialize([&frames, &ads, &settings, seen = std::weak_ptr(_units)] {
        // Posting moves the work to the main thread, and the weak pointer skips it if the service
        // has gone. The three references are not guarded and must still be valid.
        frames.Post([&frames, &ads, &settings, seen] {
            if (const auto units = seen.lock()) InitializeAdUnits(*units, settings, ads, frames);
        });
    });
}

AdNetService::~AdNetService() {
    for (const auto& [id, unit] : _units->Controllers) unit->End();
}

void AdNetService::InitializeAdUnits(Units& units, const AdNetSettings& settings, platform::IAds& ads, Frames& frames) {
    settings.Log("InitializeAdUnits");
    for (const auto& config : settings.Configs) {
        // The lookup gives the first entry with this id, so a different address means a repeated
        // one.
        const bool isSecond = settings.GetConfigById(config.Id) != &config;
        // The first unusable entry stops the setup: controllers made before it stay, later ones
        // are not made, and Initialized is not completed.
        if (config.AdType != AdType::Reward || isSecond)
            return EngineLog::Error("[AD NET] Not found adapter for " + config.Id + " config");
        units.Controllers.emplace(config.Id, New<AdController>(ads, frames, settings, config));
    }
    units.Initialized.TrySetResult();
    settings.Log("Initialization complete");
}

bool AdNetService::InternetConnected() const {
    const bool isConnected = _device->IsNetworkReachable();
    if (!isConnected) EngineLog::Info("No internet connection");
    return isConnected;
}

// With no controllers at all this is true; GetAdAvailability answers for a single place and is
// false for an unknown id.
bool AdNetService::IsAdvertisementAvailable() const {
    return std::ranges::all_of(_units->Controllers, [](const auto& unit) { return unit.second->Loaded(); });
}

bool AdNetService::GetAdAvailability(std::string_view id) const {
    const auto unit = _units->Controllers.find(id);
    return unit != _units->Controllers.end() && unit->second->Loaded();
}

Ref<IAdvertisementAsyncHandler> AdNetService::Show(std::string_view id, CancellationToken ct, float timeout) {
    const auto unit = _units->Controllers.find(id);
    if (unit == _units->Controllers.end()) throw AdNotFoundAdapter(id);
    return unit->second->Show(std::move(ct), timeout);
}

// Places that have an advertisement or are loading one start no second, since LoadAsync checks
// both.
void AdNetService::Preload() {
    for (const auto& [id, unit] : _units->Controllers) unit->Preload();
}

}   // namespace engine
