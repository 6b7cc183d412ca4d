#include "app/Modules.h"

#include "app/guardroom/Register.h"
#include "engine/Host.h"
#include "meta/Register.h"
#include "platform/content/ContentCheck.h"
#include "platform/localization/Localization.h"
#include "platform/services/LocalServices.h"
#include "platform/templates/Templates.h"
#include "platform/ui/StyleSheet.h"

namespace app {
namespace {

/// The game is at home on one machine: nothing here needs a network.
void AddOutsideServices(base::Container& services) {
    using namespace platform;
    services.Single<LocalAnalytics, IAnalytics>();
    services.Single<LocalSalesAnalytics, ISalesAnalytics>();
    services.Single<LocalSocialNetwork, ISocialNetwork>();
    services.Single<LocalCloudPlatform, ICloudPlatform>();
    services.Instance<LocalRemoteConfiguration, IRemoteConfiguration>(
        base::New<LocalRemoteConfiguration>(std::map<std::string, std::string>()));
    services.Single<LocalAds, IAds>();
    services.Single<LocalNotifications, INotifications>();
    services.Single<LocalStore, IStore>();
}

}   // namespace

void AddModules(engine::Host& host) {
    AddOutsideServices(*host.Services);
    meta::RegisterMeta(*host.Services);
    RegisterGuardroom(host);
}

std::vector<std::string> FindContentFaults(const platform::ContentPaths& paths,
                                           const std::function<void(std::string_view what)>& begin) {
    const auto preferences = std::filesystem::temp_directory_path() / "content-check.preferences";
    engine::Host host(paths, preferences, "en");
    AddModules(host);
    platform::ContentCheck check;
    AddPlatformChecks(check, paths, host.Services->Get<platform::Templates>(),
                      host.Services->Get<platform::Localization>(), host.Services->Get<platform::StyleSheet>());
    meta::AddMetaChecks(check, *host.Services);
    return check.Run(begin);
}

}   // namespace app
