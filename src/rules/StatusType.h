#pragma once
// The numbers stand in saves, tables and level templates: never change or reuse one.
#include <boost/describe/enum.hpp>

namespace battle {

/// The kinds of status as tables, skills and effect ids name them. Some have no record, see `StatusUtils::GetStatus`.
enum class StatusType {
    Stun = 1,
    Concentration = 2,
    Invincibility = 3,
    StunResistance = 4,
    BlockPhysicsDamage = 5,
    FireEffectWeakness = 6,
    UltimateMagic = 7,
    Shield = 8,
    ChangeCardLevel = 9,
    ChangeApStatus = 10,
    ChangeMaxApStatus = 11,
    Heal = 12,
    Damage = 13,
    AltarApBuff = 14,
    SummonBreak = 15,
    SkipTurn = 16,
    IceRoll = 17,
    SummonMob = 18,
    DamageResistance = 19,
    Rage = 20,
    KingOfUndeadAura = 21,
    IgnoreAbilityMoving = 22,
    DamageBuff = 23,
    StunningStrongAttack = 24,
    ChargeBuff = 25,
    AllMapMagicArrow = 26,
    ChangeStartHp = 27,
    BlockFrontDamage = 28,
    Fly = 29,
    Elementalist = 30,
    MovingStrongAttack = 31
};
BOOST_DESCRIBE_ENUM(StatusType, Stun, Concentration, Invincibility, StunResistance, BlockPhysicsDamage,
                    FireEffectWeakness, UltimateMagic, Shield, ChangeCardLevel, ChangeApStatus, ChangeMaxApStatus, Heal,
                    Damage, AltarApBuff, SummonBreak, SkipTurn, IceRoll, SummonMob, DamageResistance, Rage,
                    KingOfUndeadAura, IgnoreAbilityMoving, DamageBuff, StunningStrongAttack, ChargeBuff,
                    AllMapMagicArrow, ChangeStartHp, BlockFrontDamage, Fly, Elementalist, MovingStrongAttack)

}   // namespace battle
