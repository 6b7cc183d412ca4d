#include <cstdio>

#include "app/Program.h"
#include "meta/lobby/Launcher.h"

int main() {
#ifdef NDEBUG
    base::EngineLog::SetFilter(base::LogLevel::Error);
#endif
    try {
        const auto paths = platform::ContentPaths::Find();
        app::Program program({.Title = "Varnhold", .ShaderFolder = (paths.Content / "shaders").string()},
                             {.Play = meta::Launcher::Play});
#ifdef NDEBUG
        // Now that it runs, a player's console stays silent; what goes wrong stands in the crash report.
        base::EngineLog::SetFilter(base::LogLevel::Exception);
#endif
        return program.Run() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
