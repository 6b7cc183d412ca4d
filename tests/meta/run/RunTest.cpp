/*
 * Plays runs through DungeonProgressService by way of SomeRun and checks what is open, what is
 * saved and what is paid. A typical test enters a dungeon, finishes rooms by their number and
 * looks at the run; several then call Restart, so that the run survives only as far as it was
 * written. A reference to a run belongs to the service of that moment and has to be fetched again
 * after a Restart. The last tests turn to resurrection prices and to the reward services, with
 * chance replaced by fixed draws.
 */
#include "meta/endless/EndlessBattle.h"
#include "meta/run/SomeRun.h"
#include "rules/CardType.h"
#include "rules/enemies/EnemyModel.h"
#include "rules/records/ActionPoints.h"
#include "rules/records/Choices.h"
#include "rules/records/Units.h"

using namespace meta;
using testing::ElementsAre;

namespace {

// Keeps the order of Levels, which lets ElementsAre compare without sorting.
std::vector<int> Available(const IDungeonInProgressModel& run) {
    std::vector<int> rooms;
    for (const auto& level : run.Levels()) {
        if (level->Available()) rooms.push_back(level->Id());
    }
    return rooms;
}

}   // namespace

TEST(Run, leads_from_the_room_where_the_hero_stands_to_the_next_ones) {
    SomeRun game;
    auto& run = game.Enter("Dungeon0.4");   // 0, 1 or 2, 3, 4 or 5, 6
    EXPECT_THAT(Available(run), ElementsAre(0));
    EXPECT_TRUE(run.GetLevel(6)->Open()) << "the boss is always shown";
    EXPECT_FALSE(run.GetLevel(1)->Open());

    game.Finish(0);
    EXPECT_THAT(Available(run), ElementsAre(1, 2));
    game.Finish(2);
    EXPECT_THAT(Available(run), ElementsAre(3));
    EXPECT_TRUE(run.GetLevel(1)->Open()) << "left behind, but still shown";
    // Floors count from zero: room 0 is on floor 0, rooms 1 and 2 are on floor 1, so room 3 is on
    // floor 2.
    EXPECT_EQ(run.GetNextFloor(), 2);

    // A defeat kills the hero but leaves room 3 available, so the loop below can play it again and
    // win.
    game.Finish(3, {.Win = false});
    EXPECT_THAT(Available(run), ElementsAre(3));
    EXPECT_TRUE(run.IsHeroDead());
    for (const int room : {3, 4, 6}) game.Finish(room);
    EXPECT_FALSE(run.GetNextFloor());
    EXPECT_TRUE(Available(run).empty());
}

TEST(Run, goes_on_after_a_restart_as_if_nothing_had_happened) {
    SomeRun game;
    game.Enter("Dungeon0.2");
    EXPECT_TRUE(game.Progress->PausedInBattle()) << "the first room is entered at once";
    game.Finish(0, {.Win = true, .CurrentHp = 21, .LevelRewards = {.BattleReward = {.Soft = 9}}});
    // The gift and the choice both follow room 0. The gift stays with the run, while the choice
    // holds just until another room is played, which is why ChoiceTaken is false further down.
    game.Progress->AddStatus(New<AltarApBuffStatus>(2, 5));
    game.Progress->OnChoiceTaken();
    game.Progress->OnStartLevel(*game.Progress->CurrentDungeon()->GetLevel(1));
    game.Progress->ApplyChestReward({.Soft = 5, .Hard = 2});
    game.Progress->LevelPassWithoutBattle(*game.Progress->CurrentDungeon()->GetLevel(1));

    const std::string before = WriteJson(game.Player, 2);
    game.Restart();
    EXPECT_EQ(WriteJson(game.Player, 2), before);
    const auto& run = *game.Progress->CurrentDungeon();
    EXPECT_FALSE(game.Progress->PausedInBattle());
    EXPECT_EQ(run.Health().Value().CurrentPoints, 21);
    // The 9 coins of room 0 and the 5 of the chest make 14.
    EXPECT_EQ(run.Rewards().Value().Soft(), 14);
    EXPECT_EQ(run.Rewards().Value().Hard(), 2);
    EXPECT_THAT(Available(run), ElementsAre(3));
    EXPECT_EQ(run.Statuses().size(), 1u);
    EXPECT_FALSE(run.ChoiceTaken()) << "that one followed another room";

    game.Progress->OnStartLevel(*run.GetLevel(3));
    game.Restart();
    EXPECT_TRUE(game.Progress->PausedInBattle());
    EXPECT_EQ(game.Progress->LastStartedLevelId(), 3);
    EXPECT_FALSE(game.Progress->UnseenVictory());

    // BattleWon only records the victory; its 7 coins are added when Finish applies the result,
    // bringing 14 to 21. A restart between the two must therefore hand the result back through
    // UnseenVictory.
    game.Progress->BattleWon({.Win = true, .CurrentHp = 4, .LevelRewards = {.BattleReward = {.Soft = 7}}});
    game.Restart();
    const auto victory = game.Progress->UnseenVictory();
    ASSERT_TRUE(victory);
    EXPECT_EQ(victory->CurrentHp, 4);
    game.Finish(3, *victory);
    EXPECT_EQ(game.Progress->CurrentDungeon()->Rewards().Value().Soft(), 21);
    EXPECT_FALSE(game.Progress->UnseenVictory());
}

TEST(Run, begins_with_what_the_hero_adds_to_the_health_of_his_level) {
    SomeRun game;
    game.Level.Hp = 41;
    game.Hero.Statuses = {New<ChangeStartHpStatus>(0, 25.f)};
    // 41 raised by 25 percent is 51.25, and 52 shows that the fraction is rounded up. The second
    // entry starts from 41 again instead of adding to 52.
    EXPECT_EQ(game.Enter("Dungeon0.2").Health().Value().MaximumPoints, 52);
    EXPECT_EQ(game.Enter("Dungeon0.2").Health().Value().CurrentPoints, 52);
}

TEST(Run, is_written_with_each_step) {
    SomeRun game;
    auto& progress = *game.Progress;
    // Looked up at each use, as there is no first room until the first step has entered the
    // dungeon.
    const auto room = [&]() -> IDungeonLevelModel& { return *progress.FirstLevel(); };
    // The order matters, since the steps share one run: the way in comes first because the others
    // need a dungeon, and the end comes last because it closes it.
    const std::pair<const char*, std::function<void()>> steps[] = {
        {"the way in", [&] { game.Enter("Dungeon0.2"); }},
        {"a room", [&] { progress.OnStartLevel(room()); }},
        {"a turn", [&] { progress.OnTurnEnd(); }},
        {"a wound", [&] { progress.DealDamage(3); }},
        {"the last blow", [&] { progress.BattleWon({.Win = true, .CurrentHp = 9}); }},
        {"a victory", [&] { progress.ApplyLevelResult(room(), {.Win = true, .CurrentHp = 9}); }},
        {"a peaceful room", [&] { progress.LevelPassWithoutBattle(room()); }},
        {"a chest", [&] { progress.ApplyChestReward({.Soft = 1}); }},
        {"a gift", [&] { progress.AddStatus(New<AltarApBuffStatus>(2, 5)); }},
        {"a choice", [&] { progress.OnChoiceTaken(); }},
        {"the reward", [&] { progress.OnPreShowReward({}, {}); }},
        {"the end", [&] { progress.DungeonLeave(*progress.CurrentDungeon(), false); }}};
    for (const auto& [step, take] : steps) {
        // Writes whatever is still pending from the step before, so that the count below belongs
        // to this step alone.
        game.Pending.WriteNow();
        const int before = game.Storage.Count;
        take();
        game.Pending.WriteNow();
        EXPECT_EQ(game.Storage.Count, before + 1) << step;
    }
}

TEST(Run, of_the_test_mode_is_played_and_not_saved) {
    SomeRun game;
    game.Switches.TestModeEnable();
    const auto& run = game.Enter("Dungeon0.2");
    game.Finish(0, {.Win = true, .CurrentHp = 21});
    EXPECT_EQ(run.Health().Value().CurrentPoints, 21);
    EXPECT_THAT(Available(run), Not(testing::IsEmpty()));
    EXPECT_FALSE(game.Progress->HasUnCompletedBattle());
    game.Restart();
    EXPECT_FALSE(game.Progress->CurrentDungeon());
}

/// An update may have taken a dungeon or a room out of the game.
TEST(Run, that_no_longer_exists_is_given_up_and_pays_what_it_had_earned) {
    // Each case breaks one thing in the saved state that has to match the game's content when the
    // run is taken up again.
    const std::pair<const char*, void (*)(DungeonInProgressState&)> cases[] = {
        {"dungeon", [](auto& run) { run.Id = "Dungeon9.9"; }},
        {"structure", [](auto& run) { run.StructureId = "Maze"; }},
        {"other rooms", [](auto& run) { run.LevelStates.pop_back(); }},
        {"room", [](auto& run) { run.LastStartedLevelId = 77; }}};
    for (const auto& [what, spoil] : cases) {
        SCOPED_TRACE(what);
        SomeRun game;
        game.Enter("Dungeon0.2");
        game.Finish(0, {.Win = true, .CurrentHp = 21, .LevelRewards = {.BattleReward = {.Soft = 9, .Hard = 1}}});
        // Has to come before Restart, which writes Player out and reads it back. The purse
        // outlives the restart, so what the lost run pays can be read there afterwards.
        spoil(*game.Player.CurrentInProgress);
        game.Restart();
        EXPECT_FALSE(game.Progress->HasUnCompletedBattle());
        EXPECT_FALSE(game.Progress->CurrentDungeon());
        EXPECT_EQ(game.Purse.Soft().Value(), 9);
        EXPECT_EQ(game.Purse.Hard().Value(), 1);
        game.Enter("Dungeon0.2");   // and a new one can begin
    }
}

TEST(Run, goes_on_without_a_gift_whose_card_an_update_took_away) {
    constexpr auto kGone = static_cast<CardType>(13);
    SomeRun game;
    game.Enter("Dungeon0.2");
    // Two of the three gifts name the lost card, one as a card and one as an upgrade; just the
    // upgrade for Kick may remain.
    game.Player.CurrentInProgress->Statuses = {New<RandomCardStatus>(CardKey{kGone, 1}),
                                               New<RandomUpgradeStatus>(1, kGone),
                                               New<RandomUpgradeStatus>(1, CardType::Kick)};
    game.Restart();
    EXPECT_EQ(game.Progress->CurrentDungeon()->Statuses().size(), 1u);
}

TEST(Run, forgets_the_reward_of_an_end_that_was_not_seen_through) {
    SomeRun game;
    auto& run = game.Enter("Dungeon0.2");
    game.Finish(0);
    game.Progress->OnPreShowReward({{CardType::Kick, 1}}, run.Rewards().Value());
    game.Restart();
    auto& again = *game.Progress->CurrentDungeon();
    EXPECT_TRUE(again.CardRewards()) << "the same cards are shown again";
    // Starting another room means that the hero went on, so the kept cards are dropped.
    game.Progress->OnStartLevel(*again.GetLevel(1));
    EXPECT_FALSE(again.CardRewards());
}

TEST(Run, opens_the_way_and_begins_offers_only_when_it_was_won) {
    SomeRun game;
    const auto& dungeon = *game.Universe->GetDungeon("Dungeon0.2");
    game.Progress->DungeonLeave(game.Enter("Dungeon0.2"), false);
    EXPECT_FALSE(dungeon.Passed());
    EXPECT_EQ(game.Offers.Passed, "");
    game.Progress->DungeonLeave(game.Enter("Dungeon0.2"), true);
    EXPECT_TRUE(dungeon.Passed());
    EXPECT_EQ(game.Offers.Passed, "Dungeon0.2");
}

TEST(Run, that_ends_a_world_shows_the_next_one_on_the_map) {
    SomeRun game;
    IWorldModel& world = game.Universe->GetDungeon("Dungeon0.1")->World();
    for (const auto& dungeon : world.Dungeons()) {
        game.Enter(dungeon->Def().Id);
        game.Finish(0);
        EXPECT_EQ(game.Universe->Selected, &world);
        // Finish goes straight from the first room to the last, whatever lies between. Only the
        // last dungeon of the world moves the selection to Next; after the others it stays.
        game.Finish(game.Progress->LastLevel()->Id());
        EXPECT_EQ(game.Universe->Selected, dungeon == world.Dungeons().back() ? world.Next() : &world);
    }
}

TEST(Run, has_as_many_special_rooms_as_its_dungeon_says) {
    SomeRun game;
    for (int i = 0; i < 20; ++i) {
        const auto& run = game.Enter("Dungeon1.1");
        std::map<DungeonLevelType, int> rooms;
        // A type that doesn't turn up is read from the map as 0 below and fails its check.
        for (const auto& level : run.Levels()) ++rooms[level->LevelType()];
        EXPECT_EQ(game.Progress->FirstLevel()->LevelType(), DungeonLevelType::Default);
        EXPECT_EQ(game.Progress->LastLevel()->LevelType(), DungeonLevelType::Boss);
        EXPECT_EQ(rooms[DungeonLevelType::Peaceful], 1);
        EXPECT_EQ(rooms[DungeonLevelType::Random], 1);
    }
}

TEST(Run, tells_of_each_room) {
    SomeRun game;
    game.Enter("Dungeon0.1");
    for (const auto card : {CardType::Kick, CardType::Stun}) game.Progress->OnUseAbility(card);
    for (const int health : {25, 28}) game.Progress->BattleWon({.Win = true, .CurrentHp = health});
    game.Finish(0);
    // ElementsAre fixes the number and the order of the parameters as well. Hp is the 40 the hero
    // came in with, not the 25 or 28 of the victories or the 30 of Finish. Kick and Stun were used
    // once each, and the tie is expected to go to Stun.
    EXPECT_THAT(
        game.Analytics.Events.back().Parameters,
        ElementsAre(platform::AnalyticsParameter{"Hp", 40}, platform::AnalyticsParameter{"PopularAbility", "Stun"},
                    platform::AnalyticsParameter{"UsedAbilities", "{\n\"Kick\":1,\n\"Stun\":1,\n}\n"},
                    platform::AnalyticsParameter{"Moves", 0}, platform::AnalyticsParameter{"Discards", 0},
                    platform::AnalyticsParameter{"TreasureChest", 0},
                    platform::AnalyticsParameter{"LevelType", "Default"}, platform::AnalyticsParameter{"RoomNumber", 0},
                    platform::AnalyticsParameter{"DungeonId", "Dungeon0.1"}));
}

TEST(Resurrection, costs_twice_as_much_each_time_until_the_run_ends) {
    SomeRun game;
    auto& run = game.Enter("Dungeon0.2");
    const int first = game.Resurrection.CurrentResurrectionCost();
    game.Resurrection.OnResurrectionByHard();
    game.Resurrection.OnResurrectionByAd();
    // Two resurrections double the price twice, whichever way they were paid: first * 2 * 2.
    EXPECT_EQ(game.Resurrection.CurrentResurrectionCost(), 4 * first);
    // Sixty doublings would overflow an int, so the price has to stop growing somewhere and still
    // stay above 4 * first.
    game.Resurrections.ResurrectionCount = 60;
    EXPECT_GT(game.Resurrection.CurrentResurrectionCost(), 4 * first);
    game.Progress->DungeonLeave(run, false);
    EXPECT_EQ(game.Resurrection.CurrentResurrectionCost(), first);
    EXPECT_FALSE(game.Resurrection.Resurrected());
}

TEST(Foes, leave_coins_for_each_of_their_levels_in_dungeons_and_in_the_tower) {
    struct Luck final : Random {
        int Below(int) override { return 0; }
        float Unit() override { return Value; }
        float Value = 0.5f;
    } luck;
    const SomeConstants constants{{"SoftForEnemy", "10"},         {"SoftForLevelEnemy", "4"},
                                  {"SoftDispersion", "50"},       {"SoftDropChance", "100"},
                                  {"RatingSoftForEnemy", "100"},  {"RatingSoftForEnemyLevel", "40"},
                                  {"RatingSoftDispersion", "50"}, {"RatingSoftDropChance", "100"}};
    SomeRun game;
    RewardService rewards(constants.All, luck);
    BattleRewardService dungeon(*game.Enter("Dungeon0.2").GetLevel(0), rewards);
    EndlessLevelRewardService tower(constants.All, luck);
    const std::pair<ILevelRewardService&, int> cases[] = {{dungeon, 1}, {tower, 10}};
    for (const auto& [battle, worth] : cases) {
        SCOPED_TRACE(worth);
        const auto kill = [&, &battle = battle](int level, float value, EnemyType type = EnemyType::SkeletonWarrior) {
            luck.Value = value;
            return battle.AddReward(EnemyModel({.Type = type}, {}, level, {}, {}, {})).Soft();
        };
        // At level 3 a foe is worth 10 + 2 * 4 = 18. A spread of 50 takes that from 9 at a draw of
        // 0 to 27 at a draw of 1, and 0.5 leaves it as it is. The tower's base and level constants
        // are ten times larger, hence worth.
        EXPECT_EQ(kill(1, 0.5f), 10 * worth);
        EXPECT_EQ(kill(3, 0.5f), 18 * worth);
        EXPECT_EQ(kill(3, 0), 9 * worth);
        EXPECT_EQ(kill(3, 1), 27 * worth);
        EXPECT_EQ(kill(3, 1, EnemyType::Barrel), 0);
        // Each service adds up its five kills: 10 + 18 + 9 + 27 + 0 = 64.
        EXPECT_EQ(battle.Reward().Soft(), 64 * worth);
    }
}

TEST(Chest, holds_one_kind_of_thing) {
    struct Draw final : Random {
        int Below(int) override { return Value; }
        float Unit() override { return 0.5f; }   // no spread
        int Value = 0;
    } draw;
    SomeRun game;
    RewardService rewards(game.Constants, draw);
    const RoomRewardTerms room{.EnemyLevel = 4, .HardToSoft = 4, .ChestCardDrop = 2};
    const int soft = static_cast<int>(rewards.GetSoftForEnemy(4));
    const int coins = static_cast<int>(game.Constants.Values().ChestSoftChance),
              gems = static_cast<int>(game.Constants.Values().ChestHardChance);
    // The draw is compared with running sums: at the coin chance itself it still gives coins, one
    // above it gems, and one above both chances together cards.
    for (const auto& [value, expected] : {std::pair{coins, Reward{.Soft = soft}},
                                          {coins + 1, Reward{.Hard = soft / 2}},
                                          {coins + gems + 1, Reward{.Cards = 2}}}) {
        draw.Value = value;
        // Comparing whole rewards as JSON also shows that the chest holds nothing of the other
        // kinds.
        EXPECT_EQ(WriteJson(rewards.GetChestReward(room), -1), WriteJson(expected, -1)) << value;
    }
}
