/*
 * Turns a card's initial damage into what it deals by passing the number through the modificators,
 * each working on the result of the one before.
 */
#include "rules/abilities/AbilityDamageCalculator.h"

#include <algorithm>

#include "base/Numbers.h"
#include "rules/CardType.h"

namespace battle {

void AbilityDamageCalculator::Add(Ref<IAbilityDamageModificator> modificator) {
    if (std::ranges::find(Modificators(), modificator) == Modificators().end())
        ModificatorContainer::Add(std::move(modificator));
}

DamageInfo AbilityDamageCalculator::GetDamageInfo(const IAbilityCard& card, int initialDamage) const {
    int damage = initialDamage;
    const auto appliesFirst = [](const auto& modificator) { return modificator->AppliesFirst(); };
    const auto first = std::ranges::find_if(Modificators(), appliesFirst);
    // With a 150 per cent charge buff and a matching bonus of 5, a charge of 10 becomes 15 and
    // then 20, whichever buff was added first.
    if (first != Modificators().end()) damage = (*first)->Modify(card, damage);
    for (const auto& modificator : Modificators()) {
        if (!appliesFirst(modificator)) damage = modificator->Modify(card, damage);
    }
    return {damage, {}, card.Stats().EffectAttributes};
}

bool AbilityDamageCalculator::HasBuff(const IAbilityCard& card) const {
    // Each modificator is tried alone on a damage of 1: a bonus of 5 gives 6 and counts, a bonus
    // of 0 does not.
    return std::ranges::any_of(Modificators(),
                               [&](const auto& modificator) { return modificator->Modify(card, 1) != 1; });
}

int BuffChargeDamageModificator::Modify(const IAbilityCard& card, int damage) const {
    return card.Type() == CardType::Charge ? CeilPercent(damage, _percent) : damage;
}

int EffectTypeAbilityModificator::Modify(const IAbilityCard& card, int damage) const {
    // The sum is made in 64 bits because the damage may already be the largest `int`.
    return card.Stats().EffectType == _effectType ? Saturate(std::int64_t{damage} + _value) : damage;
}

}   // namespace battle
