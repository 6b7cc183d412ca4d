#pragma once
#include <functional>

#include "rules/map/Health.h"
#include "rules/units/Unit.h"
#include "rules/view/IPresentableEnemy.h"

namespace battle {

class EnemyStatusPresenter;

/// What every enemy uses of its battle. All of it outlives the units.
struct EnemySurroundings {
    ITileMap& Map;
    ITimeModel& BattleTime;
    base::Frames& Frames;
    IBattleSounds& Sounds;
    IEnemySpawner& Spawner;
    IEnemyObserver& Observer;
};

/// An enemy, or something that can be destroyed like one. What sets the kinds apart are model, view and AI. It may die
/// in any action, its own included: ask `IsDead` (an AI calls `ThrowIfDead`) after each wait. A dead unit answers its
/// last numbers and does nothing.
class EnemyController final : public Unit, public virtual IPresentableEnemy {
public:
    /// `dungeonStatuses` are what the dungeon gives to all its enemies.
    EnemyController(EnemySurroundings surroundings, Ref<IEnemyModel> model, Ref<IAIController> ai, Ref<IEnemyView> view,
                    std::span<const Ref<IStatus>> dungeonStatuses);
    ~EnemyController() override;

    // What it is
    const IEnemyModel& Model() const override { return *_model; }
    ITimeModel& BattleTime() const override { return Time(); }
    IHealthServiceReadOnly& HealthModel() const override { return Health(); }
    const ReactiveProperty<int>& Damage() const override;
    IEnemyView& EnemyView() const noexcept { return *_view; }   // also plays its effects and marks its danger tiles

    const IAIController& Mind() const noexcept { return *_ai; }
    std::string ToString() const;   // kind, level and place

    // The turn
    Task<> TakeATurn(CancellationToken ct);   // statuses, points and action
    Task<> MakeTurn(CancellationToken ct);    // points and action only: the mockery card calls it
    Task<> AfterTurn(CancellationToken ct);   // after all enemies have acted
    ActionPointsService& MovementPoints() noexcept { return _movementPoints; }
    ActionPointsService& AttackPoints() noexcept { return _attackPoints; }

    // For its AI
    bool CanMove() const override { return _ignoreMovementPoints || _movementPoints.Point() > 0; }
    void SetIgnoreMovementPoints(bool ignore) noexcept { _ignoreMovementPoints = ignore; }   // walks for nothing
    /// With the walking animation. True when something stopped it. Raises EnemyDeadException when it died on the way.
    Task<bool> TryMoveAsync(Path path, CancellationToken ct);
    void TurnTo(GridPoint direction);
    Task<> AimAsync(TilePosition tile);   // tells the tutorial
    IEnemySpawner& Spawner() const noexcept { return _surroundings.Spawner; }
    IBattleSounds& Sounds() const noexcept { return _surroundings.Sounds; }
    Task<> DelayAsync(float seconds, CancellationToken ct) const;   // game time
    Task<> SelfDeathAsync(CancellationToken ct);                    // gives no reward

    // Damage and death
    int CurrentHp() const override { return Health().CurrentHealth(); }
    bool IsDead() const override { return IsDisposed() || _leaving || Health().IsDead(); }
    /// The health it would be left with, shown until the handle is disposed.
    Ref<IEffectHandler> ShowPossibleDamage(const DamageInfo& damage, CancellationToken ct);
    Task<> InflictDamage(DamageInfo damage, CancellationToken ct) override;
    Task<> TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source, CancellationToken ct,
                            int distance) override;
    Task<> Heal(int value, CancellationToken ct) override;
    Task<> TryAddStatus(Ref<IStatus> status, CancellationToken ct) override;

    // How it is seen
    Task<> PlayAbilityEffect(CancellationToken ct);   // a roar
    /// What it does in its last moment, and its end. With `selfDeath` nobody has killed it.
    Task<> PlayDeathEffect(CancellationToken ct, bool selfDeath = false);

    // For the roster
    /// `onObjectSpawn` is called when the effect has prepared the place and the unit is to be seen.
    Task<> PlaySpawnEffect(CancellationToken ct, float delayBetweenEffectAndAnimation,
                           std::function<void()> onObjectSpawn);
    /// Celebrates a lost battle; with `cycleAnimation` it goes on doing so after the task has ended.
    Task<> CompleteBattle(CancellationToken ct, bool cycleAnimation);
    void Dispose() override;

private:
    bool CanRotate() const override;
    float RollSpeed() const override { return 3; }
    void StepAction() override;
    Task<bool> Inflict(DamageInfo damage, CancellationToken ct);
    Task<> OnDeath(CancellationToken ct, bool selfDeath);
    Task<> StartCycle(CancellationToken ct);

    EnemySurroundings _surroundings;
    Ref<IEnemyModel> _model;
    Ref<IAIController> _ai;
    Ref<IEnemyView> _view;
    // Statuses have routines of their own, which keep these parts alive.
    Ref<AttackDamageCalculator> _attackDamage;
    Ref<EnemyStatusPresenter> _statuses;
    ActionPointsService _movementPoints, _attackPoints;
    CancellationSource _life;
    bool _ignoreMovementPoints = false;
    bool _leaving = false;   // dies by its own hand, with health left
};

}   // namespace battle
