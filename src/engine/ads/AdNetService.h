#pragma once
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include "base/Container.h"
#include "base/tasks/Frames.h"
#include "base/tasks/Sources.h"

namespace platform {
class IAds;
class IDevice;
struct AdLoadError;
}   // namespace platform

namespace engine {
using namespace base;

// Why an advertisement brought nothing.
struct AdNotFoundAdapter : std::runtime_error {
    explicit AdNotFoundAdapter(std::string_view id)
        : runtime_error("Not found adapter for id " + std::string(id) + " ") {}
};
struct AdLoadFailedException : std::runtime_error {
    explicit AdLoadFailedException(const platform::AdLoadError& error);
};
struct AdShowTimeoutException : std::runtime_error {
    AdShowTimeoutException() : runtime_error("Ad showing timeout.") {}
};
struct AdShowFailedException : std::runtime_error {
    explicit AdShowFailedException(const std::string& why) : runtime_error("Showing failed. " + why) {}
};
struct AdUserCanceledException : std::runtime_error {
    AdUserCanceledException() : runtime_error("User canceled advertisement.") {}
};
// For outside services that can tell why nothing was shown.
struct AdFailedInitializeException : std::runtime_error {
    AdFailedInitializeException() : runtime_error("The service of advertisements has not begun.") {}
};
struct InternetConnectionFailedException : std::runtime_error {
    InternetConnectionFailedException() : runtime_error("There is no way to the service of advertisements.") {}
};

enum class AdType { Reward = 1, Interstitial = 2 };   // only the first kind can be shown
BOOST_DESCRIBE_ENUM(AdType, Reward, Interstitial)

/// One place of the game that shows advertisements.
struct AdNetAdapterConfig {
    std::string Id;         // as the game calls it
    std::string AdUnitId;   // as the outside service does
    engine::AdType AdType = AdType::Reward;
    bool Preload = true;   // one always waits to be shown
    bool PreloadAfterFail = true;
    float PreloadDelay = 30;    // seconds between a failed load and the next
    std::string TestAdUnitId;   // of the outside service, for trying
    bool UseTestId = false;     // from the next load on
    BOOST_DESCRIBE_CLASS(AdNetAdapterConfig, (),
                         (Id, AdUnitId, AdType, Preload, PreloadAfterFail, PreloadDelay, TestAdUnitId, UseTestId), (),
                         ())
};
/// content/config/AdNetSettings.json
struct AdNetSettings final : public virtual Object {
    std::vector<AdNetAdapterConfig> Configs;
    bool SetAsTestDevice = false;   // this device gets advertisements that nobody pays for
    bool Logging = false;           // each step of each advertisement; developers switch it

    const AdNetAdapterConfig* GetConfigById(std::string_view id) const;   // or none
    /// A line about advertisements, while `Logging` is on.
    void Log(std::string_view message) const;
    BOOST_DESCRIBE_CLASS(AdNetSettings, (), (Configs, SetAsTestDevice, Logging), (), ())
};

/// The form in which the outside service expects to be told of a test device.
std::string GetTestDeviceId(std::string_view deviceId);

/// How one show goes on. All its tasks fail together when there is nothing to see.
class IAdvertisementAsyncHandler : public virtual Object {
public:
    /// Ends well when the player has earned the reward, and fails in every other case.
    virtual Task<> ShowTask() const = 0;
    virtual Task<> OpenTask() const = 0;
    virtual Task<> CloseTask() const = 0;
    virtual Task<> ImpressionTask() const = 0;   // it has been seen
    /// The token of the call no longer ends these tasks.
    virtual void Dispose() = 0;
};

class IAdNetService : public virtual Object {
public:
    virtual bool IsAdvertisementAvailable() const = 0;               // each place that is set up has one loaded
    virtual bool GetAdAvailability(std::string_view id) const = 0;   // this one has
    virtual Task<> InitializationTask() const = 0;                   // ends when all places are set up
    virtual bool InternetConnected() const = 0;
    /// `timeout`: the seconds that it may take to load, if none is there. Raises for a place that nobody has set up,
    /// also while the outside service has not begun.
    virtual Ref<IAdvertisementAsyncHandler> Show(std::string_view id, CancellationToken ct = {}, float timeout = 0) = 0;
};

class AdvertisementAsyncHandler;

/// Keeps one advertisement loaded, and shows it.
class AdController final : public virtual Object {
public:
    AdController(platform::IAds& ads, Frames& frames, const AdNetSettings& settings, const AdNetAdapterConfig& config);

    bool Loaded() const;
    /// However many ask, one is loaded. Ends well also when that failed.
    Task<> LoadAsync();
    void Preload();   // one is loaded now, whether the settings ask for it or not
    Ref<IAdvertisementAsyncHandler> Show(CancellationToken ct, float timeout);
    void End() { _life.Cancel(); }   // loads no more: what still loads keeps this alive

private:
    struct Ad;   // loaded once and shown once

    void TryPreload();
    Task<> Load();
    Task<> LoadAd();
    void Listen(const std::shared_ptr<Ad>& ad) const;
    Task<> LoadAgain();
    void FreeReward(std::shared_ptr<Ad> ad) const;   // the outside service forgets it
    Task<> ShowAsync(Ref<AdvertisementAsyncHandler> handler, CancellationToken ct, float timeout);
    Task<> ShowLoaded(Ref<AdvertisementAsyncHandler> handler, CancellationToken ct, float timeout);
    Task<> WaitForEnd(Ad& ad, CancellationToken ct);

    platform::IAds& _ads;
    Frames& _frames;
    const AdNetSettings& _settings;
    const AdNetAdapterConfig& _config;
    std::shared_ptr<Ad> _ad;
    Task<> _loading = Task<>::Done();
    CancellationSource _life;
};

class AdNetService final : public virtual IAdNetService {
public:
    static constexpr bool kIsRegistered = true;

    AdNetService(const AdNetSettings& settings, platform::IAds& ads, Lazy<platform::IDevice> device, Frames& frames);
    ~AdNetService() override;
    bool IsAdvertisementAvailable() const override;
    bool GetAdAvailability(std::string_view id) const override;
    Task<> InitializationTask() const override { return _units->Initialized.GetTask(); }
    bool InternetConnected() const override;
    Ref<IAdvertisementAsyncHandler> Show(std::string_view id, CancellationToken ct, float timeout) override;
    void Preload();   // each place loads one now

private:
    struct Units {
        std::map<std::string, Ref<AdController>, std::less<>> Controllers;   // none until the outside service has begun
        CompletionSource<> Initialized;
    };
    static void InitializeAdUnits(Units& units, const AdNetSettings& settings, platform::IAds& ads, Frames& frames);

    Lazy<platform::IDevice> _device;
    std::shared_ptr<Units> _units = std::make_shared<Units>();
};

}   // namespace engine
