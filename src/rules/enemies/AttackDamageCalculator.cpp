#include "rules/enemies/AttackDamageCalculator.h"

namespace battle {

void AttackDamageCalculator::Add(Ref<IDamageModificator> modificator) {
    ModificatorContainer::Add(std::move(modificator));
    UpdateDamage();
}

void AttackDamageCalculator::Remove(const IDamageModificator& modificator) {
    ModificatorContainer::Remove(modificator);
    UpdateDamage();
}

void AttackDamageCalculator::UpdateDamage() {
    // `Pure`: what changes hits of one element only leaves the shown number alone.
    _damage.Set(GetDamage(EffectAttribute::Pure).Value);
}

DamageInfo AttackDamageCalculator::GetDamage(EffectAttribute attribute) const {
    DamageInfo damage(_initialDamage, {}, attribute);
    damage.Value = Modify(damage, Modificators()).Damage;
    return damage;
}

}   // namespace battle
