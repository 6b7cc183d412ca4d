/*
 * Checks that a stiffened hero has 4 action points after both turn changes, and that a turn in
 * which he walks one tile leaves his health at the 24 reached after the turn without a step.
 */
#include "rules/abilities/CardFight.h"
#include "rules/records/Choices.h"

namespace battle {
namespace {

TEST(Stiffening, takes_a_point_from_every_turn_and_heals_after_one_without_a_step) {
    CardFight fight({"H."}, {});
    fight.Hero->TryAddStatus(New<StiffeningStatus>(1, 10.0f), {}).GetResult();
    fight.Hero->InflictDamage({20, {}, EffectAttribute::Physic}, {}).GetResult();
    fight.NextTurn();
    EXPECT_EQ(fight.Hero->ActionPointsService().Point(), 4);
    EXPECT_EQ(fight.Hero->CurrentHp(), 24);
    fight.Hero->MoveByPathAsync(TilePosition{.Z = 0, .X = 1}, {}).GetResult();
    fight.NextTurn();
    EXPECT_EQ(fight.Hero->ActionPointsService().Point(), 4);
    EXPECT_EQ(fight.Hero->CurrentHp(), 24);
}

}   // namespace
}   // namespace battle
