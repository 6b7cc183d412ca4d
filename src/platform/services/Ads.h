#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Object.h"

namespace platform {
using namespace base;

struct AdLoadError {
    int Code = 0;
    std::string Message, Domain;
};
struct AdReward {
    std::string Type;
    double Amount = 0;
};

/// One advertisement that pays the player for watching it. It is loaded once and shown once. Its events may come on any
/// thread; the reward comes before the closing.
class IRewardedAd : public virtual Object {
public:
    virtual void Load() = 0;
    virtual bool IsLoaded() const = 0;
    virtual void Show() = 0;
    /// No event comes after it.
    virtual void Destroy() = 0;

    Event<> Loaded;
    Event<const AdLoadError&> FailedToLoad;
    Event<> Opening;
    Event<const AdReward&> RewardEarned;
    Event<> Closed;
    Event<const std::string&> FailedToShow;
    Event<> Impression;
};

class IAds : public virtual Object {
public:
    /// What the system calls this device.
    virtual std::string DeviceId() const = 0;
    /// These devices get test advertisements, which nobody pays for.
    virtual void SetTestDevices(std::vector<std::string> ids) = 0;
    /// `done` may be called on any thread.
    virtual void Initialize(std::function<void()> done) = 0;
    virtual Ref<IRewardedAd> CreateRewarded(const std::string& adUnitId) = 0;
};

}   // namespace platform
