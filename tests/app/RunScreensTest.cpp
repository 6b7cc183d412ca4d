/*
 * Plays the screens of a dungeon run as a player would: a test opens a screen or starts a run,
 * taps objects by their names, lets time pass and looks at what is shown and what the services
 * hold. Nothing moves unless time is passed by hand, so the seconds between two taps are part of
 * each check. The map tests stand on a sample gameplay that records which room was entered, while
 * others resume a run with the real gameplay. The last tests go behind the doors, with the random
 * draws laid down beforehand.
 */
#include "LayerWatch.h"
#include "OnScreen.h"
#include "base/Random.h"
#include "engine/ui/Counters.h"
#include "meta/fight/Screens.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/DungeonGameplay.h"
#include "meta/save/MetaSaveStorage.h"
#include "samples/RunSamples.h"
#include "screens/run/ChoicePopupScreen.h"
#include "screens/run/DungeonResultScreen.h"
#include "screens/run/DungeonScreen.h"
#include "screens/run/RoomPopups.h"

using namespace base;
using meta::LevelModelStatus;

namespace {

class RunScreens : public testing::Test {
protected:
    void Pass(float seconds) { onscreen::Pass(Player, seconds); }
    platform::SceneObject& Find(const std::string& name) { return onscreen::Find(Player, name); }
    // Lets 0.3 seconds pass after the tap, so that its effects can play out. Tests that measure
    // time have to add this to their own pauses.
    void Tap(const std::string& name) {
        onscreen::Tap(Player, Find(name));
        Pass(0.3f);
    }
    std::string Words(const std::string& name) { return Find(name).Get<platform::Text>()->GetText(); }

    /// The map with so many rooms passed.
    meta::IDungeonScreen& OpenMap(std::string dungeon, int passed) {
        // The fixture keeps the screen, and the reference handed back is good only until the next
        // OpenMap replaces it.
        _map = samples::MapOf("", std::move(dungeon), passed).Open(Player);
        Pass(0.1f);
        return dynamic_cast<meta::IDungeonScreen&>(*_map);
    }
    /// A run that was closed on its map goes on there. Nothing has to be read or chosen first.
    Ref<engine::IPrecedent> GoOn(Ref<meta::IDungeonInProgressModel> run) {
        // Clears what would otherwise stand before the map: the choice still owed counts as taken,
        // and the two lessons count as shown. This must come before the gameplay starts.
        Player.Services->Get<meta::IDungeonProgressService>().OnChoiceTaken();
        auto& lessons = Player.Services->Get<meta::ITutorialService>();
        lessons.Set(meta::TutorialFlag::EntryDungeonForkMessageShown);
        lessons.Set(meta::TutorialFlag::FirstChoiceTutorialMessageShown);
        const auto gameplay =
            meta::DungeonGameplay::Start(Player.Module(), meta::ResumeBattleParam{std::move(run), false});
        Pass(1);
        return gameplay;
    }
    // Reads the current run anew on each call and dereferences it, so a run must have been started
    // before.
    const meta::IDungeonInProgressModel& Run() {
        return *Player.Services->Get<meta::IDungeonProgressService>().CurrentDungeon();
    }
    // Works only where the sample run is the registered gameplay. With another one the cast throws
    // std::bad_cast, so tests that call GoOn don't use it.
    samples::Run& Gameplay() { return dynamic_cast<samples::Run&>(Player.Services->Get<meta::IDungeonGameplay>()); }
    screens::DungeonLevelController& Door(int id) {
        return *Find("Room" + std::to_string(id)).Get<screens::DungeonLevelController>();
    }

    // The resurrection tests count on these two numbers: ten seconds to decide, and a cost that
    // starts at 30.
    TestContent Content{{"ResurrectionTimerDuration", "10"}, {"FirstResurrectionCost", "30"}};
    samples::SamplePlayer Player{Content};
    LayerWatch Layers{Player};

private:
    // Declared after the player, so the map is released while the player and its services still
    // live.
    Ref<engine::IScreen> _map;
};

TEST_F(RunScreens, only_open_doors_lead_on) {
    OpenMap("Dungeon0.2", 1);
    // With one room passed, Room0 lies behind the hero and Room3 is still closed. Neither tap may
    // enter anything, so Entered keeps its -1.
    Tap("Room0");
    Tap("Room3");
    EXPECT_EQ(Gameplay().Entered, -1);
    Tap("Room2");
    EXPECT_EQ(Gameplay().Entered, 2);
}

TEST_F(RunScreens, what_a_passed_room_changes_is_played_in_its_order) {
    auto& map = OpenMap("Dungeon0.2", 1);
    EXPECT_EQ(Door(2).Status(), LevelModelStatus::Available);
    auto& progress = Player.Services->Get<meta::IDungeonProgressService>();
    const auto& room = Run().Levels()[1];
    // Only the run's own data changes here. The doors keep their old look until the animation is
    // asked for, which is what lets it play the changes one after another.
    progress.OnStartLevel(*room);
    progress.LevelPassWithoutBattle(*room);
    EXPECT_EQ(Door(1).Status(), LevelModelStatus::Available);   // the map waits to be told

    const auto playing = map.PlayProgressAnimationAsync();
    Tap("Room2");                                               // while something moves no door can be touched
    EXPECT_NE(Door(2).Status(), LevelModelStatus::Available);   // left behind first
    EXPECT_EQ(Door(1).Status(), LevelModelStatus::Available);
    // With the 0.3 seconds of the tap, 0.9 have now passed: the room just passed shows its new
    // state, but the next door is not open yet.
    Pass(0.6f);
    EXPECT_TRUE(Run().Levels()[1]->Passed());
    EXPECT_EQ(Door(1).Status(), Run().Levels()[1]->Status());
    EXPECT_NE(Door(3).Status(), LevelModelStatus::Available);   // opened last
    Pass(3);
    EXPECT_TRUE(playing.IsDone());
    EXPECT_EQ(Door(3).Status(), LevelModelStatus::Available);
    // The tap on Room2 during the animation must not have been kept and carried out later.
    EXPECT_EQ(Gameplay().Entered, -1);
    Tap("Room3");
    EXPECT_EQ(Gameplay().Entered, 3);
}

TEST_F(RunScreens, an_animation_that_fails_gives_the_doors_back) {
    auto& map = OpenMap("Dungeon0.2", 1);
    // GetResult throws again what ended the task. The tap after it shows that the doors were
    // locked only for as long as the animation ran.
    EXPECT_THROW(map.PlayProgressAnimationAsync().GetResult(), std::logic_error);   // nothing was passed
    Tap("Room1");
    EXPECT_EQ(Gameplay().Entered, 1);
}

TEST_F(RunScreens, cards_fly_out_of_the_chest_and_are_counted_as_they_arrive) {
    auto& map = OpenMap("Dungeon0.1", 3);
    // Taken before the chest is opened, as the number that the label must still show when the
    // first card flies.
    const auto cards = Run().Rewards().Value().Cards();
    const auto opening = map.PlayOpenChestAsync(2);
    // The hero walks there, it shakes, gleams and opens.
    for (int i = 0; i < 100 && !Player.Ui().Root().Find("FlyingCard"); ++i) Pass(0.1f);
    EXPECT_TRUE(Find("Chest/Face/Open").IsActive());
    const std::string before = Words("Loot/Cards/Label");
    // The space before the number makes the whole number count: without it a label ending in 13
    // would pass for 3.
    EXPECT_THAT(before, testing::EndsWith(" " + std::to_string(cards)));
    // The steps are short so that the loop stops between the first card's arrival and the
    // second's. With 3 cards before, the label goes from 3 to 4 here and to 5 after the longer
    // pause.
    for (int i = 0; i < 100 && Words("Loot/Cards/Label") == before; ++i) Pass(0.02f);
    EXPECT_THAT(Words("Loot/Cards/Label"), testing::EndsWith(" " + std::to_string(cards + 1)));
    Pass(1.5f);
    EXPECT_THAT(Words("Loot/Cards/Label"), testing::EndsWith(" " + std::to_string(cards + 2)));
    EXPECT_TRUE(opening.IsDone());
}

TEST_F(RunScreens, a_long_map_begins_at_its_foot_and_ends_at_the_chest) {
    Player.Ui().SetScreen({720, 1280});
    auto& map = OpenMap("Dungeon2.3", 1);
    auto& scroll = *Find("Shaft").Get<platform::ScrollView>();
    EXPECT_EQ(scroll.Value(), 0);
    // The glide starts from the other end, so the value jumps to 1 at once and is back at 0, the
    // hero's floor, when it is done.
    const auto gliding = map.ScrollToCurrentFloor(true);
    EXPECT_EQ(scroll.Value(), 1);
    Pass(0.9f);
    EXPECT_TRUE(gliding.IsDone());
    EXPECT_EQ(scroll.Value(), 0);
    auto& progress = Player.Services->Get<meta::IDungeonProgressService>();
    // Passes one open room after another until no floor is left, which brings the hero to the
    // chest. The map itself is not told on the way.
    while (Run().GetNextFloor()) {
        const auto room = *std::ranges::find_if(Run().Levels(), &meta::IDungeonLevelModel::Available);
        progress.LevelPassWithoutBattle(*room);
    }
    // Without the glide the task must be done at once, as no time passes before its result is
    // taken.
    map.ScrollToCurrentFloor(false).GetResult();
    EXPECT_EQ(scroll.Value(), 1);
}

TEST_F(RunScreens, a_run_that_was_closed_on_its_map_goes_on_there_through_a_peaceful_room) {
    auto& progress = Player.Services->Get<meta::IDungeonProgressService>();
    const auto isOpenAndPeaceful = [](const auto& room) {
        return room->Available() && room->LevelType() == battle::DungeonLevelType::Peaceful;
    };
    // Starts new runs until one has an open peaceful room, since the draw may give none and the
    // test would then have no door to tap.
    do samples::StartRun(Player, "Dungeon0.2", 1);   // its rooms are drawn
    while (std::ranges::none_of(Run().Levels(), isOpenAndPeaceful));
    const auto gameplay = GoOn(progress.CurrentDungeon());

    const auto room = *std::ranges::find_if(Run().Levels(), isOpenAndPeaceful);
    Tap("Room" + std::to_string(room->Id()));
    Pass(1.5f);   // the hero walks there
    EXPECT_EQ(progress.LastStartedLevelId(), room->Id());
    // Which event waits in the room is drawn too, so the test takes whichever screen came up: the
    // empty room has only its Ok, the others are left by the quiet answer.
    Tap(Player.Ui().Root().Find("EmptyRoomScreen") ? "EmptyRoomScreen/Ok" : "Answers/Quiet");
    Pass(3);
    EXPECT_TRUE(room->Passed());
    EXPECT_EQ(Door(room->Id()).Status(), room->Status());
    Tap("ChoicePopupScreen/Apply");
    Pass(0.5f);
    EXPECT_EQ(progress.LastStartedLevelId(), 3);   // the only way on is taken at once
    gameplay->Dispose();
}

TEST_F(RunScreens, a_hero_who_has_died_in_a_trap_may_rise_for_gems_and_goes_on_unhurt) {
    auto& progress = Player.Services->Get<meta::IDungeonProgressService>();
    for (const bool pays : {true, false}) {
        const auto run = samples::StartRun(Player, "Dungeon0.2", 1);
        const auto gameplay = GoOn(run);
        const auto& room = run->Levels()[1];
        progress.OnStartLevel(*room);
        // Far more than the hero has, so his health ends at 0, as the refusal below confirms.
        progress.DealDamage(1000);
        // The task isn't waited for here, because it cannot end before the resurrection page is
        // answered further down.
        Forget(dynamic_cast<meta::IDungeonEventPresenterObserver&>(*gameplay).PassLevel(room), "a trap");
        Pass(1.4f);
        Tap(pays ? "ResurrectionScreen/Pay" : "ResurrectionScreen/No");
        Pass(3);
        EXPECT_EQ(run->Health().Value().CurrentPoints, pays ? run->Health().Value().MaximumPoints : 0);
        // The result screen comes only after a refusal. A hero who has paid is back in his run
        // with full health.
        EXPECT_EQ(Player.Ui().Root().Find("DungeonResultScreen") != nullptr, !pays);
        gameplay->Dispose();
    }
}

TEST_F(RunScreens, the_first_victory_in_a_dungeon_pays_most_and_a_defeat_only_what_was_found) {
    auto& progress = Player.Services->Get<meta::IDungeonProgressService>();
    const auto& coins = Player.Services->Get<meta::ICurrencyService>().Soft();
    const auto& dungeon = *Player.Services->Get<meta::IUniverseService>().GetDungeon("Dungeon0.3");
    const int floors = static_cast<int>(dungeon.Template().Floors.size());
    // Plays a run to its end and returns what was paid beyond the coins already found, and whether
    // this was a first victory. A run with all its floors passed is won, while the other has one
    // passed and a hero without health.
    const auto play = [&](bool wins) {
        const auto run = samples::StartRun(Player, "Dungeon0.3", wins ? floors : 1);
        if (!wins) progress.DealDamage(1000);
        // What the run has found is added beforehand, so a defeat that pays just this comes out as
        // 0.
        const int before = coins.Value() + run->Rewards().Value().Soft();
        const auto gameplay = GoOn(run);
        // The screens come in an order and number that depend on the outcome, so each turn taps
        // whichever button is there and active. A hundred turns bound the wait if the run never
        // ends.
        for (int i = 0; i < 100 && !gameplay->ResultTask().IsDone(); ++i) {
            Pass(0.5f);
            for (const char* next : {"DungeonResultScreen/Ok", "RewardScreen/Next"}) {
                const auto* button = Player.Ui().Root().Find(next);
                if (button && button->IsActiveInHierarchy()) Tap(next);
            }
        }
        return std::pair(coins.Value() - before,
                         gameplay->ResultTask().GetResult().As<meta::DungeonResult>().FirstPassed);
    };
    // The order of the three counts: the defeat must not use up the first victory, and only the
    // second win may be paid as a repeated one.
    EXPECT_EQ(play(false), std::pair(0, false));
    EXPECT_EQ(play(true), std::pair(dungeon.Def().FirstPassSoftDrop, true));
    EXPECT_EQ(play(true), std::pair(dungeon.Def().OtherPassSoftDrop, false));
}

TEST_F(RunScreens, leaving_is_asked_for_first) {
    OpenMap("Dungeon0.2", 1);
    Tap("Exit");
    Tap("No");
    // Answering no has to close the question without leaving, and the exit must then work a second
    // time.
    EXPECT_FALSE(Gameplay().Left);
    Tap("Exit");
    Tap("Yes");
    EXPECT_TRUE(Gameplay().Left);
}

TEST_F(RunScreens, a_trap_shows_what_it_takes) {
    const auto closed = meta::DamageScreen.AskAsync(Player.Module(), {}, 30, 100, 120);
    Pass(0.3f);
    // The hero had 100 points and loses 30, so the bar stands at 70 while the one for the loss
    // still reaches to 100.
    EXPECT_EQ(Find("Health").Get<platform::Slider>()->Value(), 70);
    EXPECT_EQ(Find("Health/Lost").Get<platform::Slider>()->Value(), 100);
    EXPECT_THAT(Words("Words"),
                testing::AllOf(testing::HasSubstr("100 − "), testing::HasSubstr(">30<"), testing::HasSubstr(">70<")));
    Tap("Ok");
    EXPECT_TRUE(closed.IsDone());
}

TEST_F(RunScreens, a_gift_is_always_chosen_and_taken_once) {
    OpenMap("Dungeon0.2", 1);
    // Registered before the popup opens, so that its gifts come from the sample, which notes what
    // is taken.
    Player.Services->Single<samples::Gifts, meta::IChoiceService>();
    auto& gifts = dynamic_cast<samples::Gifts&>(Player.Services->Get<meta::IChoiceService>());
    const auto closed = meta::ChoicePopupScreen.AskAsync(Player.Module(), {});
    Pass(0.3f);
    // The first gift is chosen from the start, so Apply has something to take even if no gift is
    // tapped.
    EXPECT_TRUE(Find("Gift0/Frame").IsActive());
    EXPECT_THAT(Words("Panel/Words"), testing::HasSubstr("12"));
    EXPECT_THAT(Words("Panel/Ending"), testing::HasSubstr("(Fire Ball)"));
    Tap("Gift1");
    EXPECT_FALSE(Find("Gift0/Frame").IsActive());
    EXPECT_TRUE(Find("Gift1/Add").IsActive());
    EXPECT_THAT(Words("Panel/Words"), testing::HasSubstr("Fire Ball"));
    Tap("Apply");
    EXPECT_TRUE(closed.IsDone());
    // Exactly one entry: the gift chosen last is taken, and the one chosen at first leaves no
    // trace.
    EXPECT_THAT(gifts.Taken, testing::ElementsAre(battle::ChoiceType::RandomCardInDeck));
}

TEST_F(RunScreens, cards_for_passing_count_only_when_the_run_was_won) {
    // The two rewards hold 3 and 2 cards, so a defeat shows 5 and a victory, with the 4 for
    // passing, shows 9. There are no coins in either, so their counter stays hidden.
    meta::DungeonResultModel result{
        .Name = "KEY_DUNGEON0_1_NAME", .Rewards = {{0, 0, 3}, {0, 0, 2}}, .CardRewardForPass = 4};
    for (const bool won : {false, true}) {
        result.Win = won;
        const auto closed = meta::DungeonResultScreen.AskAsync(Player.Module(), {}, result);
        Pass(1);
        EXPECT_EQ(Words("Loot/Cards/Label"), won ? "9" : "5");
        EXPECT_FALSE(Find("Loot/Soft").IsActive());
        EXPECT_EQ(Find("Win").IsActive(), won);
        Tap("Ok");
        EXPECT_TRUE(closed.IsDone());
    }
}

TEST_F(RunScreens, who_still_taps_while_the_hero_falls_does_not_pay_for_him) {
    Player.Services->Get<meta::ICurrencyService>().ChangeCurrencyValue(meta::CurrencyType::Hard, 1000, "");
    const auto answer = meta::ResurrectionScreen.AskAsync(Player.Module(), {});
    // Each turn takes its pause and the 0.3 seconds of the tap, so the taps are never more than a
    // second apart. The last comes 4.7 seconds after opening and still doesn't pay, though 1.4
    // quiet seconds are enough elsewhere: the buttons wait until the tapping stops.
    for (const float pause : {0.2f, 0.2f, 0.7f, 0.7f, 0.7f, 0.7f}) {
        Pass(pause);
        Tap("ResurrectionScreen/Pay");
    }
    EXPECT_FALSE(answer.IsDone());
    EXPECT_FALSE(Find("ResurrectionScreen/Pay").Get<platform::Button>()->IsInteractable());   // and looks so
    Pass(1.4f);
    EXPECT_EQ(Words("ResurrectionScreen/Seconds"), "10");   // he has lost none
    Tap("ResurrectionScreen/Pay");
    ASSERT_TRUE(answer.IsDone());
    EXPECT_TRUE(answer.GetResult().ForHard);
}

/// He lacks the gems to rise again.
TEST_F(RunScreens, a_fallen_heros_last_seconds_wait_for_an_offer_and_go_on_after_it) {
    auto& currency = Player.Services->Get<meta::ICurrencyService>();
    // Takes away exactly what he has, so that the tap on Pay leads to the offer and not to a
    // purchase.
    currency.ChangeCurrencyValue(meta::CurrencyType::Hard, -currency.Hard().Value(), "");
    const auto answer = meta::ResurrectionScreen.AskAsync(Player.Module(), {});
    Pass(1.4f);
    Tap("ResurrectionScreen/Pay");
    // Twice the ten seconds he has. The answer would be there by now if his time went on behind
    // the offer.
    Pass(20);
    ASSERT_FALSE(answer.IsDone());
    Tap("HardOfferScreen/Close");
    EXPECT_FALSE(answer.IsDone());
    Tap("ResurrectionScreen/Pay");   // the buttons work again
    Tap("HardOfferScreen/Close");
    // With the offer closed the seconds run again, and when they are used up the page answers by
    // itself that he does not rise.
    Pass(10);
    ASSERT_TRUE(answer.IsDone());
    EXPECT_FALSE(answer.GetResult().Success);
}

TEST_F(RunScreens, a_fallen_hero_rises_once_for_a_video_and_for_gems_at_twice_the_price_each_time) {
    auto& currency = Player.Services->Get<meta::ICurrencyService>();
    currency.ChangeCurrencyValue(meta::CurrencyType::Hard, 1000, "");
    // Called for its effect alone: the service must exist before the pause, so that a video can
    // load in it.
    Player.Services->Get<meta::IAdvertisementService>();
    Pass(1);   // until a video is loaded
    // The rise for a video costs nothing but still doubles the price. From 30 it goes to 60 for
    // the second rise and to 120 for the third.
    for (const auto& [way, price] : {std::pair{"Watch", 0}, {"Pay", 60}, {"Pay", 120}}) {
        const int gems = currency.Hard().Value();
        const auto answer = meta::ResurrectionScreen.AskAsync(Player.Module(), {});
        Pass(1.4f);
        // The video is offered for the first rise only, which is the one with price 0.
        EXPECT_EQ(Find("ResurrectionScreen/Watch").Get<platform::Button>()->IsInteractable(), price == 0);
        Tap(std::string("ResurrectionScreen/") + way);
        Pass(2);   // as long as a video lasts
        EXPECT_TRUE(answer.IsDone() && answer.GetResult().Success);
        EXPECT_EQ(currency.Hard().Value(), gems - price);
    }
}

TEST_F(RunScreens, the_rating_counts_down_to_nothing_before_one_may_go) {
    // 10 less 25 would be -15, but the counter must stop at 0, while the full change stays
    // readable beside it.
    const auto closed = meta::DungeonResultScreen.AskAsync(
        Player.Module(), {}, {.Name = "KEY_ENDLESS_DUNGEON", .Rating = 10, .RatingToAdd = -25});
    Pass(0.1f);
    // Too early: the rating is still counting, so this tap must not close the screen. The same tap
    // works once the four seconds are over.
    Tap("Ok");
    EXPECT_FALSE(closed.IsDone());
    Pass(4);
    EXPECT_EQ(Find("Counter").Get<engine::AnimatedValueText>()->CurrentValue(), 0);
    EXPECT_EQ(Find("Counter/Delta").Get<platform::CanvasGroup>()->Alpha(), 1);   // by how much stays to be read
    EXPECT_FALSE(Find("Rooms").IsActive());
    Tap("Ok");
    EXPECT_TRUE(closed.IsDone());
}

/// What waits behind the doors of a run is drawn as they open.
class RunRooms : public RunScreens {
protected:
    // These tests don't open the sample map, so the sample gameplay is registered here for the
    // screens that ask for one.
    RunRooms() { Player.Services->Instance<samples::Run, meta::IDungeonGameplay>(New<samples::Run>()); }

    /// Where the room leads, the hero's health, which was 20 of 40, his points for two more turns, and whether he has
    /// found anything.
    using Outcome = std::tuple<std::string, int, int, bool>;

    /// Goes into a room of that kind and answers with these taps.
    Outcome Enter(battle::DungeonLevelType kind, std::deque<int> draws, const std::vector<std::string>& taps) {
        const auto run = samples::StartRun(Player, "Dungeon0.2", 1);
        auto& progress = Player.Services->Get<meta::IDungeonProgressService>();
        auto& saved = *Player.Services->Get<meta::MetaSaveStorage>().Data().UniverseState.CurrentInProgress;
        // The kinds of the rooms were drawn when the run started. They are overwritten in the
        // saved state before the screen is shown, so whichever room is entered has the kind asked
        // for.
        for (auto& room : saved.LevelStates) room.DungeonLevelType = kind;
        progress.UpdateHealth(20, 40);
        const int found = CountLoot();

        // Fate and Beyond are handed to the presenter below, so they are declared before it and
        // outlive it.
        Fate fate;
        fate.Draws = std::move(draws);
        Beyond beyond;
        meta::DungeonUiNavigation screens(Player.Module());
        const auto shown = screens.TryShowDungeonScreenAsync(run, run->Levels()[1], {}, false);
        Pass(0.1f);
        meta::DungeonEventPresenter doors(screens, progress, fate, beyond, {});
        // The task goes on while the taps are made, since a room with a question cannot end before
        // it is answered.
        const auto entered = doors.StartLevel(run->Levels()[1]);
        Pass(1.5f);   // the hero walks there
        for (const auto& button : taps) Tap(button);
        Pass(0.5f);
        screens.TryHideDungeonScreen();
        // Takes the first status of whatever kind. If there is none, or it is no altar's, the cast
        // gives null and the points count as 0.
        const auto status = progress.FirstOrDefault([](const battle::IStatus&) { return true; });
        const auto* points = dynamic_cast<const battle::AltarApBuffStatus*>(status.Get());
        // The place counts only if the room has really ended. A screen left unanswered gives
        // "nowhere", even if a place had been noted.
        return {entered.IsDone() ? beyond.Place : "nowhere", run->Health().Value().CurrentPoints,
                points && points->Duration == 2 ? points->Ap : 0, CountLoot() > found};
    }

private:
    // Gives the draws in the order laid down, whatever range is asked for. One draw too many makes
    // at(0) throw std::out_of_range, so a room that draws more than expected fails its test.
    struct Fate final : Random {
        int Below(int) override {
            const int draw = Draws.at(0);
            Draws.pop_front();
            return draw;
        }
        std::deque<int> Draws;
    };
    // Stands in for what follows a room: it notes where the hero would go and reports itself done
    // at once, so no fight or map has to run.
    struct Beyond final : meta::IDungeonEventPresenterObserver {
        Task<> StartBattle(Ref<meta::IDungeonLevelModel>, bool hardLevel) override {
            Place = hardLevel ? "a hard fight" : "a fight";
            return Task<>::Done();
        }
        Task<> PassLevel(Ref<meta::IDungeonLevelModel>) override {
            Place = "the map";
            return Task<>::Done();
        }
        std::string Place;
    };
    // Adds all three kinds together, since the tests ask only whether anything was found and not
    // what.
    int CountLoot() {
        const auto& loot = Run().Rewards().Value();
        return loot.Soft() + loot.Hard() + loot.Cards();
    }
};

TEST_F(RunRooms, help_and_hurt_only_who_dares) {
    using enum meta::PeacefulRoomEvent;
    using enum meta::PeacefulChestEvent;
    using enum meta::AltarRoomEvent;
    const std::string map = "the map";
    const struct {
        std::deque<int> Draws;
        std::vector<std::string> Taps;
        Outcome Expected;
    } cases[] = {{{int(Empty)}, {"EmptyRoomScreen/Ok"}, {map, 20, 0, false}},
                 {{int(Chest)}, {"ChestScreen/Quiet"}, {map, 20, 0, false}},
                 {{int(Chest), int(Damage)}, {"ChestScreen/Main", "DamageScreen/Ok"}, {map, 12, 0, false}},
                 {{int(Chest), int(ChestReward)}, {"ChestScreen/Main", "ChestRewardScreen/Ok"}, {map, 20, 0, true}},
                 {{int(Altar)}, {"AltarScreen/Quiet"}, {map, 20, 0, false}},
                 {{int(Altar), int(Heal)}, {"AltarScreen/Main", "HealScreen/Ok"}, {map, 40, 0, false}},
                 {{int(Altar), int(Buff)}, {"AltarScreen/Main", "DungeonBuffScreen/Ok"}, {map, 20, 5, false}},
                 {{int(Altar), int(Debuff)}, {"AltarScreen/Main", "DungeonDebuffScreen/Ok"}, {map, 20, -3, false}},
                 {{int(Altar), int(Fight)}, {"AltarScreen/Main", "FightScreen/Ok"}, {"a fight", 20, 0, false}}};
    // The last tap names the case that failed, so each case needs at least one. In the third, for
    // example, the chest is opened and does damage, and health falls from 20 to 12.
    for (const auto& [draws, taps, expected] : cases)
        EXPECT_EQ(Enter(battle::DungeonLevelType::Peaceful, draws, taps), expected) << taps.back();
}

TEST_F(RunRooms, that_are_a_surprise_announce_their_fights) {
    using enum battle::DungeonLevelType;
    // Random is here the kind of room, not the generator. Its first draw decides: 0 is a fight, 1
    // a hard one and 2 a peaceful room, which then draws its own event, as the third check shows.
    EXPECT_EQ(Enter(Random, {0}, {"FightScreen/Ok"}), Outcome("a fight", 20, 0, false));
    EXPECT_EQ(Enter(Random, {1}, {"FightScreen/Ok"}), Outcome("a hard fight", 20, 0, false));
    EXPECT_EQ(Enter(Random, {2, 0}, {"EmptyRoomScreen/Ok"}), Outcome("the map", 20, 0, false));
    // A room that is openly hard needs no draw and no screen before its fight, so both lists are
    // empty.
    EXPECT_EQ(Enter(Hard, {}, {}), Outcome("a hard fight", 20, 0, false));
}

}   // namespace
