#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "rules/Disposable.h"
#include "rules/abilities/IAbilityCard.h"
#include "rules/map/AbilityAreas.h"

namespace battle {

/// What one use of a card hits.
struct AbilityUseInfo {
    TileMapArea TargetArea;
    /// Who stands in the area, asked anew at each call: somebody who has left or died is not hit.
    std::function<std::vector<Ref<IDamageable>>()> Damageables;
    battle::DamageInfo DamageInfo;

    Ref<IDamageable> FirstDamageable() const {
        const auto all = Damageables();
        return all.empty() ? nullptr : all.front();
    }
};

/// Aims and plays a card. One for each kind of card in a battle; it does not take the cost.
class IAbilityController : public virtual IDisposable {
public:
    virtual IAbilityCard& Card() const = 0;
    int Cost() const { return Card().Cost(); }
    int Damage() const { return Card().Damage(); }
    virtual int HealValue() const { return 0; }   // for the preview

    virtual const IAbilityAreaCalculator& AreaCalculator() const = 0;
    /// What a use on that area would hit, and how hard: the preview shows it and the use deals it.
    virtual AbilityUseInfo GetUseInfo(const TileMapArea& affectedArea) const = 0;
    virtual Task<> Use(AbilityUseInfo useInfo, CancellationToken ct) = 0;
    Task<> Use(const TileMapArea& affectedArea, CancellationToken ct) {
        return Use(GetUseInfo(affectedArea), std::move(ct));
    }
};

class IAbilitiesHandler : public virtual IDisposable {
public:
    /// The controller for the slot's card. Valid until the next call for the same kind of card.
    virtual IAbilityController& GetAbilityController(const IHandSlot& slot) = 0;
};

}   // namespace battle
