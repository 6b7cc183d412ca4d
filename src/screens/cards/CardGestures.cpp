/*
 * Turns clicks and drags on a card widget into calls to the functions in `Answers`. Start launches
 * one listening loop that lasts until Stop cancels its token. The drag handlers run beside that
 * loop and share `_copy`, the floating picture that exists from the pick-up to the drop and whose
 * presence means that a drag is on.
 */
#include "screens/cards/CardGestures.h"

#include "base/tasks/Combine.h"

namespace screens {

bool DeckAreas::IsOn(platform::SceneObject& area, glm::vec2 pixel) const {
    return area.Rect()->Area().Contains(area.Place().PointToLocal({_ui.ToWorld(pixel), 0}));
}
void DeckAreas::TrySelect(glm::vec2 pixel) {
    _deckLight->SetActive(IsOn(*_deck, pixel));
    _libraryLight->SetActive(IsOn(*_library, pixel));
}
void DeckAreas::Deselect() {
    _deckLight->SetActive(false);
    _libraryLight->SetActive(false);
}

void CardGestures::Start(Answers answers, DeckAreas& areas) {
    // Also clears BlockDrag and BlockClick, so a block has to be set after Start, not before it.
    Stop();
    _answers = std::move(answers);
    _areas = areas;
    _cts = CancellationSource();
    Forget(ListenAsync(_cts.Token()), "a tap on a card");
}

void CardGestures::Stop() {
    _cts.Cancel();
    if (_copy) {
        _areas->Deselect();
        _copy->Destroy();
    }
    _copy = {};
    _answers = {};
    BlockDrag = BlockClick = false;
}

Task<> CardGestures::ListenAsync(CancellationToken ct) {
    for (;;) {
        co_await _button->Clicks().NextAsync(ct);
        if (BlockClick) continue;
        // A single tap is answered only once this delay has run out without a second click.
        const auto next = co_await FirstOf(_button->Clicks().NextAsync(ct),
                                           _frames.DelayAsync(_doubleClickDuration, ct, TimeKind::Unscaled));
        const auto answer = next.Index == 0 ? _answers.DoubleTap : _answers.Tap;   // it may end the gestures
        answer();
    }
}

bool CardGestures::OnDragBegin(const platform::PointerEvent& event) {
    // The emptiness check comes first: after Stop the function is empty, and calling it would
    // throw std::bad_function_call.
    if (!_answers.CanPickUp || BlockDrag || !_answers.CanPickUp()) return false;
    const glm::vec2 size = _picture->Rect()->Size();
    _copy = _templates.Copy(*_picture, &_areas->DragParent());
    auto& rect = *_copy->Rect();
    rect.AnchorMin = rect.AnchorMax = rect.Pivot = glm::vec2(0.5f);
    rect.SetSize(size);
    _answers.PickUp();
    OnDrag(event);
    return true;
}

void CardGestures::OnDrag(const platform::PointerEvent& event) {
    if (!_copy) return;
    _copy->Place().SetPosition({_ui.ToWorld(event.Position), 0});
    _areas->TrySelect(event.Position);
}

void CardGestures::OnDragEnd(const platform::PointerEvent& event) {
    if (!_copy) return;
    _areas->Deselect();
    _copy->Destroy();
    _copy = {};
    const bool isNowhere = event.Position == platform::PointerEvent::kNowhere;
    // Copied because the answer may lead to Stop, which empties `_answers` while the function
    // still runs.
    const auto drop = _answers.Drop;
    drop(isNowhere ? DropPlace::Nowhere : _areas->IsOnDeck(event.Position) ? DropPlace::Deck : DropPlace::Elsewhere);
}

}   // namespace screens
