/*
 * Builds a short-lived host with the game's modules, runs the checks gathered on it and returns
 * the faults as sentences. FindTableFaults runs what the modules themselves add; FindContentFaults
 * adds the developer tools and many more checks first. Both are function try blocks, so a standard
 * exception from building the host comes back as a single fault instead of reaching the caller.
 */
#include "app/DeveloperTools.h"
#include "app/Modules.h"
#include "app/SingleBattle.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/text/TextManager.h"
#include "engine/ui/ScreenConfigs.h"
#include "looks/CardViewConfig.h"
#include "looks/UnitLooks.h"
#include "platform/content/ContentCheck.h"
#include "platform/localization/Localization.h"
#include "platform/templates/Templates.h"
#include "platform/ui/StyleSheet.h"
#include "stage/view/effects/EffectIds.h"

namespace app {

std::vector<std::string> FindTableFaults(const platform::ContentPaths& paths) try {
    engine::Host host(paths, {}, "en");   // nothing is kept
    AddModules(host);
    return host.Checks.Run();
} catch (const std::exception& error) {
    return {error.what()};
}

std::vector<std::string> FindContentFaults(const platform::ContentPaths& paths,
                                           const std::function<void(std::string_view what)>& begin) try {
    // Declared before the host, so it is destroyed after the host and the checks in it.
    const base::ContentNotes notes;
    engine::Host host(paths, {}, "en");   // nothing is kept
    AddModules(host);
    AddDeveloperTools(host);   // their templates are content, too
    platform::ContentCheck& check = host.Checks;
    AddPlatformChecks(check, paths, host.Services->Get<platform::Templates>(),
                      host.Services->Get<platform::Localization>(), host.Services->Get<platform::StyleSheet>());
    engine::AddScreenCheck(check, *host.Services);
    engine::AddWordCheck(check, *host.Services);
    battle::AddEffectCheck(check, paths, host.Services->Get<platform::Templates>());
    battle::AddCardCheck(check, *host.Services);
    battle::AddUnitCheck(check, *host.Services);
    AddRoomCheck(check, host.Services->Get<engine::IJsonSettingLoader>(), host.Services->Get<battle::UnitLooks>());
    AddRecordCheck(check, paths, notes);
    // The calls above only add checks; this one runs them, so a new check must be added before it.
    return check.Run(begin);
} catch (const std::exception& error) {
    return {error.what()};   // the game would not start either
}

}   // namespace app
