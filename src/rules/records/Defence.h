/*
 * Parameters of the statuses that protect a unit or make it more vulnerable. They reach the damage
 * in two ways: DamageCalculator looks up the front block and the fire weakness by exact kind on
 * each hit, while a resistance hands out a modificator that can join the calculator's chain.
 * Records built on TunableRecord carry a duration; the others here have none.
 */
#pragma once
#include <string>

#include "rules/Enums.h"
#include "rules/map/Damage.h"
#include "rules/records/Always.h"
#include "rules/records/Tunable.h"

namespace battle {

class IDamageModificatorStatus : public virtual IStatus {
public:
    // Whoever adds the result to a container should keep the Ref: Remove compares addresses, so a
    // second call gives an object that it would not find.
    virtual Ref<IDamageModificator> GetModificator() const = 0;   // a new one for each call
};
/// Its modificator acts on the damage that the holder takes.
class IDamageResistanceStatus : public virtual IDamageModificatorStatus {};

class ShieldStatus : public TunableRecord<ShieldStatus> {
public:
    ShieldStatus() = default;
    ShieldStatus(int count, int duration, std::string soundEvent)
        : TunableRecord(duration), Count(count), SoundEvent(std::move(soundEvent)) {}
    // Records may be shared between battles, so hits already absorbed must be counted outside this
    // field.
    int Count = 0;
    std::string SoundEvent;   // plays while the shield holds
    // Duration is inherited, yet it must be named here because the list of bases is empty.
    BOOST_DESCRIBE_CLASS(ShieldStatus, (), (Duration, Count, SoundEvent), (), ())
};
/// Blocks `Percent` (0 to 100) of the hits that come from ahead.
class BlockFrontDamageStatus : public TunableRecord<BlockFrontDamageStatus> {
public:
    BlockFrontDamageStatus() = default;
    BlockFrontDamageStatus(int duration, float percent) noexcept : TunableRecord(duration), Percent(percent) {}
    // Not a chance: each hit that counts as coming from ahead loses this part. The scale differs
    // from DamageResistanceStatus, where 30 % is written 0.3 and not 30.
    float Percent = 0;
    BOOST_DESCRIBE_CLASS(BlockFrontDamageStatus, (), (Duration, Percent), (), ())
};
/// Blocks hits of one element. No rule reads `Chance` and `BlockValue`.
class IBlockDamageStatus : public virtual ITunableStatus {
public:
    virtual float GetChance() const = 0;
    virtual float GetBlockValue() const = 0;
    virtual battle::EffectAttribute GetEffectAttribute() const = 0;
};
/// Hits of one element hurt the holder more.
class IEffectWeaknessStatus : public virtual ITunableStatus {
public:
    virtual float GetWeaknessValue() const = 0;
    virtual battle::ModifierType GetModifierType() const = 0;
    virtual battle::EffectAttribute GetEffectAttribute() const = 0;
};

class BlockPhysicsDamageStatus : public TunableRecord<BlockPhysicsDamageStatus, IBlockDamageStatus> {
public:
    BlockPhysicsDamageStatus() = default;
    BlockPhysicsDamageStatus(int duration, float chance, float blockValue) noexcept
        : TunableRecord(duration), Chance(chance), BlockValue(blockValue) {}
    float GetChance() const override { return Chance; }
    float GetBlockValue() const override { return BlockValue; }
    battle::EffectAttribute GetEffectAttribute() const override { return EffectAttribute; }
    float Chance = 0, BlockValue = 0;
    // Fixed by the type, so the constructors do not take it. The qualified name is needed because
    // the field hides the enum inside the class.
    Always<battle::EffectAttribute::Physic> EffectAttribute;
    BOOST_DESCRIBE_CLASS(BlockPhysicsDamageStatus, (), (Duration, Chance, BlockValue, EffectAttribute), (), ())
};
// WeaknessDamageModificator asks for exactly this class. Another record that implements
// IEffectWeaknessStatus would not be noticed by that step.
class FireEffectWeaknessStatus : public TunableRecord<FireEffectWeaknessStatus, IEffectWeaknessStatus> {
public:
    FireEffectWeaknessStatus() = default;
    FireEffectWeaknessStatus(int duration, float weaknessValue, battle::ModifierType type) noexcept
        : TunableRecord(duration), WeaknessValue(weaknessValue), ModifierType(type) {}
    float GetWeaknessValue() const override { return WeaknessValue; }
    battle::ModifierType GetModifierType() const override { return ModifierType; }
    battle::EffectAttribute GetEffectAttribute() const override { return EffectAttribute; }
    // A factor or an addend, depending on ModifierType: with 1.5 a hit of 10 becomes 15 as
    // Multiplier and 11 as Sum. The default 0 is not neutral for Multiplier, as it brings the hit
    // down to 0.
    float WeaknessValue = 0;
    battle::ModifierType ModifierType{};
    Always<battle::EffectAttribute::Fire> EffectAttribute;
    BOOST_DESCRIBE_CLASS(FireEffectWeaknessStatus, (), (Duration, WeaknessValue, ModifierType, EffectAttribute), (), ())
};
/// `Percent` is a share, 0.3 for 30 %.
class DamageResistanceStatus : public StatusRecord<DamageResistanceStatus, IDamageResistanceStatus> {
public:
    DamageResistanceStatus() = default;
    DamageResistanceStatus(battle::EffectAttribute attribute, float percent) noexcept
        : EffectAttribute(attribute), Percent(percent) {}
    Ref<IDamageModificator> GetModificator() const override;
    battle::EffectAttribute EffectAttribute{};
    float Percent = 0;
    BOOST_DESCRIBE_CLASS(DamageResistanceStatus, (), (EffectAttribute, Percent), (), ())
};
// Has no parameters: that it is held is all it tells, so HasStatus is enough to ask for it.
class IgnoreAbilityMovingStatus : public StatusRecord<IgnoreAbilityMovingStatus, IStatus> {
public:
    BOOST_DESCRIBE_CLASS(IgnoreAbilityMovingStatus, (), (), (), ())
};

}   // namespace battle
