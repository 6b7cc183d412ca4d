// The endless tower by touches: without a network, and with a program that ends at the worst moment.
#include "base/Json.h"
#include "meta/endless/Endless.h"
#include "meta/lobby/Launcher.h"
#include "meta/player/Currency.h"
#include "meta/player/MetaSaveStorage.h"
#include "meta/player/Player.h"
#include "platform/services/LocalServices.h"
#include "play/Player.h"

namespace {

using Answer = platform::LocalAnswers::Answer;

constexpr int kRating = 50;
const std::string kTower = "EndlessDungeonScreen/", kBest = "EndlessDungeonLeaderboardScreen/",
                  kPause = "EndlessDungeonUpdateRewardScreen/";

/// Somebody who has passed the first world, and has a reward to take in the tower.
class Climber : public Player {
public:
    Climber() : Player(Play, 1, {270, 585}) { GoToTower(); }

    template <class T>
    T& Service() const {
        return Program().Host().Module().Services().Get<T>();
    }
    int Gems() const { return Service<meta::ICurrencyService>().Hard().Value(); }
    int Rating() const { return Service<meta::IUserService>().Rating().Value(); }
    bool Rests() const { return Service<meta::IEndlessBattleBoosterService>().Cooldown() > base::TimeSpan(); }

    void GoToTower() {
        GoOnTo("WorldScreen/Tower");
        Tap("WorldScreen/Tower");
        GoOnTo(kTower + "Start");
    }
    /// Closes what stands in his way, and fights what he meets.
    void GoOnTo(const std::string& sight) {
        for (int i = 0; i < 600 && !CanTouch(sight); ++i) {
            if (CanAct()) PlayTurn({});
            for (const char* thing : {"DungeonResultScreen/Ok", "RewardScreen/Next", "DailyRewardScreen/Take",
                                      "WorldScreen/Sale/Close", "ResurrectionScreen/No", "NotificationScreen/Tap",
                                      "TutorialMessageScreen/Tap", "ComicsScreen/Skip"}) {
                if (CanTouch(thing)) Tap(Where(thing));
            }
            Wait(0.3f);
        }
        if (CanTouch(sight)) return;
        Keep("stuck");
        throw std::runtime_error("The player never comes to " + sight);
    }

private:
    static base::Task<> Play(engine::Host& host) {
        auto& state = host.Services->Get<meta::MetaSaveStorage>().Data();
        if (!state.TutorialState.BattleTutorialPassed) Prepare(state);   // else he has been here before
        return meta::Launcher::Play(host);
    }
    static void Prepare(meta::MetaState& state) {
        using namespace boost;
        mp11::mp_for_each<describe::describe_members<meta::TutorialState, describe::mod_public>>(
            [&](auto lesson) { state.TutorialState.*lesson.pointer = true; });
        state.NotificationState.PolicyApplied = true;
        state.DecksState.HasNotDefaultChange = true;
        state.UserState.Rating = kRating;
        state.EndlessRewardState.NumberOfWins = 3;
        for (const auto& [world, dungeons] :
             {std::pair{"TutorialWorld", std::vector{"TutorialDungeon0"}},
              std::pair{"World1", std::vector{"Dungeon0.1", "Dungeon0.2", "Dungeon0.3", "Dungeon0.4"}}}) {
            auto& known = state.UniverseState.States;
            auto found = std::ranges::find(known, world, &meta::WorldState::Id);
            if (found == known.end()) found = known.insert(known.end(), meta::WorldState{.Id = world});
            for (const char* id : dungeons) found->DungeonStates.push_back({.Id = id, .Pass = true});
        }
    }
};

}   // namespace

TEST(Tower, is_climbed_without_a_network_and_the_leaderboard_catches_up) {
    Climber player;
    auto& cloud = player.Service<platform::LocalAnswers>().Documents;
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
    cloud = Answer::Success;
    player.Tap(kBest + "Notice/Button");
    ASSERT_TRUE(player.WaitFor([&] { return player.Sees(kBest + "P1"); }, 20));
    EXPECT_EQ(player.Reads(kBest + "P1/Rating"), std::to_string(player.Rating()));
}

/// He pays to end the pause after a reward, and the program ends so many frames later.
TEST(Tower, a_reward_and_the_end_of_its_pause_are_given_once_wherever_the_program_ends) {
    Climber player;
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
        for (const auto& card : player.Service<meta::MetaSaveStorage>().Data().DecksState.CardStates) all += card.CardAll;
        return all;
    };
    const int gems = player.Gems(), before = cards();
    for (int frames = 0; !player.Rests() && frames < 5; ++frames) {
        EXPECT_EQ(cards(), before);
        killAfterTap(kTower + "Reward", frames);
    }
    ASSERT_TRUE(player.Rests());
    EXPECT_EQ(cards(), before + 4);

    for (int frames = 0; player.Rests() && frames < 5; ++frames) {
        EXPECT_EQ(player.Gems(), gems);
        player.Tap(kTower + "Reward");
        killAfterTap(kPause + "Main", frames);
    }
    EXPECT_FALSE(player.Rests());
    EXPECT_EQ(player.Gems(), gems - 40);
}
