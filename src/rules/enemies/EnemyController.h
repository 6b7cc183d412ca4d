#pragma once
#include <functional>

#include "base/tasks/Frames.h"
#include "rules/enemies/AttackDamageCalculator.h"
#include "rules/enemies/EnemyStatusPresenter.h"
#include "rules/enemies/IEnemyController.h"
#include "rules/map/TileMapObject.h"

namespace battle {

/// What every enemy uses of its battle. All of it outlives the units.
struct EnemySurroundings {
    ITileMap& Map;
    ITimeModel& BattleTime;
    base::Frames& Frames;
    IBattleSounds& Sounds;
    IEnemySpawner& Spawner;
    IEnemyObserver& Observer;
};

/// Every enemy and every object that can be destroyed like one. What sets the kinds apart are model, view and AI.
class EnemyController final : public TileMapMovable, public virtual IEnemyController, public virtual IDisposable {
public:
    /// `dungeonStatuses` are what the dungeon gives to all its enemies.
    EnemyController(EnemySurroundings surroundings, Ref<IEnemyModel> model, Ref<IAIController> ai, Ref<IEnemyView> view,
                    std::span<const Ref<IStatus>> dungeonStatuses);

    // What it is
    const IEnemyModel& Model() const override { return *_model; }
    ITimeModel& BattleTime() const override { return _surroundings.BattleTime; }
    IHealthServiceReadOnly& HealthModel() const override { return *_health; }
    const ReactiveProperty<int>& Damage() const override { return _attackDamage->Damage(); }
    IEnemyView& EnemyView() const override { return *_view; }
    IEnemySpawner& Spawner() const override { return _surroundings.Spawner; }
    IBattleSounds& Sounds() const override { return _surroundings.Sounds; }
    Task<> DelayAsync(float seconds, CancellationToken ct) const override;
    ActionPointsService& MovementPoints() override { return _movementPoints; }
    ActionPointsService& AttackPoints() override { return _attackPoints; }

    // The turn
    Task<> TakeATurn(CancellationToken ct) override;
    Task<> MakeTurn(CancellationToken ct) override;
    Task<> AfterTurn(CancellationToken ct) override;

    // Ways
    bool CanMove() const override { return _ignoreMovementPoints || _movementPoints.Point() > 0; }
    void SetIgnoreMovementPoints(bool ignore) override { _ignoreMovementPoints = ignore; }
    Task<bool> TryMoveAsync(Path path, CancellationToken ct) override;
    Task<> RollForwardAsync(TileMapRectTransform oldTransform, CancellationToken ct, int steps) override;

    // Damage and death
    IDamageable* AsDamageable() noexcept override { return this; }
    int CurrentHp() const override { return _health->CurrentHealth(); }
    int MaxHp() const override { return _health->MaxHealth(); }
    bool IsDead() const override { return _disposed || _leaving || _health->IsDead(); }
    int GetPossibleDamage(const DamageInfo& damage) const override { return _damage->GetPossibleDamage(damage); }
    Ref<IEffectHandler> ShowPossibleDamage(const DamageInfo& damage, CancellationToken ct) override;
    Task<> InflictDamage(DamageInfo damage, CancellationToken ct) override;
    Task<> TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source, CancellationToken ct,
                            int distance) override;
    Task<> Heal(int value, CancellationToken ct) override;
    Event<>& OnEndInflictDamageEvent() override { return _endInflictDamage; }
    Task<> SelfDeathAsync(CancellationToken ct) override;

    // Statuses
    Task<> TryAddStatus(Ref<IStatus> status, CancellationToken ct) override;
    IStatus* FindStatus(TypeKey kind) const override { return _statuses->FindStatus(kind); }
    std::vector<HeldStatus> HeldStatuses() const override { return _statuses->Held(); }

    // For the roster
    Task<> AimAsync(TilePosition tile) override { return _surroundings.Observer.AimAsync(tile); }
    /// `onObjectSpawn` is called when the effect has prepared the place and the unit is to be seen.
    Task<> PlaySpawnEffect(CancellationToken ct, float delayBetweenEffectAndAnimation,
                           std::function<void()> onObjectSpawn);
    /// Celebrates a lost battle; with `cycleAnimation` it goes on doing so after the task has ended.
    Task<> CompleteBattle(CancellationToken ct, bool cycleAnimation);
    void Dispose() override;

protected:
    bool CanRotate() const override { return !_model->IsSpecialObject(); }
    void StepAction() override;

private:
    Task<bool> Inflict(DamageInfo damage, CancellationToken ct);
    Task<> ShowHit(CalculatorResult hit, bool killed, CancellationToken ct);
    Task<> OnDeath(CancellationToken ct, bool selfDeath);
    Task<> StartCycle(CancellationToken ct);

    EnemySurroundings _surroundings;
    Ref<IEnemyModel> _model;
    Ref<IAIController> _ai;
    Ref<IEnemyView> _view;
    // Statuses have routines of their own, which keep these parts alive.
    Ref<HealthService> _health;
    Ref<AttackDamageCalculator> _attackDamage;
    Ref<EnemyStatusPresenter> _statuses;
    Ref<IDamageCalculator> _damage;
    ActionPointsService _movementPoints, _attackPoints;
    Event<> _endInflictDamage;
    CancellationSource _life;
    bool _ignoreMovementPoints = false;
    bool _leaving = false;   // dies by its own hand, with health left
    bool _disposed = false;
};

}   // namespace battle
