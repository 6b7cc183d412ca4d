/*
 * Checks how a hit is changed on its way to a target and how percentages are rounded. The target
 * holds statuses and a calculator that reads them; a test adds modificators or statuses, sends a
 * hit and compares the whole number that comes out. Fractions are cut or raised between the steps,
 * so the order of the steps shows in the result.
 */
#include <limits>

#include "base/Numbers.h"
#include "rules/map/MapSketch.h"
#include "rules/records/DamageCalculator.h"
#include "rules/records/Defence.h"
#include "rules/records/Row.h"
#include "rules/still/StillScene.h"

namespace battle {
namespace {

constexpr int kMaximalHit = std::numeric_limits<int>::max();

/// Holds any status of the kinds that damage looks for.
class Statuses final : public StatusPresenter {
public:
    Statuses() { ControllersTypes = {Row<BlockFrontDamageStatus>(), Row<FireEffectWeaknessStatus>()}; }
};

class Target final : public TileMapObject {
public:
    explicit Target(ITileMap& map)
        : TileMapObject(map, New<StillUnitView>(), Faction::Hero, CombatType::Melee, {1, 1}) {}
    // Looks at the neighbouring tile that lies one step that way from where the target stands, so
    // it must be placed first.
    void Face(TilePosition step) { LookAt(Transform() + TileMapRectTransform(step)); }
    // Stands before Damage, which is built with a reference to it: members are built in the order
    // of their declaration.
    Statuses Held;
    DamageCalculator Damage{*this, Held};
};

// Without a source the hit comes from no side, so a block that guards the front does not count.
DamageInfo Hit(int value, EffectAttribute element, std::optional<TileMapRectTransform> source = {}) {
    return {value, source, element};
}

class Damage : public testing::Test {
protected:
    Damage() { _target->Place(At(4, 4)); }
    // Takes the target off the map while the map still exists; the members go after this body has
    // run.
    ~Damage() override { _target->FreeTransform(); }

    MapSketch _map{std::vector<std::string_view>(9, ".........")};
    Ref<Target> _target = New<Target>(_map.Map);
};

// The hit of 10 loses a quarter to resistance and counts as 7, and the block halves that to 3.
// Where the block does not count it stays 7. The order of the effect ids is the order of these two
// steps.
TEST_F(Damage, the_front_block_takes_its_share_of_what_resistance_left) {
    _target->Damage.Add(New<DamageResistanceModificator>(EffectAttribute::Fire, 0.25f));
    Forget(_target->Held.TryAddStatus(New<BlockFrontDamageStatus>(1, 50.0f)), "block");
    for (const TilePosition side : kNeighbours) {
        _target->Face(side);
        const auto from = [&](TilePosition way) {
            return _target->Damage.GetDamage(
                Hit(10, EffectAttribute::Fire, _target->Transform() + TileMapRectTransform(way)));
        };
        // Swapping Z and X of a straight step gives one at a right angle to it. Three tiles ahead
        // and one aside is still the front; three ahead and two aside, right beside and behind are
        // not.
        const TilePosition aside{.Z = side.X, .X = side.Z};
        EXPECT_EQ(from(side * 3 + aside).Damage, 3) << side;
        EXPECT_EQ(from(side * 3 + aside).EffectIds, (std::vector<std::string>{"resistance_effect", "block"}));
        EXPECT_EQ(from(side * 3 + aside * 2).Damage, 7) << side;
        EXPECT_EQ(from(aside).Damage, 7) << side;
        EXPECT_EQ(from(side * -1).Damage, 7) << side;
    }
    EXPECT_EQ(_target->Damage.GetPossibleDamage(Hit(10, EffectAttribute::Fire)), 7);
    EXPECT_EQ(_target->Damage.GetPossibleDamage(Hit(10, EffectAttribute::Physic)), 10);
    EXPECT_FALSE(_target->Damage.GetDamage(Hit(10, EffectAttribute::Physic)).HasEffects());
}

// The greatest int times 1.5, and then raised further, does not fit into an int. It has to stop at
// the greatest value, where a wrapped one could turn a deadly hit into a negative one.
TEST_F(Damage, a_maximal_hit_stays_maximal) {
    Forget(_target->Held.TryAddStatus(New<FireEffectWeaknessStatus>(1, 1.5f, ModifierType::Multiplier)), "weakness");
    _target->Damage.Add(New<RageDamageModificator>(0.5f));
    EXPECT_NE(_target->Damage.TryGetModificator<RageDamageModificator>(), nullptr);
    // Asked before the simple one is added: the rage modificator must not be taken for it.
    EXPECT_EQ(_target->Damage.TryGetModificator<SimpleDamageModificator>(), nullptr);
    _target->Damage.Add(New<SimpleDamageModificator>(3));
    EXPECT_EQ(_target->Damage.GetPossibleDamage(Hit(kMaximalHit, EffectAttribute::Fire)), kMaximalHit);
    EXPECT_EQ(_target->Damage.GetPossibleDamage(Hit(5, EffectAttribute::Fire)), 14);   // 7, then 4 and 3 more
}

TEST(Numbers, whole_shares_stay_whole) {
    EXPECT_EQ(CeilPercent(100, 15), 15);   // 15.000001 in single precision
    EXPECT_EQ(CeilPercent(101, 15), 16);
    EXPECT_EQ(FloorPercent(75, 84), 63);   // 62.999996
    EXPECT_EQ(FloorPercent(74, 84), 62);
}

}   // namespace
}   // namespace battle
