/*
 * Turns presses, taps and drags on a card into calls to the player's input, and moves or marks the
 * view to match. A press may start a hold, which runs as a task until it completes, the finger
 * lifts or a drag begins. One drag at a time is possible, and `_drag` stays set from its accepted
 * start to its end. A hold that has opened the card's information blocks taps and drags until the
 * next press.
 */
#include "stage/ui/hand/HandSlotDragController.h"

#include "engine/runtime/Cancel.h"
#include "platform/audio/Audio.h"
#include "platform/input/PointerInput.h"
#include "platform/ui/UserInterface.h"
#include "rules/input/IPlayerInput.h"
#include "stage/ui/hand/HandSlotCollectionView.h"

namespace battle {

HandSlotDragController::HandSlotDragController(HandSlotCollectionView& view, IPlayerInput& playerInput,
                                               IHandSlotsObserver& observer, platform::UserInterface& ui,
                                               platform::Audio& audio, Frames& frames)
    : _view(view), _playerInput(playerInput), _observer(observer), _ui(ui), _audio(audio), _frames(frames) {}

void HandSlotDragController::Stop() {
    EndHold();
    // The flag is cleared before the call, so an end of drag that arrives afterwards is ignored.
    if (std::exchange(_drag, false)) _playerInput.OnCardDragEnd(platform::PointerEvent::kNowhere);
}

// ---- Hold

void HandSlotDragController::SlotDown(HandSlotView& slot) {
    // Reset before the checks below, so that even a press which input does not accept ends the
    // reading state.
    _isReading = false;
    if (!_playerInput.InputWork()) return;
    slot.SetPressed(slot.Usable() && slot.CanDrag);
    if (!slot.CanHolding) return;
    EndHold();
    _hold.emplace(slot.DestroyToken());
    _heldSlot = slot;
    _playerInput.OnCardHoldBegin(slot.Model());
    Forget(SlotHoldAsync(&slot, _hold->Token()), "a held card");
}

void HandSlotDragController::SlotUp(HandSlotView& slot) {
    slot.SetPressed(false);
    EndHold();
}

void HandSlotDragController::EndHold() {
    // Without a running hold this stops here, so lifting the finger after a hold has completed
    // does not report its end twice.
    if (!engine::TryCancelDisposeNull(_hold) || !_heldSlot) return;
    _heldSlot->EndHold();
    _playerInput.OnCardHoldEnd(_heldSlot->Model());
}

Task<> HandSlotDragController::SlotHoldAsync(HandSlotView* slot, CancellationToken ct) {
    for (float held = 0; held < _view.TotalCardHoldingTime(); held += _frames.DeltaTime()) {
        // Nothing shows until the threshold has passed. With 0.1 and 0.5 seconds, a hold of 0.35
        // is shown as half complete, and at 0.6 the loop ends.
        const float shown = held - _view.HoldingTimeThreshold;
        if (shown >= 0) slot->ShowHold(shown / _view.CardHoldingTime);
        _playerInput.OnCardHold(slot->Model());
        // A cancelled hold ends at this wait, so a short press does not reach the popup.
        co_await _frames.NextAsync(ct);
    }
    if (IAbilityCard* card = slot->Model()->AbilityCard()) _isReading = _observer.ShowPopupInfo(*card);
    EndHold();
}

bool HandSlotDragController::MayUse(const HandSlotView& slot) const {
    return !_drag && !_isReading && _playerInput.InputWork() && slot.Usable();
}

// ---- Tap

void HandSlotDragController::SlotClick(HandSlotView& slot) {
    if (!slot.CanClick || !MayUse(slot)) return;
    const double now = _frames.Time(TimeKind::Unscaled);
    // Keeps the second tap of a double tap from acting on a card that the first has just selected.
    // Ignored taps do not renew `_lastClick`.
    if (slot.Selected() && now - _lastClick < platform::PointerInput::kDoubleTapSeconds) return;
    _lastClick = now;
    _playerInput.OnCardClick(slot.Model());
    _audio.Play(slot.Selected() ? slot.CardUpSoundEvent : slot.CardDownSoundEvent);
}

// ---- Drag

bool HandSlotDragController::SlotBeginDrag(HandSlotView& slot, const platform::PointerEvent& event) {
    // Comes before the checks: moving the finger ends a hold even where the card may not be
    // dragged.
    EndHold();
    if (!slot.CanDrag || !MayUse(slot)) return false;
    _drag = _cardInDeck = true;
    // The distance from finger to card, taken where the press began because the finger has moved
    // since. A card at 100 pressed at 130 gives -30.
    const glm::vec2 grip =
        glm::vec2(slot.Owner().Place().LocalPosition()) - _view.ToRow(_ui.ToWorld(event.PressPosition));
    slot.BeginDrag(_view.ToRow(_ui.ToWorld(event.Position)), grip);
    _audio.Play(slot.CardUpSoundEvent);
    _playerInput.BeginCardDragAsync(slot.Model());
    return true;
}

void HandSlotDragController::SlotDrag(HandSlotView& slot, const platform::PointerEvent& event) {
    if (!_drag) return;
    const glm::vec2 finger = _ui.ToWorld(event.Position);
    _cardInDeck = _view.IsInHand(finger);
    if (slot.IsDragged()) slot.DragTo(_view.ToRow(finger), _cardInDeck);
    // Reported even when the view is no longer dragged, since the input's drag lasts until the
    // finger lifts.
    _playerInput.OnCardDrag(event.Position);
}

void HandSlotDragController::SlotEndDrag(HandSlotView& slot, const platform::PointerEvent& event) {
    if (!std::exchange(_drag, false)) return;
    // Told before the view is checked, as this call may play the card and so end its drag.
    _playerInput.OnCardDragEnd(event.Position);
    if (!slot.IsDragged()) return;   // it has been played
    _audio.Play(slot.CardDownSoundEvent);
    slot.EndDrag();
}

}   // namespace battle
