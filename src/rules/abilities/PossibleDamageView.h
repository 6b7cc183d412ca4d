#pragma once
#include <vector>

#include "base/tasks/Task.h"
#include "rules/Fwd.h"

namespace battle {

/// Whoever the aimed card would hit has a line around him; enemies show the health that they would be left with.
class PossibleDamageView final : public virtual Object {
public:
    void ShowDamage(const TileMapArea& affectedArea, AbilityController& ability, CancellationToken ct);
    void HideDamage();

private:
    std::vector<Ref<IEffectHandler>> _effects;
};

}   // namespace battle
