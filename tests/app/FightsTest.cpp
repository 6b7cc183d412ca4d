#include "Fights.h"

using namespace battle;

namespace {

const std::vector<std::string_view> kRoom = {"a..w..a",   //
                                             ".......",   //
                                             "..w.w..",   //
                                             ".......",   //
                                             ".#...#.",   //
                                             ".......",   //
                                             ".......",   //
                                             "...H...",   //
                                             "......."};

}   // namespace

TEST(Fights, a_hero_beats_a_room_of_warriors_and_archers_and_loses_to_stronger_ones) {
    Fights fights;
    const BattleResult won = fights.Play<Fighter>(Fights::Room(kRoom));
    EXPECT_TRUE(won.Win);
    EXPECT_GT(won.CurrentHp, 0);
    EXPECT_GT(won.LevelRewards.Soft(), 0);
    const BattleResult lost = fights.Play<Fighter>(Fights::Room(kRoom, 20));
    EXPECT_FALSE(lost.Win || lost.IsExit);
    EXPECT_EQ(lost.CurrentHp, 0);
}
