/*
 * Ties statuses to the damage calculators: card buffs go to the one for abilities, rage and the
 * decay of a chest to the one for attacks. A controller that has to undo its change keeps the
 * modificator it added and passes that same object to Remove. Rage follows health events instead
 * of turns, so it also holds subscriptions.
 */
#include "rules/statuses/Attack.h"

#include "rules/abilities/AbilityDamageCalculator.h"
#include "rules/enemies/AttackDamageCalculator.h"
#include "rules/map/Health.h"
#include "rules/view/IEnemyView.h"

namespace battle {

BuffDamageAbilityStatusController::BuffDamageAbilityStatusController(Ref<BuffDamageAbilityStatus> status,
                                                                     AbilityDamageCalculator& cards,
                                                                     IEffectPresenter& effects)
    : TunableStatusOnTurnEndController(std::move(status)), _cards(cards), _effects(effects) {}

Task<> BuffDamageAbilityStatusController::OnStatusStart(CancellationToken) {
    _modificator = New<EffectTypeAbilityModificator>(Status().AdditionalValue, Status().EffectType);
    _cards.Add(_modificator);
    _effect.Show(_effects.PlayEffectAsync("damage_buff", {}));
    return Task<>::Done();
}

Task<> BuffDamageAbilityStatusController::OnStatusEnd() {
    _effect.End();
    // Relies on OnStatusStart having run, since the modificator is created there.
    _cards.Remove(*_modificator);
    return Task<>::Done();
}

Task<> BuffChargeAbilityStatusController::OnStatusStart(CancellationToken) {
    _cards.Add(New<BuffChargeDamageModificator>(Status().Percent));
    return Task<>::Done();
}

RageStatusController::RageStatusController(Ref<RageStatus> status, IDamageable& enemy, IHealthServiceReadOnly& health,
                                           IEnemyView& view, ReactiveProperty<int>& speedBonus,
                                           AttackDamageCalculator& attackDamage)
    : StatusController(std::move(status)),
      _enemy(enemy),
      _health(health),
      _view(view),
      _speedBonus(speedBonus),
      _attackDamage(attackDamage) {}

Task<> RageStatusController::OnStatusStart(CancellationToken) {
    _healthChanged =
        _health.HealthChangedEvent().Subscribe([this](const HealthPointsPack& health) { OnHealthChanged(health); });
    return Task<>::Done();
}

// Both callbacks capture this object, so the subscriptions have to end before it does.
void RageStatusController::Dispose() {
    _healthChanged.Remove();
    _endOfHit.reset();
    _effect.End();
}

// Compares the share of health left with HpPercent. At 0.5 and a maximum of 40, 20 points bring on
// rage, while 21 give 0.525 and calm it.
void RageStatusController::OnHealthChanged(const HealthPointsPack& health) {
    if (health.CurrentPoints < 1) return;
    // Both sides are converted first, as dividing 20 by 40 in integers would give 0.
    const float left = static_cast<float>(health.CurrentPoints) / static_cast<float>(health.MaximumPoints);
    if (_rage && left > Status().HpPercent) CalmDown();
    // A pending _endOfHit means rage is already waiting, so several losses within one hit
    // subscribe once.
    if (_rage || _endOfHit || left > Status().HpPercent) return;
    _endOfHit = _enemy.OnEndInflictDamageEvent().Subscribe([this] {
        // Makes the wait one-shot and lets a later loss of health start a new one.
        _endOfHit.reset();
        Forget(Enrage(), "rage");
    });
}

// Awaits nothing: the animations are started and left to run, and the bonuses apply without
// waiting for them.
Task<> RageStatusController::Enrage() {
    if (_enemy.IsDead()) co_return;   // by the same hit, or one beside it
    ForgetCosmetic(_view.PlayAdditionalAnimationAsync(1, {}), "animation of rage");
    ForgetCosmetic(PlayOnce(_view.PlayEffectAsync("rage_effect", {})), "effect of rage");
    _effect.Show(_view.PlayEffectAsync("rage_buff", {}));
    _rage = New<RageDamageModificator>(Status().DamagePercent);
    _attackDamage.Add(_rage);
    _speedBonus.Set(Status().SpeedBoostValue);
}

void RageStatusController::CalmDown() {
    // Needs a rage in progress, which the caller checks. The exchange empties _rage first, so
    // IsActing is already false when the modificator is removed.
    _attackDamage.Remove(*std::exchange(_rage, nullptr));
    _speedBonus.Set(0);
    _effect.End();
}

Task<bool> ChestSelfDeathStatusController::OnTurnStart() {
    if (_damageDecrement < Status().NumberOfTurns) {
        ++_damageDecrement;
        // Replaces the previous modificator so that the steps don't add up. With NumberOfTurns 3
        // the values are -1, -2 and -3, and -3 then stays.
        if (_modificator) _attackDamage.Remove(*_modificator);
        _modificator = New<SimpleDamageModificator>(-_damageDecrement);
        _attackDamage.Add(_modificator);
    }
    return Task<bool>::FromResult(false);
}

}   // namespace battle
