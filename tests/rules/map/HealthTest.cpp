/*
 * Pins how health, shield and action points answer a run of calls, with a fresh service in each
 * test. State carries over from call to call, so the expected numbers hold only in the order
 * written. Subscribers fill a string or a counter, which shows when an event is raised and when it
 * is not.
 */
#include "rules/map/Health.h"

#include <limits>

namespace battle {
namespace {

constexpr int kMaximalHit = std::numeric_limits<int>::max();

TEST(Health, a_hit_uses_up_a_shield_that_is_not_taken_back_again) {
    HealthService health(10, 10);
    health.AddShield(5);
    health.AddShield(5);
    health.InflictDamage(3);
    // Two shields of 5 less the hit of 3 leave 7. Taking one back leaves 5, not 2, because the hit
    // is charged to the shield that goes.
    health.RemoveShield(5);
    EXPECT_EQ(health.CurrentShield(), 5);
    health.RemoveShield(5);
    EXPECT_EQ(health.CurrentShield(), 0);
    EXPECT_EQ(health.CurrentHealth(), 10);
}

TEST(Health, a_unit_dies_once_per_life) {
    HealthService health(10, 4);
    std::string story;
    const auto changes = health.HealthChangedEvent().Subscribe(
        [&](HealthPointsPack now) { story += std::to_string(now.CurrentPoints) + " "; });
    const auto deaths = health.DeathEvent().Subscribe(
        [&](IHealthServiceReadOnly& dead) { story += dead.IsDead() ? "dead " : "alive? "; });
    // Each call that touches health reports it, even when it stays at 0, but "dead" follows only
    // the blows of 4 and 10. Healing to 3 does not end death, so the next 3 points of damage kill
    // nobody anew.
    EXPECT_TRUE(health.InflictDamage(4));
    EXPECT_FALSE(health.InflictDamage(2));
    health.Heal(3);
    EXPECT_TRUE(health.IsDead());
    EXPECT_FALSE(health.InflictDamage(3));
    health.Resurrect();
    EXPECT_TRUE(health.InflictDamage(10));
    EXPECT_EQ(story, "0 dead 0 3 0 10 0 dead ");
}

TEST(Health, extreme_hits_neither_heal_nor_feed_the_shield) {
    HealthService health(10, 10);
    health.AddShield(3);
    health.InflictDamage(-5);
    EXPECT_EQ(health.CurrentShield(), 3);
    EXPECT_EQ(health.CurrentHealth(), 10);
    health.Heal(kMaximalHit);
    EXPECT_EQ(health.CurrentHealth(), 10);
    EXPECT_FALSE(health.IsFatalDamage(12));
    EXPECT_TRUE(health.IsFatalDamage(13));   // the shield, too
    EXPECT_TRUE(health.IsFatalDamage(kMaximalHit));
    EXPECT_TRUE(health.InflictDamage(kMaximalHit));
    EXPECT_EQ(health.CurrentHealth(), 0);
}

TEST(ActionPoints, are_paid_in_full_or_not_at_all) {
    ActionPointsService points(5);
    int changes = 0;
    const auto counts = points.EventPointsChange().Subscribe([&](ActionPointsPack) { ++changes; });
    points.SpendPoints(3);
    EXPECT_FALSE(points.TrySpend(3));
    EXPECT_TRUE(points.TrySpend(0));
    EXPECT_EQ(points.Point(), 2);
    EXPECT_EQ(changes, 1);

    // The bonus lies on top of the 2 points left, which gives 6. Regeneration refills the basic 5
    // and keeps the bonus, which gives 9.
    points.SetBonusPoints(4);
    EXPECT_EQ(points.Point(), 6);
    EXPECT_EQ(points.MaximumPoints(), 6);   // never below what the player sees
    points.RegenPoints();
    EXPECT_EQ(points.Point(), 9);
}

}   // namespace
}   // namespace battle
