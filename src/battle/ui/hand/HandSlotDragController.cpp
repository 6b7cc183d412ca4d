/*
 * Turns the pointer events of a hand slot into hold, click and drag messages on the player input.
 * Clicks and drag starts pass through MayUse and then TellWhenOpen, which publishes at once while
 * InputWork() is true and otherwise waits frame by frame. So a card can be lifted, moved and let
 * go before its CardDragBegin has gone out; _isTold says whether it has, and _released keeps where
 * the finger left it. CardDragEnd goes out just for drags whose begin was told.
 */
#include "battle/ui/hand/HandSlotDragController.h"

#include "battle/ui/hand/CardTrail.h"
#include "battle/ui/hand/HandSlotCollectionView.h"
#include "engine/runtime/Cancel.h"
#include "platform/audio/Audio.h"
#include "platform/ui/UserInterface.h"
#include "rules/input/IPlayerInput.h"

namespace battle {

HandSlotDragController::HandSlotDragController(HandSlotCollectionView& view, IPlayerInput& playerInput,
                                               IHandSlotsObserver& observer, platform::UserInterface& ui,
                                               platform::Audio& audio, Frames& frames)
    : _view(view), _playerInput(playerInput), _observer(observer), _ui(ui), _audio(audio), _frames(frames) {}

// The hold and the late telling go first, because either can be pending without a drag. The
// exchange clears _drag, so a second call publishes no second CardDragEnd.
void HandSlotDragController::Stop() {
    EndHold();
    engine::TryCancelDisposeNull(_late);
    _released.reset();
    if (!std::exchange(_drag, false)) return;
    _view.Trail->Hide();
    if (_isTold) _playerInput.CardDragEnd.Publish(platform::PointerEvent::kNowhere);
}

// ---- While an action plays

void HandSlotDragController::TellWhenOpen(HandSlotView& slot, Telling tell) {
    // One telling waits at a time: a newer click or drag drops the older one.
    engine::TryCancelDisposeNull(_late);
    if (_playerInput.InputWork()) return (this->*tell)(slot);
    _late.emplace(slot.DestroyToken());
    Forget(TellLateAsync(&slot, tell, _late->Token()), "a touch during an action");
}

Task<> HandSlotDragController::TellLateAsync(HandSlotView* slot, Telling tell, CancellationToken ct) {
    while (!_playerInput.InputWork() && slot->Usable() && slot->CanDrag) co_await _frames.NextAsync(ct);
    // The wait ends either because input has opened or because the slot may no longer be used, so
    // the slot is asked again.
    if (slot->Usable() && slot->CanDrag) (this->*tell)(*slot);
    else if (_drag) PutDown(*slot, platform::PointerEvent::kNowhere);   // the turn or the points have gone
}

// ---- Hold

void HandSlotDragController::SlotDown(HandSlotView& slot) {
    _isReading = false;
    // A card let go during an action still counts as dragged; a new press takes it back before
    // anything else begins.
    if (_released && _draggedSlot) PutDown(*_draggedSlot, platform::PointerEvent::kNowhere);
    slot.SetPressed(slot.Usable() && slot.CanDrag);
    if (!_playerInput.InputWork() || !slot.CanHolding) return;
    EndHold();
    _hold.emplace(slot.DestroyToken());
    _heldSlot = slot;
    _playerInput.CardHoldBegin.Publish(slot.Model());
    Forget(SlotHoldAsync(&slot, _hold->Token()), "a held card");
}

void HandSlotDragController::SlotUp(HandSlotView& slot) {
    slot.SetPressed(false);
    EndHold();
}

// The result of the cancel is the gate: without a running hold nothing is published, so SlotUp,
// SlotBeginDrag and Stop may all call this after one press.
void HandSlotDragController::EndHold() {
    if (!engine::TryCancelDisposeNull(_hold) || !_heldSlot) return;
    _heldSlot->EndHold();
    _playerInput.CardHoldEnd.Publish(_heldSlot->Model());
}

Task<> HandSlotDragController::SlotHoldAsync(HandSlotView* slot, CancellationToken ct) {
    // Starts below zero to give a silent lead. With a threshold of 0.2 and a holding time of 1,
    // held runs from -0.2 to 1, and ShowHold gets shares from 0 up once the lead is over. CardHold
    // is published during the lead too.
    for (float held = -_view.HoldingTimeThreshold; held < _view.CardHoldingTime; held += _frames.DeltaTime()) {
        if (held >= 0) slot->ShowHold(held / _view.CardHoldingTime);
        _playerInput.CardHold.Publish(slot->Model());
        co_await _frames.NextAsync(ct);
    }
    // _isReading makes MayUse turn down the click or drag that follows from this same press; the
    // next SlotDown clears it.
    if (IAbilityCard* card = slot->Model()->AbilityCard()) _isReading = _observer.ShowPopupInfo(*card);
    EndHold();
}

// Not a mere question: a card that is too dear is refused with a sound and the observer is told,
// so ask once for each gesture.
bool HandSlotDragController::MayUse(HandSlotView& slot) const {
    if (_drag || _isReading || slot.Alpha() == 0) return false;   // the last: its new card has not come yet
    if (slot.IsTooDear()) {
        slot.Refuse();
        _audio.Play(slot.CardRefuseSoundEvent);
        _observer.OnTooDear();
    }
    return slot.Usable();
}

// ---- Tap

void HandSlotDragController::SlotClick(HandSlotView& slot) {
    // CanClick is asked first, so that a slot that takes no clicks does not play the refusal.
    if (slot.CanClick && MayUse(slot)) TellWhenOpen(slot, &HandSlotDragController::TellClick);
}

void HandSlotDragController::TellClick(HandSlotView& slot) {
    _playerInput.CardClick.Publish(slot.Model());
    _audio.Play(slot.Selected() ? slot.CardUpSoundEvent : slot.CardDownSoundEvent);
}

// ---- Drag

bool HandSlotDragController::SlotBeginDrag(HandSlotView& slot, const platform::PointerEvent& event) {
    EndHold();
    if (!slot.CanDrag || !MayUse(slot)) return false;
    _drag = true;
    _isTold = false;
    _draggedSlot = slot;
    _cardInDeck = true;
    // The offset from the finger to the card, measured where the press began and not where the
    // drag was noticed. A card at (100, 0) pressed at (90, 20) gives (10, -20).
    _grip = glm::vec2(slot.Owner().Place().LocalPosition()) - _view.ToRow(_ui.ToWorld(event.PressPosition));
    slot.BeginDrag(_view.ToRow(_ui.ToWorld(event.Position)), _grip);
    _audio.Play(slot.CardUpSoundEvent);
    TellWhenOpen(slot, &HandSlotDragController::TellDragBegin);
    return true;
}

void HandSlotDragController::TellDragBegin(HandSlotView& slot) {
    _isTold = true;
    _playerInput.CardDragBegin.Publish(slot.Model());
    // The finger left while the telling waited: the end follows the begin at once, with the
    // remembered position.
    if (_released) PutDown(slot, *_released);
}

void HandSlotDragController::SlotDrag(HandSlotView& slot, const platform::PointerEvent& event) {
    if (!_drag) return;
    const glm::vec2 finger = _ui.ToWorld(event.Position);
    _cardInDeck = _view.IsInHand(finger);
    if (slot.IsDragged()) {
        const glm::vec2 place = _view.ToRow(finger);
        // Over the hand the card keeps its grip; beyond it the offset becomes (0, -FingerGap).
        slot.DragTo(place, _cardInDeck ? _grip : glm::vec2(0, -_view.FingerGap), !_cardInDeck);
        if (_cardInDeck) {
            slot.SetAim(true);
            _view.Trail->Hide();
        } else _view.Trail->Show(place - glm::vec2(0, _view.TrailLength), place);
    }
    if (_isTold) _playerInput.CardDrag.Publish(event.Position);
}

void HandSlotDragController::SlotEndDrag(HandSlotView& slot, const platform::PointerEvent& event) {
    if (!_drag) return;
    // A drag not yet told that ends over the hand is simply called off. Beyond the hand _drag
    // stays set, so MayUse refuses other cards until the telling comes or is dropped.
    if (_isTold || _cardInDeck) PutDown(slot, event.Position);
    else _released = event.Position;   // it lies there until the action is over
}

void HandSlotDragController::PutDown(HandSlotView& slot, glm::vec2 finger) {
    _drag = false;
    _released.reset();
    _view.Trail->Hide();
    // An untold drag has no begin to close; its waiting telling is cancelled instead, or a begin
    // would follow for a card already put down.
    if (_isTold) _playerInput.CardDragEnd.Publish(finger);
    else engine::TryCancelDisposeNull(_late);
    if (!slot.IsDragged()) return;   // it has been played
    _audio.Play(slot.CardDownSoundEvent);
    slot.EndDrag();
}

void HandSlotDragController::SetCardAim(bool willDo) {
    // Over the hand SlotDrag sets the aim itself, so outside answers count just for a card beyond
    // it.
    if (!_drag || _cardInDeck) return;
    _view.Trail->SetWillDo(willDo);
    if (_draggedSlot) _draggedSlot->SetAim(willDo);
}

}   // namespace battle
