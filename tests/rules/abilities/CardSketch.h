#pragma once
#include "base/Random.h"
#include "rules/abilities/AbilityDamageCalculator.h"
#include "rules/abilities/CardDeckService.h"
#include "rules/abilities/CardHandService.h"

namespace battle {

inline CardStatsModel Card(CardType type, int mainValue = 3, EffectAttribute element = EffectAttribute::Physic) {
    CardStatsModel stats;
    stats.Type = type;
    stats.MainValue = mainValue;
    stats.Cost = 2;
    stats.EffectAttributes = {element};
    return stats;
}

/// The cards of a player who has one of each kind.
class Collection final : public virtual ICardsService {
public:
    CardStatsModel GetStats(CardKey key) const override { return Card(key.Type, key.Level); }
    int GetMaxLevel(RarityValue) const override { return 10; }
};

/// Holds any status and lets it do nothing.
class QuietStatuses final : public StatusPresenter {
public:
    template <class T>
    void Add(Ref<T> status) {
        ControllersTypes.emplace_back(KeyOf<T>(), [](const Ref<IStatus>& held) -> Ref<IStatusController> {
            return New<StatusController<T>>(Ref(dynamic_cast<T*>(held.Get())));
        });
        Forget(TryAddStatus(status), "status");
    }
};

}   // namespace battle
