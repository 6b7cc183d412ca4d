/*
 * Computes a card's damage from its stats, its kind and the hero's buffs. The constructor refuses
 * types without a kind, which is why `Damage` can use the lookup without testing for null.
 */
#include "rules/abilities/AbilityModel.h"

#include <limits>
#include <stdexcept>

#include "rules/CardType.h"
#include "rules/EnumText.h"
#include "rules/abilities/AbilityKinds.h"

namespace battle {

AbilityModel::AbilityModel(CardStatsModel stats, const CardCostCalculator& cost, const AbilityDamageCalculator& damage)
    : _stats(std::move(stats)), _cost(cost), _damage(damage) {
    // Reads `_stats`, as the parameter `stats` has already been moved from.
    if (!FindAbilityKind(_stats.Type)) throw std::out_of_range("cardStatus " + EnumText(_stats.Type));
}

// The switch acts before the buffs, and not on kinds that deal `AdditionValue`.
int AbilityModel::MainValue() const { return _superDamageCard ? std::numeric_limits<int>::max() : _stats.MainValue; }

bool AbilityModel::HasDamageBuff() const { return _stats.EffectType == EffectType::Attack && _damage.HasBuff(*this); }

int AbilityModel::Damage() const {
    switch (FindAbilityKind(_stats.Type)->Damage) {
        case CardDamage::MainValue:
            return _damage.GetDamage(*this, MainValue());
        case CardDamage::AdditionValue:
            return _damage.GetDamage(*this, _stats.AdditionValue);
        case CardDamage::None:
            break;
    }
    return 0;
}

}   // namespace battle
