#include "app/FailedStart.h"

#include <SDL.h>

#include <clocale>
#include <optional>

#include "app/Program.h"
#include "base/Text.h"
#include "base/log/EngineLog.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"

namespace app {
namespace {

std::string TextOf(const char* term) {
    base::FrameLoop frames;
    const platform::Device device(frames, Program::kApp, nullptr);
    platform::Preferences none{std::filesystem::path()};
    // The box draws with the fonts of the system's locale; where that is not installed, only plain letters are left.
    const bool hasLocale = std::setlocale(LC_CTYPE, "") != nullptr;
    const platform::Localization texts(platform::ContentPaths::Find(), none,
                                       hasLocale ? device.SystemLanguage() : "en");
    return texts.Text(term);
}

/// The box breaks no lines by itself.
std::string InLines(std::string text) {
    constexpr std::size_t kShortest = 50;
    std::size_t start = 0;
    for (auto blank = text.find(' '); blank != std::string::npos; blank = text.find(' ', blank + 1)) {
        if (base::CharacterCount(std::string_view(text).substr(start, blank - start)) < kShortest) continue;
        text[blank] = '\n';
        start = blank + 1;
    }
    return text;
}

/// There is no screen of the game's own yet, and who starts it by its icon sees no console.
void Show(const std::string& sentence) {
    const char* asked = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    const std::string_view driver = asked ? asked : "";
    if (driver == "offscreen" || driver == "dummy") return;   // nobody would close it
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Varnhold", InLines(sentence).c_str(), nullptr);
}

}   // namespace

void ReportFailedStart() noexcept {
    const auto failure = std::current_exception();
    std::string sentence;
    const char* term = nullptr;   // for what happens to players
    try {
        std::rethrow_exception(failure);
    } catch (const platform::NoRoomError& error) {
        sentence = error.what(), term = "KEY_START_NO_ROOM";
    } catch (const platform::InUseError& error) {
        sentence = error.what(), term = "KEY_START_RUNS_ALREADY";
    } catch (const std::exception& error) {
        sentence = error.what();
    }
    try {
        base::FrameLoop frames;
        platform::Device device(frames, Program::kApp, nullptr);
        const base::SystemClock clock;
        std::optional<engine::CrashReporter> reporter;
        if (!term) reporter.emplace(frames, device, clock);   // the others would push out real crashes
        base::EngineLog::Exception(failure, "the start of the game");
        if (term) sentence = TextOf(term);
    } catch (const std::exception&) {   // then as it is
    }
    Show(sentence);
}

}   // namespace app
