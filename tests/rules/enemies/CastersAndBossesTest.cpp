/*
 * Lets casters, bosses and other special enemies take their turns on small sketched maps and
 * checks where everybody ends up and who was hurt. A test draws a Skirmish, adjusts the Table of
 * enemy values before Begin, runs enemy turns, and compares the drawing, the hero's losses or the
 * roster. A speed of 0 keeps an enemy from walking, so that its special move shows by itself, and
 * 0 attack points or a skipped turn keep bystanders out of the result. Rows are drawn from the
 * highest Z down to Z 0, and enemies are numbered from the bottom row up, left to right.
 */
#include "rules/enemies/Skirmish.h"

#include "rules/EnemyType.h"
#include "rules/StatusType.h"
#include "rules/records/Stun.h"

namespace battle {
namespace {

// The portal opens in the first turn and the warrior steps out in the third, so the count is still
// 1 after two turns.
TEST(Priest, opens_a_portal_that_brings_a_warrior_two_turns_later) {
    Skirmish fight({"p..", "...", "...", "..H"});
    fight.Table[EnemyType::SkeletonPriest].Speed = 0;
    fight.Begin();
    fight.EnemyTurn();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Roster().AllEnemiesLeft(), 1);
    CompletionSource<> sound;
    // A sound that does not end by itself holds the third turn open: the warrior is already there,
    // but the round moves from 2 to 3 only when the sound is completed.
    fight.Scene.Sound = sound.GetTask();
    fight.EnemyTurn();
    ASSERT_EQ(fight.Roster().AllEnemiesLeft(), 2);
    EXPECT_EQ(fight.Enemy(1)->Model().Type(), EnemyType::SkeletonWarrior);
    EXPECT_EQ(fight.Round(), 2) << "the portal is still heard";
    sound.TrySetResult();
    EXPECT_EQ(fight.Round(), 3);
    fight.Enemy(1)->InflictDamage({99, {}, EffectAttribute::Pure}, {}).GetResult();
    EXPECT_EQ(fight.Roster().AllEnemiesLeft(), 1);
    EXPECT_EQ(fight.Kills, 0) << "nobody is paid for whom a priest brings";
    fight.EnemyTurn();
    EXPECT_EQ(fight.Roster().AllEnemiesLeft(), 1) << "the next one needs a new portal";
}

// Barrels take the other tiles around the priest, which leaves the one below it for the portal.
TEST(Priest, opens_its_portal_where_nobody_stands) {
    Skirmish fight({"bpb", "b.b"});
    fight.Begin();
    for (int turn = 0; turn < 3; ++turn) fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "bpb/bwb");
}

TEST(Priest, loses_its_portal_when_it_is_hurt) {
    Skirmish fight({"p..", "...", "...", "..H"});
    fight.Table[EnemyType::SkeletonPriest].Speed = 0;
    fight.Begin();
    fight.EnemyTurn();
    fight.EnemyTurn();
    // Hurt for 1 after two turns, the priest has to start over, so neither the third turn nor the
    // fourth brings a warrior.
    fight.Enemy()->InflictDamage({1, {}, EffectAttribute::Pure}, {}).GetResult();
    fight.EnemyTurn();   // begins again
    fight.EnemyTurn();
    EXPECT_EQ(fight.Roster().AllEnemiesLeft(), 1);
}

// The warrior has 10 health and is left with 4. The priest's strike at the hero takes 3 from it as
// well and leaves 1, and the later healing of 2 brings it to 3.
TEST(Priest, strikes_first_then_heals) {
    Skirmish fight({"Hpw"});
    fight.Table[EnemyType::SkeletonWarrior].AttackPoints = 0;
    fight.Begin();
    const auto warrior = fight.Enemy(1);
    warrior->InflictDamage({6, {}, EffectAttribute::Pure}, {}).GetResult();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
    EXPECT_EQ(warrior->CurrentHp(), 1);   // stood in the ring too
    // Takes the hero off his tile, so that the priest has nobody to strike and turns to healing.
    fight.Hero->FreeTransform();
    fight.EnemyTurn();
    EXPECT_EQ(warrior->CurrentHp(), 3);
}

// All three are brought from 10 down to 4, so the final digits, in the order barrel, priest,
// warrior, show who was healed: just the warrior, by 2. The priest walks from X 1 to X 4, then
// stops at X 5, three tiles from its ally, although it could go further.
TEST(Priest, walks_up_to_a_wounded_ally_but_heals_neither_a_barrel_nor_itself) {
    Skirmish fight({"bp......w"});
    fight.Table[EnemyType::SkeletonWarrior].AttackPoints = 0;
    fight.Begin();
    for (const auto& enemy : fight.Roster().Enemies()) {
        enemy->InflictDamage({6, {}, EffectAttribute::Pure}, {}).GetResult();
    }
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "b...p...w");
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "b....p..w");   // near enough
    std::string health;
    for (const auto& enemy : fight.Roster().Enemies()) health += std::to_string(enemy->CurrentHp());
    EXPECT_EQ(health, "446");
}

// The wizard marks in one turn and burns in the next, and the square stays where the hero stood
// when it was marked. Two tiles to the side he is out of it; one tile off on the diagonal he is
// still inside and loses 3.
TEST(Wizard, burns_the_marked_square_wherever_the_hero_went) {
    Skirmish fight({"H....", ".....", ".....", "z...."});
    fight.Table[EnemyType::SkeletonWizard].Speed = 0;
    fight.Table[EnemyType::SkeletonWizard].CombatType = CombatType::Range;
    fight.Begin();
    fight.EnemyTurn();
    fight.Hero->Place(TilePosition{.Z = 3, .X = 2});
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 0);
    fight.Hero->Place(TilePosition{.Z = 3, .X = 0});
    fight.EnemyTurn();
    fight.Hero->Place(TilePosition{.Z = 2, .X = 1});   // still in it
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
}

// In the first row both warriors are three tiles away, so the hero is pulled one tile to the left,
// from X 3 to X 2. In the second he already stands beside an ally, so the wizard marks him instead
// and burns him in the next turn.
TEST(Wizard, drags_the_hero_towards_an_ally_and_to_the_left_on_a_tie) {
    const std::tuple<const char*, std::string, int> rows[] = {{"w..H..w", "w.H...w", 0}, {"..wH...", "..wH...", 3}};
    for (const auto& [before, after, burnt] : rows) {
        Skirmish fight({".......", before, ".......", ".......", "...z..."});
        fight.Table[EnemyType::SkeletonWizard].Speed = 0;
        fight.Table[EnemyType::SkeletonWizard].CombatType = CombatType::Range;
        fight.Begin();
        for (const auto& enemy : fight.Roster().Enemies()) {
            if (enemy->Model().Type() == EnemyType::SkeletonWarrior) {
                // The warriors must neither walk nor strike, or the drawing and the losses would
                // no longer tell what the wizard did.
                enemy->TryAddStatus(New<SkipTurnStatus>(5), {}).GetResult();
            }
        }
        fight.EnemyTurn();
        EXPECT_EQ(fight.Drawing(), "......./" + after + "/......./......./...z...");
        fight.EnemyTurn();
        EXPECT_EQ(fight.Hero->Lost, burnt) << "it marks a fireball only where it does not drag";
    }
}

// The hero has left the marked square before the second turn, so the blast costs him nothing. In
// that same turn he is dragged from X 1 to X 2, towards the warrior at X 6.
TEST(Wizard, steps_back_and_drags_after_its_blast) {
    Skirmish fight({"......w.", "...z...H"});
    fight.Table[EnemyType::SkeletonWizard].CombatType = CombatType::Range;
    fight.Begin();
    fight.Enemy(1)->TryAddStatus(New<SkipTurnStatus>(5), {}).GetResult();
    fight.EnemyTurn();
    fight.Hero->Place(TilePosition{.Z = 0, .X = 1});
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "...z..w./..H.....");
    EXPECT_EQ(fight.Hero->Lost, 0);
}

TEST(UndeadKing, raises_a_warrior_in_every_third_turn) {
    Skirmish fight({".....H", "......", "......", "......", "......", "K....."});   // K: his lowest corner
    fight.Table[EnemyType::UndeadKing].Speed = 0;
    fight.Begin();
    std::string left;
    for (int turn = 0; turn < 4; ++turn) {
        fight.EnemyTurn();
        left += std::to_string(fight.Roster().AllEnemiesLeft());
    }
    EXPECT_EQ(left, "1122");
}

// The summoner is spawned at level 5 and becomes enemy 0, so whoever it raises within three turns
// is enemy 1, expected at level 4.
TEST(Summons, are_one_level_below_the_priest_or_king_who_raises_them) {
    for (const EnemyType type : {EnemyType::SkeletonPriest, EnemyType::UndeadKing}) {
        Skirmish fight({".....H", "......", "......", "......", "......", "......"});
        fight.Table[type].Speed = 0;
        fight.Begin();
        fight.Roster().SpawnEnemy({.EnemyType = type, .Level = 5}, {}, {}, {}).GetResult();
        for (int turn = 0; turn < 3; ++turn) fight.EnemyTurn();
        EXPECT_EQ(fight.Enemy(1)->Model().Level(), 4);
    }
}

TEST(MineLord, stuns_a_hero_who_keeps_away) {
    Skirmish fight({".....H", "......", "......", "......", "......", "L....."});
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_TRUE(fight.Hero->HasStatus<StunStatus>());
    EXPECT_EQ(fight.Hero->Lost, 0);
}

TEST(GhoulFighter, pushes_everybody_around_it) {
    Skirmish fight({".....", ".wfH.", "....."});
    fight.Table[EnemyType::SkeletonWarrior].AttackPoints = 0;
    fight.Begin();
    fight.EnemyTurn();
    // A row takes five characters and a slash, so the middle one starts at 6. The warrior has been
    // pushed from X 1 to X 0, while the hero is hurt but not moved.
    EXPECT_EQ(fight.Drawing().substr(6, 5), "w.fH.");   // this hero stands firm
    EXPECT_EQ(fight.Hero->Lost, 3);
    EXPECT_EQ(fight.Enemy(0)->CurrentHp(), 7);
}

TEST(Warden, hits_a_wedge_towards_a_hero_two_tiles_away) {
    Skirmish fight({"H....", ".....", "..W..", "....."});
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
}

TEST(Zombie, throws_a_knife_over_the_corner) {
    Skirmish fight({"H..", "...", ".m."});
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
    EXPECT_EQ(fight.Drawing(), "H../.../.m.");
}

// The speed of 0 shows that the roll is no ordinary walking: it covers one tile or three and still
// ends with a strike in the same turn.
TEST(DemonBomb, rolls_up_to_the_hero_and_strikes) {
    const std::pair<const char*, const char*> rows[] = {{"x..H", "..xH"}, {"x....H", "....xH"}};
    for (const auto& [before, after] : rows) {
        Skirmish fight({before});
        fight.Table[EnemyType::DemonBomb].Speed = 0;
        fight.Begin();
        fight.EnemyTurn();
        EXPECT_EQ(fight.Drawing(), after);
        EXPECT_EQ(fight.Hero->Lost, 3);
    }
}

// The roll ends on the ice beside the hero, and the bomb must not slide any further from there.
TEST(DemonBomb, stays_where_its_roll_ends_on_ice) {
    Skirmish fight({"x..~H..."});
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "...xH...");
}

// The kick is deadly and moves the bomb two tiles, from X 1 to X 3. It has to explode there, next
// to the warrior and out of the hero's reach, and not where it was hit.
TEST(DemonBomb, explodes_where_a_kick_has_sent_it) {
    Skirmish fight({"Hx..w"});
    fight.Begin();
    const auto hit = [] { return DamageInfo(99, {}, EffectAttribute::Pure); };
    fight.Enemy(0)->TryMoveAndDamage(hit, fight.Hero->Transform(), {}, 2).GetResult();
    EXPECT_EQ(fight.Hero->Lost, 0);
    // The dead bomb has left the roster, so enemy 0 is the warrior now, with 10 - 3 health.
    EXPECT_EQ(fight.Enemy(0)->CurrentHp(), 7);
}

TEST(DemonGrunt, shoves_once_where_there_is_room) {
    Skirmish fight({"gH."});
    // Even with 3 attack points the grunt may push the hero just one tile and hurt him once.
    fight.Table[EnemyType::DemonGrunt].AttackPoints = 3;
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), "g.H");
    EXPECT_EQ(fight.Hero->Lost, 3);
}

TEST(DemonFatty, charges_over_one_free_tile_for_nothing) {
    Skirmish fight({"F.H"});
    fight.Table[EnemyType::DemonFatty].Speed = 0;
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Drawing(), ".FH");
    EXPECT_EQ(fight.Hero->Lost, 3);

    // Not behind what stands between them, though one step would bring it nearer to him, nor round it.
    for (const std::string below : {".b.", "..."}) {
        Skirmish apart({"FbH", below});
        apart.Table[EnemyType::DemonFatty].Speed = 0;
        apart.Begin();
        apart.EnemyTurn();
        EXPECT_EQ(apart.Drawing(), "FbH/" + below);
        EXPECT_EQ(apart.Hero->Lost, 0);
    }
}

// The large one covers two by two tiles from its lowest corner, and the four imps take exactly
// those.
TEST(DemonFatty, leaves_four_imps_when_it_is_large_and_they_go_with_it_when_all_are_killed) {
    Skirmish fight({"...H", "....", "G..."});
    fight.Begin();
    fight.Enemy()->InflictDamage({99, {}, EffectAttribute::Pure}, {}).GetResult();
    // The imps do not appear within the damage call, so some frames have to pass before the
    // drawing is taken.
    for (int i = 0; i < 3; ++i) fight.Loop.RunFrame(0.1f);
    EXPECT_EQ(fight.Drawing(), "...H/ii../ii..");

    Skirmish other({"...H", "....", "G..."});
    other.Begin();
    // Killing everybody must include the imps that the death itself would leave; the task has to
    // finish with nobody on the roster.
    const Task<> end = other.Roster().KillAll({}, false);
    for (int i = 0; i < 5; ++i) other.Loop.RunFrame(0.1f);
    EXPECT_TRUE(end.IsDone());
    EXPECT_EQ(other.Roster().AllEnemiesLeft(), 0);
}

// The imp stands in a lower row and is therefore enemy 0, the lord enemy 1. Eating it heals the
// lord by 3, from 5 to 8.
TEST(DemonLord, eats_an_imp_and_burns_the_rays_in_its_next_turn) {
    Skirmish fight({"D....", ".....", ".....", "....i", "H...."});
    fight.Table[EnemyType::DemonImp].AttackPoints = 0;
    fight.Table[EnemyType::DemonLord].Speed = 0;
    fight.Begin();
    const auto lord = fight.Enemy(1);
    lord->InflictDamage({5, {}, EffectAttribute::Pure}, {}).GetResult();
    fight.EnemyTurn();
    EXPECT_EQ(lord->CurrentHp(), 8);
    EXPECT_EQ(fight.Roster().AllEnemiesLeft(), 1);
    // Read after the first turn, because the hero has to be put in the row where the lord stands
    // now, on one of its rays.
    const TilePosition beside = lord->Transform().ToTile();
    fight.Hero->Place(TilePosition{.Z = beside.Z, .X = 0});
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
}

// What lies around the imp kills the lord on arrival. The enemy whose turn it is thus disappears
// during that turn, and the round still has to be completed, with the imp left over.
TEST(DemonLord, may_die_where_it_arrives) {
    Skirmish fight({"D....", ".....", ".***.", ".*i*.", ".***."});
    fight.Table[EnemyType::DemonImp].AttackPoints = 0;
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Round(), 1);
    EXPECT_EQ(fight.Roster().AllEnemiesLeft(), 1);
    EXPECT_EQ(fight.Enemy()->Model().Type(), EnemyType::DemonImp);
}

TEST(DemonImp, hits_all_around_it_from_a_corner_that_it_cannot_leave) {
    Skirmish fight({"H..", ".i.", "..."});
    fight.Table[EnemyType::DemonImp].Speed = 0;
    fight.Begin();
    fight.EnemyTurn();
    EXPECT_EQ(fight.Hero->Lost, 3);
}

TEST(DemonImp, summons_others_by_its_status) {
    Skirmish fight({"H...i"});
    fight.Table[EnemyType::DemonImp].Speed = 0;
    // Gives the imp a summoning status through the table. The counts of 1, 2, 2 and 3 show a new
    // warrior in every second turn.
    fight.Table.Statuses[EnemyType::DemonImp] = {{StatusType::SummonMob, {"SkeletonWarrior", "2", "Summoned"}}};
    fight.Begin();
    std::string left;
    for (int turn = 0; turn < 4; ++turn) {
        fight.EnemyTurn();
        left += std::to_string(fight.Roster().AllEnemiesLeft());
    }
    EXPECT_EQ(left, "1223");
}

}   // namespace
}   // namespace battle
