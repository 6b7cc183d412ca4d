#pragma once
#include "base/Event.h"
#include "base/Object.h"
#include "rules/Fwd.h"

namespace battle {

struct HealthPointsPack {
    int CurrentPoints = 0, MaximumPoints = 0, CurrentShield = 0;
};

class IHealthServiceReadOnly : public virtual Object {
public:
    virtual int MaxHealth() const = 0;
    virtual int CurrentHealth() const = 0;
    virtual int CurrentShield() const = 0;
    /// From the killing hit until a resurrection, also if something heals meanwhile.
    virtual bool IsDead() const = 0;
    bool IsFullHealth() const { return CurrentHealth() >= MaxHealth(); }
    /// After every hit, heal or change of the shield, also when the numbers stay the same. Only a hit on somebody
    /// invincible is silent.
    virtual Event<HealthPointsPack>& HealthChangedEvent() = 0;
    /// Once per life, after the health event. `IsDead` is true already.
    virtual Event<IHealthServiceReadOnly&>& DeathEvent() = 0;
};

/// Health, shield and death of one unit.
class HealthService final : public virtual IHealthServiceReadOnly {
public:
    HealthService(int maxHealth, int currentHealth) noexcept : _maxHealth(maxHealth), _currentHealth(currentHealth) {}

    int MaxHealth() const override { return _maxHealth; }
    int CurrentHealth() const override { return _currentHealth; }
    int CurrentShield() const override { return _currentShield; }
    bool IsDead() const override { return _deadAlready; }
    Event<HealthPointsPack>& HealthChangedEvent() override { return _healthChanged; }
    Event<IHealthServiceReadOnly&>& DeathEvent() override { return _death; }

    /// The shield absorbs first. A value below 0 counts as 0. True when this hit killed.
    bool InflictDamage(int value);
    void Heal(int value);
    void Resurrect();   // full health; the shield stays as it is
    bool IsFatalDamage(int damage) const noexcept;
    void AddShield(int count);
    /// Takes back what a status once added; what hits have used up of it is not taken a second time.
    void RemoveShield(int count);
    void SetInvincible(bool active) noexcept { _invincible = active; }

private:
    bool SetCurrentHealth(int count);
    void RaiseChanged();

    int _maxHealth, _currentHealth;
    int _currentShield = 0;
    int _absorbedDamage = 0;   // used up of the shield and not yet set against a removal
    bool _deadAlready = false, _invincible = false;
    Event<HealthPointsPack> _healthChanged;
    Event<IHealthServiceReadOnly&> _death;
};

struct ActionPointsPack {
    int CurrentPoints = 0, PreviousPoints = 0, MaximumPoints = 0;
};

class IActionPointsRead : public virtual Object {
public:
    /// Never below the present points, which a bonus may lift above the maximum.
    virtual int MaximumPoints() const = 0;
    virtual int Point() const = 0;
    virtual Event<ActionPointsPack>& EventPointsChange() = 0;
};

/// A pool of points: the hero's action points, an enemy's movement points or its attack points.
class ActionPointsService final : public virtual IActionPointsRead {
public:
    explicit ActionPointsService(int maxPoints) noexcept
        : _maxPoints(maxPoints), _point(maxPoints), _regen(maxPoints) {}

    int MaximumPoints() const override;
    int Point() const override { return _point; }
    Event<ActionPointsPack>& EventPointsChange() override { return _pointsChange; }
    int Regen() const noexcept { return _regen; }
    int RegenWithBonus() const noexcept { return _regen + _bonusPoints; }

    bool EnoughPoints(int count) const noexcept;
    void SpendPoints(int count);   // down to 0; a count below 1 does nothing
    bool TrySpend(int count);      // all or nothing
    void RegenPoints();            // sets them to regeneration and bonus
    void ChangePoints(int value);
    /// Kept for each regeneration, and added at once without an event.
    void SetBonusPoints(int bonusPoints) noexcept;
    /// Changes maximum, regeneration and present points together.
    void ChangeMaxPoints(int delta);

    /// A debug switch: every spend succeeds and every change leaves 100.
    bool InfinityAP() const noexcept { return _infinityAp; }
    void SetInfinityAP(bool on);

private:
    void SetCurrentPoints(int count);
    void RaiseChanged(int previous);

    int _maxPoints, _point, _regen;
    int _bonusPoints = 0;
    bool _infinityAp = false;
    Event<ActionPointsPack> _pointsChange;
};

}   // namespace battle
