/*
 * Plays the hero's cards in small battles drawn as rows of text and checks what they do to health,
 * positions, statuses and action points. A test builds a CardFight from rows and cards, asks for
 * the area that a card covers when aimed at a tile, uses the card, and then reads the hero, the
 * enemies or the ground. An area is optional: an empty one means that the card cannot be aimed
 * there. Unless a test sets up other values, the hero starts with 40 health and an enemy with 100.
 * The last tests cover how decks are built before a battle.
 */
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>

#include "CardFight.h"
#include "base/Container.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/abilities/AbilityKinds.h"
#include "rules/abilities/cards/Spells.h"
#include "rules/flow/LevelInteractor.h"
#include "rules/records/Attack.h"
#include "rules/records/Choices.h"
#include "rules/records/Defence.h"
#include "rules/records/Stun.h"

using namespace battle;

namespace {

// Gives the card three different numbers, 3, 2 and 4, so that an expected result shows which of
// them a kind reads. Many expectations below rest on these values, so changing one here shifts
// them all.
CardStatsModel CardOf(CardType type) {
    CardStatsModel card = Card(type, 3);
    card.AdditionValue = 2;
    card.AdditionValue1 = 4;
    return card;
}

}   // namespace

// Goes through the enumerators of CardType by reflection, so a new kind is covered as soon as it
// has an ability. The rule under test is that preview and use agree on every tile, with the loss
// of health compared to the number shown.
TEST(Cards, every_kind_can_be_aimed_and_deals_what_its_preview_shows) {
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<CardType>>([](auto kind) {
        // Kinds for which no ability is registered have nothing to aim and are passed over.
        if (!FindAbilityKind(kind.value)) return;
        SCOPED_TRACE(kind.name);
        // Every tile of the map: what the card may do there has to be what it shows.
        int uses = 0, hits = 0;
        // The bounds follow the sketch, six columns by five rows, and have to change together with
        // it.
        for (int x = 0; x < 6; ++x) {
            for (int z = 0; z < 5; ++z) {
                // A fresh fight for each tile, because a use changes health and places and would
                // spoil the comparison for the next tile.
                CardFight fight({"......", ".ab...", ".cHd.e", ".....#", "*....."}, {CardOf(kind.value)});
                // The hero's bonus makes an attack differ from the number on its card, so a
                // preview that read the bare card would be caught.
                fight.Hero->DamageCalculator().Add(New<EffectTypeAbilityModificator>(1, EffectType::Attack));
                AbilityController& ability = fight.Aim(kind.value);
                const auto area = fight.Area(ability, {.Z = z, .X = x});
                // A refused tile is no failure in itself; the count of uses after the loops makes
                // sure that not every tile was refused.
                if (!area) continue;
                ++uses;
                const auto preview = New<PossibleDamageView>();
                preview->ShowDamage(*area, ability, {});
                // The previewed numbers are copied now, since hiding the preview takes them back
                // to 0 before the card is used.
                std::map<char, int> shown;
                for (const auto& [mark, enemy] : fight.Enemies) shown[mark] = enemy.Previewed();
                preview->HideDamage();
                fight.Use(kind.value, {.Z = z, .X = x});
                for (const auto& [mark, enemy] : fight.Enemies) {
                    EXPECT_EQ(100 - enemy->CurrentHp(), shown[mark]) << mark << " when aimed at " << x << "," << z;
                    EXPECT_EQ(enemy.Previewed(), 0);
                    hits += enemy->CurrentHp() < 100;
                }
                // Whatever the card marked as dangerous while it was played has to be unmarked
                // when its use is over.
                EXPECT_FALSE(fight.Marked);
            }
        }
        EXPECT_GT(uses, 0);
        const CardDamage damage = FindAbilityKind(kind.value)->Damage;
        // A bomb and a mine have damage in their description but hurt nobody in the moment they
        // are placed, so for them the expected number of hits is zero, as for kinds without
        // damage.
        const bool placesSomething = kind.value == CardType::Bomb || kind.value == CardType::Mine;
        EXPECT_EQ(hits > 0, damage != CardDamage::None && !placesSomething);
    });
}

// Aims twice with one preview and without hiding it in between: the second ShowDamage has to clear
// what the first one put on the left enemy.
TEST(Cards, are_previewed_only_where_they_are_aimed_now) {
    CardFight fight({"aHb"}, {Card(CardType::BasicAttack, 1)});
    AbilityController& ability = fight.Aim(CardType::BasicAttack);
    const auto preview = New<PossibleDamageView>();
    preview->ShowDamage(*fight.Area(ability, {.Z = 0, .X = 0}), ability, {});
    EXPECT_EQ(fight.Enemies['a'].Previewed(), 1);
    preview->ShowDamage(*fight.Area(ability, {.Z = 0, .X = 2}), ability, {});
    EXPECT_EQ(fight.Enemies['a'].Previewed(), 0);
    EXPECT_EQ(fight.Enemies['b'].Previewed(), 1);
}

// Fetches the ability by hand slot and not by kind, because a lookup by kind cannot tell two equal
// kinds apart. The sum in dealt grows by each card's own damage, 3 and 8, so the check holds in
// whichever order the hand lists them.
TEST(Cards, two_of_one_kind_are_each_played_with_their_own_numbers) {
    CardFight fight({"Ha"}, {Card(CardType::BasicAttack, 3), Card(CardType::BasicAttack, 8)});
    int dealt = 0;
    for (const auto& slot : fight.Hero->CardHandService().CardsInHand()) {
        AbilityController& ability = fight.Abilities->GetAbilityController(*slot);
        EXPECT_EQ(ability.Damage(), slot->AbilityCard()->Damage());
        ability.Use(*fight.Area(ability, {.Z = 0, .X = 1}), {}).GetResult();
        dealt += slot->AbilityCard()->Damage();
        EXPECT_EQ(100 - fight.Enemies['a']->CurrentHp(), dealt);
    }
}

// Puts the hero on corners and edges of an 8 by 8 map, where part of the ring around him falls
// outside, with two enemies on neighbouring tiles.
TEST(Cards, attacks_around_the_hero_work_at_every_edge_and_grow_with_the_number_hit) {
    for (const CardType type : {CardType::MassiveAttack, CardType::SeismoJump}) {
        for (const TilePosition corner : {TilePosition{0, 0}, {0, 7}, {7, 0}, {7, 7}, {7, 3}, {3, 7}}) {
            CardFight fight(std::vector<std::string_view>(8, "........"), {Card(type, 3)});
            fight.Hero->Place(corner);
            // Points from the edge into the map: a coordinate of 7 gives -1, while 0 and 3 give 1.
            // For the hero at Z 7, X 3 that is Z -1, X 1, so his neighbours stand at Z 6, X 3 and
            // Z 7, X 4.
            const TilePosition inwards{.Z = corner.Z > 3 ? -1 : 1, .X = corner.X > 3 ? -1 : 1};
            std::vector<SketchedEnemy> enemies;
            for (const TilePosition at : {TilePosition{.Z = inwards.Z, .X = 0}, {.Z = 0, .X = inwards.X}}) {
                enemies.push_back(fight.NewEnemy(corner + at, EnemyType::DemonImp));
            }
            // The tile aimed at is the diagonal one, which is empty, so the enemies are hit by the
            // area and not by being aimed at.
            ASSERT_TRUE(fight.CanUse(type, corner + inwards)) << corner;
            fight.Use(type, corner + inwards);
            for (const auto& enemy : enemies) {
                // The massive attack multiplies its 3 by the two enemies hit and takes 6 from
                // each; the jump takes its plain 3.
                EXPECT_EQ(100 - enemy->CurrentHp(), type == CardType::MassiveAttack ? 6 : 3) << corner;
            }
        }
    }
}

// Measures range along a row and along a diagonal. On a map of 12 tiles the last one is 11 steps
// away, so a 10 in the table shows a limit of the card itself, while 11 means that it reaches the
// edge.
TEST(Cards, reach_only_so_far) {
    struct Case {
        CardType Type;
        int Straight, Diagonal;   // steps to the farthest tile that it can hit
    };
    for (const auto& [type, straight, diagonal] : {Case{CardType::BasicAttack, 1, 0},
                                                   {CardType::Exile, 1, 0},
                                                   {CardType::Feint, 1, 0},
                                                   {CardType::Kick, 1, 0},
                                                   {CardType::Stun, 1, 0},
                                                   {CardType::TitansWrath, 1, 0},
                                                   {CardType::Mine, 1, 0},
                                                   {CardType::StrongAttack, 2, 0},
                                                   {CardType::Bomb, 2, 2},
                                                   {CardType::Charge, 10, 0},
                                                   {CardType::SpearsLightning, 10, 0},
                                                   {CardType::FireBall, 11, 11}}) {
        CardFight fight(std::vector<std::string_view>(12, "............"), {CardOf(type)});
        // From X 0 the X of a tile equals its distance in steps, which is what lets reach compare
        // plain coordinates.
        fight.Hero->Place(TilePosition{.Z = 0, .X = 0});
        // Tries each step along the way and keeps the largest X found in the covered areas, not
        // the tile aimed at: a strong attack gives 2 because its area goes beyond the neighbour.
        // Refused steps are skipped without ending the search, and the result is 0 if none is
        // accepted.
        const auto reach = [&](TilePosition way) {
            int farthest = 0;
            for (int step = 1; step < 12; ++step) {
                const auto area = fight.Area(fight.Aim(type), way * step);
                if (!area) continue;
                for (const TilePosition tile : area->TilesPositions) farthest = std::max(farthest, tile.X);
            }
            return farthest;
        };
        EXPECT_EQ(reach({.Z = 0, .X = 1}), straight) << static_cast<int>(type);
        EXPECT_EQ(reach({.Z = 1, .X = 1}), diagonal) << static_cast<int>(type);
    }
}

// The hero strikes the enemy on his right, which must turn him that way. The status then halves a
// hit of 10 from the right to 5 and lets one from the left through whole.
TEST(Cards, turn_the_hero_to_whom_he_strikes_and_his_shield_covers_that_side) {
    for (const CardType type : {CardType::BasicAttack, CardType::Charge}) {
        CardFight fight({"aHb"}, {CardOf(type)});
        fight.Hero->TryAddStatus(New<BlockFrontDamageStatus>(9, 50.0f), {}).GetResult();
        fight.Use(type, {.Z = 0, .X = 2});
        // Passes the attacker's transform as the origin of the damage, from which the side is
        // worked out, and returns the loss of this hit alone, so the calls do not affect each
        // other.
        const auto hitFrom = [&](char mark) {
            const int before = fight.Hero->CurrentHp();
            fight.Hero->InflictDamage({10, fight.Enemies[mark]->Transform(), EffectAttribute::Physic}, {}).GetResult();
            return before - fight.Hero->CurrentHp();
        };
        EXPECT_EQ(hitFrom('b'), 5);
        EXPECT_EQ(hitFrom('a'), 10);
    }
}

TEST(Cards, those_that_only_help_the_hero_mark_no_danger) {
    for (const CardType type : {CardType::Healing, CardType::UltimateMagic, CardType::Shield, CardType::Pray}) {
        CardFight fight({"H.a"}, {CardOf(type)});
        fight.Use(type, {.Z = 0, .X = 2});
        // Asks WasMarked and not Marked, because a finished use leaves nothing marked and Marked
        // would be false even for an attack.
        EXPECT_FALSE(fight.WasMarked) << static_cast<int>(type);
    }
}

// The last row of a sketch is Z 0, so the hero stands at Z 0, X 0. The range counts steps along
// both axes: 0 + 4 and 1 + 3 are accepted, 0 + 5 and 1 + 4 are not.
TEST(Cards, a_grenade_reaches_the_tiles_at_the_edge_that_lie_in_its_range) {
    CardFight fight({"........", "H......."}, {Card(CardType::Grenade)});
    EXPECT_TRUE(fight.CanUse(CardType::Grenade, {.Z = 0, .X = 4}));
    EXPECT_TRUE(fight.CanUse(CardType::Grenade, {.Z = 1, .X = 3}));
    EXPECT_FALSE(fight.CanUse(CardType::Grenade, {.Z = 0, .X = 5}));
    EXPECT_FALSE(fight.CanUse(CardType::Grenade, {.Z = 1, .X = 4}));
    fight.Use(CardType::Grenade, {.Z = 0, .X = 1});
    EXPECT_EQ(fight.Hero->CurrentHp(), 37) << "the blast knows no friends";
}

TEST(Cards, a_magic_arrow_flies_to_anybody_near_but_the_hero_himself) {
    CardFight fight({"Ha.b"}, {CardOf(CardType::MagicArrow)});
    EXPECT_TRUE(fight.CanUse(CardType::MagicArrow, {.Z = 0, .X = 1}));
    EXPECT_FALSE(fight.CanUse(CardType::MagicArrow, {.Z = 0, .X = 3}));
    EXPECT_FALSE(fight.CanUse(CardType::MagicArrow, {.Z = 0, .X = 0}));
}

// Both statuses change the cards, one the range of the arrow and one the damage of the charge: 150
// percent of 3 is 4.5, which becomes 5.
TEST(Cards, keep_what_the_heros_skills_give_them_for_the_whole_battle) {
    CardFight fight({"Ha.b"}, {CardOf(CardType::MagicArrow), CardOf(CardType::Charge)});
    fight.Hero->TryAddStatus(New<AllMapMagicArrowAbilityStatus>(1), {}).GetResult();
    fight.Hero->TryAddStatus(New<BuffChargeAbilityStatus>(1, 150.0f), {}).GetResult();
    // NextTurn runs after each pass, so the second pass sees the cards one turn later, when the
    // gifts must still be there.
    for (int turn = 0; turn < 2; ++turn, fight.NextTurn()) {
        EXPECT_TRUE(fight.CanUse(CardType::MagicArrow, {.Z = 0, .X = 3}));
        EXPECT_EQ(fight.Aim(CardType::Charge).Damage(), 5);
    }
}

// The charge runs from X 0 to X 3, the tile before its target, where the sketch has laid a ground
// that counts who enters it. Three charges in a row check a run, a hit without a run and a run
// without a target.
TEST(Cards, a_charge_stops_before_its_target_and_stuns_who_survives) {
    CardFight fight({"H..~a"}, {CardOf(CardType::Charge)});
    const auto place = [&] { return fight.Hero->Transform().ToTile(); };
    // Looks at the hero's place from inside the damage event, because a check after the use could
    // not tell whether he moved before or after the hit.
    const auto hit = fight.Enemies['a']->OnEndInflictDamageEvent().Subscribe(
        [&] { EXPECT_EQ(place(), (TilePosition{.Z = 0, .X = 3})) << "where a blast of the target would reach him"; });
    fight.Use(CardType::Charge, {.Z = 0, .X = 4});
    EXPECT_EQ(place(), (TilePosition{.Z = 0, .X = 3}));
    EXPECT_TRUE(fight.Hero->WasMovement());
    EXPECT_EQ(fight.Enemies['a']->GetStatus<StunStatus>()->Duration, 2);
    EXPECT_EQ(fight.Ground->Entries, 1);
    // With no way left to run he still strikes, so two hits of 3 leave 94, and staying on his tile
    // must not count as another entry.
    fight.Use(CardType::Charge, {.Z = 0, .X = 4});   // beside it now
    EXPECT_EQ(place(), (TilePosition{.Z = 0, .X = 3}));
    EXPECT_EQ(fight.Enemies['a']->CurrentHp(), 94);
    EXPECT_EQ(fight.Ground->Entries, 1) << "he has not left it";
    // Aimed back at X 2, he does not stop on the tile aimed at but runs on to X 0.
    fight.Use(CardType::Charge, {.Z = 0, .X = 2});
    EXPECT_EQ(place(), (TilePosition{.Z = 0, .X = 0})) << "to the end of a free line";
}

TEST(Cards, a_blink_sets_off_what_lies_on_its_tile) {
    CardFight fight({"H.a~"}, {Card(CardType::Blink, 3)});
    EXPECT_FALSE(fight.CanUse(CardType::Blink, {.Z = 0, .X = 2}));
    fight.Use(CardType::Blink, {.Z = 0, .X = 3});
    EXPECT_EQ(fight.Ground->Entries, 1);
    EXPECT_EQ(fight.Hero->Transform().ToTile(), (TilePosition{.Z = 0, .X = 3}));
    EXPECT_EQ(fight.Ground->From, fight.Hero->Transform()) << "on ice he would slide on";
    EXPECT_TRUE(fight.Hero->WasMovement());
    // The mark of having moved belongs to one turn and is cleared when the next one begins.
    fight.Hero->OnTurnEntry({}).GetResult();
    EXPECT_FALSE(fight.Hero->WasMovement()) << "in the next turn";
}

TEST(Cards, a_prayer_strengthens_attacks_until_the_turn_ends) {
    CardFight fight({"Ha"}, {Card(CardType::Pray, 2), Card(CardType::BasicAttack, 3)});
    int shown = 0;
    // Subscribes before the prayer is used, since the raised number, 3 + 2, is expected to arrive
    // with the change of the card in the hand.
    const auto shows = fight.Slot(CardType::BasicAttack).EventCardChange().Subscribe([&](IHandSlot::CardChange change) {
        shown = change.NewCard->Damage();
    });
    fight.Use(CardType::Pray, {.Z = 0, .X = 0});
    EXPECT_EQ(shown, 5);
    EXPECT_EQ(fight.Aim(CardType::BasicAttack).Damage(), 5);
    fight.Hero->OnTurnEnd({}).GetResult();
    EXPECT_EQ(fight.Aim(CardType::BasicAttack).Damage(), 3);
}

// The costs come from two sources: the subscription adds one when the card changes, and the loop
// adds one in each of three turns. The expected list of four therefore also demands exactly one
// change event; a second would add a fifth entry.
TEST(Cards, an_ultimate_magic_makes_magic_cheaper_for_its_turns) {
    CardStatsModel magic = Card(CardType::UltimateMagic, 2);
    magic.AdditionValue = 1;
    CardFight fight({"H"}, {magic, Card(CardType::MagicArrow, 3, EffectAttribute::Magic)});
    IHandSlot& slot = fight.Slot(CardType::MagicArrow);
    const IAbilityCard& arrow = *slot.AbilityCard();
    std::vector<int> costs;
    const auto shows = slot.EventCardChange().Subscribe([&](auto) { costs.push_back(arrow.Cost()); });
    fight.Use(CardType::UltimateMagic, {.Z = 0, .X = 0});
    for (int turn = 0; turn < 3; ++turn, fight.NextTurn()) costs.push_back(arrow.Cost());
    EXPECT_EQ(costs, (std::vector{1, 1, 1, 2})) << "at once in the hand, then in each turn";
}

// A normal turn has 5 points. The concentration adds the card's 3 and gives 8, the wrath applies
// the second value of -1 and gives 4, and one turn later both are back at 5.
TEST(Cards, a_concentration_gives_points_in_the_next_turn_and_a_titans_wrath_takes_them) {
    for (const auto& [type, points] :
         {std::pair{CardType::Concentration, std::vector{8, 5}}, {CardType::TitansWrath, {4, 5}}}) {
        CardStatsModel card = Card(type, 3);
        card.AdditionValue = -1;
        CardFight fight({"H."}, {card});
        fight.Use(type, {.Z = 0, .X = 1});   // hits nobody
        std::vector<int> turns;
        for (int turn = 0; turn < 2; ++turn) {
            fight.NextTurn();
            turns.push_back(fight.Hero->ActionPointsService().Point());
        }
        EXPECT_EQ(turns, points);
    }
}

// The shield of 5 swallows a hit of 4. The 1 that is left of it must not survive the turn, so the
// next hit of 4 leaves 36 and not 37.
TEST(Cards, a_shield_takes_the_hits_until_the_next_turn_and_healing_gives_back_what_is_lost) {
    CardStatsModel shield = Card(CardType::Shield, 5);
    shield.AdditionValue = 1;
    CardFight fight({"H"}, {shield, Card(CardType::Healing, 3)});
    const auto healthAfter = [&](int damage) {
        fight.Hero->InflictDamage({damage, {}, EffectAttribute::Physic}, {}).GetResult();
        return fight.Hero->CurrentHp();
    };
    fight.Use(CardType::Shield, {.Z = 0, .X = 0});
    EXPECT_EQ(healthAfter(4), 40);
    fight.NextTurn();
    EXPECT_EQ(healthAfter(4), 36);
    fight.Use(CardType::Healing, {.Z = 0, .X = 0});
    EXPECT_EQ(fight.Hero->CurrentHp(), 39);
    // Healing stops at full health: 39 + 3 would be 42, but he has 40 at most.
    fight.Use(CardType::Healing, {.Z = 0, .X = 0});
    EXPECT_EQ(fight.Hero->CurrentHp(), 40);
}

TEST(Cards, that_push_do_so_as_far_as_there_is_room) {
    struct Case {
        CardType Type;
        std::string_view Row;
        int X;   // where the neighbour ends
    };
    // A kick moves by the second value, 2, so the neighbour goes from X 1 to X 3, or to X 2 if
    // somebody stands at X 3. The jump pushes one tile. A push cut short costs no extra health,
    // hence 97 in all rows.
    for (const auto& [type, row, x] : {Case{CardType::Kick, "Ha...", 3},   // by its second value
                                       {CardType::Kick, "Ha.b.", 2},
                                       {CardType::SeismoJump, "Ha...", 2}}) {
        CardFight fight({row}, {CardOf(type)});
        fight.Use(type, {.Z = 0, .X = 1});
        EXPECT_EQ(fight.Enemies['a']->Transform().ToTile().X, x) << row;
        EXPECT_EQ(fight.Enemies['a']->CurrentHp(), 97) << row;
    }
}

TEST(Cards, that_stun_do_so_for_their_turns) {
    // The two kinds read the numbers the other way round: Stun deals the second value, 2, and
    // lasts for the first, 3, while the lightning deals 3 and lasts for 2.
    for (const auto& [type, damage, turns] : {std::tuple{CardType::Stun, 2, 3}, {CardType::SpearsLightning, 3, 2}}) {
        CardFight fight({"Ha"}, {CardOf(type)});
        fight.Use(type, {.Z = 0, .X = 1});
        EXPECT_EQ(100 - fight.Enemies['a']->CurrentHp(), damage);
        EXPECT_EQ(fight.Enemies['a']->GetStatus<StunStatus>()->Duration, turns);
    }
}

// The enemies get 10 health here so that a feint of 10 kills. It pays back 2 points on top of 5 if
// another enemy is left; a barrel does not count as one.
TEST(Cards, a_feint_pays_back_only_a_kill_that_leaves_somebody_to_fight) {
    const std::pair<std::string_view, int> cases[] = {{"Hab", 7}, {"Ha*", 5}, {"Ha.", 5}};
    for (const auto& [row, points] : cases) {
        CardFight fight({row}, {Card(CardType::Feint, 10)}, 10);
        fight.Use(CardType::Feint, {.Z = 0, .X = 1});
        EXPECT_EQ(fight.Hero->ActionPointsService().Point(), points) << row;
    }
}

TEST(Cards, a_mocked_enemy_acts_at_once_and_then_skips_turns) {
    CardFight fight({"H..a.*"}, {CardOf(CardType::Mockery)});
    int turns = 0;
    // Replaces what the enemy does in its turn by a counter, so the test sees whether the mockery
    // made it act.
    fight.Enemies['a'].Mind->OnTurn = [&] { ++turns; };
    fight.Use(CardType::Mockery, {.Z = 0, .X = 3});
    EXPECT_EQ(turns, 1);
    EXPECT_EQ(fight.Enemies['a']->GetStatus<SkipTurnStatus>()->Duration, 2);
    fight.Use(CardType::Mockery, {.Z = 0, .X = 3});
    fight.Use(CardType::Mockery, {.Z = 0, .X = 5});
    EXPECT_EQ(turns, 1);
    EXPECT_EQ(fight.Enemies['a']->CurrentHp(), 97) << "who skips turns already is not mocked again";
    EXPECT_EQ(fight.Enemies['*']->CurrentHp(), 100) << "nor is a barrel";

    CardFight second({"H..a"}, {CardOf(CardType::Mockery)});
    // Stands for an enemy that dies during the turn it was provoked into. The use has to end
    // normally, without a status for the dead and with its marks removed.
    second.Enemies['a'].Mind->OnTurn = [] { throw EnemyDeadException(); };
    second.Use(CardType::Mockery, {.Z = 0, .X = 3});
    EXPECT_FALSE(second.Enemies['a']->HasStatus<SkipTurnStatus>());
    EXPECT_FALSE(second.Marked);
}

TEST(Cards, a_strong_attack_pushes_only_who_stands_on_the_far_tile_and_stuns_by_chance) {
    struct Case {
        std::string_view Row, After;
        float Chance;
    };
    // Both rows give the hero both skills. The column of a letter in the second string is the X
    // expected for that enemy, so a on the near tile stays while b goes from 2 to 3. The chance is
    // in percent: 100 must stun, and 1 is not taken for certainty.
    for (const auto& [row, after, chance] : {Case{"Hab..", "Ha.b.", 100}, {"Ha...", "Ha...", 1}}) {
        CardFight fight({row}, {Card(CardType::StrongAttack)});
        fight.Hero->TryAddStatus(New<MovingStrongAttackStatus>(9, 1), {}).GetResult();
        fight.Hero->TryAddStatus(New<StunningStrongAttackStatus>(9, chance, 2), {}).GetResult();
        fight.Use(CardType::StrongAttack, {.Z = 0, .X = 1});
        for (const auto& [mark, enemy] : fight.Enemies) EXPECT_EQ(enemy->Transform().ToTile().X, after.find(mark));
        EXPECT_EQ(fight.Enemies['a']->HasStatus<StunStatus>(), chance == 100);
    }
}

// What is placed takes its damage at the moment of playing, with the hero's bonus: 3 + 4 is 7. The
// bomb also gets the second value as its health and carries one more status from the elementalist.
TEST(Cards, a_bomb_and_a_mine_carry_the_damage_that_the_card_has_now) {
    CardFight fight({"H.."}, {CardOf(CardType::Bomb), CardOf(CardType::Mine)});
    fight.Hero->DamageCalculator().Add(New<EffectTypeAbilityModificator>(4, EffectType::Attack));
    fight.Hero->TryAddStatus(New<ElementalistStatus>(9), {}).GetResult();
    fight.Use(CardType::Bomb, {.Z = 0, .X = 1});
    fight.Use(CardType::Mine, {.Z = 0, .X = 1});
    ASSERT_TRUE(fight.Bomb);
    EXPECT_EQ(fight.Bomb->Damage, 7);
    EXPECT_EQ(fight.Bomb->Hp, 2);
    EXPECT_EQ(fight.Bomb->AdditionSpellValue, 4) << "its countdown";
    EXPECT_EQ(fight.Bomb->AdditionalStatuses.size(), 1u);
    EXPECT_EQ(fight.MineDamage, 7);
}

TEST(Cards, of_an_elementalist_take_the_element_that_hurts_most) {
    // The enemy takes one and a half times the damage from fire. Without the status the 4 stays as
    // it is and leaves 96; with it the attack becomes fire, 6, and leaves 94.
    for (const auto& [isElementalist, health] : {std::pair{false, 96}, {true, 94}}) {
        CardFight fight({"Ha"}, {Card(CardType::BasicAttack, 4)});
        const auto& enemy = fight.Enemies['a'];
        enemy->TryAddStatus(New<FireEffectWeaknessStatus>(9, 1.5f, ModifierType::Multiplier), {}).GetResult();
        if (isElementalist) fight.Hero->TryAddStatus(New<ElementalistStatus>(9), {}).GetResult();
        fight.Use(CardType::BasicAttack, {.Z = 0, .X = 1});
        EXPECT_EQ(enemy->CurrentHp(), health);
    }
}

TEST(Cards, a_card_that_is_being_played_ends_with_its_battle) {
    CardFight fight({"Ha"}, {CardOf(CardType::TitansWrath)});
    const auto battle = New<Container>();
    {
        // The abilities have to be made while this scope is open, so that they belong to the
        // battle's container and end with it.
        const Object::ScopeGuard scope(battle.Get());
        fight.Abilities = fight.NewAbilities();
    }
    AbilityController& ability = fight.Aim(CardType::TitansWrath);
    // The task is kept and not waited for, so the card is still in the middle of its play, with
    // its tiles marked, when the battle is disposed.
    const Task<> use = ability.Use(*fight.Area(ability, {.Z = 0, .X = 1}), {});
    EXPECT_TRUE(fight.Marked);
    battle->Dispose();
    fight.Loop.RunFrame(0.02f);
    EXPECT_EQ(use.Status(), TaskStatus::Cancelled);
    EXPECT_FALSE(fight.Marked);
    EXPECT_EQ(fight.Enemies['a']->CurrentHp(), 100);
}

// These spells are made straight from their factories and borrow the card of a basic attack, whose
// damage they then deal.
TEST(Cards, spells_without_a_card_can_be_given_one) {
    struct Case {
        Ref<AbilityController> (*Make)(const AbilityServices&);
        TilePosition Aim;
        const char* Hit;   // of hero and enemies
    };
    for (const auto& [make, aim, hit] : {Case{cards::FireWall, {.Z = 0, .X = 2}, "a"},
                                         {cards::Armageddon, {.Z = 0, .X = 0}, "Hab"},
                                         {cards::Lightning, {.Z = 0, .X = 2}, "a"}}) {
        CardFight fight({"H.a.b"}, {Card(CardType::BasicAttack, 3)});
        const auto spell = make(fight.Services());
        spell->SetCard(Ref(fight.Slot(CardType::BasicAttack).AbilityCard()));
        const auto area = fight.Area(*spell, aim);
        ASSERT_TRUE(area) << hit;
        // Of the three, Armageddon is the one that may be aimed at the hero's own tile, and it
        // hurts him too.
        EXPECT_EQ(fight.Area(*spell, {.Z = 0, .X = 0}).has_value(), make == cards::Armageddon) << hit;
        spell->Use(*area, {}).GetResult();
        std::string hurt = fight.Hero->CurrentHp() < 40 ? "H" : "";
        for (const auto& [mark, enemy] : fight.Enemies) hurt += enemy->CurrentHp() < 100 ? std::string(1, mark) : "";
        EXPECT_EQ(hurt, hit);
    }
}

// The gift raises the kick by one level but stops at 9, one below the top of the collection: 3
// becomes 4, 8 becomes 9, and 9 stays.
TEST(StartCards, are_lent_a_level_by_a_gift_but_never_the_highest) {
    Collection collection;   // up to level 10
    EmptyTutorialController noTutorial;
    for (const auto& [level, lent] : {std::pair{3, 4}, {8, 9}, {9, 9}}) {
        CardStatsModel kick = Card(CardType::Kick);
        kick.Level = level;
        HeroModel hero;
        hero.DeckModel = {New<OwnedCard>(kick)};
        hero.Statuses = {New<RandomUpgradeStatus>(1, CardType::Kick)};
        EXPECT_EQ(BattleStartCardSet(collection, hero, noTutorial).Deck.front().Level, lent);
    }
}

// The tutorial deck repeats the one given card ten times.
TEST(LevelInteractor, makes_a_deck_of_nothing_but_the_players_own_blow) {
    const Ref<IReadonlyCardModel> blow = New<OwnedCard>(Card(CardType::BasicAttack, 4));
    EXPECT_THAT(LevelInteractor::BattleTutorialDeckModel(blow),
                testing::AllOf(testing::SizeIs(10), testing::Each(blow)));
}
