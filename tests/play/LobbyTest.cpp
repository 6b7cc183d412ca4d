// Coming home from the dungeons, again and again, and being called away in between.
#include <malloc.h>

#include "engine/save/SaveProvider.h"
#include "meta/DebugService.h"
#include "meta/cards/Collection.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/player/State.h"
#include "meta/run/Run.h"
#include "meta/save/MetaSaveStorage.h"
#include "meta/worlds/Worlds.h"
#include "platform/audio/Audio.h"
#include "play/Beginner.h"
#include "play/Veteran.h"
#include "rules/CardType.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/map/Health.h"
#include "rules/records/Choices.h"

TEST(Lobby, teaches_the_deck_once_wherever_the_program_was_closed) {
    Beginner player;
    player.SkipFights();
    ASSERT_TRUE(player.GoOnUntil([&] { return player.Sees("MetaNavigationScreen/Marker"); })) << player.Last;
    // Read before the lesson spends anything, so the last check can tell one upgrade from two:
    // paying twice would leave coins - 2 * Price.
    const int coins = player.Service<meta::ICurrencyService>().Soft().Value();

    // After an update, too, whose news have led him into the shop.
    auto& update = player.Service<engine::SaveProvider<meta::UpdateState>>();
    update.State.WasUpdate = true;
    // The next program knows only what is in storage, so the changed state has to be saved before
    // Close.
    update.Save();
    player.Close();
    player.Open();
    player.SkipFights();
    player.Tap("UpdatePopupScreen/Answers/Quiet");
    player.Wait(1);   // he reads what he is told

    // With the tab open, with nine cards in the deck, with the new one among them, with a card upgraded.
    for (const char* moment : {"MetaNavigationScreen/Deck", "CardDeckScreen/Slot", "CardDeckScreen/Card",
                               "CardDeckInfoPopupScreen/Upgrade"}) {
        // Only the beginning of Last is compared, so a longer name that starts with
        // "CardDeckScreen/Slot" counts as well.
        ASSERT_TRUE(player.GoOnUntil([&] { return player.Last.starts_with(moment); })) << moment;
        player.Close();
        player.Open();
        player.SkipFights();
    }
    ASSERT_TRUE(player.ComesHome()) << "after " << player.Last;
    // Services are fetched anew here, because those of the earlier programs went with Close.
    const auto& lessons = player.Service<meta::ITutorialService>();
    EXPECT_TRUE(lessons.IsSet(meta::TutorialFlag::DeckTutorialPassed));
    EXPECT_TRUE(lessons.IsSet(meta::TutorialFlag::FinishMessageShown));
    EXPECT_EQ(player.Service<meta::IDeckMetaService>().CurrentDeck().Cards.size(), 10u);
    const auto upgrade = player.Service<meta::ICardsService>().GetUpgradeInfo(battle::CardType::BasicAttack, 0, 1);
    EXPECT_EQ(player.Service<meta::ICurrencyService>().Soft().Value(), coins - upgrade.Price);
}

TEST(Lobby, has_what_a_run_was_worth_once_wherever_the_program_was_closed) {
    // Plays one run to the lobby and gives back the coins and cards he then has, closing and
    // opening the program as soon as each of the named screens is seen. With an empty list nothing
    // interrupts him, which gives the measure for the other call.
    const auto coinsAndCards = [](const std::vector<const char*>& moments) {
        Beginner player;
        player.SkipFights();
        // EXPECT and not ASSERT, since a failing ASSERT returns without a value and this lambda
        // has to return one.
        EXPECT_TRUE(player.GoOnUntil([&] { return player.Last == "DungeonInfoScreen/Enter"; }));
        for (const char* screen : moments) {
            EXPECT_TRUE(player.GoOnUntil([&] { return player.Sees(screen); })) << screen;
            player.Close();
            player.Open();
            player.SkipFights();
        }
        EXPECT_TRUE(player.GoOnUntil([&] { return player.Sees("MetaNavigationScreen/Marker"); })) << player.Last;
        int cards = 0;
        // The added one makes a card count even when its CurrentCount is 0: three cards with
        // counts 0, 2 and 1 give 6. A reward given twice therefore shows, be it a new card or
        // another copy.
        for (const auto& card : player.Service<meta::IPlayerCardsService>().AvailableCards())
            cards += card->CurrentCount() + 1;
        return std::pair(player.Service<meta::ICurrencyService>().Soft().Value(), cards);
    };
    EXPECT_EQ(coinsAndCards({"ChoicePopupScreen", "DungeonResultScreen", "RewardScreen", "WorldScreen"}),
              coinsAndCards({}));
}

TEST(Lobby, is_seen_before_the_gift_of_the_day_covers_it) {
    Veteran player([](engine::Host&, meta::MetaState&) {});
    player.GoOnTo("WorldScreen/Play");
    // The program is closed only after the clock has moved, so the one opened next begins on the
    // following day.
    player.Clock().Advance(base::TimeSpan::FromDays(1));
    player.Close();
    player.Open();
    ASSERT_TRUE(player.WaitFor([&] { return player.Sees("DailyRewardScreen"); }, 20));
    EXPECT_FALSE(player.Sees("LoadingScreen"));
    EXPECT_FALSE(player.Sees("FadeScreen"));
}

TEST(Lobby, advises_another_deck_once_to_who_has_lost_two_runs_in_a_row) {
    Veteran player([](engine::Host&, meta::MetaState& state) { state.EnergyState.Energy = 100; });
    bool isAdvised = false;
    // The popup may come and go while GoOnTo is still on its way, so it is looked for after each
    // frame and remembered.
    player.AfterFrame = [&] { isAdvised = isAdvised || player.Sees("ChangeDeckPopup"); };
    std::vector<bool> advised;
    // The row is lost, given up, lost, lost, lost. Giving up does not count as a loss and breaks
    // the row, so the third run brings no advice; the fourth is the second loss in a row and does.
    // The fifth is a loss too, but the advice has been given.
    for (const bool givesUp : {false, true, false, false, false}) {
        player.GoOnTo("WorldScreen/Play");
        player.Tap("WorldScreen/Play");
        player.Tap("DungeonInfoScreen/Enter");
        ASSERT_TRUE(player.WaitFor([&] { return player.CanAct(); }, 60));
        if (givesUp) {
            for (const char* button : {"Pause", "PauseScreen/Exit", "ConfirmationScreen/Yes"}) player.Tap(button);
        } else {
            player.Hero().Kill({});
        }
        // Cleared between the end of the fight and the way home, so that advice from an earlier
        // round of the loop is not counted again.
        isAdvised = false;
        player.GoOnTo("WorldScreen/Play");
        player.Wait(1);
        advised.push_back(isAdvised);
    }
    EXPECT_THAT(advised, testing::ElementsAre(false, false, false, true, false));
}

/// Whoever is in a hurry taps in the very frame in which the dark has gone.
TEST(Lobby, a_first_tap_at_the_map_leaves_the_bar_above_alive) {
    Veteran player([](engine::Host&, meta::MetaState&) {});
    player.AfterFrame = [&] {
        if (player.Sees("DungeonInfoScreen") || !player.CanTouch("WorldScreen/Play")) return;
        // Down and Up are used directly because Tap runs frames, and each frame would call this
        // hook again from within itself.
        player.Down(player.Where("WorldScreen/Play"));
        player.Up(player.Where("WorldScreen/Play"));
    };
    player.GoOnTo("DungeonInfoScreen/Close");
    // The hook has to go before the screen is closed, or it would tap the map again as soon as
    // that can be touched.
    player.AfterFrame = {};
    player.Tap("DungeonInfoScreen/Close");
    player.Wait(1);
    EXPECT_TRUE(player.CanTouch("PlayerStatsScreen/Settings"));
}

TEST(Run, that_was_interrupted_is_over_when_he_would_rather_not_go_on) {
    Veteran player([](engine::Host&, meta::MetaState&) {});
    player.GoOnTo("WorldScreen/Play");
    player.Tap("WorldScreen/Play");
    player.Tap("DungeonInfoScreen/Enter");
    ASSERT_TRUE(player.WaitFor([&] { return player.CanAct(); }, 60));
    // Closed in the middle of the fight, so the next program finds an unfinished run and asks
    // about it.
    player.Close();
    player.Open();
    player.Tap("ResumeScreen/Quiet");
    player.GoOnTo("WorldScreen/Play");
    EXPECT_FALSE(player.Service<meta::IDungeonProgressService>().HasUnCompletedBattle());
}

/// He has fallen together with a foe whose death heals him.
TEST(Run, a_fallen_hero_stays_so_until_he_is_paid_for_although_the_program_ends) {
    Veteran player([](engine::Host&, meta::MetaState&) {});
    player.GoOnTo("WorldScreen/Play");
    player.Tap("WorldScreen/Play");
    player.Tap("DungeonInfoScreen/Enter");
    ASSERT_TRUE(player.WaitFor([&] { return player.CanAct(); }, 60));
    // No frame passes between the death and the healing, so the healing reaches a hero who is
    // already dead but not yet paid for.
    player.Hero().Kill({});
    player.Hero().HealthService().Heal(3);
    ASSERT_TRUE(player.WaitFor([&] { return player.Sees("ResurrectionScreen/No"); }, 20));
    player.Wait(1);   // for the disk
    // Kill and not Close: whatever an orderly end would still write is thrown away, so the health
    // must have reached the disk before.
    player.Kill();
    player.Open();
    const auto& run = player.Service<meta::MetaSaveStorage>().Data().UniverseState.CurrentInProgress;
    // An ASSERT, as the next line dereferences the run.
    ASSERT_TRUE(run);
    EXPECT_EQ(run->CurrentHealth, 0);
}

TEST(Run, what_the_last_kill_heals_is_kept_although_the_program_ends_during_the_ending) {
    Veteran player([](engine::Host&, meta::MetaState&) {});
    player.GoOnTo("WorldScreen/Play");
    player.Tap("WorldScreen/Play");
    player.Tap("DungeonInfoScreen/Enter");
    ASSERT_TRUE(player.WaitFor([&] { return player.CanAct(); }, 60));
    Forget(player.Hero().TryAddStatus(base::New<battle::DecompositionStatus>(0.0f, 10.0f), {}), "a skill");
    // The wound leaves room for healing; at full health the rise awaited below could not be seen.
    player.Hero().HealthService().InflictDamage(30);
    Forget(player.Battle().Get<battle::EnemyLifecycleController>().KillAll({}, true), "the last blow");
    // Taken after the last blow but before another frame, so any rise from here on comes from
    // healing that follows the kill.
    const int hurt = player.Hero().CurrentHp();
    ASSERT_TRUE(player.WaitFor([&] { return player.Hero().CurrentHp() > hurt; }, 20));
    // Were the ending already over, the check below would no longer be about a program that stops
    // during it.
    ASSERT_TRUE(player.Fight()->IsEnding());
    const int healed = player.Hero().CurrentHp();
    // Exactly one frame: the healed value has to be saved by then.
    player.Wait(Player::kFrameSeconds);
    player.Kill();
    player.Open();
    EXPECT_EQ(player.Service<meta::MetaSaveStorage>().Data().UniverseState.CurrentInProgress->CurrentHealth, healed);
}

TEST(Run, through_the_kings_dungeon_tells_what_he_does_there) {
    Veteran player(
        [](engine::Host&, meta::MetaState& state) {
            state.UniverseState.GetOrCreate("World1").DungeonStates.pop_back();   // the king's
            state.TutorialState.DebuffMessageShown = false;
        },
        1, {540, 1170});
    player.GoOnTo("WorldScreen/Play");
    player.Tap("WorldScreen/Play");
    player.Tap("DungeonInfoScreen/Enter");
    player.Tap("TutorialMessageScreen/Tap", 60);
    // The notice must come by itself first, before he may act; later the Info button has to bring
    // it back.
    ASSERT_TRUE(player.WaitFor([&] { return player.Sees("NotificationScreen/DeadLordAura"); }, 20));
    player.Wait(0.5f);
    player.Keep("kings-aura");
    ASSERT_TRUE(player.WaitFor([&] { return player.CanAct(); }, 60));
    player.Tap("BattleScreen/Info");
    EXPECT_TRUE(player.WaitFor([&] { return player.Sees("NotificationScreen/DeadLordAura"); }, 5));
}

// Being weak, the symbol has a null address when no sanitizer is linked in, and UsedBytes tests
// for that before calling it.
extern "C" std::size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));   // where there is one

namespace {

// Counts the bytes in live allocations, not what the process holds from the system. With a
// sanitizer its own count is asked, since it replaces the allocator that mallinfo2 reports on.
std::size_t UsedBytes() {
    return __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : mallinfo2().uordblks;
}

}   // namespace

TEST(Lobby, is_the_same_after_twenty_runs) {
    Beginner player(1, {180, 390});
    player.SkipFights();
    for (const char* dungeon : {"TutorialDungeon0", "Dungeon0.1"}) {
        ASSERT_TRUE(
            player.GoOnUntil([&] { return player.Service<meta::IUniverseService>().IsDungeonPassed(dungeon); }));
    }
    ASSERT_TRUE(player.ComesHome());
    player.LetsHeroFight = true;

    const auto& flows = player.Program().Host().Module().Precedents();
    auto& audio = player.Program().Host().Services->Get<platform::Audio>();
    std::size_t screens = 0, routines = 0, objects = 0,
                bytes = 0;   // after the second run, when all has been used once
    for (int run = 1; run <= 20; ++run) {
        SCOPED_TRACE(run);
        // Runs 1 and 15 are fought at normal speed. The first lets whatever only such a fight
        // loads be there before the measure is taken at run 2; the fifteenth checks that another
        // one leaves nothing behind.
        player.Service<meta::DebugService>().Values.FastBattle = run != 1 && run != 15;
        player.Service<meta::IEnergyService>().AddEnergy(5);
        player.Tap("WorldScreen/Plate1");
        player.Tap("DungeonInfoScreen/Enter");
        player.Wait(2);
        ASSERT_TRUE(player.ComesHome(120)) << "after " << player.Last;
        EXPECT_EQ(audio.CountPlaying("event:/Music/lobby_music"), 1);
        if (run == 2) {
            screens = flows.size(), routines = base::Routine::AliveCount(), objects = base::Object::AliveCount();
            bytes = UsedBytes();
        }
        if (run <= 2) continue;
        // Compared with run 2 and not with the run before, so small leaks add up: three objects
        // left by each run make 51 at run 19, which breaks the limit of 50 below.
        EXPECT_EQ(flows.size(), screens);
        EXPECT_EQ(base::Routine::AliveCount(), routines);
        EXPECT_LT(base::Object::AliveCount(), objects + 50);
        // 20 << 20 is 20971520 bytes, or 20 MiB of room.
        EXPECT_LT(UsedBytes(), bytes + (20 << 20));   // pictures come and go
    }
}
