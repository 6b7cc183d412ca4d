// A stranger's first hour, by touches alone.
#include "meta/cards/Collection.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/Run.h"
#include "meta/worlds/Worlds.h"
#include "play/Beginner.h"

TEST(FirstHour, leads_through_the_lessons_into_the_lobby_and_through_a_dungeon_back_into_it) {
    Beginner player;
    ASSERT_TRUE(player.GoOnTo("DungeonResultScreen/Ok")) << "after " << player.Last;
    player.Wait(1);   // it counts
    EXPECT_EQ(player.Reads("DungeonResultScreen/Soft/Label"), "60");
    ASSERT_TRUE(player.GoOnTo("WorldScreen/Play")) << "after " << player.Last;
    EXPECT_EQ(player.Service<meta::ICurrencyService>().Soft().Value(), 210);
    EXPECT_EQ(player.Service<meta::ICurrencyService>().Hard().Value(), 40);
    player.Keep("first-lobby");

    ASSERT_TRUE(player.GoOnUntil([&] { return player.Last == "DungeonInfoScreen/Enter"; }));
    EXPECT_EQ(player.Service<meta::IEnergyService>().Energy(), 15);
    player.Wait(5);

    // The second lobby has the story, and the lesson about the deck.
    ASSERT_TRUE(player.GoOnUntil([&] { return player.Sees("MetaNavigationScreen/Marker"); }))
        << "after " << player.Last;
    EXPECT_TRUE(player.Service<meta::IUniverseService>().IsDungeonPassed("Dungeon0.1"));
    player.Keep("second-lobby");
    ASSERT_TRUE(player.ComesHome()) << "after " << player.Last;
    using enum meta::TutorialFlag;
    for (const auto lesson : {DeckTutorialPassed, FinishMessageShown}) {
        EXPECT_TRUE(player.Service<meta::ITutorialService>().IsSet(lesson));
    }
    EXPECT_TRUE(player.Service<meta::IPlayerCardsService>().HasNotDefaultDeckChange());
}

TEST(FirstHour, a_word_that_was_cut_off_on_the_map_of_a_run_is_said_again) {
    Beginner player;
    player.SkipFights();
    const auto hearsOfBoss = [&] {
        return player.Sees("TutorialMessageScreen") &&
               player.Reads("TutorialMessageScreen/Panel/Label").find("boss") != std::string::npos;
    };
    ASSERT_TRUE(player.GoOnUntil(hearsOfBoss)) << "after " << player.Last;
    player.Close();
    player.Open();
    player.SkipFights();
    EXPECT_TRUE(player.GoOnUntil([&] { return hearsOfBoss() || player.Sees("DungeonResultScreen"); }));
    EXPECT_TRUE(hearsOfBoss());
}

TEST(FirstHour, a_fight_is_won_as_soon_as_the_map_comes_in) {
    Beginner player;
    player.SkipFights();
    ASSERT_TRUE(player.GoOnUntil([&] {
        return player.Service<meta::IUniverseService>().IsDungeonPassed("TutorialDungeon0") &&
               player.Sees("DungeonScreen");
    }));
    player.Wait(0.1f);
    player.Kill();
    player.Open();
    EXPECT_TRUE(player.Service<meta::IDungeonProgressService>().CurrentDungeon()->Levels().front()->Passed());
}

TEST(FirstHour, who_leaves_the_first_lesson_has_skipped_them_all) {
    Beginner player;
    ASSERT_TRUE(player.GoOnTo("Pause")) << "after " << player.Last;
    for (int i = 0; i < 40 && !player.Sees("PauseScreen"); ++i) {   // the lesson may still hold the button
        if (player.CanTouch("Pause") && player.CanAct()) player.Tap(player.Where("Pause"));
        else player.GoOn();
        player.Wait(0.5f);
    }
    player.Keep("pause");
    player.Tap("PauseScreen/Exit");
    EXPECT_THAT(player.Reads("ConfirmationScreen/Message"), testing::HasSubstr("lessons"));
    player.Tap("ConfirmationScreen/Yes");
    ASSERT_TRUE(player.GoOnTo("WorldScreen/Play")) << "after " << player.Last;
    EXPECT_FALSE(player.Service<meta::ITutorialService>().TrySkipTutorial()) << "there is something left to skip";
    EXPECT_TRUE(player.Service<meta::IUniverseService>().IsDungeonPassed("TutorialDungeon0"));
}
