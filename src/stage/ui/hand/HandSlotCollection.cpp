/*
 * Keeps a row of card views in step with a hero's hand and runs the movements between the row and
 * the deck. Binding copies the slots into an observable list that the base class follows; after
 * that, the order of the views is the order on the screen. Most methods work on the front part of
 * the row, where views have a model. The longer motions join the caller's token with that of the
 * binding, so that either can end them, and they have to run one after another because they share
 * the deck and the order of the row.
 */
#include "stage/ui/hand/HandSlotCollection.h"

#include <algorithm>
#include <stdexcept>

#include "base/tasks/Combine.h"
#include "platform/audio/Audio.h"

namespace battle {

HandSlotCollection::HandSlotCollection(HandSlotCollectionView& view, IPlayerInput& playerInput,
                                       IHandSlotsObserver& observer, platform::UserInterface& ui,
                                       platform::Audio& audio, Frames& frames)
    : StaticCollectionController(view.SlotViews()),
      _view(view),
      _dragController(New<HandSlotDragController>(view, playerInput, observer, ui, audio, frames)),
      _audio(audio),
      _frames(frames) {}

void HandSlotCollection::Bind(ICardHandReadOnly& hand) {
    const auto slots = hand.CardsInHand();
    for (const auto& slot : slots) _slots.Add(slot);
    // The list is filled before the base class binds to it, and the subscription comes after, so a
    // slot is not added twice. The cards are then placed without any movement.
    StaticCollectionController::Bind(_slots);
    _onSlotAdded = hand.EventSlotAdded().Subscribe([this](IHandSlot& slot) { _slots.Add(Ref(&slot)); });
    PlaceCards(0);
    _view.DeckToCenter();
}

void HandSlotCollection::Dispose() {
    _binding.Cancel();
    // This comes before `Unbind`, because ending a hold passes on the model of the held view, and
    // `OnItemHide` empties it.
    _dragController->Stop();
    _onSlotAdded.Remove();
    Unbind();
}

// A view joins with the switches as they stand now: a slot added while input is off starts with it
// off.
void HandSlotCollection::OnItemShow(HandSlotView& view) {
    view.Initialize(*_dragController);
    view.SetInputEnable(_inputEnabled);
    view.SetUsable(_usable);
}

void HandSlotCollection::OnItemHide(HandSlotView& view) {
    view.Dispose();
    view.SetModel({});   // the hero of this battle will be gone when the view serves the next
}

// The first view without a model ends the span, whatever comes after it. With six views and four
// models it holds the first four, so a change of order must keep the views with a model in front.
std::span<HandSlotView* const> HandSlotCollection::Active() const {
    const auto& views = Controllers();
    const auto end = std::ranges::find_if(views, [](const HandSlotView* view) { return !view->Model(); });
    return {views.begin(), end};
}

// Compares addresses, not cards, and gives the index in the row, which may differ from that in the
// hero's hand.
std::size_t HandSlotCollection::IndexOf(const IHandSlot& slot) const {
    const auto views = Active();
    const auto found = std::ranges::find_if(views, [&](const auto* view) { return view->Model().Get() == &slot; });
    if (found == views.end()) throw std::invalid_argument("The hand on the screen does not show this slot");
    return static_cast<std::size_t>(found - views.begin());
}

HandSlotView* HandSlotCollection::GetViewByCardType(CardType type) const {
    const auto views = Active();
    const auto found = std::ranges::find_if(views, [type](const HandSlotView* view) {
        const IAbilityCard* card = view->Model()->AbilityCard();
        return card && card->Type() == type;
    });
    return found == views.end() ? nullptr : *found;
}

// Progress 0 stands for the row without the deck, even while the cards have made room for it.
glm::vec2 HandSlotCollection::GetSlotPosition(std::size_t index) const {
    return _view.CardsParent->Place().PointToWorld({_view.GetSlotPlace(0, index).Middle, 0});
}

// ---- Switches

void HandSlotCollection::UpdateCardsUsable() {
    for (HandSlotView* view : Active()) view->UpdateColor();
}

void HandSlotCollection::SetUsable(bool usable) {
    _usable = usable;
    for (HandSlotView* view : Active()) view->SetUsable(usable);
}

// Remembered for views that are shown later. The three switches below, called alone, change just
// the views that are active now.
void HandSlotCollection::SetInputEnable(bool enabled) {
    _inputEnabled = enabled;
    SetCanHold(enabled);
    SetCanClick(enabled);
    SetCanDrag(enabled);
}

void HandSlotCollection::SetCanHold(bool can) {
    for (HandSlotView* view : Active()) view->CanHolding = can;
}

void HandSlotCollection::SetCanClick(bool can) {
    for (HandSlotView* view : Active()) view->CanClick = can;
}

void HandSlotCollection::SetCanDrag(bool can) {
    for (HandSlotView* view : Active()) view->CanDrag = can;
}

// A null slot matches no view, so it clears the mark from all active ones.
void HandSlotCollection::OnSlotChanged(const IHandSlot* slot) {
    for (HandSlotView* view : Active()) view->Select(slot && view->Model().Get() == slot);
}

// ---- Motion

void HandSlotCollection::PlaceCards(float seconds) {
    const auto views = Active();
    for (std::size_t i = 0; i < views.size(); ++i)
        views[i]->SetPlace(_view.GetSlotPlace(_deckIsThere ? 1 : 0, i), seconds);
}

Task<> HandSlotCollection::ShowDeckAsync(CancellationToken ct) {
    _deckIsThere = true;
    PlaceCards(_view.DeckTranslateDuration);
    // The task covers the deck alone. The cards have been given the same duration, so they arrive
    // with it.
    return _view.ShowDeckAsync(std::move(ct));
}

Task<> HandSlotCollection::HideDeckAsync(CancellationToken ct) {
    _deckIsThere = false;
    PlaceCards(_view.DeckTranslateDuration);
    return _view.HideDeckAsync(std::move(ct));
}

Task<> HandSlotCollection::ShowDeckAnimationAsync(CancellationToken ct) {
    constexpr float kInTheMiddle = 0.5f;
    const CancellationSource either(ct, _binding.Token());
    co_await _frames.DelayAsync(kInTheMiddle, either.Token());
    co_await _view.DeckToPlaceAsync(either.Token());
}

Task<> HandSlotCollection::OneByOne(Flight fly, CancellationToken ct) {
    std::vector<Task<>> flights;
    for (HandSlotView* view : Active())
        flights.push_back(FlyAsync(view, fly, _view.DelayBetweenCards * float(flights.size()), ct));
    return WhenAll(std::move(flights));
}

Task<> HandSlotCollection::FlyAsync(HandSlotView* view, Flight fly, float delay, CancellationToken ct) {
    if (delay > 0) co_await _frames.DelayAsync(delay, ct);
    co_await (view->*fly)(_view.DeckPlace(), _view.CardTranslateDuration, ct);
}

Task<> HandSlotCollection::TakeHandAsync(CancellationToken ct) {
    const CancellationSource either(ct, _binding.Token());
    co_await ShowDeckAsync(either.Token());
    co_await _frames.DelayAsync(_view.DeckShowingTime, either.Token());
    co_await OneByOne(&HandSlotView::ShowFromDeckAsync, either.Token());
    co_await HideDeckAsync(either.Token());
}

Task<> HandSlotCollection::DropHandAsync(CancellationToken ct) {
    const CancellationSource either(ct, _binding.Token());
    co_await ShowDeckAsync(either.Token());
    co_await OneByOne(&HandSlotView::HideToDeckAsync, either.Token());
    // It leaves, unless the next hand is dealt from it at once: after a fight there is none.
    ForgetCosmetic(HideDeckAsync(_binding.Token()), "a deck that nobody deals from");
}

Task<> HandSlotCollection::DropCardAsync(Ref<IHandSlot> slot) {
    HandSlotView& view = *Controllers()[IndexOf(*slot)];
    view.Vanish();
    _audio.Play(view.CardPlaySoundEvent);
    return Task<>::Done();
}

Task<> HandSlotCollection::TakeNewCardAsync(Ref<IHandSlot> slot, CancellationToken ct) {
    const CancellationSource either(ct, _binding.Token());
    // The index counts from the front of the row, so it fits `_controllers` as well. The iterator
    // is used again after a wait, so nothing else may reorder the row meanwhile.
    const auto at = _controllers.begin() + static_cast<std::ptrdiff_t>(IndexOf(*slot));
    HandSlotView& view = **at;
    view.Vanish();
    co_await ShowDeckAsync(either.Token());
    if (at != _controllers.begin()) {
        // Brings the view to the front and moves those before it one place to the right: A B C D
        // with a new card for C becomes C A B D. After this `at` points to another view, which is
        // why `view` was taken earlier.
        std::rotate(_controllers.begin(), at, at + 1);
        PlaceCards(_view.CardTranslateDuration);
        co_await _frames.DelayAsync(_view.CardTranslateDuration, either.Token());
    }
    co_await view.ShowFromDeckAsync(_view.DeckPlace(), _view.CardTranslateDuration, either.Token());
    co_await HideDeckAsync(either.Token());
}

}   // namespace battle
