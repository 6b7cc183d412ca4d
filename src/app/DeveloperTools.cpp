/*
 * Adds the diagnostics and debug parts to a host, and later wakes the ones that must run from the
 * start by asking the containers for them.
 */
#include "app/DeveloperTools.h"

#include "engine/Host.h"
#include "engine/diagnostics/DebugMenu.h"
#include "engine/diagnostics/LogContainer.h"
#include "engine/diagnostics/Profiler.h"
#include "engine/diagnostics/Register.h"
#include "engine/runtime/SceneSingletons.h"
#include "meta/Register.h"

namespace app {

void AddDeveloperTools(engine::Host& host) {
    engine::AddDiagnostics(host);
    meta::AddDebug(host);
}

void OpenDeveloperMenu(engine::Host& host) {
    // The returned object is not needed; the request alone brings it into being.
    host.Services->Get<engine::LogContainer>();   // it collects from now on
    auto& tools = host.Services->Get<engine::SceneSingletons>();
    if (engine::Profiler::IsOn) tools.Get<engine::Profiler>();   // and measures
    tools.Get<engine::DebugMenu>();
}

}   // namespace app
