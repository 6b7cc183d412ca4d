#pragma once
#include <algorithm>

#include "rules/map/Damage.h"

namespace battle {

template <class T, class Interface = IModificatorContainer<T>>
class ModificatorContainer : public virtual Interface {
public:
    void Add(Ref<T> modificator) override { _modificators.push_back(std::move(modificator)); }
    void Remove(const T& modificator) override {
        const auto found = std::ranges::find(_modificators, &modificator, &Ref<T>::Get);
        if (found != _modificators.end()) _modificators.erase(found);
    }
    std::span<const Ref<T>> Modificators() const override { return _modificators; }

private:
    std::vector<Ref<T>> _modificators;
};

/// The damage that `owner` takes. It is a part of the unit, like the statuses it reads.
class DamageCalculator final : public ModificatorContainer<IDamageModificator, IDamageCalculator> {
public:
    DamageCalculator(const ITileMapObject& owner, const StatusPresenter& statuses);

    void Add(Ref<IDamageModificator> modificator) override;
    CalculatorResult GetDamage(const DamageInfo& damage) const override;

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
