/*
 * Brings the program from the loading screen to its first real screen. The social network is
 * started without waiting, the cloud services get a limited time, and then the services that work
 * by themselves are woken. LaunchGameplay's entry is awaited behind the loading screen, which goes
 * only when there is something to see.
 */
#include "meta/lobby/Launcher.h"

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "engine/Host.h"
#include "engine/audio/SoundService.h"
#include "engine/precedents/PrecedentUtils.h"
#include "meta/lobby/LaunchGameplay.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Player.h"
#include "meta/player/Reminders.h"
#include "platform/device/Device.h"
#include "platform/services/Analytics.h"
#include "platform/services/Cloud.h"

namespace meta {
namespace {

// The longest that the start waits for the cloud services; if they answer after 1 second, it goes
// on after 1.
constexpr float kCloudSeconds = 5;

}   // namespace

Task<> Launcher::StartAsync() {
    const auto loading = LoadingScreen.Open(_navigation, {});
    // A result this early means that the screen has ended already; awaiting it raises its error
    // here.
    if (loading->ResultTask().IsDone()) co_await loading->ResultTask();   // it could not be shown
    Forget(InitSocial(), "the social network");
    // Whoever is late or silent is not waited for: the game needs none of them.
    co_await FirstOf(InitCloudServices(), _frames.DelayAsync(kCloudSeconds, {}, TimeKind::Unscaled));
    _salesAnalytics.LogEvent("initSession");
    _analytics.LogEvent("app_init");

    // They work by themselves from the first frame on.
    _services.Get<GamePushNotificationService>().Initialize();
    // The results are dropped on purpose: asking for the services is what brings them to life.
    _services.Get<engine::ISoundService>();
    _services.Get<ISessionService>();

    co_await engine::GetEntryResultAsync(engine::Build<LaunchGameplay>(_navigation, {})->Entry());
    co_await loading->DisposeAsync();   // covers the picture first
    co_await FadeScreen.AskAsync(_navigation, {}, engine::FadeScreenAnimation::FastOut);
}

Task<> Launcher::Play(engine::Host& host) { return host.Module().Services().Get<Launcher>().StartAsync(); }

Task<> Launcher::InitSocial() {
    if (!_socialNetwork.IsInitialized()) co_await _socialNetwork.InitializeAsync();
    // Tested again, because the initialisation can end without success and ActivateApp needs it.
    if (_socialNetwork.IsInitialized()) _socialNetwork.ActivateApp();
    else EngineLog::Warning("the social network could not be initialised");
}

/// The game goes on without them.
Task<> Launcher::InitCloudServices() {
    std::string missing;
    try {
        missing = co_await _cloud.CheckDependenciesAsync();
    } catch (const platform::ServiceError& error) {
        // A thrown error and a returned text end up in the same string, so one test below covers
        // both; empty means that all is there.
        missing = error.what();
    }
    if (!missing.empty()) {
        EngineLog::Error("the cloud services are not available: " + missing);
        co_return;
    }
    // Not every platform need have a device service; without one there is no event. The
    // subscription is kept in a member because its callback uses `this`.
    if (auto* device = _services.TryGet<platform::IDevice>()) {
        _onLowMemory = device->LowMemory.Subscribe([this] { _analytics.LogEvent("event_low_memory"); });
    }
}

}   // namespace meta
