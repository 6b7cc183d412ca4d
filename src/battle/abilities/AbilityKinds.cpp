/*
 * Holds the fixed table of card types that have an ability, and looks a type up in it.
 */
#include "battle/abilities/AbilityKinds.h"

#include <algorithm>

#include "battle/abilities/cards/Cards.h"

namespace battle {

namespace {

constexpr AbilityKind kKinds[] = {
    {CardType::BasicAttack, CardDamage::MainValue, cards::BasicAttack},
    {CardType::MagicArrow, CardDamage::MainValue, cards::MagicArrow},
    {CardType::StrongAttack, CardDamage::MainValue, cards::StrongAttack},
    {CardType::Feint, CardDamage::MainValue, cards::Feint},
    {CardType::Grenade, CardDamage::MainValue, cards::Grenade},
    {CardType::SpearsLightning, CardDamage::MainValue, cards::SpearsLightning},
    {CardType::Exile, CardDamage::MainValue, cards::Exile},
};

}   // namespace

const AbilityKind* FindAbilityKind(CardType type) noexcept {
    // Searches from the top, so the first of two rows with the same type would win.
    const auto found = std::ranges::find(kKinds, type, &AbilityKind::Type);
    // Null for a type without a row, so callers have to check. Otherwise it points into the static
    // table, stays valid and must not be deleted.
    return found == std::end(kKinds) ? nullptr : &*found;
}

}   // namespace battle
