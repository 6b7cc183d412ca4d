/*
 * Turns the gestures on a card into calls of the answers given to Start. During a drag a copy of
 * the picture follows the pointer, while DeckAreas lights the half below it and tells at the end
 * whether the drop hit the deck.
 */
#include "screens/cards/CardDragController.h"

namespace screens {

bool DeckAreas::IsOn(platform::SceneObject& area, glm::vec2 pixel) const {
    return area.Rect()->Area().Contains(area.Place().PointToLocal({_ui.ToWorld(pixel), 0}));
}
void DeckAreas::TrySelect(glm::vec2 pixel) {
    _deckLight->SetActive(!IsDeckFull && IsOn(*_deck, pixel));
    _libraryLight->SetActive(IsOn(*_library, pixel));
}
void DeckAreas::Deselect() {
    _deckLight->SetActive(false);
    _libraryLight->SetActive(false);
}

void CardDragController::Start(Answers answers, DeckAreas& areas) {
    // Ends earlier gestures, so Start can be called again for another card.
    Dispose();
    _answers = std::move(answers);
    _areas = areas;
    Listen();
}

void CardDragController::Dispose() {
    DragController::Dispose();
    // The areas are touched only in mid-drag, since the first Start comes here before they are
    // set.
    if (_copy) {
        _areas->Deselect();
        _copy->Destroy();
    }
    _copy = {};
    _answers = {};
    SetBlockInput(false);
}

void CardDragController::OnClick(const platform::PointerEvent&) {
    const auto answer = _answers.Tap;   // it may end the gestures
    if (!BlockClick) answer();
}
void CardDragController::OnDoubleClick(const platform::PointerEvent&) {
    const auto answer = BlockDrag ? _answers.Tap : _answers.DoubleTap;   // it moves a card, and this one may not move
    if (!BlockClick) answer();
}

void CardDragController::OnBeginDrag(const platform::PointerEvent&) {
    const glm::vec2 size = _picture->Rect()->Size();
    _copy = _templates.Copy(*_picture, &_areas->DragParent());
    auto& rect = *_copy->Rect();
    // Anchors in one point keep the size independent of the new parent, and the centred pivot puts
    // the picture's middle at the pointer.
    rect.AnchorMin = rect.AnchorMax = rect.Pivot = glm::vec2(0.5f);
    rect.SetSize(size);
    _answers.PickUp(*_copy);
}

void CardDragController::OnDrag(const platform::PointerEvent& event) {
    if (!_copy) return;
    _copy->Place().SetPosition({_ui.ToWorld(event.Position), 0});
    _areas->TrySelect(event.Position);
}

void CardDragController::OnEndDrag(const platform::PointerEvent& event) {
    if (!_copy) return;
    _areas->Deselect();
    _copy->Destroy();
    _copy = {};
    const bool isNowhere = event.Position == platform::PointerEvent::kNowhere;
    // Copied because the answer may lead to Dispose, which empties _answers. The picture is
    // already gone, so IsDragged is false by then.
    const auto drop = _answers.Drop;
    drop(isNowhere ? DropPlace::Nowhere : _areas->IsOnDeck(event.Position) ? DropPlace::Deck : DropPlace::Elsewhere);
}

}   // namespace screens
