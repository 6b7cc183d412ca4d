#pragma once
#include <glm/vec2.hpp>

#include "base/Event.h"
#include "base/tasks/Task.h"
#include "rules/map/TileTouchData.h"

namespace battle {

/// Whom the views tell of the player's fingers. `Tile` is none where a finger has left the map; points of the screen
/// are pixels.
class IPlayerInput : public virtual Object {
public:
    virtual Event<bool>& EventAutoBattleStateChange() = 0;

    /// The gate: true while the player may start a gesture.
    virtual bool InputWork() const = 0;
    virtual Event<bool>& EventInputWorkChange() = 0;

    virtual void OnTileClick(TileTouchData data) = 0;
    virtual void OnTilePointerDown(TileTouchData data) = 0;
    virtual void OnTilePointerUp(TileTouchData data) = 0;
    virtual void OnTileDrag(TileTouchData data) = 0;
    virtual void OnCardClick(Ref<IHandSlot> slot) = 0;
    virtual void BeginCardDragAsync(Ref<IHandSlot> slot) = 0;   // done at once, as all the others
    virtual void OnCardDrag(glm::vec2 screenPoint) = 0;
    virtual void OnCardDragEnd(glm::vec2 screenPoint) = 0;
    virtual void OnCardHoldBegin(Ref<IHandSlot> slot) = 0;
    virtual void OnCardHold(Ref<IHandSlot> slot) = 0;   // in each frame
    virtual void OnCardHoldEnd(Ref<IHandSlot> slot) = 0;
    virtual void OnHeroDragBegin(TileTouchData data) = 0;
    virtual void OnHeroDrag(TileTouchData data) = 0;
    virtual void OnHeroDragEnd(TileTouchData data) = 0;

    virtual void OnEndTurn() = 0;
    virtual Task<bool> TryDropHand() = 0;                   // false when the battle is over
    virtual bool OnShowPopupInfo(IAbilityCard& card) = 0;   // false when nothing opens
    virtual void ToggleAutoBattle() = 0;
};

}   // namespace battle
