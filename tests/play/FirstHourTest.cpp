// A stranger's first hour, by touches alone.
#include "engine/save/SaveProvider.h"
#include "meta/balance/Constants.h"
#include "meta/cards/Collection.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/Run.h"
#include "meta/worlds/State.h"
#include "meta/worlds/Worlds.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/UserInterface.h"
#include "play/Beginner.h"
#include "rules/CardType.h"

namespace {

/// What he is told, by its names in the texts. Words about wounds come whenever he is hurt, and are left out.
class Lessons {
public:
    // Listens after each frame, so words are caught however briefly they stand. The callback keeps
    // the address of this object, which therefore must stay in place while the player runs frames.
    explicit Lessons(Player& player) {
        player.AfterFrame = [this, &player] {
            for (const char* words : {"TutorialMessageScreen/Panel/Label", "CardDeckScreen/Message/Label"}) {
                if (player.Sees(words))
                    Hear(player.Program().Host().Ui().Root().Find(words)->Get<LocalizedText>()->Term());
            }
        };
    }
    std::vector<std::string> Heard;

private:
    using LocalizedText = platform::LocalizedText;
    void Hear(std::string_view term) {
        // Takes off 12 letters without looking at them, so every term shown in these two places
        // has to begin with this prefix.
        term.remove_prefix(std::string_view("KEY_MESSAGE_").size());
        // Left before the comparison below, so words about wounds that come in between do not make
        // the same lesson count twice.
        if (term == "WATCH_YOUR_HEALTH" || term == "HP_MESSAGE") return;
        // The same words are heard in frame after frame. Only repeats in a row are dropped; a
        // lesson that returns after another is noted again.
        if (Heard.empty() || Heard.back() != term) Heard.emplace_back(term);
    }
};

}   // namespace

TEST(FirstHour, leads_through_the_lessons_into_the_lobby_and_through_a_dungeon_back_into_it) {
    Beginner player;
    const Lessons lessons(player);
    ASSERT_TRUE(player.GoOnTo("DungeonResultScreen/Ok")) << "after " << player.Last;
    player.Wait(1);   // it counts
    const auto& start = player.Service<meta::IConstantBalanceService>().Values();
    // The sums are taken from the game's own balance, so the test holds when the numbers are
    // changed.
    const int loot = player.Service<meta::IUniverseService>().GetDungeon("TutorialDungeon0")->Def().FirstPassSoftDrop;
    EXPECT_EQ(player.Reads("DungeonResultScreen/Soft/Label"), std::to_string(loot));
    ASSERT_TRUE(player.GoOnTo("WorldScreen/Play")) << "after " << player.Last;
    // By now the loot has been paid out on top of what a new player begins with.
    EXPECT_EQ(player.Service<meta::ICurrencyService>().Soft().Value(), start.StartedSoft + loot);
    EXPECT_EQ(player.Service<meta::ICurrencyService>().Hard().Value(), start.StartedHard);
    player.Keep("first-lobby");

    // Ends right after the tap that enters the dungeon, as Last changes with the next thing he
    // does.
    ASSERT_TRUE(player.GoOnUntil([&] { return player.Last == "DungeonInfoScreen/Enter"; }));
    // The price is taken on entering, not at the end of the run.
    EXPECT_EQ(player.Service<meta::IEnergyService>().Energy(), start.StartEnergy - start.EnergyForDungeon);
    player.Wait(5);

    // The second lobby has the story, and the lesson about the deck.
    ASSERT_TRUE(player.GoOnUntil([&] { return player.Sees("MetaNavigationScreen/Marker"); }))
        << "after " << player.Last;
    EXPECT_TRUE(player.Service<meta::IUniverseService>().IsDungeonPassed("Dungeon0.1"));
    player.Keep("second-lobby");
    // Here the lesson about the deck is played through: the tabs cannot all be touched before it
    // is over, and GoOn follows its hints meanwhile.
    ASSERT_TRUE(player.ComesHome()) << "after " << player.Last;
    // The list must match in full and in order. A lesson that is added, dropped or moved in the
    // game has to be changed here as well.
    EXPECT_THAT(
        lessons.Heard,
        testing::ElementsAre("ENTRY_MESSAGE", "DESTROY_ALL_ENEMY", "MOVE_BASIC", "ATTACK_BASIC", "ATTACK_DRAG",
                             "END_OF_TURN", "CLEAR_LEVEL", "ENTRY_DUNGEON_MESSAGE", "CARD_TUTORIAL_ENTRY", "ABOUT_AP",
                             "HOLD_CARD_FOR_INFO", "ABOUT_CARD_AP", "ABOUT_CARD_DAMAGE", "DESTROY_ALL_ENEMY_IN_ROOM",
                             "ARCHER_AIM_AREA_NEED_MOVE", "GRENADE", "YOU_NEED_CLEAR_FIRST_DUNGEON", "DISTANT_ATTACK",
                             "DISTANT_ATTACK_CARDS", "ABOUT_DUNGEON", "FIRST_CHOICE_TUTORIAL_MESSAGE",
                             "DECK_TUTORIAL_ENTRY", "ABOUT_DECK_SCREEN", "ABOUT_DECK", "ABOUT_CARD", "THIS_IS_NEW_CARD",
                             "NEED_FREE_DECK_SLOT", "NEED_DRAG_TO_FREE_SLOT", "YOU_CAN_UPGRADE_CARD",
                             "CARD_UPGRADE_MARKER", "CONTINUE_IMPROVE_YOUR_DECK", "CLEAR_NEXT_DUNGEONS"));
    using enum meta::TutorialFlag;
    for (const auto lesson : {DeckTutorialPassed, FinishMessageShown}) {
        EXPECT_TRUE(player.Service<meta::ITutorialService>().IsSet(lesson));
    }
    EXPECT_TRUE(player.Service<meta::IPlayerCardsService>().HasNotDefaultDeckChange());
}

TEST(FirstHour, begins_with_a_story_that_is_told_once) {
    Beginner player;
    // The first round begins with nothing saved and must show the story, the second opens the same
    // game again and must not.
    for (const bool isTold : {true, false}) {
        // Stops at whichever comes first, the story or the fight, so the next line can tell them
        // apart.
        ASSERT_TRUE(player.GoOnUntil([&] { return player.CanTouch("ComicsScreen/Skip") || player.CanAct(); }));
        EXPECT_EQ(player.CanTouch("ComicsScreen/Skip"), isTold);
        // In the first round this skips the story, so that it has been told before the game is
        // closed.
        ASSERT_TRUE(player.GoOnUntil([&] { return player.CanAct(); }));
        player.Close();
        player.Open();
    }
}

TEST(FirstHour, has_the_lesson_about_the_deck_also_for_who_has_taken_the_shops_gift) {
    Beginner player;
    player.SkipFights();
    ASSERT_TRUE(player.GoOnUntil([&] { return player.CanTouch("MetaNavigationScreen/Shop"); }));
    player.Tap("MetaNavigationScreen/Shop");
    player.Tap("ShopScreen/Gift/Buy");
    // GoOn closes the reward that lies over the tabs after the gift.
    ASSERT_TRUE(player.GoOnUntil([&] { return player.CanTouch("MetaNavigationScreen/World"); }));
    player.Wait(0.5f);   // it came below the finger that closed the reward
    player.Tap("MetaNavigationScreen/World");
    // The gift changes what the player owns before the lesson was given; the marker has to come
    // all the same.
    EXPECT_TRUE(player.GoOnUntil([&] { return player.Sees("MetaNavigationScreen/Marker"); }))
        << "after " << player.Last;
}

TEST(FirstHour, the_lesson_about_the_deck_keeps_the_one_that_the_player_has_built) {
    Beginner player;
    player.SkipFights();
    ASSERT_TRUE(player.GoOnUntil([&] { return player.CanTouch("MetaNavigationScreen/Deck"); }));
    // Returns a copy of the cards, so plain and own stay as they were while the deck goes on
    // changing.
    const auto deck = [&] { return player.Service<meta::IDeckMetaService>().CurrentDeck().Cards; };
    const auto plain = deck();
    player.Tap("MetaNavigationScreen/Deck");
    player.Wait(1);
    // A card has to go out first to make room for another.
    player.Drag(player.Where("CardDeckScreen/Slot1"), player.Where("CardDeckScreen/Cards"));
    // Ends with the first card that makes the deck differ from the plain one.
    for (int place = 1; place <= 4 && deck() == plain; ++place) {   // the deck may have enough of the first
        player.Drag(player.Where("CardDeckScreen/Card" + std::to_string(place)), player.Where("CardDeckScreen/Slot10"));
        player.Wait(0.5f);
    }
    auto own = deck();
    // With the plain deck still in place the rest would prove nothing.
    ASSERT_NE(own, plain);
    player.Tap("MetaNavigationScreen/World");

    ASSERT_TRUE(player.GoOnUntil([&] { return player.Sees("MetaNavigationScreen/Marker"); })) << player.Last;
    ASSERT_TRUE(player.ComesHome()) << "after " << player.Last;
    // The lesson exchanges one card itself, a basic attack for a healing. Apart from that the deck
    // must be the one built above, in whatever order.
    EXPECT_TRUE(player.Service<meta::ITutorialService>().IsSet(meta::TutorialFlag::DeckTutorialPassed));
    *std::ranges::find(own, battle::CardType::BasicAttack) = battle::CardType::Healing;
    EXPECT_THAT(deck(), testing::UnorderedElementsAreArray(own));
}

TEST(FirstHour, a_word_that_was_cut_off_on_the_map_of_a_run_is_said_again) {
    Beginner player;
    player.SkipFights();
    // The label is read only while the message is on the screen. The search is for the English
    // word, so this depends on the language and the wording of the text.
    const auto hearsOfBoss = [&] {
        return player.Sees("TutorialMessageScreen") &&
               player.Reads("TutorialMessageScreen/Panel/Label").find("boss") != std::string::npos;
    };
    ASSERT_TRUE(player.GoOnUntil(hearsOfBoss)) << "after " << player.Last;
    // Closed while the words are still standing, before he has tapped them away.
    player.Close();
    player.Open();
    player.SkipFights();
    // The result screen is a goal as well, so that a message that never returns ends the search
    // with the run. The next line then tells which of the two it was.
    EXPECT_TRUE(player.GoOnUntil([&] { return hearsOfBoss() || player.Sees("DungeonResultScreen"); }));
    EXPECT_TRUE(hearsOfBoss());
}

TEST(FirstHour, the_first_victory_counts_when_the_game_is_closed_before_its_rewards) {
    Beginner player;
    player.SkipFights();
    ASSERT_TRUE(player.GoOnUntil([&] { return player.Sees("DungeonResultScreen"); })) << "after " << player.Last;
    // This belongs to the program that is running now and may not be used after Close.
    auto& saved = player.Service<engine::SaveProvider<meta::UniverseState>>();
    // Puts a type into the saved reward that has to be coped with when the game is opened again.
    saved.State.CurrentInProgress->CardRewards->front().CardType = battle::CardType(13);   // an update took it away
    saved.Save();
    player.Close();
    player.Open();
    // He only waits here and touches nothing: the result screen must come back by itself.
    EXPECT_TRUE(player.WaitFor([&] { return player.Sees("DungeonResultScreen"); }, 20));
    // The victory counts only when the flag is set, so he plays on past the rewards.
    EXPECT_TRUE(player.GoOnUntil([&] {
        return player.Service<meta::ITutorialService>().IsSet(meta::TutorialFlag::BattleTutorialPassed);
    })) << "after "
        << player.Last;
}

TEST(FirstHour, a_fight_is_won_as_soon_as_the_map_comes_in) {
    Beginner player;
    player.SkipFights();
    // The tutorial's run is passed as well, so the map that is seen belongs to a later one.
    ASSERT_TRUE(player.GoOnUntil([&] {
        return player.Service<meta::IUniverseService>().IsDungeonPassed("TutorialDungeon0") &&
               player.Sees("DungeonScreen");
    }));
    player.Wait(0.1f);
    // Kill, where the other tests use Close: the victory must have been saved by now and not only
    // on the way out.
    player.Kill();
    player.Open();
    // Asked directly after opening, before he has done anything that could win the room again.
    EXPECT_TRUE(player.Service<meta::IDungeonProgressService>().CurrentDungeon()->Levels().front()->Passed());
}

TEST(FirstHour, the_game_can_be_closed_while_the_door_of_a_won_room_gleams) {
    Beginner player;
    player.SkipFights();
    ASSERT_TRUE(player.GoOnUntil([&] {
        // Between dungeons there is no run, and at its start no room has been passed, so both are
        // asked for first.
        const auto run = player.Service<meta::IDungeonProgressService>().CurrentDungeon();
        return run && run->DungeonInfo().Def().Id == "Dungeon0.1" && run->LastPassed();
    }));
    player.Wait(1.7f);
    // Nothing is expected after this; the test is that the game closes in the middle of the scene
    // without breaking.
    player.Close();
}

TEST(FirstHour, who_leaves_the_first_lesson_has_skipped_them_all) {
    Beginner player;
    ASSERT_TRUE(player.GoOnTo("Pause")) << "after " << player.Last;
    // Each round either taps the button or takes one step in the lesson, then waits half a second:
    // about 20 seconds of waiting at most.
    for (int i = 0; i < 40 && !player.Sees("PauseScreen"); ++i) {   // the lesson may still hold the button
        // A button that can be touched is not enough. He taps it only on a turn of his own, and
        // otherwise lets the lesson go on.
        if (player.CanTouch("Pause") && player.CanAct()) player.Tap(player.Where("Pause"));
        else player.GoOn();
        player.Wait(0.5f);
    }
    player.Keep("pause");
    player.Tap("PauseScreen/Exit");
    // Leaving has to be confirmed, and the question must say that it is the lessons he gives up.
    EXPECT_THAT(player.Reads("ConfirmationScreen/Message"), testing::HasSubstr("lessons"));
    player.Tap("ConfirmationScreen/Yes");
    ASSERT_TRUE(player.GoOnTo("WorldScreen/Play")) << "after " << player.Last;
    // False means that there was nothing left to skip, so leaving has already done all of it.
    EXPECT_FALSE(player.Service<meta::ITutorialService>().TrySkipTutorial()) << "there is something left to skip";
    // The dungeon he walked out of counts as passed, like one that was played to its end.
    EXPECT_TRUE(player.Service<meta::IUniverseService>().IsDungeonPassed("TutorialDungeon0"));
}
