#pragma once
#include <functional>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "base/tasks/Task.h"
#include "rules/Enums.h"
#include "rules/map/TileMapRectTransform.h"

namespace battle {

/// One hit.
struct DamageInfo {
    int Value = 0;
    std::optional<TileMapRectTransform> Source;   // where it comes from, normally the attacker's rectangle
    std::vector<EffectAttribute> EffectAttributes{EffectAttribute::Physic};

    DamageInfo() = default;
    DamageInfo(int value, std::optional<TileMapRectTransform> source, EffectAttribute attribute)
        : Value(value), Source(source), EffectAttributes{attribute} {}
    /// No attribute at all counts as `Physic`.
    DamageInfo(int value, std::optional<TileMapRectTransform> source, std::vector<EffectAttribute> attributes)
        : Value(value), Source(source), EffectAttributes(std::move(attributes)) {
        if (EffectAttributes.empty()) EffectAttributes.push_back(EffectAttribute::Physic);
    }

    /// The element that decides about weakness and resistance.
    EffectAttribute FirstEffectAttribute() const noexcept { return EffectAttributes.front(); }
};

/// A unit that takes damage and heals: the hero and every enemy. All of them are also ITileMapMovable and IStatusable.
/// A unit may die in any of these calls, and is disposed then: ask `IsDead` after each wait.
class IDamageable : public virtual Object {
public:
    virtual int CurrentHp() const = 0;
    virtual int MaxHp() const = 0;
    virtual bool IsDead() const = 0;
    /// What the hit would take now, after all modificators. Changes nothing.
    virtual int GetPossibleDamage(const DamageInfo& damage) const = 0;
    /// Takes the hit, shows it and, when it kills, plays the death out.
    virtual Task<> InflictDamage(DamageInfo damage, CancellationToken ct) = 0;
    /// Pushes the unit straight away from `source` by up to `distance` free tiles, then lets `makeDamage` build the
    /// hit.
    virtual Task<> TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source,
                                    CancellationToken ct, int distance) = 0;
    virtual Task<> Heal(int value, CancellationToken ct) = 0;
    /// After each hit that has been applied and shown.
    virtual Event<>& OnEndInflictDamageEvent() = 0;
};

inline bool IsHealthy(const IDamageable& unit) { return unit.CurrentHp() >= unit.MaxHp(); }

/// Ends the action of an enemy that died in it. The enemy turn goes on with the next one.
class EnemyDeadException : public std::runtime_error {
public:
    EnemyDeadException() : std::runtime_error("The enemy died during its own action") {}
};

/// The outcome of a calculation: what to take from the health, and what to show.
struct CalculatorResult {
    int Damage = 0;
    std::vector<std::string> EffectIds;   // to play on the unit, in order
    bool ActivateBlock = false;           // the unit shows a block in place of a hit reaction
    bool HasEffects() const noexcept { return !EffectIds.empty(); }
};

/// One step that changes the value of a hit. Steps run in the order in which they were added.
class IDamageModificator : public virtual Object {
public:
    struct Result {
        int Value = 0;
        std::string EffectId;   // to play because this step acted, or empty
        bool ActivateBlock = false;
    };
    virtual Result Modify(const DamageInfo& damage) const = 0;
};

/// Folds a hit through modificators in their order.
CalculatorResult Modify(DamageInfo damage, std::span<const Ref<IDamageModificator>> modificators);

/// The one of the candidates that takes most of all targets together; of equal ones the first. At least one
/// has to be given.
DamageInfo GetMaxByPossibleDamage(std::span<const DamageInfo> candidates, std::span<const Ref<IDamageable>> targets);
/// The hit with the single element, `Pure` excepted, that hurts the targets most; of equal ones the lowest number.
DamageInfo ModifyEffect(const DamageInfo& damage, std::span<const Ref<IDamageable>> targets);

}   // namespace battle
