#include "samples/Samples.h"

#include <set>

#include "base/log/EngineLog.h"
#include "base/tasks/Wait.h"
#include "looks/Questions.h"
#include "meta/endless/Leaderboard.h"
#include "meta/player/Player.h"

/// Opens each screen, covers it with one that takes its place, uncovers it and ends it. Nothing may be said of it, and
/// nothing may be left.
TEST(AllScreens, come_are_covered_and_uncovered_and_go) {
    const TestContent content;
    samples::SamplePlayer player(content);
    player.Services->Get<meta::ILeaderboardService>();   // these two follow the player from now on
    player.Services->Get<meta::ISessionService>();
    std::set<std::string> complaints;
    std::string open;
    const auto listening = base::EngineLog::Listen([&](const base::EngineLog::Line& line) {
        if (line.Level != base::LogLevel::Log) complaints.insert(open + ": " + line.Message);
    });
    const auto pass = [&](int frames) {
        for (int i = 0; i < frames; ++i) player.Frames.RunFrame(1.f / 30);
    };
    for (const auto& sample : samples::All()) {
        open = sample.Name;
        const std::size_t routines = base::Routine::AliveCount();
        auto screen = sample.Open(player);
        pass(20);
        auto cover = battle::ConfirmationScreen.Open(player.Module(), {}, "");
        pass(10);
        cover->Dispose();
        pass(20);
        screen->Dispose();
        screen = nullptr;
        cover = nullptr;
        pass(40);
        EXPECT_LE(base::Routine::AliveCount(), routines) << "after " << open;
    }
    EXPECT_EQ(complaints, std::set<std::string>());
}
