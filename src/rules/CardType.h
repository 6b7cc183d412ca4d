#pragma once
// The numbers stand in saves, tables and level templates: never change or reuse one.
#include <boost/describe/enum.hpp>

namespace battle {

/// 13 and 16 are not used. `None` means any card; `Soft` and `Hard` stand for currency in rewards.
enum class CardType {
    None = -1,
    BasicAttack = 0,
    MassiveAttack = 1,
    Charge = 2,
    MagicArrow = 3,
    Kick = 4,
    Healing = 5,
    Concentration = 6,
    Stun = 7,
    StrongAttack = 8,
    Blink = 9,
    Feint = 10,
    TitansWrath = 11,
    UltimateMagic = 12,
    Shield = 14,
    Grenade = 15,
    SpearsLightning = 17,
    FireBall = 18,
    SeismoJump = 19,
    Bomb = 20,
    Mockery = 21,
    Mine = 22,
    Exile = 23,
    Pray = 24,
    Soft = 25,
    Hard = 26
};
BOOST_DESCRIBE_ENUM(CardType, None, BasicAttack, MassiveAttack, Charge, MagicArrow, Kick, Healing, Concentration, Stun,
                    StrongAttack, Blink, Feint, TitansWrath, UltimateMagic, Shield, Grenade, SpearsLightning, FireBall,
                    SeismoJump, Bomb, Mockery, Mine, Exile, Pray, Soft, Hard)

}   // namespace battle
