/*
 * Runs the game in rounds on one window: each pass of the loop builds a new Program, and a usable
 * change of the content files quits it and starts the next. The options are read once and applied
 * to every round, except the size, which belongs to the window.
 */
#include "app/DeveloperRun.h"

#include "app/DeveloperTools.h"
#include "app/LiveContent.h"
#include "app/Modules.h"
#include "app/Program.h"
#include "base/storage/CommandLinePrefs.h"
#include "engine/diagnostics/DeveloperWatch.h"
#include "meta/lobby/Launcher.h"
#include "platform/localization/Localization.h"

namespace app {
namespace {

glm::ivec2 ParseSize(const std::string& text) {
    glm::ivec2 size;
    char rest;
    // The third conversion catches trailing text: "720x1280" converts two values, "720x1280p"
    // three and "720" one, so just the first passes. Zero and negative sides are refused too.
    if (std::sscanf(text.c_str(), "%dx%d%c", &size.x, &size.y, &rest) == 2 && size.x > 0 && size.y > 0) return size;
    throw std::invalid_argument("The option -size cannot be \"" + text + "\"; use 720x1280");
}

// Looks the code up among the languages present and collects those it passes, so that a failed
// search can name them all.
void SetLanguage(platform::Localization& texts, const std::string& code) {
    std::string known;
    for (const auto& language : texts.Languages()) {
        if (language.Code == code) return texts.SetLanguage(language.Id);
        known += " " + language.Code;
    }
    throw std::invalid_argument("The option -language cannot be \"" + code + "\"; there are:" + known);
}

}   // namespace

bool RunForDeveloper(platform::GraphicsDevice::Options window, std::vector<std::string> arguments) {
    base::CommandLinePrefs options(std::move(arguments));
    options.Load();
    if (options.HasKey("size")) window.Size = ParseSize(options.GetString("size"));

    platform::GraphicsDevice device(window);
    const auto paths = platform::ContentPaths::Find();
    LiveContent content(paths);
    for (bool isOver = false; !isOver;) {
        // Declared ahead of the program, so it is destroyed after it; each round gets a new one.
        std::optional<engine::DeveloperWatch> watch;   // until the program has ended
        Beginning beginning{.Play =
                                [&watch](engine::Host& host) {
                                    watch.emplace(host.Services->Get<platform::IDevice>());
                                    return meta::Launcher::Play(host);
                                },
                            .AddMore =
                                [&options](engine::Host& host) {
                                    if (!options.GetBool("tools", true)) return;
                                    AddDeveloperTools(host);
                                    OpenDeveloperMenu(host);
                                }};
        // A new generator from the same seed in each round, so a restart repeats the draws instead
        // of continuing them.
        if (options.HasKey("seed"))
            beginning.Chance = base::New<base::Random>(static_cast<std::uint32_t>(options.GetInt("seed")));
        Program program(device, std::move(beginning));
        if (options.HasKey("language"))
            SetLanguage(program.Host().Services->Get<platform::Localization>(), options.GetString("language"));
        // Assumes this round is the last; only the restart below takes that back, so a player's
        // quit ends the loop.
        isOver = true;
        // Declared after the program, so the subscription ends before the frames it listens to.
        const auto onFrame = program.Host().Frames.Tick.Subscribe([&] {
            if (!content.TakeChange()) return;
            // TakeChange has already cleared the flag, so after a faulty edit the next attempt
            // waits for another change.
            const auto faults = FindTableFaults(paths);
            for (const std::string& fault : faults) base::EngineLog::Error(fault);
            if (!faults.empty()) return;   // he plays on with the old ones
            base::EngineLog::Info("The numbers have changed: the game begins anew");
            isOver = false;
            program.Device().Quit();
        });
        if (!program.Run()) return false;
    }
    return true;
}

}   // namespace app
