/*
 * Plays comics screens through a SamplePlayer and checks when they finish and when they count as
 * watched. Both tests open a comics, move time on with onscreen::Pass, find widgets by their path
 * under ComicsScreen, and then read the returned task and the IComicsService. The first writes its
 * own config and scene before it builds the player; the second goes through the values of
 * ComicsEnum by way of LaunchUiNavigation.
 */
#include "OnScreen.h"
#include "engine/game/EnumUtils.h"
#include "meta/lobby/LaunchUiNavigation.h"
#include "meta/worlds/Screens.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "rules/EnumText.h"
#include "samples/SamplePlayer.h"

/// The second picture would last for a minute.
TEST(Comics, one_that_runs_by_itself_ends_after_its_own_time_or_when_it_is_skipped) {
    const TestContent content;
    content.Write("config/Comics.json",
                  R"({"Configs": [{"Id": "Dream", "IndependentFrames": false, "AnimationDuration": 4}]})");
    content.Write("scenes/Dream.scene",
                  "picture Fire 1\nplace comics/Vault\nsay KEY_COMICS_INTRO_1 0 2 size 80 colour #FF0000 left\n"
                  "say KEY_COMICS_INTRO_2 2 2\npicture Ash 60\nplace comics/Vault\n");
    samples::SamplePlayer player(content);
    const auto& comics = player.Services->Get<meta::IComicsService>();
    // The run without a skip comes first because the service remembers what was watched: the
    // EXPECT_FALSE in that branch holds just as long as Dream has not been finished before.
    for (const bool skips : {false, true}) {
        const auto told = meta::ComicsScreen.AskAsync(player.Module(), {}, "Dream");
        const auto& words = *onscreen::Find(player, "ComicsScreen/Page/Words/Label").Get<platform::Text>();
        // A copy, taken before a frame passes, while words is a reference that follows the screen.
        const platform::TextLook own = words.Look();
        onscreen::Pass(player, 1);
        EXPECT_EQ(words.Look().Size, 80);
        EXPECT_EQ(words.Look().Ink.ToHex(), "FF0000FF");
        EXPECT_EQ(words.Look().Align, platform::TextAlign::Left);
        if (skips) {
            onscreen::Tap(player, onscreen::Find(player, "ComicsScreen/Page/Skip"));
            EXPECT_EQ(onscreen::Find(player, "ComicsScreen/Page/Told").Get<platform::Slider>()->Value(), 0);
        } else {
            // That makes 1 + 2.5 = 3.5 seconds, short of the duration of 4 but past the first
            // line. The second line asks for no look, so size and alignment must be back to what
            // they were.
            onscreen::Pass(player, 2.5f);
            EXPECT_EQ(words.Look().Size, own.Size);
            EXPECT_EQ(words.Look().Align, own.Align);
            EXPECT_FALSE(comics.IsComicsWatched("Dream"));
        }
        onscreen::Pass(player, 1.5f);   // the cover closes over it
        EXPECT_TRUE(told.IsDone());
        EXPECT_TRUE(comics.IsComicsWatched("Dream"));
    }
}

TEST(Comics, all_that_the_game_asks_for_lead_back_into_it) {
    const TestContent content;
    samples::SamplePlayer player(content);
    const auto start = base::New<meta::LaunchUiNavigation>(player.Module());
    for (const auto comics : engine::EnumUtils::GetValues<meta::ComicsEnum>()) {
        const auto told = start->ShowComics(comics);
        onscreen::Pass(player, 1);
        EXPECT_EQ(onscreen::Find(player, "ComicsScreen/Cover").Get<platform::CanvasGroup>()->Alpha(), 0);
        onscreen::Tap(player, onscreen::Find(player, "ComicsScreen/Page/Skip"));
        onscreen::Pass(player, 3);   // the cover closes, and the page behind it comes out of the dark
        EXPECT_TRUE(told.IsDone()) << battle::EnumText(comics);
        EXPECT_TRUE(player.Services->Get<meta::IComicsService>().IsComicsWatched(battle::EnumText(comics)));
    }
    // Nothing else holds up a start.
    EXPECT_TRUE(start->ShowPolicyWithHideAsync().GetResult());
    EXPECT_FALSE(start->ShowPopupScreenWaitHideAsync<engine::IScreen>().GetResult());
    EXPECT_TRUE(start->ShowCanUpdatePopup().IsDone());
}
