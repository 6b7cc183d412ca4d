/*
 * Checks what an enemy turn does as a whole and what befalls one enemy when it is struck, stunned,
 * pushed or killed. Each test draws a small battle, first sets the rows, statuses or switches it
 * needs, and then runs EnemyTurn or completes a single action with GetResult. Results are read
 * from the drawing, the hero's Lost, the round and kill counters, and Scene.Story, which EnemyTurn
 * clears at its start.
 */
#include "rules/enemies/Skirmish.h"

#include <fmt/format.h>

#include "rules/EnemyType.h"
#include "rules/StatusType.h"
#include "rules/records/Stun.h"
#include "rules/records/Units.h"

namespace battle {
namespace {

// Nine frames of 0.1 s make 0.9 s, three more make 1.2 s. The checks keep clear of the exact
// second, where added floats may fall on either side.
TEST(EnemyTurn, is_a_second_long_even_when_nobody_is_left) {
    Skirmish fight({"H."});
    fight.Begin();
    fight.Turns().HeroTurn().EndTurn();
    for (int i = 0; i < 9; ++i) fight.Loop.RunFrame(0.1f);
    EXPECT_EQ(fight.Round(), 0);
    for (int i = 0; i < 3; ++i) fight.Loop.RunFrame(0.1f);
    EXPECT_EQ(fight.Round(), 1);
}

TEST(EnemyTurn, goes_row_by_row_and_those_who_came_later_act_last) {
    Skirmish fight({"w....", "..w.w", "H...."});
    fight.Begin();
    // Sorted with the others, this one at Z 0 would come first. Begin hands over the warrior at Z
    // 2 before the two at Z 1, so the expected text also shows that one batch is ordered by rising
    // Z and then X.
    fight.Roster().SpawnEnemy({.TilePosition = {.Z = 0, .X = 4}}, {}, {}, {}).GetResult();
    std::string order;
    for (const auto& enemy : fight.Roster().Enemies()) {
        const TilePosition tile = enemy->Transform().ToTile();
        order += std::to_string(tile.X) + "," + std::to_string(tile.Z) + " ";
    }
    EXPECT_EQ(order, "2,1 4,1 0,2 4,0 ");
}

TEST(EnemyTurn, brings_a_new_enemy_every_so_many_times_where_the_dungeon_says_so) {
    Skirmish fight({"H....", "....."});
    fight.Services.Get<BattleModel>().Statuses = {
        New<SummonMobStatus>(EnemyType::SkeletonArcher, 3, EnemyCreationMethod::Summoned)};
    fight.Begin();
    std::string enemies;
    for (int turn = 0; turn < 7; ++turn) {
        fight.EnemyTurn();
        enemies += std::to_string(fight.Roster().AllEnemiesLeft());
    }
    // One digit per turn: with a count of 3, the third and the sixth turn bring an archer.
    EXPECT_EQ(enemies, "0011122");
}

// The lower warrior, at Z 0, acts first and steps on the mine at Z 1, whose default damage of 99
// outdoes its 10 health. The upper one already stands beside the hero and must still strike in the
// same turn.
TEST(EnemyTurn, goes_on_when_one_walks_onto_a_mine_and_dies) {
    Skirmish fight({"w..", "H..", "*..", "w.."});
    fight.Table[EnemyType::SkeletonWarrior].Speed = 1;
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "w../H../.../...");
    EXPECT_EQ(fight.Scene.Story, "walks hit dies strikes ");
    EXPECT_EQ(fight.Round(), 1);
    EXPECT_EQ(fight.Kills, 1);
}

TEST(EnemyTurn, is_left_open_when_the_last_enemy_dies_in_it) {
    Skirmish fight({"..b", ".r.", "..H"});   // the ghoul dies on the mine; the barrel need not be beaten
    fight.Begin();
    // The mines cover both tiles that lie next to the ghoul as well as the hero, so it dies
    // whichever way it goes. That kill makes TryCompleteLevelAsync set Won, which ends the loop in
    // EnemyTurn with the round still 0.
    fight.Obstacles().SpawnObstacle({ObstacleType::Mine, {.Z = 0, .X = 1}});
    fight.Obstacles().SpawnObstacle({ObstacleType::Mine, {.Z = 1, .X = 2}});
    fight.EnemyTurn();
    EXPECT_TRUE(fight.Won);
    EXPECT_EQ(fight.Round(), 0);
    EXPECT_EQ(fight.Roster().AllEnemiesLeft(), 1);
}

TEST(EnemyTurn, survives_a_failure_in_one_enemys_action) {
    Skirmish fight({"wHw"});
    fight.Begin();
    // Target calls this before it counts the damage and drops it after one call, so the first blow
    // fails and adds nothing, while the second warrior's adds 3.
    fight.Hero->OnNextHit = [] { throw std::runtime_error("a clip is missing"); };
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
    EXPECT_EQ(fight.Round(), 1);
}

TEST(EnemyTurn, stops_after_the_blow_that_ends_the_battle) {
    Skirmish fight({"fH"});
    fight.Table[EnemyType::GhoulFighter].AttackPoints = 2;
    fight.Begin();
    fight.Hero->OnNextHit = [&] { fight.Roster().TryStopTurnActions(); };
    fight.EnemyTurn();
    EXPECT_EQ(fight.Scene.Story, "strikes ");
}

TEST(Enemy, grows_with_each_level_above_the_first) {
    Skirmish fight({"w"});
    fight.Table[EnemyType::SkeletonWarrior] = {
        .Hp = 10, .HpUp = 2.5f, .Damage = 3, .DamageUp = 0.5f, .AdditionSpellValue = 2, .AdditionSpellValueUp = 1};
    std::string numbers;
    for (const int level : {1, 2, 3}) {
        const auto model = fight.Services.Get<EnemyFactory>().CreateDefaultModel(EnemyType::SkeletonWarrior, level);
        numbers += fmt::format("{} {} {}, ", model->Health(), model->AttackDamage(), model->AdditionSpellValue());
    }
    // The fraction is dropped: at level 2 health is 10 + 2.5 = 12.5, shown as 12, and damage is 3
    // + 0.5 = 3.5, shown as 3.
    EXPECT_EQ(numbers, "10 3 2, 12 3 3, 15 4 4, ");
}

TEST(Enemies, are_beaten_while_a_barrel_a_bomb_or_a_wall_still_stands) {
    for (const EnemyType type : {EnemyType::Barrel, EnemyType::Bomb, EnemyType::Wall}) {
        Skirmish fight({".H"});
        fight.Begin();
        fight.Roster().SpawnEnemy({.EnemyType = type}, {}, {}, {}).GetResult();
        EXPECT_TRUE(fight.Roster().EnemiesAreDead());
    }
}

TEST(Enemy, dies_in_order_and_then_leaves) {
    Skirmish fight({"w.H"});
    fight.Begin();
    const auto enemy = fight.Enemy();
    std::string& story = fight.Scene.Story;
    const auto hit = enemy->OnEndInflictDamageEvent().Subscribe([&] { story += "end-of-hit "; });
    const auto death = fight.Services.Get<IEnemyDeathTrigger>().DeathEvent().Subscribe([&](const EnemyDeath& who) {
        // The views and these handlers write into the same string, so it gives the order across
        // both. The tile must be free by the time the death is announced.
        story += fight.Map().IsValidAndFree(fight.Map().GetObjectPosition({1, 1}, {})) ? "freed " : "in-the-way ";
        story += who.IsLast ? "last " : "one-of-many ";
    });
    enemy->InflictDamage({999, {}, EffectAttribute::Fire}, {}).GetResult();
    EXPECT_EQ(story, "hit end-of-hit dies freed last ");
    EXPECT_EQ(fight.Roster().AllEnemiesLeft(), 0);
    EXPECT_TRUE(enemy->IsDead());
    EXPECT_EQ(enemy->Model().Type(), EnemyType::SkeletonWarrior);   // still answers
}

TEST(Enemy, misses_as_many_turns_as_it_is_stunned_or_mocked) {
    for (const Ref<IStatus>& status : {Ref<IStatus>(New<StunStatus>(2)), Ref<IStatus>(New<SkipTurnStatus>(2))}) {
        Skirmish fight({"wH"});
        fight.Begin();
        fight.Enemy()->TryAddStatus(status, {}).GetResult();
        std::string lost;
        for (int turn = 0; turn < 4; ++turn) {
            fight.EnemyTurn();
            lost += std::to_string(fight.Hero->Lost);
        }
        EXPECT_EQ(lost, "0036");
    }
}

TEST(Enemy, is_healed_by_an_aura_that_the_dungeon_gives_to_all) {
    Skirmish fight({"w.H"});
    fight.Services.Get<BattleModel>().Statuses = {New<KingOfUndeadAuraStatus>(99, 20)};
    fight.Begin();
    fight.Enemy()->InflictDamage({6, {}, EffectAttribute::Pure}, {}).GetResult();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Enemy()->CurrentHp(), 6);
}

TEST(Enemy, blocks_without_a_number_what_it_resists) {
    Skirmish fight({"g"});
    fight.Table.Statuses[EnemyType::DemonGrunt] = {{StatusType::DamageResistance, {"Fire", "0.5"}}};
    fight.Begin();
    fight.Enemy()->InflictDamage({6, {}, EffectAttribute::Fire}, {}).GetResult();
    EXPECT_EQ(fight.Enemy()->CurrentHp(), 7);
    EXPECT_EQ(dynamic_cast<WrittenView&>(fight.Enemy()->EnemyView()).Number, 0);
}

TEST(Enemy, dies_once_of_two_hits_that_overlap) {
    Skirmish fight({"w.H"});
    CompletionSource<> shown;
    // Has to be set before Begin, since a view gets its copy of OnHit when it is made.
    fight.Scene.OnHit = [&] { return shown.GetTask(); };
    fight.Begin();
    const auto enemy = fight.Enemy();
    const DamageInfo hit(6, {}, EffectAttribute::Fire);
    // One hit of 6 leaves 4 of 10, so it takes both to kill. Their reactions wait for the same
    // source, so the first is not over when the second begins.
    const Task<> first = enemy->InflictDamage(hit, {}), second = enemy->InflictDamage(hit, {});
    shown.TrySetResult();
    EXPECT_TRUE(first.IsDone() && second.IsDone());
    EXPECT_EQ(fight.Kills, 1);
}

TEST(Enemy, is_pushed_as_far_as_there_is_room_and_meets_what_lies_there) {
    const auto push = [](Skirmish& fight) {
        fight.Begin();
        const auto hit = [] { return DamageInfo(1, {}, EffectAttribute::Pure); };
        fight.Enemy()->TryMoveAndDamage(hit, fight.Hero->Transform(), {}, 3).GetResult();
        return fight.Drawing();
    };
    Skirmish free({"Hw..w"}), mined({"Hw..*"});
    // Pushed by 3 from X 1, it finds two free tiles and stops at X 3 before the other warrior;
    // with the mine instead, it gets all the way to X 4 and dies there.
    EXPECT_EQ(push(free), "H..ww");
    EXPECT_EQ(free.Enemy()->CurrentHp(), 9);
    EXPECT_EQ(push(mined), "H....");
    EXPECT_EQ(mined.Kills, 1);
}

TEST(Enemy, comes_back_instead_of_dying_while_the_debug_switch_is_on) {
    Skirmish fight({"w.H"});
    fight.Resurrect = true;
    fight.Begin();
    fight.Roster().KillAll({}, false).GetResult();
    EXPECT_EQ(dynamic_cast<WrittenView&>(fight.Enemy()->EnemyView()).Number, 10);
    EXPECT_EQ(fight.Enemy()->CurrentHp(), 10);
    EXPECT_EQ(fight.Drawing(), "w.H");
}

}   // namespace
}   // namespace battle
