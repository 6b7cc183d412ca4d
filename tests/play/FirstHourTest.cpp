#include "meta/lobby/Launcher.h"
#include "play/Player.h"

TEST(FirstHour, begins_with_the_policy_and_a_comic) {
    Player player(meta::Launcher::Play, 1, {540, 1170});
    player.Wait(1.5f);
    player.Keep("hour 01 policy");
    player.Tap("PolicyScreen/Apply");
    player.Wait(4);
    player.Keep("hour 02 comic");
    player.Tap("ComicsScreen/Skip");
    player.Wait(4);
    player.Keep("hour 03 fight");
}
