/*
 * Puts the planner into small sketched fights and checks which card it chooses, where the hero is
 * to stand and where he aims, and where he walks when it is asked for a walk instead. The choice
 * is a task that moves on with the frames of the fight's loop, so Choose has to run frames until
 * it is done. The walk is asked for directly and comes back at once.
 */
#include "rules/input/AutoBattlePlanner.h"

#include "rules/CardType.h"
#include "rules/abilities/CardFight.h"

using namespace battle;

namespace {

struct Choice {
    const char* What;
    // The row is Z = 0 and the walls are Z = 1, so the hero has a corridor with no way around.
    std::string_view Row;   // under a row of walls
    std::vector<CardStatsModel> Hand;
    int EnemyHealth;
    CardType Card;   // None: no card is worth playing
    // Both are written Z first: {0, 3} is the tile at X 3. They stay {0, 0} where no card is
    // expected.
    TilePosition Standing, Aim;
};

// Works on its own copy, so the same card can stand in other cases at its usual cost.
CardStatsModel Costs(CardStatsModel card, int cost) {
    card.Cost = cost;
    return card;
}

Ref<AutoBattlePlanner> Planner(CardFight& fight) {
    return New<AutoBattlePlanner>(*fight.Hero, *fight.Map, *fight.Abilities, fight.Loop);
}

AutoBattleAction Choose(CardFight& fight) {
    const auto planner = Planner(fight);
    const auto task = planner->ChooseAsync({});
    // The limit keeps a choice that never ends from hanging the test.
    for (int i = 0; i < 20 && !task.IsDone(); ++i) fight.Loop.RunFrame(0.02f);
    return task.GetResult();
}

}   // namespace

// The sketched hero has 5 action points and 40 health; an enemy's death is worth 2.
TEST(AutoBattlePlanner, chooses_the_card_with_the_most_effect_for_its_points) {
    const auto basic = Card(CardType::BasicAttack, 4), strong = Card(CardType::StrongAttack, 7);
    // The cases come in pairs that differ in little. A foe with 3 health dies from 4 as well as
    // from 7, so the cheaper card wins there, though the harder one wins against 100 health. A foe
    // at X 4 is reached by three steps and hit from X 3; at X 5 it would take a fourth step, and
    // no card is chosen. The last case aims at the hero's own tile, since that card is for
    // himself.
    const Choice choices[] = {
        {"the harder hit for the same points", "Ha", {basic, strong}, 100, CardType::StrongAttack, {0, 0}, {0, 1}},
        {"the cheaper of two hits that kill",
         "Ha",
         {basic, Costs(strong, 3)},
         3,
         CardType::BasicAttack,
         {0, 0},
         {0, 1}},
        {"the first of equal cards", "Ha", {basic, basic}, 100, CardType::BasicAttack, {0, 0}, {0, 1}},
        {"walks as far as the card's points allow", "H...a", {basic}, 100, CardType::BasicAttack, {0, 3}, {0, 4}},
        {"does not walk farther", "H....a", {basic}, 100, CardType::None, {}, {}},
        {"a free card where he stands counts twice",
         "Ha",
         {strong, Costs(basic, 0)},
         100,
         CardType::BasicAttack,
         {0, 0},
         {0, 1}},
        {"keeps out of his own fire", "H.a", {Card(CardType::Grenade, 5)}, 100, CardType::Grenade, {0, 0}, {0, 2}},
        {"does not heal a healthy hero", "H....", {Card(CardType::Healing, 5)}, 100, CardType::None, {}, {}},
        {"does not blink for nothing", "H.a", {Card(CardType::Blink, 3)}, 100, CardType::None, {}, {}},
        {"a barrel alone is worth nothing", "H*", {basic}, 100, CardType::None, {}, {}},
        {"what makes magic cheaper before the magic",
         "Ha",
         {Card(CardType::BasicAttack, 8, EffectAttribute::Magic), Card(CardType::UltimateMagic)},
         100,
         CardType::UltimateMagic,
         {0, 0},
         {0, 0}},
    };
    for (const Choice& choice : choices) {
        SCOPED_TRACE(choice.What);
        // As long as the row itself, so that both rows of the sketch have the same width.
        const std::string walls(choice.Row.size(), '#');
        CardFight fight({walls, choice.Row}, choice.Hand, choice.EnemyHealth);
        const AutoBattleAction action = Choose(fight);
        SCOPED_TRACE(action.ToString());
        EXPECT_EQ(action.Slot ? action.Slot->AbilityCard()->Type() : CardType::None, choice.Card);
        // Compares the slot itself: with two basic cards in the hand the type alone would not tell
        // which was taken.
        if (action.Slot) EXPECT_EQ(action.Slot, Ref(&fight.Slot(choice.Card)));
        EXPECT_EQ(action.TilePosition, choice.Standing);
        EXPECT_EQ(action.UseAreaTilesPosition, choice.Aim);
    }
}

// Both foes stand next to the hero, at X 0 and X 2. The archer is added first, so being first on
// the map cannot be what decides for the warrior.
TEST(AutoBattlePlanner, strikes_first_who_would_come_to_him) {
    CardFight fight({"...", ".H."}, {Card(CardType::BasicAttack, 4)});
    fight.NewEnemy({.Z = 0, .X = 2}, EnemyType::SkeletonArcher, CombatType::Range);
    fight.NewEnemy({.Z = 0, .X = 0}, EnemyType::SkeletonWarrior, CombatType::Melee);
    EXPECT_EQ(Choose(fight).UseAreaTilesPosition, (TilePosition{.Z = 0, .X = 0}));
}

// The hand is empty, so this is about walking alone. The hero starts at X 3, Z 0, and the expected
// ways read X before Z, without the tile he starts from. Towards the archer at X 8 he stops beside
// him at X 7; away from the fighter at X 4 he goes until the map ends at X 0.
TEST(AutoBattlePlanner, walks_to_archers_whom_nobody_guards_and_away_from_fighters) {
    struct Case {
        const char* What;
        int Archer, Fighter;   // their columns, the fighter's in the row behind; -1: there is none
        const char* Way;
    };
    for (const Case& c : {
             Case{"an archer alone", 8, -1, "4,0 5,0 6,0 7,0"},
             Case{"an archer far from his fighter", 8, 0, "4,0 5,0 6,0 7,0"},
             Case{"an archer with a guard", 8, 8, ""},
             Case{"a fighter", -1, 4, "2,0 1,0 0,0"},
         }) {
        CardFight fight({".........", "...H....."}, {});
        const auto add = [&](int x, int z, CombatType type) {
            if (x >= 0) New<Standing>(*fight.Map, Faction::Villain, GridSize{1, 1}, type)->Place(At(x, z));
        };
        add(c.Archer, 0, CombatType::Range);
        add(c.Fighter, 1, CombatType::Melee);
        EXPECT_EQ(Text(Planner(fight)->ChooseWalk()), c.Way) << c.What;
    }
}

// Spitters and throwers do both. Nobody else is left, so no archer to hunt and no fighter to run from.
TEST(AutoBattlePlanner, does_not_stand_still_before_foes_who_strike_from_afar) {
    CardFight fight({".......", "H......"}, {Card(CardType::Shield, 5)});
    // Serves both places of the spitter, so it has to look at the map anew for each walk. Choose
    // makes a planner of its own.
    const auto planner = Planner(fight);
    const auto spitter = New<Standing>(*fight.Map, Faction::Villain, GridSize{1, 1}, CombatType::Mixed);
    const auto chosen = [&](int place) {
        spitter->Place(ITileMap::GetObjectPosition({1, 1}, {.Z = 0, .X = place}));
        return Choose(fight).Slot;
    };
    // From six tiles away the shield is not worth playing; one tile away it is.
    EXPECT_FALSE(chosen(6));
    // Five steps along the row lead from X 0 to X 5, beside the spitter.
    EXPECT_EQ(planner->ChooseWalk().Points.size(), 5u);
    EXPECT_TRUE(chosen(1)) << "he raises his shield";
    EXPECT_TRUE(planner->ChooseWalk().NoPath()) << "no need to walk around him";
}
