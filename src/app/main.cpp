/*
 * Finds the content, describes the window and runs the game, giving 0 for success and 1 for
 * failure. A release build runs the program here, while a debug build hands the window and the
 * command line to the developer's run. Standard exceptions from either end in the report of a
 * failed start.
 */
#include "app/DeveloperRun.h"
#include "app/FailedStart.h"
#include "app/Program.h"
#include "meta/lobby/Launcher.h"

int main([[maybe_unused]] int count, [[maybe_unused]] char** arguments) {
#ifdef NDEBUG
    base::EngineLog::SetFilter(base::LogLevel::Error);
#endif
    try {
        const auto paths = platform::ContentPaths::Find();
        const platform::GraphicsDevice::Options window{.Title = "Varnhold",
                                                       .ShaderFolder = (paths.Content / "shaders").string()};
#ifdef NDEBUG
        // Made before the program that uses it, and so destroyed after it.
        platform::GraphicsDevice device(window);
        app::Program program(device, {.Play = meta::Launcher::Play});
        // Now that it runs, a player's console stays silent; what goes wrong stands in the crash report.
        base::EngineLog::SetFilter(base::LogLevel::Exception);
        return program.Run() ? 0 : 1;
#else
        return app::RunForDeveloper(window, {arguments, arguments + count}) ? 0 : 1;
#endif
    } catch (const std::exception&) {
        app::ReportFailedStart();
        return 1;
    }
}
