#pragma once
#include <vector>

#include "rules/abilities/AbilityController.h"

namespace battle {

/// The ability controllers of one battle, each made when the first card of its kind is aimed.
class AbilitiesHandler final : public virtual IDisposable {
public:
    static constexpr bool kIsRegistered = true;

    AbilitiesHandler(ITileMap& tileMap, HeroPresenter& hero, IPlayerMarkersPresenter& markers,
                     IEnemySpawner& enemySpawner, IObstaclesLifecycleController& obstacles, IBattleSounds& sounds,
                     Frames& frames, Random& random)
        : _services{tileMap, hero, markers, enemySpawner, obstacles, sounds, frames, random} {}

    /// The controller for the slot's card, valid until the next call for the same kind of card. Raises
    /// `std::invalid_argument` for an empty slot and for a card that no hero can use.
    AbilityController& GetAbilityController(const IHandSlot& slot);
    void Dispose() override;

private:
    AbilityServices _services;
    std::vector<std::pair<CardType, Ref<AbilityController>>> _knownAbilities;
};

}   // namespace battle
