#pragma once
#include "base/Container.h"
#include "base/Event.h"
#include "base/tasks/Frames.h"
#include "meta/Fwd.h"

namespace engine {
class Host;
class IPrecedentNavigation;
}   // namespace engine
namespace platform {
class IAnalytics;
class ICloudPlatform;
class IDevice;
class ISalesAnalytics;
class ISocialNetwork;
}   // namespace platform

namespace meta {

/// The first thing that the program does when everything is registered: the loading screen, the outside services, the
/// services that work by themselves, then the player's own way (LaunchGameplay). Ends when he sees the game.
class Launcher final : public virtual Object {
public:
    Launcher(Container& services, engine::IPrecedentNavigation& navigation, platform::IAnalytics& analytics,
             platform::ISalesAnalytics& salesAnalytics, platform::ISocialNetwork& socialNetwork,
             platform::ICloudPlatform& cloud, Frames& frames)
        : _services(services),
          _navigation(navigation),
          _analytics(analytics),
          _salesAnalytics(salesAnalytics),
          _socialNetwork(socialNetwork),
          _cloud(cloud),
          _frames(frames) {}

    Task<> StartAsync();
    /// What the program plays.
    static Task<> Play(engine::Host& host);

private:
    Task<> InitSocial();
    Task<> InitCloudServices();

    Container& _services;
    engine::IPrecedentNavigation& _navigation;
    platform::IAnalytics& _analytics;
    platform::ISalesAnalytics& _salesAnalytics;
    platform::ISocialNetwork& _socialNetwork;
    platform::ICloudPlatform& _cloud;
    Frames& _frames;
    Subscription _onLowMemory;
};

}   // namespace meta
