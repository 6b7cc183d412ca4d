#pragma once
#include <vector>

#include "rules/LevelEnd.h"

namespace battle {

/// Whoever the aimed card would hit has a line around him; enemies show the health that they would be left with.
class PossibleDamageView final : public virtual IPossibleDamageView {
public:
    void ShowDamage(const TileMapArea& affectedArea, IAbilityController& ability, CancellationToken ct) override;
    void HideDamage() override;

private:
    std::vector<Ref<IEffectHandler>> _effects;
};

}   // namespace battle
