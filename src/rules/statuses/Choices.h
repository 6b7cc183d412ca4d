#pragma once
// What the player chose between two floors, as it acts in the battles that follow.
#include "rules/records/Choices.h"

namespace battle {

/// Heals once.
class HealingStatusController final : public StatusController<HealingStatus> {
public:
    HealingStatusController(Ref<HealingStatus> status, IDamageable& hero)
        : StatusController(std::move(status)), _hero(hero) {}
    Task<> OnStatusStart(CancellationToken ct) override;
    Task<bool> OnTurnStart() override { return Task<bool>::FromResult(true); }

private:
    IDamageable& _hero;
};

/// More points in the first turn.
class FastStartStatusController final : public TunableStatusOnTurnEndController<FastStartStatus> {
public:
    FastStartStatusController(Ref<FastStartStatus> status, ActionPointsService& points)
        : TunableStatusOnTurnEndController(std::move(status)), _points(points) {}
    Task<> OnStatusStart(CancellationToken ct) override;
    Task<> OnStatusEnd() override;

private:
    ActionPointsService& _points;
};

/// Each turn hurts and each kill heals. The turn of the last kill is free.
class DecompositionStatusController final : public StatusController<DecompositionStatus> {
public:
    DecompositionStatusController(Ref<DecompositionStatus> status, IDamageable& hero, IEnemyDeathTrigger& deaths)
        : StatusController(std::move(status)), _hero(hero), _deaths(deaths) {}
    Task<> OnStatusStart(CancellationToken ct) override;
    Task<bool> OnTurnStart() override;
    Task<bool> OnTurnEnd() override;
    void Dispose() override { _death.Remove(); }

private:
    void OnDeath(const EnemyDeath& death);

    IDamageable& _hero;
    IEnemyDeathTrigger& _deaths;
    Subscription _death;
    bool _isLastEnemyDead = false;   // in this turn
};

/// Fewer points in all turns; one without a step heals.
class StiffeningStatusController final : public StatusController<StiffeningStatus> {
public:
    StiffeningStatusController(Ref<StiffeningStatus> status, HeroPresenter& hero)
        : StatusController(std::move(status)), _hero(hero) {}
    Task<> OnStatusStart(CancellationToken ct) override;
    Task<bool> OnTurnEnd() override;

private:
    HeroPresenter& _hero;
};

}   // namespace battle
