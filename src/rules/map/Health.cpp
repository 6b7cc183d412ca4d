/*
 * Keeps a unit's health and shield and a pool of points, and tells listeners about changes.
 * Changes of health meet in one setter, which clamps, reports and then decides about death. Most
 * changes of points meet in another, which has a floor of 0 but no ceiling.
 */
#include "rules/map/Health.h"

#include <algorithm>

#include "base/Numbers.h"

namespace battle {

namespace {
constexpr int kInfinitePoints = 100;
}

bool HealthService::InflictDamage(int value) {
    value = std::max(value, 0);
    const int absorbed = std::min(_currentShield, value);
    _currentShield -= absorbed;
    _absorbedDamage = Saturate(std::int64_t{_absorbedDamage} + absorbed);
    // An invincible unit still loses shield here, but its health stays and no event is raised.
    // Otherwise, with health 10 and shield 3, a hit of 5 leaves health 8 and shield 0.
    return !_invincible && SetCurrentHealth(_currentHealth - (value - absorbed));
}

void HealthService::Heal(int value) { SetCurrentHealth(Saturate(std::int64_t{_currentHealth} + value)); }

void HealthService::Resurrect() {
    _deadAlready = false;
    _currentHealth = _maxHealth;
    RaiseChanged();
}

bool HealthService::IsFatalDamage(int damage) const noexcept {
    damage = std::max(damage, 0);
    // The same sum as in `InflictDamage`, without changing anything: with health 4 and shield 3, 6
    // is survived and 7 kills.
    return !_invincible && _currentHealth - (damage - std::min(_currentShield, damage)) < 1;
}

void HealthService::AddShield(int count) {
    _currentShield = Saturate(std::int64_t{_currentShield} + count);
    RaiseChanged();
}

void HealthService::RemoveShield(int count) {
    // If 5 were added and hits used up 3, removing 5 takes only the remaining 2 from the shield.
    const int usedUp = std::min(_absorbedDamage, count);
    _absorbedDamage -= usedUp;
    _currentShield = std::max(0, _currentShield - (count - usedUp));   // two largest shields were one
    RaiseChanged();
}

bool HealthService::SetCurrentHealth(int count) {
    _currentHealth = std::max(0, std::min(count, _maxHealth));
    RaiseChanged();
    if (_currentHealth > 0 || _deadAlready) return false;
    // Set before the event, so that a listener that hurts the unit again cannot raise a second
    // death.
    _deadAlready = true;
    _death.Raise(*this);
    return true;
}

void HealthService::RaiseChanged() { _healthChanged.Raise({_currentHealth, _maxHealth, _currentShield}); }

int ActionPointsService::MaximumPoints() const { return std::max(_maxPoints, _point); }

bool ActionPointsService::EnoughPoints(int count) const noexcept { return _infinityAp || _point >= count; }

void ActionPointsService::SpendPoints(int count) {
    // Without this test a negative count would add points.
    if (count > 0) SetCurrentPoints(_point - count);
}

bool ActionPointsService::TrySpend(int count) {
    if (!EnoughPoints(count)) return false;
    SpendPoints(count);
    return true;
}

void ActionPointsService::RegenPoints() { SetCurrentPoints(RegenWithBonus()); }

void ActionPointsService::ChangePoints(int value) { SetCurrentPoints(_point + value); }

void ActionPointsService::SetBonusPoints(int bonusPoints) noexcept {
    _bonusPoints = bonusPoints;
    _point += bonusPoints;
}

void ActionPointsService::ChangeMaxPoints(int delta) {
    const int previous = _point;
    delta = std::clamp(delta, -kInfinitePoints, kInfinitePoints);   // both ways alike, so that it can be taken back
    _maxPoints += delta;
    _regen += delta;
    _point = std::max(0, _point + delta);
    RaiseChanged(previous);
}

void ActionPointsService::SetInfinityAP(bool on) {
    if (on) SetCurrentPoints(_maxPoints);   // before the switch: a full pool, not yet the endless one
    _infinityAp = on;
}

void ActionPointsService::SetCurrentPoints(int count) {
    const int previous = _point;
    // A gain may pass the maximum: 3 of 3 changed by 2 gives 5, and `MaximumPoints` then answers 5
    // too.
    _point = _infinityAp ? kInfinitePoints : std::max(0, count);
    RaiseChanged(previous);
}

void ActionPointsService::RaiseChanged(int previous) { _pointsChange.Raise({_point, previous, MaximumPoints()}); }

}   // namespace battle
