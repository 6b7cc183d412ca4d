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
    _damage.Set(Modify(DamageInfo(_initialDamage, {}, EffectAttribute::Pure), Modificators()).Damage);
}

}   // namespace battle
