#pragma once
#include <span>

#include "rules/records/Status.h"

namespace battle {

/// What an enemy can hold. The unit must have its view and health when it makes it.
class EnemyStatusPresenter final : public StatusPresenter {
public:
    EnemyStatusPresenter(EnemyController& enemy, IEnemyModel& model, AttackDamageCalculator& attackDamage);

    /// What the unit brings into the battle, its own and the dungeon's, in their order. Resistances belong into the
    /// unit's damage calculator instead, and what summons is left to the roster.
    void AddStatuses(std::span<const Ref<IStatus>> statuses);
};

}   // namespace battle
