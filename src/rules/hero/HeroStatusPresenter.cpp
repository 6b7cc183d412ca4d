/*
 * Lists the status types the hero can hold, each with its controller, where it has one, and the
 * parts of the hero that the controller works on. The constructor collects those parts from the
 * hero first and then fills the inherited `ControllersTypes` in one go. A new status for the hero
 * therefore starts with a row here.
 */
#include "rules/hero/HeroStatusPresenter.h"

#include "rules/abilities/AbilityDamageCalculator.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/Health.h"
#include "rules/records/Row.h"
#include "rules/statuses/ActionPoints.h"
#include "rules/statuses/Attack.h"
#include "rules/statuses/Choices.h"
#include "rules/statuses/Defence.h"
#include "rules/statuses/Stun.h"
#include "rules/view/IHeroView.h"

namespace battle {

HeroStatusPresenter::HeroStatusPresenter(HeroPresenter& hero, INotificationView& toasts, IBattleSounds& sounds,
                                         IEnemyDeathTrigger& deaths) {
    // These accessors dereference the hero's own fields, so his damage calculator must exist by
    // now as well. `_view`, `_cardDamage` and `_points` are declared before `_statuses`, and
    // fields are initialised in that order.
    IHeroView& view = hero.HeroView();
    HealthService& health = hero.HealthService();
    ActionPointsService& points = hero.ActionPointsService();
    AbilityDamageCalculator& cards = hero.DamageCalculator();
    StatusPresenter& statuses = *this;

    // Arguments follow each controller's own order: concentration takes the view before the
    // toasts, rollback the toasts before the view. `ChangeCardLevelStatus` needs no controller,
    // since `BattleStartCardSet` applies level changes when it makes the deck.
    ControllersTypes = {
        Row<ConcentrationStatus, ConcentrationStatusController>(points, view, toasts),
        Row<AltarApBuffStatus, AltarApBuffStatusController>(points, view, toasts),
        Row<RollbackStatus, RollbackStatusController>(points, toasts, view),
        Row<UltimateMagicStatus, UltimateMagicStatusController>(view, toasts),
        Row<StunStatus, StunStatusController>(view, view, health, statuses),
        Row<ShieldStatus, ShieldStatusController>(health, view, sounds),
        Row<ChangeApStatus, ChangeApStatusController>(points),
        Row<ChangeCardLevelStatus>(),
        Row<ChangeMaxApStatus, ChangeMaxApStatusController>(points),
        Row<BuffDamageAbilityStatus, BuffDamageAbilityStatusController>(cards, view),
        UntilTurnStart<StunningStrongAttackStatus>(),
        Row<BuffChargeAbilityStatus, BuffChargeAbilityStatusController>(cards),
        UntilTurnStart<AllMapMagicArrowAbilityStatus>(),
        UntilTurnStart<ChangeStartHpStatus>(),
        Row<BlockFrontDamageStatus, BlockFrontDamageStatusController>(view, statuses),
        UntilTurnStart<FlyStatus>(),
        UntilTurnStart<ElementalistStatus>(),
        UntilTurnStart<MovingStrongAttackStatus>(),
        // Choices between two floors
        Row<HealingStatus, HealingStatusController>(hero),
        Row<FastStartStatus, FastStartStatusController>(points),
        Row<DecompositionStatus, DecompositionStatusController>(hero, deaths),
        Row<StiffeningStatus, StiffeningStatusController>(hero),
    };
}

}   // namespace battle
