#pragma once
#include <vector>

#include "battle/ui/hand/HandSlotView.h"

namespace battle {

class CardTrail;

/// The row of cards as its template has it: the slots, what surrounds them, and the times of their movements. No hand
/// is larger than the number of its slots.
class HandSlotCollectionView final : public platform::Component {
public:
    std::vector<HandSlotView*> SlotViews() const;

    /// Where a card stands in a hand of `count`: side by side around the middle, in a light fan.
    HandSlotView::RowPlace GetSlotPlace(std::size_t index, std::size_t count) const;
    glm::vec2 DeckPlace() const;   // the deck's middle in the row's space
    glm::vec2 ToRow(glm::vec2 world) const;
    /// Whether a point of the user interface is over the hand.
    bool IsInHand(glm::vec2 world) const;

    platform::Handle<platform::SceneObject> Deck, CardRectScope, CardsParent;
    platform::Handle<CardTrail> Trail;
    float Spacing = 0;
    float FanDegrees = 0, FanDrop = 0;                           // of the outermost cards of a full hand
    float CardTranslateDuration = 0, DelayBetweenCards = 0;      // seconds
    float HoldingTimeThreshold = 0.1f, CardHoldingTime = 0.5f;   // before the hold shows, and until it is complete
    float FingerGap = 0;     // from the finger down to the middle of a small dragged card
    float TrailLength = 0;   // from its upper edge up to the finger

private:
    std::vector<platform::Handle<HandSlotView>> _slotViews;
    BOOST_DESCRIBE_CLASS(HandSlotCollectionView, (),
                         (Deck, CardRectScope, CardsParent, Trail, Spacing, FanDegrees, FanDrop, CardTranslateDuration,
                          DelayBetweenCards, HoldingTimeThreshold, CardHoldingTime, FingerGap, TrailLength),
                         (), (_slotViews))
};

}   // namespace battle
