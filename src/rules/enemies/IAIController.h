#pragma once
#include "rules/map/ITileMapObject.h"

namespace battle {

/// The mind of one unit. Between `Initialize` and `Deinitialize` it drives that unit.
class IAIController : public virtual ITurnable {
public:
    virtual void Initialize(ITileMap& tileMap, EnemyController& controller) = 0;
    virtual void Deinitialize() = 0;
    virtual Task<> AfterTurn(CancellationToken) { return Task<>::Done(); }

    // Around a hit and around the death of the unit
    virtual Task<> BeforeDamageAsync(CancellationToken) { return Task<>::Done(); }
    virtual Task<> AfterDamageAsync(CancellationToken) { return Task<>::Done(); }
    virtual Task<> BeforeDeathAsync(CancellationToken) { return Task<>::Done(); }
    /// The unit has left its tiles, which are given here.
    virtual Task<> AfterDeathAsync(CancellationToken, TileRange) { return Task<>::Done(); }
};

}   // namespace battle
