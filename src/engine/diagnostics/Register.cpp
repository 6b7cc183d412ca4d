/*
 * Enters the diagnostic tools with the host: the log container and the options as services, the
 * console, menu and profiler as components.
 */
#include "engine/diagnostics/Register.h"

#include "engine/Host.h"
#include "engine/diagnostics/Console.h"
#include "engine/diagnostics/DebugMenu.h"
#include "engine/diagnostics/DebugOptions.h"
#include "engine/diagnostics/LogContainer.h"
#include "engine/diagnostics/Profiler.h"
#include "engine/runtime/SceneSingletons.h"
#include "platform/input/Keyboard.h"
#include "platform/templates/Bind.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Button.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/TextField.h"
#include "platform/ui/UserInterface.h"

namespace engine {

void AddDiagnostics(Host& host) {
    host.Services->Single<LogContainer>();
    host.Services->Single<DebugOptions>();
    host.Components.Add<Console>();
    host.Components.Add<DebugMenu>();
    host.Components.Add<DebugMenuRow>();
    host.Components.Add<Profiler>();
    // These templates are declared as needed content under `scripts/`, for instance
    // `scripts/Console`. A name here must match its template, and a tool that gains a template
    // needs an entry in this list.
    for (const char* name :
         {"Console", "ConsoleText", "DebugMenu", "Profiler", "DebugButton", "DebugBack", "DebugLabel", "DebugField"})
        host.Checks.Need(platform::ContentKind::Template, std::string("scripts/") + name);
}

}   // namespace engine
