#pragma once
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include "base/tasks/Frames.h"

namespace platform {
class IAds;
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
    bool Logging = false;           // each step of each advertisement
    BOOST_DESCRIBE_CLASS(AdNetSettings, (), (Configs, SetAsTestDevice, Logging), (), ())
};

/// The form in which the outside service expects to be told of a test device.
std::string GetTestDeviceId(std::string_view deviceId);

class IAdNetService : public virtual Object {
public:
    /// How one show goes on. All fail together when there is nothing to see.
    struct Showing {
        Task<> ShowTask;   // ends well when the player has earned the reward, and fails in every other case
        Task<> OpenTask, CloseTask;
        Task<> ImpressionTask;   // it has been seen
    };
    virtual bool GetAdAvailability(std::string_view id) const = 0;   // one is loaded
    /// `timeout`: the seconds that it may take to load, if none is there. Raises for a place that nobody has set up,
    /// also while the outside service has not begun.
    virtual Showing Show(std::string_view id, CancellationToken ct = {}, float timeout = 0) = 0;
};

/// Keeps one advertisement loaded, and shows it.
class AdController final : public virtual Object {
public:
    /// Both settings may change meanwhile: developers switch them.
    AdController(platform::IAds& ads, Frames& frames, const AdNetAdapterConfig& config, const bool& logging);

    bool Loaded() const;
    /// However many ask, one is loaded. Ends well also when that failed.
    Task<> LoadAsync();
    IAdNetService::Showing Show(CancellationToken ct, float timeout);
    void End() { _life.Cancel(); }   // loads no more: what still loads keeps this alive

private:
    struct Ad;        // loaded once and shown once
    struct Handler;   // of one show

    void TryPreload();
    void Log(std::string_view message) const;
    Task<> Load();
    Task<> LoadAgain();
    Task<> ShowAsync(std::shared_ptr<Handler> handler, CancellationToken ct, float timeout);
    Task<> ShowLoaded(std::shared_ptr<Handler> handler, CancellationToken ct, float timeout);
    Task<> WaitForEnd(Ad& ad, CancellationToken ct);

    platform::IAds& _ads;
    Frames& _frames;
    const AdNetAdapterConfig& _config;
    const bool& _logging;
    std::shared_ptr<Ad> _ad;
    Task<> _loading = Task<>::Done();
    CancellationSource _life;
};

class AdNetService final : public virtual IAdNetService {
public:
    AdNetService(const AdNetSettings& settings, platform::IAds& ads, Frames& frames);
    ~AdNetService() override;
    bool GetAdAvailability(std::string_view id) const override;
    Showing Show(std::string_view id, CancellationToken ct, float timeout) override;

private:
    using Units = std::map<std::string, Ref<AdController>, std::less<>>;
    static void InitializeAdUnits(Units& units, const AdNetSettings& settings, platform::IAds& ads, Frames& frames);

    std::shared_ptr<Units> _units = std::make_shared<Units>();   // empty until the outside service has begun
};

}   // namespace engine
