/*
 * Computes the cost of a card from its raw cost and the discount of the hero's present status.
 */
#include "rules/abilities/CardCostCalculator.h"

#include <algorithm>

#include "base/Numbers.h"
#include "rules/records/ActionPoints.h"

namespace battle {

int CardCostCalculator::GetCardCost(const IAbilityCard& card) const {
    // A raw cost of 2 with a discount of 3 gives -1, which is raised to 0.
    return std::max(0, Saturate(std::int64_t{card.RawCost()} - GetDiscount(card)));
}

int CardCostCalculator::GetDiscount(const IAbilityCard& card) const {
    const auto& elements = card.Stats().EffectAttributes;
    if (std::ranges::find(elements, EffectAttribute::Magic) == elements.end()) return 0;
    const auto* status = _statuses.GetStatus<UltimateMagicStatus>();
    return status ? status->ApDiscount : 0;
}

}   // namespace battle
