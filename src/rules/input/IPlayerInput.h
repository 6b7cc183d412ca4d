#pragma once
#include <glm/vec2.hpp>

#include "base/Event.h"
#include "base/tasks/Sources.h"
#include "rules/map/TileTouchData.h"

namespace battle {

/// Where every gesture of a battle arrives. It decides nothing: gestures are handed to whoever reads the stream at that
/// moment and are lost when nobody does; commands go to the attached controller, or nowhere.
class IPlayerInput : public virtual Object {
public:
    /// True while the player may start a gesture. Closed by whoever starts an action, until the action is over.
    virtual bool InputWork() const = 0;
    virtual void SetInputWork(bool open) = 0;
    virtual Event<bool>& EventInputWorkChange() = 0;

    // From the map and the hero. `Tile` is none where the finger has left the map.
    Bus<TileTouchData> TileClick, TilePointerDown, TilePointerUp, TileDrag;
    Bus<TileTouchData> HeroDragBegin, HeroDrag, HeroDragEnd;
    // From the hand; points of the screen in pixels
    Bus<Ref<IHandSlot>> CardClick, CardDragBegin;
    Bus<Ref<IHandSlot>> CardHoldBegin, CardHold, CardHoldEnd;   // `CardHold` comes in each frame
    Bus<glm::vec2> CardDrag, CardDragEnd;

    /// None when the battle is over.
    virtual PlayerInputController* InputController() const = 0;
    virtual void SetInputController(PlayerInputController* controller) = 0;

    // Forwarded to the controller
    virtual void OnEndTurn() = 0;
    virtual Task<bool> TryDropHand() = 0;   // false without a controller
    virtual bool OnShowPopupInfo(IAbilityCard& card) = 0;
    virtual Task<> ShowDescription(Ref<ITileMapObject> object) = 0;
    virtual void ToggleAutoBattle() = 0;
    virtual Event<bool>& EventAutoBattleStateChange() = 0;
};

/// One way of playing with the finger (tap to walk, drag the hero, drag or tap a card). Made anew for each gesture; one
/// is current, and its token is cancelled when another takes its place.
class IInput : public virtual Object {};

}   // namespace battle
