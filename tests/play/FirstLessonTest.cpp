/*
 * Plays the opening fight into its second round. Two messages are tapped away, a step to an
 * unmarked tile must leave the hero where he is, and a step to the marked one must succeed.
 * EndTurn is out of reach at first; after a card has been dragged onto the next tile it has to
 * bring a new round.
 */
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
    Player player(BeginWithTheFight);
    for (int message = 0; message < 2; ++message) {
        player.Tap("TutorialMessageScreen/Tap");
        player.Wait(1);
    }
    const TilePosition start = player.Hero().Transform().ToTile(), marked{.Z = 2, .X = 3};
    player.Tap(player.Where(start + TilePosition::Right));
    player.Wait(2);
    EXPECT_EQ(player.Hero().Transform().ToTile(), start);
    player.Turn({585, 585});
    // The window has just become square, so the hint must have followed the new layout; less than
    // 50 pixels off counts as pointing there.
    EXPECT_LT(glm::distance(player.Where("Hints/Right"), player.Where(marked)), 50);
    player.Tap(player.Where(marked));
    player.Wait(2);
    EXPECT_EQ(player.Hero().Transform().ToTile(), marked);

    EXPECT_FALSE(player.CanTouch("EndTurn"));   // not before the first blow
    const auto card = player.Hero().CardHandService().CardsInHand().front();
    player.Drag(player.Where(*card), player.Where(marked + TilePosition::Up));
    player.Wait(3);
    const int round = player.Round();
    player.Tap("EndTurn");
    EXPECT_TRUE(player.WaitFor([&] { return player.Round() != round; }, 20));
}
