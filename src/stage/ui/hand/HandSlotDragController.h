#pragma once
#include "stage/ui/hand/HandSlotView.h"

namespace platform {
class Audio;
class UserInterface;
}   // namespace platform

namespace battle {

class HandSlotCollectionView;

/// What the hand asks of the screen that it stands on.
class IHandSlotsObserver : public virtual Object {
public:
    /// A card has been held long enough: the player wants to read it. False when nothing opens; then the finger may
    /// still drag or tap it.
    virtual bool ShowPopupInfo(IAbilityCard& card) = 0;
};

/// Turns taps, holds and drags on the cards into calls of the player's input, and lets a dragged card follow the
/// finger. It never decides whether a card is played. While an action plays, no hold and no drag begins, and no tap
/// counts.
class HandSlotDragController final : public virtual IHandSlotGestures {
public:
    HandSlotDragController(HandSlotCollectionView& view, IPlayerInput& playerInput, IHandSlotsObserver& observer,
                           platform::UserInterface& ui, platform::Audio& audio, Frames& frames);

    /// The finger of the last drag was over the hand.
    bool CurrentCardInDeck() const noexcept { return _cardInDeck; }
    /// Ends what is under way. A card in the air counts as put back.
    void Stop();

    void SlotDown(HandSlotView& slot) override;
    void SlotUp(HandSlotView& slot) override;
    void SlotClick(HandSlotView& slot) override;
    bool SlotBeginDrag(HandSlotView& slot, const platform::PointerEvent& event) override;
    void SlotDrag(HandSlotView& slot, const platform::PointerEvent& event) override;
    void SlotEndDrag(HandSlotView& slot, const platform::PointerEvent& event) override;

private:
    Task<> SlotHoldAsync(HandSlotView* slot, CancellationToken ct);
    void EndHold();
    bool MayUse(const HandSlotView& slot) const;

    HandSlotCollectionView& _view;
    IPlayerInput& _playerInput;
    IHandSlotsObserver& _observer;
    platform::UserInterface& _ui;
    platform::Audio& _audio;
    Frames& _frames;

    std::optional<CancellationSource> _hold;
    platform::Handle<HandSlotView> _heldSlot;
    bool _isReading = false;   // until the next press: that finger has opened the card's popup
    bool _drag = false, _cardInDeck = false;
    double _lastClick = -1;   // seconds; who taps twice has chosen the card, and does not put it back
};

}   // namespace battle
