#pragma once
#include "base/tasks/Sources.h"
#include "rules/records/DamageCalculator.h"

namespace battle {

/// What an enemy hits with: the model's damage, changed by the modificators that statuses put on it. Always computed
/// anew, so that a modificator which leaves is undone exactly.
class AttackDamageCalculator final : public ModificatorContainer<IDamageModificator> {
public:
    explicit AttackDamageCalculator(int initialDamage) : _initialDamage(initialDamage), _damage(initialDamage) {}

    const ReactiveProperty<int>& Damage() const { return _damage; }
    /// A hit with one element, which some modificators ask for. It comes from nowhere.
    DamageInfo GetDamage(EffectAttribute attribute) const;
    void Add(Ref<IDamageModificator> modificator);
    void Remove(const IDamageModificator& modificator);

private:
    void UpdateDamage();

    int _initialDamage;
    ReactiveProperty<int> _damage;
};

}   // namespace battle
