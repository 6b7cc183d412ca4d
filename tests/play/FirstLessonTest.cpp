#include "base/Container.h"
#include "engine/Host.h"
#include "meta/lobby/Launcher.h"
#include "meta/player/Player.h"
#include "meta/worlds/Worlds.h"
#include "play/Player.h"

namespace {

/// Somebody who has read and seen everything that comes before the first fight.
base::Task<> BeginWithTheFight(engine::Host& host) {
    base::Container& services = host.Module().Services();
    services.Get<meta::IPolicyService>().ApplyPolicy();
    services.Get<meta::IComicsService>().SetComicsAsWatched("Intro");
    return meta::Launcher::Play(host);
}

}   // namespace

TEST(FirstLesson, points_at_what_to_do_and_lets_nothing_else_be_done) {
    using battle::TilePosition;
    Player player(BeginWithTheFight, 1, {540, 1170});
    const auto read = [&](const char* picture) {
        ASSERT_TRUE(player.WaitFor([&] { return player.CanTouch("TutorialMessageScreen/Tap"); }, 20)) << picture;
        player.Wait(1.5f);
        player.Keep(picture);
        player.Tap("TutorialMessageScreen/Tap");
        player.Wait(0.5f);
    };
    read("lesson 1");
    read("lesson 2");
    player.Wait(1);
    player.Keep("lesson 3");
    const TilePosition start = player.Hero().Transform().ToTile();
    player.Tap(player.Where(start + TilePosition::Right));
    player.Wait(2);
    EXPECT_EQ(player.Hero().Transform().ToTile(), start);
    player.Tap(player.Where({.Z = 2, .X = 3}));
    player.Wait(2);
    player.Keep("lesson 4");
    const auto card = player.Hero().CardHandService().CardsInHand().front();
    player.Drag(player.Where(*card), player.Where({.Z = 3, .X = 3}), [&] {
        player.Wait(1);
        player.Keep("lesson 5");
    });
    player.Wait(3);
    player.Keep("lesson 6");
    player.Tap("EndTurn");
    player.Wait(6);
    player.Keep("lesson 7");
}
