#pragma once
#include "base/tasks/Sources.h"
#include "rules/records/Attack.h"
#include "rules/records/Units.h"
#include "rules/statuses/LastingEffect.h"

namespace battle {

/// The hero's cards of one category deal more.
class BuffDamageAbilityStatusController final : public TunableStatusOnTurnEndController<BuffDamageAbilityStatus> {
public:
    BuffDamageAbilityStatusController(Ref<BuffDamageAbilityStatus> status, AbilityDamageCalculator& cards,
                                      IEffectPresenter& effects);
    Task<> OnStatusStart(CancellationToken ct) override;
    Task<> OnStatusEnd() override;

private:
    AbilityDamageCalculator& _cards;
    IEffectPresenter& _effects;
    Ref<IAbilityDamageModificator> _modificator;
    LastingEffect _effect;
};

/// Charge cards deal more, for the rest of the battle even when the status has ended.
class BuffChargeAbilityStatusController final : public TunableStatusOnTurnStartController<BuffChargeAbilityStatus> {
public:
    BuffChargeAbilityStatusController(Ref<BuffChargeAbilityStatus> status, AbilityDamageCalculator& cards)
        : TunableStatusOnTurnStartController(std::move(status)), _cards(cards) {}
    Task<> OnStatusStart(CancellationToken ct) override;

private:
    AbilityDamageCalculator& _cards;
};

/// An enemy with little health hits harder and walks further, until it has been healed. The rage begins after the hit
/// that caused it.
class RageStatusController final : public StatusController<RageStatus> {
public:
    RageStatusController(Ref<RageStatus> status, IDamageable& enemy, IHealthServiceReadOnly& health, IEnemyView& view,
                         ReactiveProperty<int>& speedBonus, AttackDamageCalculator& attackDamage);
    bool IsActing() const override { return _rage != nullptr; }
    Task<> OnStatusStart(CancellationToken ct) override;
    void Dispose() override;

private:
    void OnHealthChanged(const HealthPointsPack& health);
    Task<> Enrage();
    void CalmDown();

    IDamageable& _enemy;
    IHealthServiceReadOnly& _health;
    IEnemyView& _view;
    ReactiveProperty<int>& _speedBonus;
    AttackDamageCalculator& _attackDamage;
    Ref<IDamageModificator> _rage;   // while enraged
    LastingEffect _effect;
    Subscription _healthChanged;
    std::optional<Subscription> _endOfHit;   // while the rage waits for it
};

/// The damage of a chest falls by 1 at each of its turn starts, down to 0.
class ChestSelfDeathStatusController final : public StatusController<ChestSelfDeathStatus> {
public:
    ChestSelfDeathStatusController(Ref<ChestSelfDeathStatus> status, AttackDamageCalculator& attackDamage)
        : StatusController(std::move(status)), _attackDamage(attackDamage) {}
    Task<bool> OnTurnStart() override;

private:
    AttackDamageCalculator& _attackDamage;
    Ref<IDamageModificator> _modificator;
    int _damageDecrement = 0;
};

}   // namespace battle
