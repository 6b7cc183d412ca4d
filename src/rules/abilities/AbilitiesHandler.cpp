/*
 * Finds or makes the controller for the card in a slot, hands it that card and keeps it for reuse
 * until `Dispose` ends them all.
 */
#include "rules/abilities/AbilitiesHandler.h"

#include <algorithm>
#include <stdexcept>

#include "rules/CardType.h"
#include "rules/EnumText.h"
#include "rules/abilities/AbilityKinds.h"

namespace battle {

AbilityController& AbilitiesHandler::GetAbilityController(const IHandSlot& slot) {
    const Ref<IAbilityCard> card(slot.AbilityCard());
    if (!card) throw std::invalid_argument("The slot holds no card to play; ask EnoughAp() first");

    auto known = std::ranges::find(_knownAbilities, card->Type(), [](const auto& ability) { return ability.first; });
    if (known == _knownAbilities.end()) {
        const AbilityKind* kind = FindAbilityKind(card->Type());
        if (!kind) throw std::invalid_argument("Hero can't use ability " + EnumText(card->Type()));
        // The battle ends the waits of its own objects: the routines of a controller must belong to it too.
        const Object::ScopeGuard scope(OwningScope());
        // Inserting may move the vector's elements, so `known` is taken anew from the result.
        known = _knownAbilities.insert(known, {card->Type(), kind->Make(_services)});
    }
    // Done for a reused controller too, which otherwise would still play the card of the previous
    // call.
    known->second->SetCard(card);
    return *known->second;
}

void AbilitiesHandler::Dispose() {
    for (const auto& [type, ability] : _knownAbilities) ability->Dispose();
    _knownAbilities.clear();
}

}   // namespace battle
