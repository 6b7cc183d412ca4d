#pragma once
#include <algorithm>

#include "rules/map/Damage.h"

namespace battle {

/// Steps in the order in which they were added.
template <class T>
class ModificatorContainer : public virtual Object {
public:
    void Add(Ref<T> modificator) { _modificators.push_back(std::move(modificator)); }
    /// The first equal one; ignores a stranger.
    void Remove(const T& modificator) {
        const auto found = std::ranges::find(_modificators, &modificator, &Ref<T>::Get);
        if (found != _modificators.end()) _modificators.erase(found);
    }
    std::span<const Ref<T>> Modificators() const noexcept { return _modificators; }
    /// The first one of that class, or none.
    template <class M>
    M* TryGetModificator() const noexcept {
        for (const auto& modificator : _modificators)
            if (M* found = dynamic_cast<M*>(modificator.Get())) return found;
        return nullptr;
    }

private:
    std::vector<Ref<T>> _modificators;
};

/// The damage that one unit takes: weakness first, then resistances and what statuses add, the front block last. The
/// preview and the real hit run the same steps. Adding a step twice keeps one. It is a part of the unit, like the
/// statuses it reads.
class DamageCalculator final : public ModificatorContainer<IDamageModificator> {
public:
    DamageCalculator(const ITileMapObject& owner, const StatusPresenter& statuses);

    void Add(Ref<IDamageModificator> modificator);
    CalculatorResult GetDamage(const DamageInfo& damage) const;
    int GetPossibleDamage(const DamageInfo& damage) const { return GetDamage(damage).Damage; }

private:
    const ITileMapObject& _owner;
    const StatusPresenter& _statuses;
};

// The steps

/// Fire hurts the holder of a `FireEffectWeaknessStatus` more.
class WeaknessDamageModificator final : public virtual IDamageModificator {
public:
    explicit WeaknessDamageModificator(const StatusPresenter& statuses) noexcept : _statuses(statuses) {}
    Result Modify(const DamageInfo& damage) const override;

private:
    const StatusPresenter& _statuses;
};

/// Takes a share off hits of one element. The unit shows a block even when there was nothing to take.
class DamageResistanceModificator final : public virtual IDamageModificator {
public:
    DamageResistanceModificator(EffectAttribute attribute, float share) noexcept
        : _attribute(attribute), _share(share) {}
    Result Modify(const DamageInfo& damage) const override;

private:
    EffectAttribute _attribute;
    float _share;
};

class RageDamageModificator final : public virtual IDamageModificator {
public:
    explicit RageDamageModificator(float share) noexcept : _share(share) {}
    Result Modify(const DamageInfo& damage) const override;

private:
    float _share;
};

class SimpleDamageModificator final : public virtual IDamageModificator {
public:
    explicit SimpleDamageModificator(int damage) noexcept : _damage(damage) {}
    Result Modify(const DamageInfo& damage) const override;

private:
    int _damage;
};

}   // namespace battle
