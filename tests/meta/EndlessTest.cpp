/*
 * Takes endless battles from their entry to their reward without playing them, and checks the
 * rating, the league rewards, the special cards and the leaderboard. A test opens a battle through
 * the progress service, reports its turns and cards there, and hands the result to the dungeon
 * service, which changes the player and the log. The cloud belongs to the fixture and not to the
 * game. A test can therefore drop the game and begin another one, which finds the save and the
 * cloud as they were left. Frames and the clock move only when a test moves them.
 */
#include "SavedGame.h"
#include "meta/cards/Collection.h"
#include "meta/endless/EndlessBattle.h"
#include "meta/endless/EndlessDungeonService.h"
#include "meta/endless/Leaderboard.h"
#include "meta/endless/UncompletedEndlessBattleHandler.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/LevelGenerators.h"
#include "meta/shop/Offers.h"
#include "rules/CardType.h"

using namespace meta;

namespace {

// Content and Cloud are declared before Game, so they exist before it is built and are destroyed
// after it; the game borrows the cloud and must not outlive it.
struct Endless : testing::Test {
    Endless() { Begin(); }
    // Builds a game and lends it the cloud before a service is fetched. To play a restart, a test
    // resets Game first and then calls this; references to services of the old game are dead from
    // then on.
    void Begin() {
        Game.emplace(Content);
        Game->Services->Borrow<scripted::DocumentStore, platform::IDocumentStore>(Cloud);
    }
    IEndlessBattleBoosterService& Boosters() { return Game->Get<IEndlessBattleBoosterService>(); }
    // Writes straight into the cloud, past the service. The rating goes in as a 64-bit number, the
    // type in which it is read back further down.
    void AddToList(std::string id, std::string nickname, int rating) {
        Cloud.Collections["prod-leaderboard"].push_back(
            {id, {{"Nickname", std::move(nickname)}, {"Rating", std::int64_t{rating}}}});
    }
    IUserService& User() { return Game->Get<IUserService>(); }

    const TestContent Content{{"MaxNumberOfTurns", "15"},
                              {"RatingRewardConstant", "20"},
                              {"NumberOfWins", "3"},
                              {"RatingBoosterCooldown", "8"},
                              {"RatingPriceToResetCooldown", "40"}};
    scripted::DocumentStore Cloud;   // survives the program
    std::optional<SavedGame> Game;
};

}   // namespace

TEST_F(Endless, victories_lead_to_a_reward_and_then_to_a_pause_that_gems_end) {
    auto& boosters = Boosters();
    boosters.ProcessLevelResult(LevelResult::Lose);
    EXPECT_TRUE(boosters.OpenCurrentBooster().empty());
    boosters.ProcessLevelResult(LevelResult::Win);   // the first reward needs only one
    // The reward was earned at the old rating. It keeps the league of that victory even though the
    // rating rises before it is opened.
    User().AddRating(150);                           // too late for the higher league
    EXPECT_EQ(boosters.CurrentBooster().Def.Id, "League1");
    const int coins = Game->Get<ICurrencyService>().Soft().Value();
    EXPECT_FALSE(boosters.OpenCurrentBooster().empty());
    EXPECT_EQ(Game->Get<ICurrencyService>().Soft().Value(), coins + boosters.Models().front().Def.Soft);
    // Opening hands the reward out once; the second call finds nothing.
    EXPECT_TRUE(boosters.OpenCurrentBooster().empty());

    // Eight hours, in which no victory counts.
    Game->Time.Advance(TimeSpan::FromDays(-400));   // a wrong clock was set right
    // The clock now stands 400 days before the start of the pause. The price must be that of one
    // full pause, 40 gems, and not grow with the distance.
    EXPECT_EQ(boosters.PriceToReset(), 40);
    EXPECT_TRUE(boosters.IsOpenBeforeFightPopup());
    boosters.MarkOpenPopupBeforeFight();
    // Once marked as shown, the popup does not ask again in the same pause.
    EXPECT_FALSE(boosters.IsOpenBeforeFightPopup());
    boosters.ProcessLevelResult(LevelResult::Win);
    EXPECT_EQ(boosters.NumberOfWins(), 0);
    Game->Time.Advance(TimeSpan::FromHours(8) - TimeSpan::FromSeconds(1));
    // The price falls with the time left but does not reach 0 before the end: one second out of
    // eight hours still costs 1 gem.
    EXPECT_EQ(boosters.PriceToReset(), 1);
    Game->Time.Advance(TimeSpan::FromHours(30));
    EXPECT_EQ(boosters.PriceToReset(), 0);   // nothing is left to pay for, however long ago it ended

    // From now on three victories are needed, and the count stops there; the two extra ones are
    // not kept. The rating is 150 by now, so this reward belongs to the second league.
    for (int i = 0; i < 5; ++i) boosters.ProcessLevelResult(LevelResult::Win);
    EXPECT_EQ(boosters.NumberOfWins(), 3);
    EXPECT_EQ(boosters.CurrentBooster().Def.Id, "League2");
}

TEST_F(Endless, a_victory_earns_the_reward_of_the_league_in_which_it_was_fought) {
    User().AddRating(99);   // and it lifts him into the next one
    auto& progress = Game->Get<EndlessBattleProgressService>();
    const auto battle = progress.DungeonEntry(40);
    progress.BattleStart();
    EndlessBattleObserver observer(*battle, progress, Game->Get<EndlessDungeonService>(), Game->Get<ITutorialService>(),
                                   Game->Get<IPersonalOfferCalculationService>());
    // The rating rises above 100 in this very call. The victory has to be counted for the reward
    // before that, or the reward would come from the next league.
    observer.BeforeBattleFinish({.Win = true, .CurrentHp = 7}).GetResult();
    EXPECT_GT(User().Rating().Value(), 100);
    EXPECT_EQ(Boosters().CurrentBooster().Def.Id, "League1");
}

TEST_F(Endless, a_quick_victory_lifts_the_rating_most_and_none_lowers_it) {
    const EndlessConstants constants{.MaxNumberOfTurns = 20, .RatingRewardConstant = 8};
    // Takes the turns used and passes on the turns left, as the function expects them.
    const auto change = [&](int used, bool win) {
        return EndlessLevelRewardService::CalculateRating(constants, 20 - used, win);
    };
    EXPECT_EQ(change(0, true), 8);
    // The change follows the share of turns left: 5 used of 20 leave 15, and 8 * 15 / 20 = 6. A
    // defeat after as many turns costs the same 6, and a victory with the last turn brings 0.
    EXPECT_EQ(change(5, true), 6);
    EXPECT_EQ(change(5, false), -6);
    EXPECT_EQ(change(20, true), 0);
}

TEST_F(Endless, a_battle_that_was_closed_with_the_program_is_charged_once) {
    User().AddRating(50);
    auto& progress = Game->Get<EndlessBattleProgressService>();
    // Clears what the rating left to be saved. If the battle is found after the restart, its entry
    // has been written because of itself and not along with something else.
    Game->Get<engine::PendingSaves>().WriteNow();   // what comes next is written for its own sake
    progress.DungeonEntry(40);
    // The game ends while the battle is still open; no result was ever applied.
    Game.reset();
    Begin();
    Game->Get<UncompletedEndlessBattleHandler>().Handle();
    // The second call must find nothing more to charge: 50 - 20 = 30, while two charges would
    // leave 10.
    Game->Get<UncompletedEndlessBattleHandler>().Handle();
    EXPECT_EQ(User().Rating().Value(), 30);
}

TEST_F(Endless, what_a_battle_brings_is_given_before_anything_is_shown) {
    auto& progress = Game->Get<EndlessBattleProgressService>();
    const auto battle = progress.DungeonEntry(40);
    // Two uses each, so it is a tie. Kick is expected, which was the first to reach two.
    for (const auto card : {CardType::Shield, CardType::Kick, CardType::Kick, CardType::Shield})
        progress.OnUseAbility(card);
    // Turns that end before the battle starts are not counted: of the four reported, the log below
    // shows one move. The cards used before the start do count.
    for (int i = 0; i < 3; ++i) progress.OnTurnEnd();
    progress.BattleStart();
    progress.OnTurnEnd();
    EXPECT_EQ(battle->MostUsableAbility(), CardType::Kick);

    // Without the cloud the coins, the cards and the rating still have to arrive, and the event
    // still has to be logged with a place in it.
    Cloud.IsReachable = false;
    const int coins = Game->Get<ICurrencyService>().Soft().Value();
    const auto result = Game->Get<EndlessDungeonService>().ApplyResult(
        *battle, {.Win = true, .CurrentHp = 7, .LevelRewards = {.BattleReward = {.Soft = 33, .Cards = 2}}});
    EXPECT_EQ(result.Rating, 20);
    EXPECT_EQ(User().Rating().Value(), 20);
    EXPECT_EQ(Game->Get<ICurrencyService>().Soft().Value(), coins + 33);
    EXPECT_FALSE(result.Cards.empty());
    EXPECT_TRUE(result.RatingCards.empty());
    // The cards named in the result are already in the collection, so whatever shows them has
    // nothing left to hand out.
    for (const auto& card : result.Cards) EXPECT_TRUE(Game->Get<IPlayerCardsService>().HasCard(card.CardType));
    // The logged health is the 40 given at the entry, not the 7 left at the end.
    EXPECT_EQ(Game->Analytics.Events.back(), (scripted::LoggedEvent{"level_complete_rating",
                                                                    {{"Moves", 1},
                                                                     {"Hp", 40},
                                                                     {"PopularAbility", "Kick"},
                                                                     {"UsedAbilities", "{\nShield: 2,\nKick: 2,}"},
                                                                     {"CurrentRating", 20},
                                                                     {"RatingPlace", "10+"},
                                                                     {"PlayerName", User().Nickname().Value()}}}));
}

TEST_F(Endless, a_special_card_comes_once_with_its_rating) {
    // Cards without a rating of their own count as INT_MAX, so the search below finds the card
    // with the lowest real one.
    const auto ratingOf = [](const battle::CardDef& card) {
        return card.SpecialCardRatingValue > 0 ? card.SpecialCardRatingValue : INT_MAX;
    };
    const auto& special = *std::ranges::min_element(Game->Get<meta::ICardsService>().CardDefs(), {}, ratingOf);
    // Starts 40 below the card's rating. The first victory ends 20 short of it, the second reaches
    // it exactly, the third goes past it. The card has to come with the second, and not again with
    // the third.
    User().AddRating(special.SpecialCardRatingValue - 40);
    std::vector<std::vector<CardType>> given;   // after each victory, which lifts by 20
    for (int i = 0; i < 3; ++i) {
        auto& progress = Game->Get<EndlessBattleProgressService>();
        const auto battle = progress.DungeonEntry(40);
        progress.BattleStart();
        const auto result = Game->Get<EndlessDungeonService>().ApplyResult(*battle, {.Win = true, .CurrentHp = 7});
        given.emplace_back();
        for (const auto& card : result.RatingCards) given.back().push_back(card.CardType);
    }
    EXPECT_EQ(given, (std::vector<std::vector<CardType>>{{}, {special.Type}, {}}));
    EXPECT_TRUE(Game->Get<IPlayerCardsService>().HasCard(special.Type));
}

TEST_F(Endless, the_list_holds_ten_and_catches_up_when_the_network_is_back) {
    // Twelve players with ratings from 0 to 1100, more than the list may hold.
    for (int i = 0; i < 12; ++i) AddToList("p" + std::to_string(i), "Player" + std::to_string(i), 100 * i);
    // An entry without a rating has to be left out, and must not spoil the list. The ban takes
    // away p11, the best of all, so Player10 leads.
    Cloud.Collections["prod-leaderboard"].push_back({"odd", {{"Nickname", std::string("no rating")}}});
    Cloud.Collections["ban-list"].push_back({"1", {{"BannedId", std::string("p11")}}});
    Cloud.IsReachable = false;
    auto& leaderboard = Game->Get<ILeaderboardService>();
    User().AddRating(350);
    User().SetNickname("Wick");
    EXPECT_THROW(leaderboard.GetLeaderboardAsync({}).GetResult(), platform::ServiceError);

    Cloud.IsReachable = true;
    const auto best = leaderboard.GetLeaderboardAsync({}).GetResult();
    ASSERT_EQ(best.size(), 10U);
    EXPECT_EQ(best.front().Nickname, "Player10");
    // Player10 down to Player4, with 1000 to 400 points, are seven players ahead of 350; index 7
    // is therefore place 8.
    EXPECT_EQ(best[7].Nickname, "Wick");
    EXPECT_TRUE(best[7].IsCurrentPlayerInTop);
    EXPECT_EQ(best[7].Place, 8);
    // The rating and the nickname were both changed without a network and arrive together in one
    // write.
    EXPECT_EQ(Cloud.Writes, 1);

    // A cloud that falls silent leaves nobody waiting, and what was written meanwhile arrives with its answer.
    Cloud.Silence.emplace();
    User().AddRating(1);
    User().AddRating(1);
    const auto unanswered = leaderboard.GetLeaderboardAsync({});
    // 160 frames of 0.1 seconds are 16 seconds, long enough for the waiting call to give up with
    // an error.
    for (int i = 0; i < 160; ++i) Game->Frames.RunFrame(0.1f);
    EXPECT_THROW(unanswered.GetResult(), platform::ServiceError);
    // The source is taken out before it is completed, so whatever runs on from its answer already
    // meets a cloud that speaks again.
    std::exchange(Cloud.Silence, {})->TrySetResult();
    // Two writes more than before, and the last one carries both victories: 350 + 1 + 1 = 352. The
    // player's own entry was added last, so it is at the back.
    EXPECT_EQ(Cloud.Writes, 3);
    EXPECT_EQ(std::get<std::int64_t>(Cloud.Collections["prod-leaderboard"].back().Fields["Rating"]), 352);

    // Nobody looks at it any more. What was won without a network arrives by itself, also after a restart.
    Cloud.IsReachable = false;
    User().AddRating(1000);
    Game.reset();
    Begin();
    // Fetched only so that the service exists in the new game; the list itself is not asked for.
    Game->Get<ILeaderboardService>();
    const auto wait = [&] {
        // 400 frames of 0.1 seconds, 40 seconds in all, leave time for new tries.
        for (int i = 0; i < 400; ++i) Game->Frames.RunFrame(0.1f);
    };
    wait();
    EXPECT_EQ(Cloud.Writes, 3);
    Cloud.IsReachable = true;
    wait();
    // One write is enough for all that was missed, and 1352 points put him ahead of Player10 with
    // 1000.
    EXPECT_EQ(Cloud.Writes, 4);
    EXPECT_EQ(Game->Get<ILeaderboardService>().GetLeaderboardAsync({}).GetResult().front().Nickname, "Wick");
}
