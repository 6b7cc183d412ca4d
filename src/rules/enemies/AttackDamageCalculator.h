#pragma once
#include "rules/enemies/IEnemyController.h"
#include "rules/map/DamageCalculator.h"

namespace battle {

/// Always computed from the model's damage, so that a modificator which leaves is undone exactly.
class AttackDamageCalculator final : public ModificatorContainer<IDamageModificator, IAttackDamageCalculator> {
public:
    explicit AttackDamageCalculator(int initialDamage) : _initialDamage(initialDamage), _damage(initialDamage) {}

    const ReactiveProperty<int>& Damage() const override { return _damage; }
    void Add(Ref<IDamageModificator> modificator) override;
    void Remove(const IDamageModificator& modificator) override;

private:
    void UpdateDamage();

    int _initialDamage;
    ReactiveProperty<int> _damage;
};

}   // namespace battle
