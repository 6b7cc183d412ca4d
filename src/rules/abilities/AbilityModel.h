#pragma once
#include "rules/abilities/AbilityDamageCalculator.h"
#include "rules/abilities/CardCostCalculator.h"

namespace battle {

/// A card of the hero's battle deck.
class AbilityModel final : public virtual IAbilityCard {
public:
    /// Raises `std::out_of_range` for a kind that no battle knows, such as the currencies.
    AbilityModel(CardStatsModel stats, const CardCostCalculator& cost, const AbilityDamageCalculator& damage);

    const CardStatsModel& Stats() const override { return _stats; }
    int MainValue() const override;
    int Damage() const override;   // 0 for a kind that deals none, whatever buffs there are
    int Cost() const override { return _freeCard ? 0 : _cost.GetCardCost(*this); }
    bool HasDiscount() const override { return _cost.HasDiscount(*this); }
    bool HasDamageBuff() const override;
    void SetSuperDamageCard(bool on) override { _superDamageCard = on; }
    void SetFreeCard(bool on) override { _freeCard = on; }

private:
    CardStatsModel _stats;
    const CardCostCalculator& _cost;
    const AbilityDamageCalculator& _damage;
    bool _superDamageCard = false, _freeCard = false;
};

}   // namespace battle
