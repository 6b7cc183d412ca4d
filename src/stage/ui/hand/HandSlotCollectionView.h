#pragma once
#include <vector>

#include "stage/ui/hand/HandSlotView.h"

namespace battle {

/// The row of cards as its template has it: the slots, the deck, what surrounds them, and the times of their movements.
/// No hand is larger than the number of its slots.
///
/// The deck comes in from the left whenever cards are dealt, drawn or taken back, and the cards make room for it. How
/// far it has come is its `progress`: from 0, out of sight, to 1.
class HandSlotCollectionView final : public platform::Component {
public:
    explicit HandSlotCollectionView(platform::Tweens& tweens) : _tweens(tweens) {}

    std::vector<HandSlotView*> SlotViews() const;

    float GetDeckShift(float progress) const;
    float GetCardWidth(float progress) const;
    float GetCardsStartPosition(float progress) const;   // the first one's middle
    /// Where a card stands: side by side with the others, in a light fan.
    HandSlotView::RowPlace GetSlotPlace(float progress, std::size_t index) const;

    int ActiveCards() const;   // that the row shows now
    int SpacingCount() const { return ActiveCards() - 1; }
    float TotalSpacingSize() const { return Spacing * float(SpacingCount()); }
    float TotalCardHoldingTime() const noexcept { return HoldingTimeThreshold + CardHoldingTime; }

    /// The deck lies in the middle of the hand, as before the first cards are dealt.
    void DeckToCenter();
    /// From wherever it is to where cards are dealt from, which `DeckPlace` names.
    Task<> DeckToPlaceAsync(CancellationToken ct);
    Task<> ShowDeckAsync(CancellationToken ct);
    Task<> HideDeckAsync(CancellationToken ct);
    glm::vec2 DeckPlace() const;

    glm::vec2 ToRow(glm::vec2 world) const;
    /// Whether a point of the user interface is over the hand.
    bool IsInHand(glm::vec2 world) const;

    platform::Handle<platform::SceneObject> CardRectScope, CardsParent;
    platform::Handle<platform::CanvasGroup> Deck;
    float Spacing = 0;
    float DeckShiftNormal = 0;                                   // the share of the hand's width that the deck takes
    float FanDegrees = 0, FanDrop = 0;                           // of the outermost cards of a full hand
    float CardTranslateDuration = 0, DelayBetweenCards = 0;      // seconds
    float DeckTranslateDuration = 0, DeckShowingTime = 0;        // the latter: before cards are dealt from it
    float HoldingTimeThreshold = 0.1f, CardHoldingTime = 0.5f;   // before the hold shows, and until it is complete

private:
    glm::vec2 DeckPlaceAt(float progress) const;
    Task<> MoveDeckAsync(float progress, float seconds, CancellationToken ct);

    platform::Tweens& _tweens;
    platform::Tween _deckMoving;
    std::vector<platform::Handle<HandSlotView>> _slotViews;
    BOOST_DESCRIBE_CLASS(HandSlotCollectionView, (),
                         (Deck, CardRectScope, CardsParent, Spacing, DeckShiftNormal, FanDegrees, FanDrop,
                          CardTranslateDuration, DelayBetweenCards, DeckTranslateDuration, DeckShowingTime,
                          HoldingTimeThreshold, CardHoldingTime),
                         (), (_slotViews))
};

}   // namespace battle
