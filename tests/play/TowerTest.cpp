// The endless tower by touches: without a network, and with a program that ends at the worst moment.
#include "meta/endless/Endless.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/save/MetaSaveStorage.h"
#include "platform/services/LocalServices.h"
#include "play/Veteran.h"
#include "rules/flow/EnemyLifecycleController.h"

namespace {

using Answer = platform::LocalAnswers::Answer;

// A known rating to start from, so that a test can tell whether a battle has changed it.
constexpr int kRating = 50;
const std::string kTower = "EndlessDungeonScreen/", kBest = "EndlessDungeonLeaderboardScreen/",
                  kPause = "EndlessDungeonUpdateRewardScreen/";

/// Has a reward to take in the tower.
class Climber : public Veteran {
public:
    // Veteran runs the lambda on the save while the program starts. GoToTower can only follow once
    // the game is running, so a test begins with the tower's start button within reach.
    Climber()
        : Veteran([](engine::Host& host, meta::MetaState& state) {
              host.Services->Get<platform::LocalAnswers>().Cloud = Answer::Silence;   // the game begins all the same
              state.UserState.Rating = kRating;
              state.EndlessRewardState.NumberOfWins = 3;
          }) {
        GoToTower();
    }
    int Coins() const { return Service<meta::ICurrencyService>().Soft().Value(); }
    int Gems() const { return Service<meta::ICurrencyService>().Hard().Value(); }
    int Rating() const { return Service<meta::IUserService>().Rating().Value(); }
    // A cooldown above zero means that the pause after a reward still runs.
    bool Rests() const { return Service<meta::IEndlessBattleBoosterService>().Cooldown() > base::TimeSpan(); }

    // Needed again after each Open, since a program that was killed begins in the lobby and not in
    // the tower.
    void GoToTower() {
        GoOnTo("WorldScreen/Tower");
        Tap("WorldScreen/Tower");
        GoOnTo(kTower + "Start");
    }
};

}   // namespace

TEST(Tower, the_first_visit_is_a_lesson_that_ends_with_a_reward) {
    Veteran player([](engine::Host&, meta::MetaState& state) {
        auto& lessons = state.TutorialState;
        // Clears only the tower's own flags again; the other lessons stay learnt, so none of them
        // gets in the way here.
        lessons.EndlessDungeonTutorialPassed = lessons.EndlessDungeonBattleMessageShown = false;
        lessons.EndlessDungeonRewardReceived = false;
    });
    player.GoOnTo("WorldScreen/Tower");
    player.Keep("tower-lesson");
    player.Tap("WorldScreen/Tower");
    player.GoOnTo(kTower + "Start");
    player.Tap(kTower + "Start");
    player.GoOnTo(kTower + "Reward");
    player.Keep("tower-first-reward");
    player.Tap(kTower + "Reward");
    player.GoOnTo(kTower + "Start");
    EXPECT_GT(player.Service<meta::IEndlessBattleBoosterService>().Cooldown(), base::TimeSpan());
}

TEST(Tower, is_climbed_without_a_network_and_the_leaderboard_catches_up) {
    Climber player;
    // A reference, so each later assignment changes how the cloud answers the program that is
    // already running.
    auto& cloud = player.Service<platform::LocalAnswers>().Cloud;
    cloud = Answer::Refusal;
    player.Tap(kTower + "Start");
    player.Tap("EndlessDungeonPopup/Quiet");   // his reward may wait
    ASSERT_TRUE(player.WaitForTurn());
    player.Keep("tower-battle");
    player.GoOnTo(kTower + "Start");   // through the battle and all that it has brought
    EXPECT_NE(player.Rating(), kRating);
    EXPECT_EQ(player.Reads(kTower + "Rating"), std::to_string(player.Rating()));

    player.Tap(kTower + "Best");
    ASSERT_TRUE(player.WaitFor([&] { return player.CanTouch(kBest + "Notice/Button"); }, 20));
    player.Keep("tower-no-network");
    // The cloud must answer before the button is tapped, for that tap is what asks for the
    // leaderboard again.
    cloud = Answer::Success;
    player.Tap(kBest + "Notice/Button");
    ASSERT_TRUE(player.WaitFor([&] { return player.Sees(kBest + "P1"); }, 20));
    EXPECT_EQ(player.Reads(kBest + "P1/Rating"), std::to_string(player.Rating()));
}

TEST(Tower, a_victory_is_his_from_the_last_blow_on_wherever_the_program_ends) {
    Climber player;
    const int coins = player.Coins();
    int rating = 0, purse = 0;
    // The first round kills the program during the ending, the second lets the ending play out.
    // Both must come back to the rating and coins that were read right after the blow.
    for (const bool isKilled : {true, false}) {
        player.Tap(kTower + "Start");
        player.Tap("EndlessDungeonPopup/Quiet");
        ASSERT_TRUE(player.WaitForTurn());
        Forget(player.Battle().Get<battle::EnemyLifecycleController>().KillAll({}, true), "the last blow");
        ASSERT_TRUE(player.WaitFor([&] { return player.Fight()->IsEnding(); }, 20));
        // One more frame, and then rating and purse are read while the ending still runs. From
        // here on neither may change.
        player.Wait(Player::kFrameSeconds);
        EXPECT_FALSE(player.Sees("NotificationScreen/CleanFloor"));   // the ending plays first
        rating = player.Rating();
        purse = player.Coins();
        if (isKilled) {
            EXPECT_GT(rating, kRating);
            EXPECT_GT(purse, coins);
            player.Kill();
            player.Open();
            player.GoToTower();
        } else {
            player.GoOnTo(kTower + "Start");
        }
        EXPECT_EQ(player.Rating(), rating);
        EXPECT_EQ(player.Coins(), purse);
    }
}

/// He pays to end the pause after a reward, and the program ends so many frames later.
TEST(Tower, a_reward_and_the_end_of_its_pause_are_given_once_wherever_the_program_ends) {
    Climber player;
    // Lifts the finger itself instead of calling Tap, so that the caller decides how many frames
    // are waited between the release and the kill. ASSERT_TRUE needs a lambda that returns
    // nothing, and leaves only the lambda when it fails.
    const auto killAfterTap = [&](const std::string& button, int frames) {
        ASSERT_TRUE(player.WaitFor([&] { return player.CanTouch(button); }, 20)) << button;
        const auto place = player.Where(button);
        player.Down(place);
        player.Wait(Player::kFrameSeconds);
        player.Up(place);
        player.Wait(static_cast<float>(frames) * Player::kFrameSeconds);
        player.Kill();
        player.Open();
        player.GoToTower();
    };
    const auto cards = [&] {
        int all = 0;
        for (const auto& card : player.Service<meta::MetaSaveStorage>().Data().DecksState.CardStates)
            all += card.CardAll;
        return all;
    };
    const int gems = player.Gems(), before = cards();
    // Each round kills the program one frame later than the last, until the reward has been saved.
    // Were it saved in the third frame, rounds 0 to 2 would find the old count and round 3 would
    // end the loop. Cards given without their pause would show at the check in the next round.
    for (int frames = 0; !player.Rests() && frames < 5; ++frames) {
        EXPECT_EQ(cards(), before);
        killAfterTap(kTower + "Reward", frames);
    }
    ASSERT_TRUE(player.Rests());
    EXPECT_EQ(cards(), before + 4);

    // The same search for the payment: as long as he still rests after coming back, no gems may be
    // gone.
    for (int frames = 0; player.Rests() && frames < 5; ++frames) {
        EXPECT_EQ(player.Gems(), gems);
        player.Tap(kTower + "Reward");
        killAfterTap(kPause + "Main", frames);
    }
    EXPECT_FALSE(player.Rests());
    // The price is 40 gems, and a second payment in a later round would show here.
    EXPECT_EQ(player.Gems(), gems - 40);
}
