/*
 * Sets up which statuses an enemy can hold and gives it its first ones. The constructor fills the
 * table that ties a status to its controller and to the parts of the unit the controller works on;
 * AddStatuses then sends the starting statuses through the same TryAddStatus that the base class
 * offers.
 */
#include "rules/enemies/EnemyStatusPresenter.h"

#include "rules/enemies/AttackDamageCalculator.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/map/Health.h"
#include "rules/records/Row.h"
#include "rules/statuses/Attack.h"
#include "rules/statuses/Defence.h"
#include "rules/statuses/Stun.h"
#include "rules/view/IEnemyView.h"

namespace battle {

EnemyStatusPresenter::EnemyStatusPresenter(EnemyController& enemy, IEnemyModel& model,
                                           AttackDamageCalculator& attackDamage) {
    IEnemyView& view = enemy.EnemyView();
    IHealthServiceReadOnly& health = enemy.HealthModel();
    StatusPresenter& statuses = *this;

    // A row without a controller, such as IgnoreStunStatus, takes no arguments. The UntilTurnStart
    // and UntilTurnEnd rows are for statuses bound to a point of the turn.
    ControllersTypes = {
        Row<StunStatus, StunStatusController>(view, view, health, statuses),
        Row<IgnoreStunStatus>(),
        Row<ChestSelfDeathStatus, ChestSelfDeathStatusController>(attackDamage),
        Row<StunResistanceStatus, StunResistanceStatusController>(statuses, view, model),
        UntilTurnStart<BlockPhysicsDamageStatus, IBlockDamageStatus>(),
        UntilTurnStart<FireEffectWeaknessStatus, IEffectWeaknessStatus>(),
        UntilTurnEnd<SkipTurnStatus>(),
        Row<RageStatus, RageStatusController>(enemy, health, view, model.SpeedBonus(), attackDamage),
        Row<KingOfUndeadAuraStatus, KingOfUndeadAuraStatusController>(enemy),
        Row<IgnoreAbilityMovingStatus>(),
        UntilTurnStart<ElementalistStatus>(),
    };
}

void EnemyStatusPresenter::AddStatuses(std::span<const Ref<IStatus>> statuses) {
    for (const auto& status : statuses) {
        // Neither kind has a row in the table above, so they are left out before TryAddStatus sees
        // them.
        if (status->Kind() == KeyOf<SummonMobStatus>() || status->Kind() == KeyOf<DamageResistanceStatus>()) continue;
        // Not awaited: the loop goes on to the next status at once, and the method may return
        // while an addition is still waiting for something.
        Forget(TryAddStatus(status), "first status of an enemy");
    }
}

}   // namespace battle
