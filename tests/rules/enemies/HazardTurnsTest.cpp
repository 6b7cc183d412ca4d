/*
 * Follows fire dragons and a lightning stele through their cycle of marking tiles, striking them a
 * turn later and resting. TurnsOf writes each enemy turn as a short mark, so a whole cycle becomes
 * a text that the tests compare. Rows hands every hazard the same row, so one assignment to
 * Table.Obstacle sets them all.
 */
#include "rules/enemies/Skirmish.h"

namespace battle {
namespace {

/// What each turn brings the hero: '!' a hit, else the number of tiles that are marked for the next one.
std::string TurnsOf(Skirmish& fight, int turns) {
    std::string story;
    for (int turn = 0; turn < turns; ++turn) {
        const int before = fight.Hero->Lost;
        fight.EnemyTurn();
        // Marked holds what the hazard that wrote last has shown, not a sum over all of them.
        story += fight.Hero->Lost > before ? "!" : std::to_string(fight.Scene.Marked);
    }
    return story;
}

TEST(FireDragon, marks_its_line_strikes_it_a_turn_later_and_rests) {
    Skirmish fight({".....", "...H."});
    fight.Table.Obstacle = {.Damage = 4, .AdditionValue1 = 2, .AdditionValue2 = 2};
    fight.Begin();
    fight.Obstacles().SpawnObstacle({ObstacleType::FireDragon, {.Z = 0, .X = 0}, DirectionType::Right});
    // Four tiles to its right are marked, X 1 to 4; then come the strike, two turns of rest and
    // the next marks.
    EXPECT_EQ(TurnsOf(fight, 5), "4!004");
    fight.Hero->Place(TilePosition{.Z = 1, .X = 3});
    EXPECT_EQ(TurnsOf(fight, 1), "0") << "he has left the marked line";
    fight.Obstacles().SpawnObstacle({ObstacleType::Wall, {.Z = 0, .X = 1}});
    EXPECT_EQ(TurnsOf(fight, 4), "0000");   // nothing left to aim at
}

TEST(FireDragon, spares_the_hero_when_another_one_has_beaten_the_last_enemy) {
    Skirmish fight({"..w", "..H"});
    fight.Table[EnemyType::SkeletonWarrior].Damage = 0;
    fight.Begin();
    // Z 1 goes first: that dragon kills the warrior, which wins the battle before the one aimed at
    // the hero strikes.
    for (const int z : {1, 0})
        fight.Obstacles().SpawnObstacle({ObstacleType::FireDragon, {.Z = z, .X = 0}, DirectionType::Right});
    EXPECT_EQ(TurnsOf(fight, 2), "20");
    EXPECT_TRUE(fight.Won);
}

TEST(LightningStele, strikes_where_it_aimed_and_rests_at_least_one_turn) {
    Skirmish fight({".H."});
    fight.Table.Obstacle = {.Damage = 4, .AdditionValue1 = 99};   // everywhere
    fight.Begin();
    fight.Obstacles().SpawnObstacle({ObstacleType::LightningStella, {.Z = 0, .X = 0}});
    EXPECT_EQ(TurnsOf(fight, 5), "2!02!");
}

TEST(FireDragon, does_not_hold_up_the_battle_when_its_strike_fails) {
    Skirmish fight({"..H."});
    fight.Table.Obstacle = {.Damage = 4};
    fight.Begin();
    fight.Obstacles().SpawnObstacle({ObstacleType::FireDragon, {.Z = 0, .X = 0}, DirectionType::Right});
    fight.Hero->OnNextHit = [] { throw std::runtime_error("a clip is missing"); };
    // The failed strike adds nothing to Lost and so reads as 0, as does the one turn of rest.
    EXPECT_EQ(TurnsOf(fight, 5), "3003!");   // it rests and begins again
    EXPECT_EQ(fight.Round(), 5);
}

}   // namespace
}   // namespace battle
