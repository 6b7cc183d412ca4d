#include "rules/enemies/Skirmish.h"

#include "rules/EnemyType.h"
#include "rules/StatusType.h"
#include "rules/records/Stun.h"

namespace battle {
namespace {

TEST(Warrior, strikes_once_without_points_but_does_not_walk) {
    Skirmish fight({"w.Hw"});
    fight.Table[EnemyType::SkeletonWarrior].AttackPoints = 0;
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Scene.Story, "strikes ");
    EXPECT_EQ(fight.Drawing(), "w.Hw");
    EXPECT_EQ(fight.Hero->Lost, 3);
}

TEST(Warrior, finds_a_new_way_after_it_slid_on_ice) {
    Skirmish fight({"......", "w~...H"});
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "....../....wH");   // one step, one slide, two steps
    EXPECT_EQ(fight.Scene.Story, "walks walks strikes ");
}

TEST(Warrior, hits_with_the_damage_it_shows) {
    Skirmish fight({"wH"});
    fight.Table.Statuses[EnemyType::SkeletonWarrior] = {{StatusType::Rage, {"0.5", "1", "0"}}};
    fight.Begin();
    fight.Enemy()->InflictDamage({6, {}, EffectAttribute::Pure}, {}).GetResult();
    const int shown = fight.Enemy()->Damage().Value();
    EXPECT_GT(shown, 3);
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, shown);
}

TEST(Archer, aims_and_shoots_a_cross_in_its_next_turn) {
    Skirmish fight({"...", "..H", "...", "...", "..a", "..."});
    fight.Begin();
    fight.EnemyTurn();
    auto& view = Skirmish::View(fight.Enemy());
    EXPECT_EQ(view.Marked.size(), 4u);   // one of five lies off the map
    EXPECT_EQ(fight.Hero->Lost, 0);

    fight.Hero->Place(TilePosition{.Z = 5, .X = 2});   // still in the cross
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
    fight.Hero->Place(TilePosition{.Z = 5, .X = 0});
    fight.EnemyTurn();
    EXPECT_EQ(fight.Scene.Story.substr(0, 7), "shoots ");
    EXPECT_EQ(fight.Hero->Lost, 3);

    Skirmish close({"aH"});
    close.Begin();
    for (int turn = 0; turn < 2; ++turn) close.EnemyTurn();
    EXPECT_EQ(close.Hero->Lost, 3);
    EXPECT_EQ(close.Enemy()->CurrentHp(), 10) << "he spares himself";
}

TEST(Barrel, sets_its_neighbour_off) {
    Skirmish fight({"b.b.H"});
    fight.Table[EnemyType::Barrel].Hp = 1;
    fight.Begin();
    fight.Roster()
        .SpawnEnemy({.EnemyType = EnemyType::Barrel, .TilePosition = {.Z = 0, .X = 1}}, {}, {}, {})
        .GetResult();
    fight.Roster()
        .SpawnEnemy({.EnemyType = EnemyType::Barrel, .TilePosition = {.Z = 0, .X = 3}}, {}, {}, {})
        .GetResult();
    fight.Enemy(0)->InflictDamage({1, {}, EffectAttribute::Fire}, {}).GetResult();
    EXPECT_EQ(fight.Drawing(), "....H");
    EXPECT_EQ(fight.Hero->Lost, 3);
}

TEST(Bomb, explodes_when_its_count_is_over) {
    Skirmish fight({"w.", "BH"});
    fight.Begin();
    fight.Enemy(1)->TryAddStatus(New<SkipTurnStatus>(9), {}).GetResult();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 0);
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
    EXPECT_EQ(fight.Enemy()->CurrentHp(), 7);
}

TEST(Chest, flees_once_it_is_hurt_and_leaves_when_its_turns_are_over) {
    Skirmish fight({".....", "Hc..."});
    fight.Begin();
    const auto chest = fight.Enemy();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "...../Hc...");
    chest->InflictDamage({1, {}, EffectAttribute::Pure}, {}).GetResult();
    chest->TryAddStatus(New<StunStatus>(2), {}).GetResult();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "...../Hc...");   // stunned, but it counts, and goes
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "...../H....");
    EXPECT_EQ(fight.Kills, 0);
}

}   // namespace
}   // namespace battle
