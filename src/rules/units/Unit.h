#pragma once
#include "rules/map/Damage.h"
#include "rules/map/TileMapObject.h"
#include "rules/records/Status.h"

namespace battle {

/// What the hero and the enemies have in common: health, statuses, and how they walk, slide and are pushed. Whose turn
/// it is, and what a hit and a death lead to, is theirs.
class Unit : public TileMapMovable, public virtual IDamageable, public virtual IStatusable, public virtual IDisposable {
public:
    static constexpr float WalkSpeed = 3;   // world units per second at the usual pace

    ~Unit() override;

    /// Slides on over ice. Large units don't.
    Task<> RollForwardAsync(TileMapRectTransform oldTransform, CancellationToken ct, int steps) final;
    void StopMoveAnimation();   // something on the way has stopped it

    IDamageable* AsDamageable() noexcept final { return this; }
    int MaxHp() const final;
    int GetPossibleDamage(const DamageInfo& damage) const final;
    Event<>& OnEndInflictDamageEvent() final { return _endInflictDamage; }

    /// A hit as it is seen: its number, which nobody waits for, and how the unit takes it.
    Task<> PlayDamageEffect(int damage, CancellationToken ct);
    Task<> PlayBlockEffect(bool playDamageSound, CancellationToken ct);   // a dead unit shows none

    IStatus* FindStatus(TypeKey kind) const final { return _statuses->FindStatus(kind); }
    std::vector<HeldStatus> HeldStatuses() const final { return _statuses->Held(); }

protected:
    Unit(ITileMap& tileMap, ITimeModel& battleTime, Ref<IUnitView> view, battle::Faction faction,
         battle::CombatType combatType, GridSize size, Ref<HealthService> health);
    /// What it holds; once, while it is built.
    void Bind(StatusPresenter& statuses);

    ITimeModel& Time() const noexcept { return _battleTime; }
    HealthService& Health() const noexcept { return *_health; }
    /// What changes the hits that it takes.
    DamageCalculator& Armour() const noexcept { return *_damage; }

    virtual float RollSpeed() const = 0;   // world units per second at the usual pace
    /// With the walking animation. True when something stopped it.
    Task<bool> WalkAsync(Path path, CancellationToken ct);
    /// Pushed straight away from `source`, tile by tile, while there is room. Nothing on the tiles reacts yet.
    Task<> SlideAwayAsync(TileMapRectTransform source, int distance, CancellationToken ct);
    Task<> ShowHit(CalculatorResult hit, CancellationToken ct);
    void RaiseEndOfHit() { _endInflictDamage.Raise(); }

    bool IsDisposed() const noexcept { return _disposed; }
    /// False when it has been disposed before.
    bool BeginDispose() noexcept { return !std::exchange(_disposed, true); }

private:
    class Looping;
    bool Flies() const final;

    ITimeModel& _battleTime;
    Ref<IUnitView> _view;
    // Statuses have routines of their own, which keep these parts alive.
    Ref<HealthService> _health;
    Ref<DamageCalculator> _damage;
    StatusPresenter* _statuses = nullptr;   // the derived class owns it
    Event<> _endInflictDamage;
    bool _disposed = false;
};

}   // namespace battle
