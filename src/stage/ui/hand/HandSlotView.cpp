/*
 * Shows one card of the hand as two nested parts: the slot, which stands in the row, flies or
 * follows the finger, and the body inside it, which takes the pose. Selecting, pressing and
 * dragging end in `TakePose`, which works out a target from the flags and the place and glides
 * there from the pose last applied. Separate tweens run side by side for pose, way and visibility,
 * and a new motion kills the one it replaces. Touches go to the gestures given in `Initialize` and
 * are dropped after `Dispose`.
 */
#include "stage/ui/hand/HandSlotView.h"

#include "platform/ui/Canvas.h"
#include "platform/ui/Slider.h"
#include "stage/ui/hand/BuffIndicator.h"

namespace battle {

// The model must be there already, since its card event is subscribed to here. The slot begins as
// if in the deck: transparent, closed to the pointer and at deck scale, until `ShowFromDeckAsync`
// brings it in.
void HandSlotView::Initialize(IHandSlotGestures& gestures) {
    _gestures = &gestures;
    SetInputEnable(true);
    EndHold();
    SetInHand(0);
    Apply({});   // whatever the last battle left
    _onCardChange = Model()->EventCardChange().Subscribe([this](const IHandSlot::CardChange&) { UpdateCardInfo(); });
    UpdateCardInfo();
}

// The subscription and the tweens call back into this object, so they end here. Without gestures,
// later touches do nothing.
void HandSlotView::Dispose() {
    _onCardChange.Remove();
    _gestures = nullptr;
    _posing.Kill();
    _moving.Kill();
    _showing.Kill();
    _selected = _pressed = _dragged = false;
    HideHoldHint();
}

// ---- What it shows

void HandSlotView::UpdateCardInfo() {
    const IAbilityCard* card = Model()->AbilityCard();
    _body->SetActive(card != nullptr);   // deck and drop pile may be empty
    if (!card) return;
    _cardView->SetAllData(*card);
    _discount->SetText(std::to_string(card->RawCost()));
    _discount->SetActiveEffect(card->HasDiscount());
    _damageBuffIndicator->SetActiveEffect(card->HasDamageBuff());
    UpdateColor();
}

void HandSlotView::SetUsable(bool usable) {
    _usable = usable;
    UpdateColor();
}

void HandSlotView::Select(bool selected) {
    _selected = selected;
    UpdateColor();
}

void HandSlotView::UpdateColor() {
    if (!Model()) return;
    // Waiting outranks the price: a card too dear still shows as Waiting while it is not usable.
    _cardView->SetLook(!_usable ? CardLook::Waiting : Model()->EnoughAp() ? CardLook::Ready : CardLook::TooDear);
    TakePose();
}

void HandSlotView::ShowHold(float progress) {
    _holdingSlider->Owner().SetActive(true);
    _holdingSlider->SetValue(progress);
}

void HandSlotView::EndHold() { _holdingSlider->Owner().SetActive(false); }

void HandSlotView::ShowHighlight() { _canvas->SetOrder(_canvas->Order()); }
void HandSlotView::HideHighlight() { _canvas->DropOrder(); }

void HandSlotView::ShowHoldHint() {
    _holdHint->SetActive(true);
    ShowHighlight();
}

void HandSlotView::HideHoldHint() {
    _holdHint->SetActive(false);
    HideHighlight();
}

// ---- Pose

void HandSlotView::TakePose() {
    Pose to;
    const bool isUp = _selected || _dragged;
    // The first state that applies wins: a selected card keeps its lift while pressed, and an
    // unusable one keeps the waiting lift under a finger. A dragged card ignores them all and
    // hangs at the grip.
    const float lift = _selected ? _selectedLift : !_usable ? _waitingLift : _pressed ? _pressedLift : 0;
    to.Offset = _dragged ? _grip : glm::vec2(0, lift);
    to.Degrees = isUp ? 0 : _place.Degrees;
    to.Scale = isUp ? 1 : _place.Scale;
    to.Glow = isUp ? 1 : 0;
    to.Shade = _usable ? 0 : 1;
    // Killed before the comparison: `Apply` records each frame in `_pose`, so a card just passing
    // through its target must still be stopped. A glow caught at 0.4 on its way to 1 goes back to
    // 0 from 0.4, without a jump.
    _posing.Kill();
    if (to == _pose) return;
    _posing = _tweens.Run(
        _poseDuration,
        [this, from = _pose, to](float share) {
            Apply({glm::mix(from.Offset, to.Offset, share), glm::mix(from.Degrees, to.Degrees, share),
                   glm::mix(from.Scale, to.Scale, share), glm::mix(from.Glow, to.Glow, share),
                   glm::mix(from.Shade, to.Shade, share)});
            return true;
        },
        DestroyToken());
}

void HandSlotView::Apply(const Pose& pose) {
    _pose = pose;
    platform::Transform& body = _body->Place();
    body.SetLocalPosition({pose.Offset, 0});
    body.SetLocalRotation(glm::angleAxis(glm::radians(pose.Degrees), glm::vec3(0, 0, 1)));
    body.SetLocalScale(glm::vec3(pose.Scale));
    _glow->SetAlpha(pose.Glow);
    _cardView->SetShade(pose.Shade);
}

void HandSlotView::SetPressed(bool pressed) {
    if (std::exchange(_pressed, pressed) != pressed) TakePose();
}

// ---- Place

void HandSlotView::StandAt(glm::vec2 middle) { Owner().Place().SetLocalPosition({middle, 0}); }
void HandSlotView::Raise() { Owner().SetSiblingIndex(std::numeric_limits<int>::max()); }
void HandSlotView::Settle() { Owner().SetSiblingIndex(_place.Order); }
glm::vec2 HandSlotView::Standing() const { return Owner().Place().LocalPosition(); }
float HandSlotView::Alpha() const { return _canvasGroup->Alpha(); }

void HandSlotView::SetPlace(const RowPlace& place, float seconds) {
    _place = place;
    TakePose();
    // A card in the air only remembers its new place; `EndDrag` takes it there.
    if (_dragged) return;
    Settle();
    // Needed even when the time is 0, or the old slide would carry the card off again.
    _moving.Kill();
    if (seconds > 0) _moving = _tweens.MoveLocal(Owner(), {place.Middle, 0}, seconds, DestroyToken());
    else StandAt(place.Middle);
}

Task<> HandSlotView::ShowFromDeckAsync(glm::vec2 deck, float seconds, CancellationToken ct) {
    return Fly(deck, _place.Middle, true, seconds, std::move(ct));
}

Task<> HandSlotView::HideToDeckAsync(glm::vec2 deck, float seconds, CancellationToken ct) {
    return Fly(Standing(), deck, false, seconds, std::move(ct));
}

Task<> HandSlotView::Fly(glm::vec2 from, glm::vec2 to, bool appears, float seconds, CancellationToken ct) {
    _dragged = false;
    TakePose();
    _moving.Kill();
    _showing.Kill();
    StandAt(from);
    Raise();
    _canvasGroup->SetAlpha(appears ? 0 : 1);
    // Apart from the way: a card whose place changes while it flies still becomes visible.
    _moving = _tweens.MoveLocal(Owner(), {to, 0}, seconds, ct);
    _showing = _tweens.Run(
        seconds,
        [this, appears](float share) {
            SetInHand(appears ? share : 1 - share);
            return true;
        },
        std::move(ct));
    // Only the fading is awaited, because `SetPlace` or `BeginDrag` may kill the way in
    // mid-flight.
    co_await _showing;
    if (!_dragged) Settle();   // a quick finger takes it before it lies
}

void HandSlotView::SetInHand(float share) {
    constexpr float kNearlyThere = 0.8f;
    _canvasGroup->SetAlpha(share);
    _canvasGroup->SetTakesPointer(share > kNearlyThere);   // it flies past the button that ends the turn
    // With a deck scale of 0.2, a share of 0.5 gives 0.2 + 0.8 * 0.5 = 0.6. This scales the slot;
    // the pose's scale on the body multiplies with it.
    Owner().Place().SetLocalScale(glm::vec3(_deckScale + (1 - _deckScale) * share));
}

void HandSlotView::Vanish() {
    // With the drag flag cleared, an `EndDrag` that comes later returns at once and does not slide
    // a played card back.
    _dragged = _selected = false;
    _moving.Kill();
    _showing.Kill();
    _canvasGroup->SetAlpha(0);
    StandAt(_place.Middle);
    UpdateColor();
}

// ---- Drag

void HandSlotView::BeginDrag(glm::vec2 finger, glm::vec2 grip) {
    _dragged = true;
    _grip = grip;
    Raise();
    _moving.Kill();
    // Makes up for the slot's jump to the finger, so it must read `Standing` before `StandAt`. At
    // full scale, a slot at (100, 0) taken at (130, 20) gets (-30, -20) added to its offset, and
    // the body stays where it was.
    _pose.Offset += Standing() - finger;
    StandAt(finger);
    Apply(_pose);   // not moved yet
    TakePose();
}

void HandSlotView::DragTo(glm::vec2 finger, bool overHand) {
    StandAt(finger);
    _body->SetActive(overHand);
}

void HandSlotView::EndDrag() {
    if (!std::exchange(_dragged, false)) return;
    _selected = false;
    // Also switches the body on again if `DragTo` had hidden it, and lets the pose glide from the
    // grip back to the row.
    UpdateCardInfo();
    _moving.Kill();
    _moving = _tweens.Run(
        _poseDuration,
        [this, from = Standing()](float share) {
            StandAt(glm::mix(from, _place.Middle, share));
            // Only at the end, so that the card passes over its neighbours on the way back.
            if (share == 1) Settle();
            return true;
        },
        DestroyToken());
}

void HandSlotView::OnPointerDown(const platform::PointerEvent&) {
    if (_gestures) _gestures->SlotDown(*this);
}
void HandSlotView::OnPointerUp(const platform::PointerEvent&) {
    if (_gestures) _gestures->SlotUp(*this);
}
void HandSlotView::OnPointerClick(const platform::PointerEvent&) {
    if (_gestures) _gestures->SlotClick(*this);
}
bool HandSlotView::OnDragBegin(const platform::PointerEvent& event) {
    return _gestures && _gestures->SlotBeginDrag(*this, event);
}
void HandSlotView::OnDrag(const platform::PointerEvent& event) {
    if (_gestures) _gestures->SlotDrag(*this, event);
}
void HandSlotView::OnDragEnd(const platform::PointerEvent& event) {
    if (_gestures) _gestures->SlotEndDrag(*this, event);
}

}   // namespace battle
