#pragma once
#include "stage/ui/hand/HandSlotCollectionView.h"
#include "stage/ui/hand/HandSlotDragController.h"

namespace battle {

/// The hand of cards on the HUD. It binds the hero's slots to the row of views, and deals, drops and replaces cards.
/// The first `Active` views show a slot each; played cards make the order in the row differ from that of the hero's
/// hand. Wait for each motion before the next begins.
class HandSlotCollection final : public engine::StaticCollectionController<HandSlotView, Ref<IHandSlot>> {
public:
    HandSlotCollection(HandSlotCollectionView& view, IPlayerInput& playerInput, IHandSlotsObserver& observer,
                       platform::UserInterface& ui, platform::Audio& audio, Frames& frames);

    /// All cards are invisible until they are dealt.
    void Bind(ICardHandReadOnly& hand);
    /// Lets go of the hand; the views are ready for the next one.
    void Dispose();

    /// Points or costs have changed.
    void UpdateCardsUsable();
    /// Whether it is the player's turn.
    void SetUsable(bool usable);
    void SetInputEnable(bool enabled);
    void SetCanHold(bool can);
    void SetCanClick(bool can);
    void SetCanDrag(bool can);
    /// Marks the card that is being used, or none.
    void OnSlotChanged(const IHandSlot* slot);
    bool CurrentCardInDeck() const noexcept { return _dragController->CurrentCardInDeck(); }

    /// The views that show a slot, from left to right.
    std::span<HandSlotView* const> Active() const;
    /// The first one with such a card, or none.
    HandSlotView* GetViewByCardType(CardType type) const;
    /// The middle of a place in the row, as a point of the user interface, also while its card flies.
    glm::vec2 GetSlotPosition(std::size_t index) const;

    /// From the middle of the hand, where it lies when a battle begins, to its place.
    Task<> ShowDeckAnimationAsync(CancellationToken ct);
    Task<> TakeHandAsync(CancellationToken ct);
    Task<> DropHandAsync(CancellationToken ct);
    /// Gone at once. An error if no view shows the slot.
    Task<> DropCardAsync(Ref<IHandSlot> slot);
    /// The others make room, and the slot's new card comes in at the left.
    Task<> TakeNewCardAsync(Ref<IHandSlot> slot, CancellationToken ct);

protected:
    void OnItemShow(HandSlotView& view) override;
    void OnItemHide(HandSlotView& view) override;

private:
    std::size_t IndexOf(const IHandSlot& slot) const;
    void PlaceCards(float seconds);
    // The cards make room for the deck, or take it again.
    Task<> ShowDeckAsync(CancellationToken ct);
    Task<> HideDeckAsync(CancellationToken ct);
    using Flight = Task<> (HandSlotView::*)(glm::vec2 deck, float seconds, CancellationToken ct);
    Task<> OneByOne(Flight fly, CancellationToken ct);
    Task<> FlyAsync(HandSlotView* view, Flight fly, float delay, CancellationToken ct);

    HandSlotCollectionView& _view;
    Ref<HandSlotDragController> _dragController;
    platform::Audio& _audio;
    Frames& _frames;
    engine::ObservableList<Ref<IHandSlot>> _slots;   // follows the hero's hand
    Subscription _onSlotAdded;
    CancellationSource _binding;   // ends the flights of a hand that is let go
    bool _deckIsThere = false;
    bool _usable = true, _inputEnabled = true;
};

}   // namespace battle
