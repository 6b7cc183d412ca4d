/*
 * Checks the numbers that a card shows: damage after buffs, cost after a discount, and values by
 * level. AbilityModel joins the card's own stats with a cost and a damage calculator, and the
 * tests change what these hold and read the outcome from the card.
 */
#include "CardSketch.h"
#include "ErrorOf.h"
#include "rules/CardType.h"
#include "rules/records/ActionPoints.h"

using namespace battle;

namespace {

Ref<IAbilityDamageModificator> Plus(int value) { return New<EffectTypeAbilityModificator>(value, EffectType::Attack); }
// The percentage is of the whole damage: 150 makes 4 into 6, and 100 changes nothing.
Ref<IAbilityDamageModificator> Charge(float percent) { return New<BuffChargeDamageModificator>(percent); }

}   // namespace

TEST(CardDamage, the_share_of_a_charge_comes_before_all_that_is_added) {
    struct Case {
        CardType Type;
        EffectType Category;
        int Initial;
        std::vector<Ref<IAbilityDamageModificator>> Buffs;
        int Damage;
        bool HasBuff;
    };
    // One object added twice counts once: 4 + 2 = 6, while two separate bonuses of 2 and 1 make 7.
    const auto bonus = Plus(2);
    // In the first case 3 × 1.5 + 2 = 6.5 is expected as 7. Of two charges only the first counts,
    // so 4 becomes 6 and not 8 or 12. Other cards ignore a charge, and a support card ignores a
    // bonus for attacks.
    const Case cases[] = {
        {CardType::Charge, EffectType::Attack, 3, {Plus(2), Charge(150)}, 7, true},
        {CardType::Charge, EffectType::Attack, 4, {Charge(150), Charge(200)}, 6, true},
        {CardType::Charge, EffectType::Attack, 4, {Charge(100)}, 4, false},
        {CardType::Exile, EffectType::Attack, 4, {Plus(2), Plus(1)}, 7, true},
        {CardType::Exile, EffectType::Attack, 4, {bonus, bonus}, 6, true},
        {CardType::Exile, EffectType::Attack, 4, {Charge(150)}, 4, false},
        {CardType::Exile, EffectType::Support, 5, {Plus(2)}, 5, false},
    };
    for (const Case& c : cases) {
        AbilityDamageCalculator calculator;
        for (const auto& buff : c.Buffs) calculator.Add(buff);
        const QuietStatuses statuses;
        const CardCostCalculator cost(statuses);
        CardStatsModel stats = Card(c.Type, c.Initial);
        stats.EffectType = c.Category;
        const AbilityModel card(stats, cost, calculator);
        EXPECT_EQ(card.Damage(), c.Damage) << "case " << &c - cases;
        EXPECT_EQ(card.HasDamageBuff(), c.HasBuff) << "case " << &c - cases;
        // Holds even where the card itself gains nothing.
        EXPECT_TRUE(calculator.HasAnyBuff());
    }
}

TEST(CardCost, the_ultimate_magic_makes_magic_cheaper_but_never_pays_the_hero) {
    const AbilityDamageCalculator damage;
    const auto cost = [&](EffectAttribute element, int discount) {
        QuietStatuses statuses;
        const CardCostCalculator calculator(statuses);
        const AbilityModel card(Card(CardType::Grenade, 3, element), calculator, damage);
        // Added after the card is made, so the cost must be worked out when it is asked for.
        statuses.Add(New<UltimateMagicStatus>(2, discount));
        return std::pair(card.Cost(), card.HasDiscount());
    };
    EXPECT_EQ(cost(EffectAttribute::Magic, 1), std::pair(1, true));
    // 2 - 3 stops at 0.
    EXPECT_EQ(cost(EffectAttribute::Magic, 3), std::pair(0, true));
    EXPECT_EQ(cost(EffectAttribute::Magic, 0), std::pair(2, false));
    EXPECT_EQ(cost(EffectAttribute::Fire, 1), std::pair(2, false));
}

TEST(CardStatsModel, a_card_grows_with_its_level_and_a_special_one_has_values_for_each) {
    CardDef def;
    def.Name = "Blaze";
    def.MainValue = 10;
    def.MainValueForLevel = 3;
    def.MainValue1 = 40;
    // Growth starts after level 1: 10 + 2 × 3 = 16.
    EXPECT_EQ(CardStatsModel(def, 3, false).MainValue, 16);
    def.RarityValue = RarityValue::Special;
    def.FullDescription1 = "Burns twice";
    // A special card takes 40 from MainValue1 at level 2, not 10 + 3 = 13.
    EXPECT_EQ(CardStatsModel(def, 2, false).MainValue, 40);
    EXPECT_EQ(CardStatsModel(def, 2, false).FullDescription, "Burns twice");
    EXPECT_EQ(ErrorOf([&] { CardStatsModel(def, 4, true); }), "Invalid level: 4 for special card Blaze");
}
