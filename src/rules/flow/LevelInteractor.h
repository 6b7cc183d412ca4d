#pragma once
#include <vector>

#include "rules/CardStats.h"

/// What the first lesson is fought with, whatever the player owns.
namespace battle::LevelInteractor {

inline constexpr std::size_t BattleTutorialCardHandCapacity = 1;
/// As a hero's model holds it; `basicAttack` is the player's own.
inline std::vector<Ref<IReadonlyCardModel>> BattleTutorialDeckModel(const Ref<IReadonlyCardModel>& basicAttack) {
    return std::vector(10, basicAttack);
}

}   // namespace battle::LevelInteractor
