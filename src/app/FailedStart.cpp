#include "app/FailedStart.h"

#include <SDL.h>

#include "app/Program.h"
#include "base/log/EngineLog.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"

namespace app {
namespace {

/// There is no screen of the game's own yet.
void AskForRoom() {
    try {
        base::FrameLoop frames;
        const platform::Device device(frames, Program::kApp, nullptr);
        platform::Preferences none{std::filesystem::path()};
        const platform::Localization texts(platform::ContentPaths::Find(), none, device.SystemLanguage());
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Varnhold", texts.Text("KEY_START_NO_ROOM").c_str(), nullptr);
    } catch (const std::exception&) {   // the report has to do
    }
}

}   // namespace

void ReportFailedStart() noexcept {
    const auto failure = std::current_exception();
    try {
        base::FrameLoop frames;
        platform::Device device(frames, Program::kApp, nullptr);
        const base::SystemClock clock;
        const engine::CrashReporter reporter(frames, device, clock);
        base::EngineLog::Exception(failure, "the start of the game");
        std::rethrow_exception(failure);
    } catch (const platform::NoRoomError&) {
        AskForRoom();
    } catch (const std::exception&) {   // the player can do nothing about it
    }
}

}   // namespace app
