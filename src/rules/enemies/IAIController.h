#pragma once
#include "rules/map/ITileMapObject.h"
#include "rules/map/TileMapArea.h"

namespace battle {

/// Whom a unit can strike in its turn without having aimed at him before.
struct StrikeReach {
    Ref<IAreaCalculator> Area;   // around the unit; none: nobody
    bool Walks = false;          // up to him first, as far as it can
};

/// The mind of one unit. Between `Initialize` and `Deinitialize` it drives that unit.
class IAIController : public virtual ITurnable {
public:
    virtual void Initialize(ITileMap& tileMap, EnemyController& controller) = 0;
    virtual void Deinitialize() = 0;
    virtual Task<> AfterTurn(CancellationToken) { return Task<>::Done(); }

    // What it threatens, for whoever plans ahead
    virtual StrikeReach Strikes() const { return {}; }
    virtual Ref<IAreaCalculator> BlastArea() const { return nullptr; }   // whom it hits when it dies

    // Around a hit and around the death of the unit
    virtual Task<> BeforeDamageAsync(CancellationToken) { return Task<>::Done(); }
    virtual Task<> AfterDamageAsync(CancellationToken) { return Task<>::Done(); }
    virtual Task<> BeforeDeathAsync(CancellationToken) { return Task<>::Done(); }
    /// The unit has left its tiles, which are given here.
    virtual Task<> AfterDeathAsync(CancellationToken, TileRange) { return Task<>::Done(); }
};

}   // namespace battle
