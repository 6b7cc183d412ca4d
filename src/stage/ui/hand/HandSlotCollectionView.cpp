/*
 * Works out where cards and deck stand and moves the deck between its places. The layout follows
 * from a progress between 0 and 1, the sizes of the template and the number of active slots;
 * nothing is cached, so a call reflects the row as it is at that moment. Deck movements share one
 * tween, and a new one starts from wherever the deck is.
 */
#include "stage/ui/hand/HandSlotCollectionView.h"

#include <algorithm>

#include "platform/ui/Canvas.h"

namespace battle {

std::vector<HandSlotView*> HandSlotCollectionView::SlotViews() const {
    std::vector<HandSlotView*> views;
    for (const auto& view : _slotViews) views.push_back(view.Get());
    return views;
}

// ---- The row

float HandSlotCollectionView::GetDeckShift(float progress) const {
    return DeckShiftNormal * CardRectScope->Rect()->Size().x * progress;
}

// Counts objects that are switched on, not views with a model, so switching a slot on or off
// shifts the whole row.
int HandSlotCollectionView::ActiveCards() const {
    return int(std::ranges::count_if(_slotViews, [](const auto& view) { return view->Owner().IsActive(); }));
}

float HandSlotCollectionView::GetCardWidth(float progress) const {
    // Shared by all slots: the cards of a small hand are no larger than others.
    return (CardsParent->Rect()->Size().x - GetDeckShift(progress) - TotalSpacingSize()) / float(_slotViews.size());
}

float HandSlotCollectionView::GetCardsStartPosition(float progress) const {
    const float width = GetCardWidth(progress);
    // Centres the row on the deck's shift. With a width of 1000, five slots, three cards, a
    // spacing of 10 and no deck, a card is 196 wide and the middles are at -206, 0 and 206.
    return GetDeckShift(progress) + width / 2 - (TotalSpacingSize() + width * float(ActiveCards())) / 2;
}

HandSlotView::RowPlace HandSlotCollectionView::GetSlotPlace(float progress, std::size_t index) const {
    const float width = GetCardWidth(progress);
    const float fromMiddle = float(index) - float(SpacingCount()) / 2;
    const float outermost = float(_slotViews.size() - 1) / 2;
    // Measured against a full hand, so a small one fans less: of three cards in five slots the
    // first has -0.5, which gives half the angle and a quarter of the drop. A single slot would
    // divide by zero and gets 0.
    const float share = outermost > 0 ? fromMiddle / outermost : 0;
    return {{GetCardsStartPosition(progress) + (width + Spacing) * float(index), -FanDrop * share * share},
            -FanDegrees * share,
            width / _slotViews.front()->Owner().Rect()->Size().x,
            static_cast<int>(index)};
}

// ---- The deck

glm::vec2 HandSlotCollectionView::DeckPlaceAt(float progress) const {
    const float width = CardRectScope->Rect()->Size().x;
    // At 0 the deck lies just left of the hand. With a hand 1000 wide, a deck of 200 and a shift
    // of 100, x goes from -600 to -500.
    return {GetDeckShift(progress) - width / 2 - Deck->Owner().Rect()->Size().x / 2, 0};
}

glm::vec2 HandSlotCollectionView::DeckPlace() const { return DeckPlaceAt(1); }

void HandSlotCollectionView::DeckToCenter() {
    _deckMoving.Kill();
    Deck->Owner().Place().SetLocalPosition({0, 0, 0});
    Deck->SetAlpha(1);
}

Task<> HandSlotCollectionView::DeckToPlaceAsync(CancellationToken ct) {
    constexpr float kSeconds = 0.3f;   // its way is longer than from the edge
    return MoveDeckAsync(1, kSeconds, std::move(ct));
}

Task<> HandSlotCollectionView::ShowDeckAsync(CancellationToken ct) {
    return MoveDeckAsync(1, DeckTranslateDuration, std::move(ct));
}

Task<> HandSlotCollectionView::HideDeckAsync(CancellationToken ct) {
    return MoveDeckAsync(0, DeckTranslateDuration, std::move(ct));
}

Task<> HandSlotCollectionView::MoveDeckAsync(float progress, float seconds, CancellationToken ct) {
    const glm::vec2 from = Deck->Owner().Place().LocalPosition(), to = DeckPlaceAt(progress);
    _deckMoving.Kill();
    // With no way to go the task is already done, and the alpha stays as it was.
    if (from == to) return Task<>::Done();
    _deckMoving = _tweens.Run(
        seconds,
        [this, from, to, alpha = Deck->Alpha(), progress](float share) {
            Deck->Owner().Place().SetLocalPosition({glm::mix(from, to, share), 0});
            Deck->SetAlpha(glm::mix(alpha, progress, share));   // a broad screen shows more than the hand's width
            return true;
        },
        std::move(ct));
    return _deckMoving.GetTask();
}

// ---- Where things are

glm::vec2 HandSlotCollectionView::ToRow(glm::vec2 world) const { return CardsParent->Place().PointToLocal({world, 0}); }

bool HandSlotCollectionView::IsInHand(glm::vec2 world) const {
    return CardRectScope->Rect()->Area().Contains(CardRectScope->Place().PointToLocal({world, 0}));
}

}   // namespace battle
