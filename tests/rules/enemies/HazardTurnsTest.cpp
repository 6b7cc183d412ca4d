#include "rules/enemies/Skirmish.h"

namespace battle {
namespace {

std::string LossesOf(Skirmish& fight, int turns) {
    std::string losses;
    for (int turn = 0; turn < turns; ++turn) {
        const int before = fight.Hero->Lost;
        fight.EnemyTurn();
        losses += fight.Hero->Lost > before ? '!' : '.';
    }
    return losses;
}

TEST(FireDragon, marks_its_line_strikes_it_a_turn_later_and_rests) {
    Skirmish fight({"...H."});
    fight.Table.Obstacle = {.Damage = 4, .AdditionValue1 = 2, .AdditionValue2 = 2};
    fight.Begin();
    fight.Obstacles().SpawnObstacle({ObstacleType::FireDragon, {.Z = 0, .X = 0}, DirectionType::Right});
    EXPECT_EQ(LossesOf(fight, 6), ".!...!");
    fight.Obstacles().SpawnObstacle({ObstacleType::Wall, {.Z = 0, .X = 1}});
    EXPECT_EQ(LossesOf(fight, 4), "....");   // nothing left to aim at
}

TEST(LightningStele, strikes_where_it_aimed_and_rests_at_least_one_turn) {
    Skirmish fight({".H."});
    fight.Table.Obstacle = {.Damage = 4, .AdditionValue1 = 99};   // everywhere
    fight.Begin();
    fight.Obstacles().SpawnObstacle({ObstacleType::LightningStella, {.Z = 0, .X = 0}});
    EXPECT_EQ(LossesOf(fight, 5), ".!..!");
}

TEST(FireDragon, does_not_hold_up_the_battle_when_its_strike_fails) {
    Skirmish fight({"..H."});
    fight.Table.Obstacle = {.Damage = 4};
    fight.Begin();
    fight.Obstacles().SpawnObstacle({ObstacleType::FireDragon, {.Z = 0, .X = 0}, DirectionType::Right});
    fight.Hero->OnNextHit = [] { throw std::runtime_error("a clip is missing"); };
    EXPECT_EQ(LossesOf(fight, 5), "....!");   // it rests and begins again
    EXPECT_EQ(fight.Round(), 5);
}

}   // namespace
}   // namespace battle
