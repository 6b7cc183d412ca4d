#pragma once
#include "rules/abilities/IAbilityCard.h"
#include "rules/map/DamageCalculator.h"

namespace battle {

/// The buffs of one hero's cards. Adding a buff twice keeps one.
class AbilityDamageCalculator final : public ModificatorContainer<IAbilityDamageModificator, IAbilityDamageCalculator> {
public:
    void Add(Ref<IAbilityDamageModificator> modificator) override;
    int GetDamage(const IAbilityCard& card, int initialDamage) const override;
    bool HasAnyBuff() const override { return !Modificators().empty(); }
    bool HasBuff(const IAbilityCard& card) const override;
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
