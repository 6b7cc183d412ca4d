/*
 * Turns the player's choices into changes of the hero's health and action points when a status
 * starts or ends and when turns begin or end. Amounts of health are percentages of the hero's
 * maximum, brought to whole points. In the decomposition status a death sets the flag that the
 * turn end reads and the next turn start clears.
 */
#include "rules/statuses/Choices.h"

#include <algorithm>

#include "base/Numbers.h"
#include "rules/EnemyType.h"
#include "rules/enemies/IEnemySpawner.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/Health.h"

namespace battle {

Task<> HealingStatusController::OnStatusStart(CancellationToken ct) {
    return _hero.Heal(CeilPercent(_hero.MaxHp(), Status().Percent), std::move(ct));
}

Task<> FastStartStatusController::OnStatusStart(CancellationToken) {
    _points.ChangeMaxPoints(Status().DeltaAp);
    return Task<>::Done();
}

Task<> FastStartStatusController::OnStatusEnd() {
    // Takes back what the start gave, so `DeltaAp` must not change in between.
    _points.ChangeMaxPoints(-Status().DeltaAp);
    return Task<>::Done();
}

Task<> DecompositionStatusController::OnStatusStart(CancellationToken) {
    _death = _deaths.DeathEvent().Subscribe([this](const EnemyDeath& death) { OnDeath(death); });
    return Task<>::Done();
}

void DecompositionStatusController::OnDeath(const EnemyDeath& death) {
    // Noted before the filter below, so a last death that heals nothing still spares the hero this
    // turn's damage.
    _isLastEnemyDead = death.IsLast;
    if (death.SelfDeath || death.Type == EnemyType::Chest || IsSpecialObject(death.Type)) return;
    // With a maximum of 30 and 5 percent the floor is 1, and the hero heals 2.
    Forget(_hero.Heal(std::max(2, FloorPercent(_hero.MaxHp(), Status().HealPercent)), {}), "heal for a kill");
}

Task<bool> DecompositionStatusController::OnTurnStart() {
    _isLastEnemyDead = false;
    return Task<bool>::FromResult(false);
}

Task<bool> DecompositionStatusController::OnTurnEnd() {
    if (!_isLastEnemyDead && !_hero.IsDead()) {
        const int damage = std::max(1, FloorPercent(_hero.MaxHp(), Status().HealthDecreasePercent));
        co_await _hero.InflictDamage(DamageInfo(damage, {}, EffectAttribute::Physic), {});
    }
    co_return false;
}

Task<> StiffeningStatusController::OnStatusStart(CancellationToken) {
    _hero.ActionPointsService().ChangeMaxPoints(-Status().NumberOfAp);
    return Task<>::Done();
}

Task<bool> StiffeningStatusController::OnTurnEnd() {
    if (!_hero.WasMovement()) {
        Forget(_hero.Heal(std::max(1, FloorPercent(_hero.MaxHp(), Status().HealPercent)), {}),
               "heal for standing still");
    }
    return Task<bool>::FromResult(false);
}

}   // namespace battle
