#pragma once
#include "rules/abilities/IAbilityCard.h"
#include "rules/map/Health.h"
#include "rules/map/ITileMapObject.h"
#include "rules/statuses/Status.h"
#include "rules/view/IHeroView.h"

namespace battle {

/// The hero in battle: one tile of the map, with his points, health, statuses, deck and hand. Everybody outside his own
/// folder knows him by this.
class HeroController : public virtual ITileMapMovable, public virtual IDamageable, public virtual IStatusable {
public:
    static constexpr float MoveSpeed = 3.0f;   // world units per second at the usual pace

    virtual IHeroView& HeroView() const = 0;   // also plays his effects
    virtual ITimeModel& BattleTime() const = 0;
    virtual battle::HealthService& HealthService() = 0;
    virtual battle::ActionPointsService& ActionPointsService() = 0;
    virtual AbilityDamageCalculator& DamageCalculator() = 0;   // of his cards
    virtual CardHandService& CardHandService() = 0;
    virtual CardDeckService& CardDeckService() = 0;

    // The turn
    /// True when he is stunned and the turn is to be skipped.
    virtual Task<bool> OnTurnEntry(CancellationToken ct) = 0;
    virtual Task<> OnTurnEnd(CancellationToken ct) = 0;
    /// He has walked in this turn.
    virtual bool WasMovement() const = 0;
    virtual void SetWasMovement(bool moved) = 0;

    // Points and cards
    virtual bool TrySpendAp(int count) = 0;
    virtual Task<> AddActionPoint(int count, bool showNotification) = 0;
    virtual void DropCard(IHandSlot& slot) = 0;   // once its card has been paid; draws the next one into the slot
    virtual bool CanDropCard() const = 0;
    virtual bool TryDropHand() = 0;   // a new hand for `DropCost` points
    virtual void UpdateCards() = 0;   // views look at costs and usability again

    // Moves
    virtual Task<> SpawnHero(TilePosition position, CancellationToken ct, bool enableEffects) = 0;
    virtual Task<> MoveByPathAsync(TilePosition target, CancellationToken ct) = 0;
    virtual Task<bool> MoveByPathAsync(Path path, CancellationToken ct) = 0;   // true: something stopped him on the way

    // Death. A hit that comes while he is dying waits for the answer to his resurrection.
    virtual bool IsDying() const = 0;
    /// True when he is revived, false when he is given up.
    virtual Task<bool> ResurrectTask() const = 0;
    virtual Task<> Resurrect() = 0;   // full health at once; ends when it has been shown
    virtual void CancelResurrect() = 0;
};

}   // namespace battle
