/*
 * Works out where cards stand in the row and converts points between the world and the row.
 */
#include "battle/ui/hand/HandSlotCollectionView.h"

namespace battle {

std::vector<HandSlotView*> HandSlotCollectionView::SlotViews() const {
    std::vector<HandSlotView*> views;
    for (const auto& view : _slotViews) views.push_back(view.Get());
    return views;
}

HandSlotView::RowPlace HandSlotCollectionView::GetSlotPlace(std::size_t index, std::size_t count) const {
    // Needs at least one slot, whose width sets the step.
    const float step = _slotViews.front()->Owner().Rect()->Size().x + Spacing;
    // A hand of 3 gives -1, 0 and 1.
    const float fromMiddle = float(index) - float(count - 1) / 2;
    // Measured on a full hand, so small hands fan less: with 5 slots, the outer cards of 3 have a
    // share of 0.5, hence half the turn and a quarter of the drop.
    const float outermost = float(_slotViews.size() - 1) / 2;
    // A single slot would divide by zero.
    const float share = outermost > 0 ? fromMiddle / outermost : 0;
    return {{fromMiddle * step, -FanDrop * share * share}, -FanDegrees * share, static_cast<int>(index)};
}

glm::vec2 HandSlotCollectionView::DeckPlace() const {
    return ToRow(Deck->Place().PointToWorld({Deck->Rect()->Area().Middle(), 0}));
}

glm::vec2 HandSlotCollectionView::ToRow(glm::vec2 world) const { return CardsParent->Place().PointToLocal({world, 0}); }

bool HandSlotCollectionView::IsInHand(glm::vec2 world) const {
    return CardRectScope->Rect()->Area().Contains(CardRectScope->Place().PointToLocal({world, 0}));
}

}   // namespace battle
