/*
 * Checks the hero's side of a fight: what a turn gives back, what a new hand costs, how resistance
 * lessens damage, and how an aura changes the cards he starts with. The first three work on the
 * hero of a sketched fight. The last needs no map and builds the starting cards straight from a
 * hero model.
 */
#include "rules/abilities/CardFight.h"
#include "rules/records/Choices.h"
#include "rules/records/Defence.h"

using namespace battle;

// The sketched hero has 5 points and 40 health.

TEST(Hero, begins_a_turn_with_all_points_and_cards_and_without_his_shield) {
    CardFight fight({"H"}, {Card(CardType::Shield, 5)});
    HeroPresenter& hero = *fight.Hero;
    for (int i = 0; i < 2; ++i) hero.CardDeckService().AddCard({CardType::Kick, 1});
    fight.Use(CardType::Shield, {});
    hero.DropCard(fight.Slot(CardType::Shield));
    // Leaves him short of points and with a shield standing, so that the turn has something to
    // restore and something to remove.
    hero.TrySpendAp(3);
    EXPECT_EQ(hero.HealthService().CurrentShield(), 5);

    // The turn is ended before the next is entered, as in a battle; the checks below look at the
    // state after both.
    hero.OnTurnEnd({}).GetResult();
    hero.OnTurnEntry({}).GetResult();
    EXPECT_EQ(hero.ActionPointsService().Point(), 5);
    EXPECT_EQ(hero.HealthService().CurrentShield(), 0);
    // What he has played may come again.
    EXPECT_EQ(hero.CardDeckService().TakeCard(CardType::Shield)->Type(), CardType::Shield);
}

TEST(Hero, pays_two_points_for_a_new_hand) {
    CardFight fight({"H"}, {Card(CardType::Kick)});
    EXPECT_TRUE(fight.Hero->TryDropHand());
    EXPECT_TRUE(fight.Hero->TryDropHand());
    // 5 less 2 less 2 leaves 1. That does not pay for a third hand, and the refusal must not take
    // the last point.
    EXPECT_EQ(fight.Hero->ActionPointsService().Point(), 1);
    EXPECT_FALSE(fight.Hero->TryDropHand());
    EXPECT_EQ(fight.Hero->ActionPointsService().Point(), 1);
}

TEST(Hero, takes_less_of_what_his_skills_resist) {
    const CardFight fight({"H"}, {}, 100, {New<DamageResistanceStatus>(EffectAttribute::Fire, 0.25f)});
    // A quarter of 20 is resisted, which leaves 15. Physical damage is not what the status names
    // and stays 20.
    EXPECT_EQ(fight.Hero->GetPossibleDamage({20, {}, EffectAttribute::Fire}), 15);
    EXPECT_EQ(fight.Hero->GetPossibleDamage({20, {}, EffectAttribute::Physic}), 20);
}

TEST(StartCards, of_physical_attacks_lose_levels_by_an_aura) {
    Collection collection;
    EmptyTutorialController noTutorial;
    CardStatsModel blow = Card(CardType::BasicAttack), arrow = Card(CardType::MagicArrow, 3, EffectAttribute::Magic);
    blow.Level = arrow.Level = 5;
    HeroModel hero;
    hero.DeckModel = {New<OwnedCard>(blow), New<OwnedCard>(arrow)};
    // Both cards start at level 5 and differ in their attribute: the blow is physical and drops by
    // 2 to 3, the magic arrow keeps its 5.
    hero.Statuses = {New<ChangeCardLevelStatus>(-2, EffectAttribute::Physic)};
    const auto deck = BattleStartCardSet(collection, hero, noTutorial).Deck;
    EXPECT_EQ(deck[0].Level, 3);
    EXPECT_EQ(deck[1].Level, 5);
}
