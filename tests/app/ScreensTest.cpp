#include "samples/Samples.h"

#include <regex>
#include <set>

#include "MissingWords.h"
#include "OnScreen.h"
#include "base/log/EngineLog.h"
#include "base/tasks/Wait.h"
#include "engine/ui/ScreenConfigs.h"
#include "engine/ui/ScreenSystem.h"
#include "looks/Questions.h"
#include "meta/endless/Leaderboard.h"
#include "meta/player/Player.h"
#include "platform/localization/Localization.h"
#include "platform/ui/Text.h"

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

TEST(AllScreens, lack_no_word_and_no_number) {
    const TestContent content;
    samples::SamplePlayer player(content);
    for (const auto& sample : samples::All()) {
        auto screen = sample.Open(player);
        onscreen::Pass(player, 2);
        EXPECT_EQ(MissingWords(player), std::set<std::string>()) << sample.Name;
        screen->Dispose();
        screen = nullptr;
        onscreen::Pass(player, 0.5f);
    }
}

/// A language is chosen in the settings, whose button stands in the bar: what covers the bar has been closed by then.
TEST(AllScreens, take_up_a_language_that_is_chosen_above_them) {
    const TestContent content;
    samples::SamplePlayer player(content, "ru");   // names that are stored, as those of decks, stay in this language
    const auto& layers = player.Services->Get<engine::ScreenSystemConfig>().LayerConfigs;
    const auto order = [&](engine::UiLayers layer) {
        return std::ranges::find(layers, layer, &engine::LayerConfig::Id)->Order;
    };
    bool coversBar = false;
    const auto listening =
        player.Services->Get<engine::ScreenConfigs>().Opened.Subscribe([&](const engine::ScreenOpening& opening) {
            coversBar |= order(opening.Layer) > order(engine::UiLayers::HeaderOverlay);
        });
    auto& language = player.Services->Get<platform::Localization>();
    const std::regex english("(^|>)[^<]*[A-Za-z]");   // outside of tags
    for (const auto& sample : samples::All()) {
        coversBar = false;
        language.SetLanguage("English");
        auto screen = sample.Open(player);
        onscreen::Pass(player, 0.5f);
        language.SetLanguage("Russian");
        onscreen::Pass(player, 0.1f);
        std::vector<platform::Text*> texts;
        if (!coversBar) player.Ui().Root().CollectInChildren(texts);
        for (const auto* text : texts)
            EXPECT_FALSE(std::regex_search(text->GetText(), english)) << sample.Name << " says " << text->GetText();
        screen->Dispose();
        screen = nullptr;
        onscreen::Pass(player, 0.5f);
    }
}
