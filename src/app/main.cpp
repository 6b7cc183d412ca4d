#include <cstdio>

#include "app/Program.h"

int main() {
#ifdef NDEBUG
    // A player's console stays silent; what goes wrong stands in the crash report.
    base::EngineLog::SetFilter(base::LogLevel::Exception);
#endif
    try {
        const auto paths = platform::ContentPaths::Find();
        app::Program program({.Title = "Varnhold", .ShaderFolder = (paths.Content / "shaders").string()});
        program.Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
