#pragma once
#include <vector>

#include "rules/CardStats.h"

/// The first lesson's numbers.
namespace battle::LevelInteractor {

inline constexpr std::size_t BattleTutorialCardHandCapacity = 1;
/// Ten of the player's own `basicAttack`, as a hero's model holds them. The lesson itself is fought with the deck of
/// `BasicTutorialController::StartDeck`.
inline std::vector<Ref<IReadonlyCardModel>> BattleTutorialDeckModel(const Ref<IReadonlyCardModel>& basicAttack) {
    return std::vector(10, basicAttack);
}

}   // namespace battle::LevelInteractor
