/*
 * Maps each playable card type to the value it deals and to the function that makes its
 * controller. `AbilityModel` looks types up here, both to refuse those without a row and to choose
 * the base of its damage.
 */
#include "rules/abilities/AbilityKinds.h"

#include <algorithm>

#include "rules/CardType.h"
#include "rules/abilities/AbilityController.h"

namespace battle {

/// Each lies in the file of its name, the exile with the basic attack.
namespace cards {
using Make = Ref<AbilityController>(const AbilityServices& services);
// `Make` is a function type, so this declares one function per name. Each needs a definition with
// exactly this signature in `battle::cards`, or the table below will not link.
Make BasicAttack, Blink, Bomb, Charge, Concentration, Exile, Feint, FireBall, Grenade, Healing, Kick, MagicArrow,
    MassiveAttack, Mine, Mockery, Pray, SeismoJump, Shield, SpearsLightning, StrongAttack, Stun, TitansWrath,
    UltimateMagic;
}   // namespace cards

namespace {

// A new kind needs a declaration above and one row here; without the row `AbilityModel` throws for
// its type. The middle column decides the damage: `None` yields 0 whatever buffs there are, and
// `AdditionValue` makes the stun read its second number. The search stops at the first match, so a
// second row for the same type would have no effect.
constexpr AbilityKind kKinds[] = {
    {CardType::BasicAttack, CardDamage::MainValue, cards::BasicAttack},
    {CardType::MassiveAttack, CardDamage::MainValue, cards::MassiveAttack},
    {CardType::Charge, CardDamage::MainValue, cards::Charge},
    {CardType::MagicArrow, CardDamage::MainValue, cards::MagicArrow},
    {CardType::Kick, CardDamage::MainValue, cards::Kick},
    {CardType::Healing, CardDamage::None, cards::Healing},
    {CardType::Concentration, CardDamage::None, cards::Concentration},
    {CardType::Stun, CardDamage::AdditionValue, cards::Stun},
    {CardType::StrongAttack, CardDamage::MainValue, cards::StrongAttack},
    {CardType::Blink, CardDamage::None, cards::Blink},
    {CardType::Feint, CardDamage::MainValue, cards::Feint},
    {CardType::TitansWrath, CardDamage::MainValue, cards::TitansWrath},
    {CardType::UltimateMagic, CardDamage::None, cards::UltimateMagic},
    {CardType::Shield, CardDamage::None, cards::Shield},
    {CardType::Grenade, CardDamage::MainValue, cards::Grenade},
    {CardType::SpearsLightning, CardDamage::MainValue, cards::SpearsLightning},
    {CardType::FireBall, CardDamage::MainValue, cards::FireBall},
    {CardType::SeismoJump, CardDamage::MainValue, cards::SeismoJump},
    {CardType::Bomb, CardDamage::MainValue, cards::Bomb},
    {CardType::Mockery, CardDamage::MainValue, cards::Mockery},
    {CardType::Mine, CardDamage::MainValue, cards::Mine},
    {CardType::Exile, CardDamage::MainValue, cards::Exile},
    {CardType::Pray, CardDamage::None, cards::Pray},
};

}   // namespace

const AbilityKind* FindAbilityKind(CardType type) noexcept {
    const auto found = std::ranges::find(kKinds, type, &AbilityKind::Type);
    // The pointer leads into a static table: it stays valid for the whole run and is not the
    // caller's to free.
    return found == std::end(kKinds) ? nullptr : &*found;
}

}   // namespace battle
