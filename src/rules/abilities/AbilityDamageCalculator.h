#pragma once
#include "rules/abilities/IAbilityCard.h"
#include "rules/records/DamageCalculator.h"

namespace battle {

/// What the hero's cards deal. The number on the card, the preview and the hit all come from here. Adding a buff twice
/// keeps one.
class AbilityDamageCalculator final : public ModificatorContainer<IAbilityDamageModificator> {
public:
    void Add(Ref<IAbilityDamageModificator> modificator);
    /// The hit of the card with its elements, after all buffs.
    DamageInfo GetDamageInfo(const IAbilityCard& card, int initialDamage) const;
    int GetDamage(const IAbilityCard& card, int initialDamage) const {
        return GetDamageInfo(card, initialDamage).Value;
    }
    bool HasAnyBuff() const noexcept { return !Modificators().empty(); }
    bool HasBuff(const IAbilityCard& card) const;   // one that changes this card
};

/// Multiplies the damage of charges; 150 per cent is half as much again.
class BuffChargeDamageModificator final : public virtual IAbilityDamageModificator {
public:
    explicit BuffChargeDamageModificator(float percent) noexcept : _percent(percent) {}
    int Modify(const IAbilityCard& card, int damage) const override;
    bool AppliesFirst() const override { return true; }

private:
    float _percent;
};

/// Adds to the damage of all cards of one category.
class EffectTypeAbilityModificator final : public virtual IAbilityDamageModificator {
public:
    EffectTypeAbilityModificator(int value, EffectType effectType) noexcept : _value(value), _effectType(effectType) {}
    int Modify(const IAbilityCard& card, int damage) const override;

private:
    int _value;
    EffectType _effectType;
};

}   // namespace battle
