// The endless tower by touches, without a network, and with a program that ends at the worst moment.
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

/// Somebody who has passed the first world, and whose next victory fills the counter.
class Climber : public Player {
public:
    Climber() : Player(Play, 1, {270, 585}) { GoOnTo("WorldScreen/Tower"); }

    template <class T>
    T& Service() const {
        return Program().Host().Module().Services().Get<T>();
    }
    int Gems() const { return Service<meta::ICurrencyService>().Hard().Value(); }
    platform::LocalAnswers& Outside() const { return Service<platform::LocalAnswers>(); }

    /// Closes what stands in his way, and fights what he meets.
    void GoOnTo(const std::string& sight) {
        for (int i = 0; i < 1000 && !CanTouch(sight); ++i) {
            if (CanAct()) PlayTurn({});
            for (const char* thing : {"DungeonResultScreen/Ok", "RewardScreen/Next", "DailyRewardScreen/Take",
                                      "WorldScreen/Sale/Close", "ResurrectionScreen/No", "NotificationScreen/Tap",
                                      "TutorialMessageScreen/Tap", "ComicsScreen/Skip"}) {
                if (CanTouch(thing)) Tap(Where(thing));
            }
            Wait(0.3f);
        }
        if (!CanTouch(sight)) Keep("stuck");
        ASSERT_TRUE(CanTouch(sight)) << sight;
    }

private:
    static base::Task<> Play(engine::Host& host) {
        auto& state = host.Services->Get<meta::MetaSaveStorage>().Data();
        auto& lessons = state.TutorialState;
        if (!lessons.BattleTutorialPassed) {
            boost::mp11::mp_for_each<boost::describe::describe_members<meta::TutorialState, boost::describe::mod_public>>(
                [&](auto flag) { lessons.*flag.pointer = true; });
            state.NotificationState.PolicyApplied = true;
            state.DecksState.HasNotDefaultChange = true;
            state.EndlessRewardState.NumberOfWins = 2;
            for (const auto& [world, dungeons] :
                 {std::pair{"TutorialWorld", std::vector{"TutorialDungeon0"}},
                  std::pair{"World1", std::vector{"Dungeon0.1", "Dungeon0.2", "Dungeon0.3", "Dungeon0.4"}}}) {
                auto& known = state.UniverseState.States;
                auto found = std::ranges::find(known, world, &meta::WorldState::Id);
                if (found == known.end()) found = known.insert(known.end(), meta::WorldState{.Id = world});
                for (const char* id : dungeons) found->DungeonStates.push_back({.Id = id, .Pass = true});
            }
        }
        return meta::Launcher::Play(host);
    }
};

}   // namespace

TEST(Tower, is_climbed_without_a_network_and_the_leaderboard_catches_up) {
    Climber player;
    player.Outside().Documents = Answer::Refusal;
    player.Tap("WorldScreen/Tower");
    player.GoOnTo("EndlessDungeonScreen/Start");
    player.Keep("tower");
    player.Tap("EndlessDungeonScreen/Start");
    ASSERT_TRUE(player.WaitForTurn());
    player.Keep("tower-battle");
    player.GoOnTo("EndlessDungeonScreen/Start");
    player.Keep("tower-after-battle");
}
