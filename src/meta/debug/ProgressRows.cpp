/*
 * Builds the menu rows for skipping lessons, exporting the saved game, advertisements and the log
 * of screen moves. Most rows call straight into services that they hold by reference, and the
 * information rows ask them anew on each read. Skipping a lesson is the long path: it changes the
 * tutorial state and the worlds' state, saves both, waits two frames and then quits the program.
 * Work that has to wait runs as a coroutine started with Forget.
 */
#include <fmt/format.h>

#include <algorithm>

#include "base/log/EngineLog.h"
#include "base/tasks/Frames.h"
#include "engine/ads/AdNetService.h"
#include "meta/debug/DebugUserService.h"
#include "meta/debug/Rows.h"
#include "platform/device/IDevice.h"
#include "platform/ui/Moves.h"
#include "platform/ui/UserInterface.h"

namespace meta {
namespace {

/// The tutorial's world counts as passed, and the first dungeon of the next.
void PassFirstDungeons(std::list<WorldState>& worlds) {
    // The ids are made into std::string, so that joining them to the log texts with + works and
    // the comparison below is by text, not by pointer.
    for (const std::string id : {"TutorialWorld", "World1"}) {
        const auto world = std::ranges::find(worlds, id, &WorldState::Id);
        // A world that is missing is logged and passed over, so the other one is still handled.
        if (world == worlds.end()) {
            EngineLog::Error("Not found world with " + id + " id");
            continue;
        }
        auto& dungeons = world->DungeonStates;
        if (dungeons.empty()) EngineLog::Error("The world " + id + " has no dungeons yet");
        // TutorialWorld is passed to its end, World1 only up to its second dungeon: with three
        // dungeons in the first and five in the second, four get Pass. The test for an empty list
        // protects std::next, which must not step past the end.
        const auto end = id == "World1" && !dungeons.empty() ? std::next(dungeons.begin()) : dungeons.end();
        for (auto dungeon = dungeons.begin(); dungeon != end; ++dungeon) dungeon->Pass = true;
    }
}

/// The game ends: most of it has read already what changes here.
Task<> SkipTutorial(Container& services, bool onlyBattle) {
    auto& tutorials = services.Get<engine::SaveProvider<TutorialState>>();
    // Both buttons set these two flags and pass the first dungeons; only the full skip sets the
    // two flags below as well. Flags are only raised here, so what the player has already passed
    // stays passed.
    tutorials.State.BattleTutorialPassed = tutorials.State.DungeonTutorialPassed = true;
    if (!onlyBattle) tutorials.State.DeckTutorialPassed = tutorials.State.FinishMessageShown = true;
    tutorials.Save();
    auto& universe = services.Get<engine::SaveProvider<UniverseState>>();
    PassFirstDungeons(universe.State.States);
    universe.Save();
    // Both saves have been asked for by now. Quitting at once could end the program before they
    // are written, and the lessons would be back at the next start.
    auto& frames = services.Get<Frames>();
    co_await frames.NextAsync();   // in which it is written
    co_await frames.NextAsync();
    services.Get<platform::IDevice>().Quit();
}

// The coroutine keeps both parameters as references. The services have to outlive the whole wait,
// first for the initialization and then for the advertisement.
Task<> ShowReward(const engine::IAdNetService& net, IAdvertisementService& advertisements) {
    co_await net.InitializationTask();   // the menu may be quicker
    EngineLog::Info("Start Reward Adv");
    const bool result = co_await advertisements.ShowRewardAsync();
    EngineLog::Info(fmt::format("End Reward Adv. result = {}", result));
}

// Hours, minutes and seconds within one day; fractions of a second and whole days are dropped. For
// 90061 seconds the remainder is 3661, which gives 01:01:01.
std::string TimeText(TimeSpan time) {
    const auto seconds = time.Ticks / TimeSpan::kPerSecond % (24 * 3600);
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

}   // namespace

DebugRows ProgressRows(Container& services) {
    using engine::DebugAction, engine::DebugFlag, engine::DebugInformation;
    // One text for both rows, so that they share a category.
    const std::string lessons = "Tutorial (The Game wil be exit)";
    // These services are looked up while the rows are built. SkipTutorial gets the container
    // instead and looks up what it needs when its button is pressed.
    auto& user = services.Get<DebugUserService>();
    auto& ads = services.Get<engine::AdNetSettings>();
    auto& units = ads.Configs;
    auto& net = services.Get<engine::AdNetService>();
    auto& advertisements = services.Get<IAdvertisementService>();
    return {
        DebugAction(lessons, "Skip Tutorial",
                    [&services] { Forget(SkipTutorial(services, false), "skipping the tutorials"); }),
        DebugAction(lessons, "Skip battle tutorial",
                    [&services] { Forget(SkipTutorial(services, true), "skipping the battle's tutorial"); }),

        {.Category = "State",
         .Title = "Debug User Id",
         .Kind = engine::DebugOptionKind::Value,
         .Read = [&user] { return user.DebugUserId; },
         .Write = [&user](const std::string& id) { user.DebugUserId = id; }},
        DebugAction("State Export", "Export To File", [&user] { user.ExportToFile(); }),
        DebugAction("State Export", "Copy to Clipboard", [&user] { user.CopyStateToClipboard(); }),

        DebugFlag(
            "Advertisement", "Test ad unit ID",
            [&units] { return std::ranges::all_of(units, &engine::AdNetAdapterConfig::UseTestId); },
            [&units](bool use) {
                // Writes to every unit, while the reader above shows the flag as on only if all
                // units use the test id. With one of two units set it shows off, and switching it
                // on sets both. Without any units it shows on, as all_of is true for an empty
                // range.
                for (auto& unit : units) unit.UseTestId = use;
            }),
        DebugFlag(
            "Advertisement", "Logging", [&ads] { return ads.Logging; }, [&ads](bool on) { ads.Logging = on; }),
        DebugAction("Advertisement", "Preload", [&net] { net.Preload(); }),
        DebugAction("Advertisement", "Show Reward",
                    [&net, &advertisements] { Forget(ShowReward(net, advertisements), "an advertisement"); }),
        DebugAction("Advertisement", "Reset Counter", [&advertisements] { advertisements.ResetCounter(); }),
        DebugInformation("Advertisement", "All loaded",
                         [&net] { return std::string(net.IsAdvertisementAvailable() ? "yes" : "no"); }),
        DebugInformation("Advertisement", "Internet",
                         [&net] { return std::string(net.InternetConnected() ? "yes" : "no"); }),
        DebugInformation("Advertisement", "Time to restore counter: ",
                         [&advertisements] { return TimeText(advertisements.RemainingTime()); }),
        DebugInformation("Advertisement", "Advertisement Counter: ",
                         [&advertisements] { return std::to_string(advertisements.AdvertisementCounter()); }),

        DebugAction("Screens", "Log Moves",
                    [&root = services.Get<platform::UserInterface>().Root()] {
                        // Collected at each press, because the tree may have changed since the
                        // last one. The pointers are only borrowed for the loop.
                        std::vector<platform::Moves*> all;
                        root.CollectInChildren(all);
                        for (auto* moves : all) moves->ShowDebugInfo();
                    }),
    };
}

}   // namespace meta
