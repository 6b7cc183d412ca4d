/*
 * Defines the status records that alter attacks: their damage, their side effects and the cards
 * they help. They hold only data, and the code that resolves an attack has to read and apply them.
 * All but the rage record carry a Duration. The percentages are not on one scale, so check the
 * comment at each field before filling it.
 */
#pragma once
#include "rules/Enums.h"
#include "rules/records/Tunable.h"

namespace battle {

/// Shares: rage begins at or below `HpPercent` of the health and adds `DamagePercent` to the damage.
class RageStatus : public StatusRecord<RageStatus, IStatus> {
public:
    RageStatus() = default;
    // Two floats in a row: the health threshold comes first, the extra damage second.
    RageStatus(float hpPercent, float damagePercent, int speedBoostValue) noexcept
        : HpPercent(hpPercent), DamagePercent(damagePercent), SpeedBoostValue(speedBoostValue) {}
    float HpPercent = 0, DamagePercent = 0;
    int SpeedBoostValue = 0;
    // No Duration is listed, since this record is not built on TunableRecord.
    BOOST_DESCRIBE_CLASS(RageStatus, (), (HpPercent, DamagePercent, SpeedBoostValue), (), ())
};
class BuffDamageAbilityStatus : public TunableRecord<BuffDamageAbilityStatus> {
public:
    BuffDamageAbilityStatus() = default;
    // Here the value comes before the duration, unlike in the other records. Both are int, so a
    // swap compiles: (3, 2, type) adds 3 with a duration of 2.
    BuffDamageAbilityStatus(int additionalValue, int duration, battle::EffectType effectType) noexcept
        : TunableRecord(duration), AdditionalValue(additionalValue), EffectType(effectType) {}
    int AdditionalValue = 0;
    // The member has the name of its type and hides it within the class, hence the namespace in
    // front.
    battle::EffectType EffectType{};   // the cards it helps
    BOOST_DESCRIBE_CLASS(BuffDamageAbilityStatus, (), (Duration, AdditionalValue, EffectType), (), ())
};
/// `Percent` is the whole: 150 is half as much again.
class BuffChargeAbilityStatus : public TunableRecord<BuffChargeAbilityStatus> {
public:
    BuffChargeAbilityStatus() = default;
    BuffChargeAbilityStatus(int duration, float percent) noexcept : TunableRecord(duration), Percent(percent) {}
    // On this scale 100 changes nothing, and the default 0 is not neutral.
    float Percent = 0;
    BOOST_DESCRIBE_CLASS(BuffChargeAbilityStatus, (), (Duration, Percent), (), ())
};
class StunningStrongAttackStatus : public TunableRecord<StunningStrongAttackStatus> {
public:
    StunningStrongAttackStatus() = default;
    StunningStrongAttackStatus(int duration, float chance, int stunDuration) noexcept
        : TunableRecord(duration), Chance(chance), StunDuration(stunDuration) {}
    float Chance = 0;   // 0 to 100
    // How long the stun lasts, separate from Duration, which belongs to this status itself.
    int StunDuration = 0;
    BOOST_DESCRIBE_CLASS(StunningStrongAttackStatus, (), (Duration, Chance, StunDuration), (), ())
};
class MovingStrongAttackStatus : public TunableRecord<MovingStrongAttackStatus> {
public:
    MovingStrongAttackStatus() = default;
    // Both arguments are int, the duration first: (1, 2) is a distance of 2 with a duration of 1.
    MovingStrongAttackStatus(int duration, int movingDistance) noexcept
        : TunableRecord(duration), MovingDistance(movingDistance) {}
    int MovingDistance = 0;
    BOOST_DESCRIBE_CLASS(MovingStrongAttackStatus, (), (Duration, MovingDistance), (), ())
};
// Carries no value besides its duration; the type alone tells what it grants.
class AllMapMagicArrowAbilityStatus : public TunableRecord<AllMapMagicArrowAbilityStatus> {
public:
    using TunableRecord::TunableRecord;
    BOOST_DESCRIBE_CLASS(AllMapMagicArrowAbilityStatus, (), (Duration), (), ())
};
/// Card hits take the single element that hurts their targets most.
class ElementalistStatus : public TunableRecord<ElementalistStatus> {
public:
    using TunableRecord::TunableRecord;
    BOOST_DESCRIBE_CLASS(ElementalistStatus, (), (Duration), (), ())
};

}   // namespace battle
