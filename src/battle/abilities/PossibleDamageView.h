#pragma once
#include <vector>

#include "battle/flow/LevelEnd.h"

namespace battle {

/// Each enemy that the aimed card would hit shows the health it would be left with.
class PossibleDamageView final : public virtual IPossibleDamageView {
public:
    void ShowDamage(const TileMapArea& affectedArea, IAbilityController& ability, CancellationToken ct) override;
    void HideDamage() override;

private:
    std::vector<Ref<IEffectHandler>> _effects;
};

}   // namespace battle
