#pragma once
#include "rules/abilities/IAbilityCard.h"
#include "rules/records/Status.h"

namespace battle {

/// What cards cost the hero now: the ultimate magic makes those with the element `Magic` cheaper.
class CardCostCalculator final : public virtual Object {
public:
    explicit CardCostCalculator(const StatusPresenter& statuses) noexcept : _statuses(statuses) {}
    int GetCardCost(const IAbilityCard& card) const;   // never below 0
    bool HasDiscount(const IAbilityCard& card) const { return GetDiscount(card) > 0; }

private:
    int GetDiscount(const IAbilityCard& card) const;
    const StatusPresenter& _statuses;
};

}   // namespace battle
