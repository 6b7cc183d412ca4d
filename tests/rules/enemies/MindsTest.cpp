/*
 * Shows how each kind of enemy spends its turn: where it walks, when it strikes and whom it
 * spares. The tests draw a battle, run one or more enemy turns and compare the drawing, the story
 * or the health lost. All kinds start from the same default row, with 10 health, 3 damage, 3
 * steps, range 4 and 1 attack point, so differences come from the kind itself unless a test
 * changes the table or the spawn.
 */
#include "rules/enemies/Skirmish.h"

#include "rules/EnemyType.h"
#include "rules/StatusType.h"
#include "rules/records/Attack.h"
#include "rules/records/Stun.h"

namespace battle {
namespace {

/// Before and after one turn of three steps and a blow of three points.
TEST(Minds, lead_each_kind_its_own_way_in_a_turn) {
    struct Turn {
        std::vector<std::string_view> Before;
        std::string After;
        int Lost;   // by the hero
    };
    // A two by two kind is written once, at its lower left tile, and comes back on all four. In
    // the first row the warrior goes three tiles, from X 0 to 3, and strikes the hero at X 4 for
    // 3.
    const Turn turns[] = {
        {{"w...H"}, "...wH", 3},
        {{"....H", ".....", "r...."}, "r...H/...../.....", 3},
        {{"f...H"}, "...fH", 3},
        {{"W....H"}, "...W.H", 3},
        {{"m...H"}, "..m.H", 3},
        {{"g...H."}, "...g.H", 3},
        {{".....H", "x....."}, "....xH/......", 3},   // rolls from a line that it can reach
        {{"x.H"}, ".xH", 3},
        {{"x..*H"}, "....H", 3},   // explodes on the mine
        {{"F....H"}, "....FH", 3},
        {{"F...H"}, "...FH", 3},
        {{"......", "G....H"}, "...GG./...GGH", 3},
        {{"....", ".H.i", "...."}, "..../.Hi./....", 3},
        {{"Hb.", "b..", "..i"}, "Hb./bi./...", 3},   // no way beside him: it hits all around itself
        {{"D...H"}, "...DH", 3},
        {{"......", "K....H"}, "..KK../..KK.H", 3},
        {{"....", "L..H"}, "LL../LL.H", 3},
        {{"......", "L...H."}, ".LL.../.LL.H.", 3},
        {{"......", "L....H"}, "..LL../..LL.H", 0},   // has roared
        {{"H.p..."}, "H....p", 0},
    };
    for (const auto& [before, after, lost] : turns) {
        Skirmish fight(before);
        fight.Begin();
        fight.EnemyTurn();
        EXPECT_EQ(fight.Drawing(), after);
        EXPECT_EQ(fight.Hero->Lost, lost) << after;
    }
}

TEST(Minds, of_archers_and_wizards_find_their_distance_aim_and_strike_a_turn_later) {
    // With range 4 the archer ends four tiles from the hero both ways: forward to 7 - 3, and back
    // to 5 - 1. The wizard does the same from afar but backs off only to three.
    const std::pair<const char*, const char*> turns[] = {
        {"a......H", "...a...H"}, {"...a.H", ".a...H"}, {"z......H", "...z...H"}, {"...z.H", "..z..H"}};
    for (const auto& [before, after] : turns) {
        Skirmish fight({before});
        fight.Table[EnemyType::SkeletonWizard].CombatType = CombatType::Range;
        fight.Begin();
        fight.EnemyTurn();
        EXPECT_EQ(fight.Drawing(), after);
        EXPECT_EQ(fight.Hero->Lost, 0);
        fight.EnemyTurn();
        EXPECT_EQ(fight.Hero->Lost, 3) << before;
    }
}

TEST(Berserk, strikes_over_two_tiles_and_a_miner_over_the_corner) {
    const std::tuple<EnemyType, TilePosition, int> kinds[] = {
        {EnemyType::SkeletonBerserk, {.Z = 0, .X = 2}, 7},   // what stands between is struck, too
        {EnemyType::GhoulMiner, {.Z = 1, .X = 1}, 10},
    };
    for (const auto& [type, tile, barrel] : kinds) {
        Skirmish fight({"...", "Hb."});
        fight.Table[type].Speed = 0;
        fight.Begin();
        fight.Roster().SpawnEnemy({.EnemyType = type, .TilePosition = tile}, {}, {}, {}).GetResult();
        fight.EnemyTurn();
        EXPECT_EQ(fight.Hero->Lost, 3);
        // Begin placed the barrel first, so it is number 0. The berserk's blow strikes it as well,
        // 10 - 3 = 7; the miner's leaves it whole.
        EXPECT_EQ(fight.Enemy()->CurrentHp(), barrel);
    }
}

TEST(Warrior, has_new_points_in_each_turn) {
    Skirmish fight({"wH......"});
    fight.Begin();
    fight.EnemyTurn();
    // Now six steps are needed to stand beside him, three in each of the next two turns, and the
    // blow follows at the end of the second.
    fight.Hero->Place(TilePosition{.Z = 0, .X = 7});
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "...w...H");
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "......wH");
    EXPECT_EQ(fight.Hero->Lost, 6);
}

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
    // The slide costs no step, so the warrior still has two of its three when it comes to rest on
    // X 2.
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
    // In the last turn it shot and then aimed again, around X 2. That cross reaches only to X 1,
    // so he is out of it here.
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
    // Spawned later, these two stand last in the roster, X 0, 2, 1, 3, while the blasts run X 0,
    // 1, 2, 3. Each blast of 3 outdoes a barrel's 1 health, and only the last one reaches the
    // hero.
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
    // The bomb at Z 0 comes before the warrior in the roster. The warrior is kept idle so that all
    // the hero loses is the bomb's doing.
    fight.Enemy(1)->TryAddStatus(New<SkipTurnStatus>(9), {}).GetResult();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 0);
    // The default AdditionSpellValue of 2 is the count, so the second turn sets the bomb off. It
    // leaves the roster, and the warrior moves up to number 0, with 3 of its 10 health gone.
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
    EXPECT_EQ(fight.Enemy()->CurrentHp(), 7);
}

TEST(Bomb, is_as_strong_as_its_card_says) {
    Skirmish fight({".H"});
    fight.Begin();
    const EnemyDefOverride card{
        .Damage = 7, .Hp = 5, .AdditionSpellValue = 1, .AdditionalStatuses = {New<ElementalistStatus>(9)}};
    fight.Roster().SpawnEnemy({.EnemyType = EnemyType::Bomb}, {}, {}, {.DefOverride = card}).GetResult();
    EXPECT_EQ(fight.Enemy()->CurrentHp(), 5);
    EXPECT_TRUE(fight.Enemy()->HasStatus<ElementalistStatus>());
    // The card's 1 replaces the count of 2, so the bomb goes off in the first turn, with 7 points
    // instead of 3.
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 7);
}

TEST(Chest, flees_once_it_is_hurt_and_leaves_when_its_turns_are_over) {
    Skirmish fight({"Hc......"});
    fight.Table[EnemyType::Chest].Damage = 4;   // turns
    fight.Begin();
    const auto chest = fight.Enemy();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "Hc......");
    chest->InflictDamage({1, {}, EffectAttribute::Pure}, {}).GetResult();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "H...c...");
    chest->TryAddStatus(New<StunStatus>(2), {}).GetResult();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "H...c...");   // stunned, but it counts, and goes
    // This is the fourth turn since Begin: the quiet one and the stunned one count too. The chest
    // goes without a death, so Kills stays 0.
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "H.......");
    EXPECT_EQ(fight.Kills, 0);
}

}   // namespace
}   // namespace battle
