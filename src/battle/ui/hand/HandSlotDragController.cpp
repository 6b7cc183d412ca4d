#include "battle/ui/hand/HandSlotDragController.h"

#include "battle/input/IPlayerInput.h"
#include "battle/ui/hand/CardTrail.h"
#include "battle/ui/hand/HandSlotCollectionView.h"
#include "engine/runtime/Cancel.h"
#include "platform/audio/Audio.h"
#include "platform/ui/UserInterface.h"

namespace battle {

HandSlotDragController::HandSlotDragController(HandSlotCollectionView& view, IPlayerInput& playerInput,
                                               IHandSlotsObserver& observer, platform::UserInterface& ui,
                                               platform::Audio& audio, Frames& frames)
    : _view(view), _playerInput(playerInput), _observer(observer), _ui(ui), _audio(audio), _frames(frames) {}

void HandSlotDragController::Stop() {
    EndHold();
    _view.Trail->Hide();
}

// ---- Hold

void HandSlotDragController::SlotDown(HandSlotView& slot) {
    _isReading = false;
    if (!_playerInput.InputWork() || !slot.CanHolding) return;
    EndHold();
    _hold.emplace(slot.DestroyToken());
    _heldSlot = slot;
    Forget(SlotHoldAsync(&slot, _hold->Token()), "a held card");
}

void HandSlotDragController::SlotUp(HandSlotView&) { EndHold(); }

void HandSlotDragController::EndHold() {
    if (engine::TryCancelDisposeNull(_hold) && _heldSlot) _heldSlot->EndHold();
}

Task<> HandSlotDragController::SlotHoldAsync(HandSlotView* slot, CancellationToken ct) {
    co_await _frames.DelayAsync(_view.HoldingTimeThreshold, ct);
    for (float held = 0; held < _view.CardHoldingTime; held += _frames.DeltaTime()) {
        slot->ShowHold(held / _view.CardHoldingTime);
        co_await _frames.NextAsync(ct);
    }
    slot->EndHold();
    IAbilityCard* const card = slot->Model() ? slot->Model()->AbilityCard() : nullptr;
    _isReading = card && _observer.ShowPopupInfo(*card);
}

// ---- Tap

void HandSlotDragController::SlotClick(HandSlotView& slot) {
    if (_drag || _isReading || !slot.Usable() || !_playerInput.InputWork() || !slot.CanClick) return;
    _playerInput.CardClick.Publish(slot.Model());
}

// ---- Drag

bool HandSlotDragController::SlotBeginDrag(HandSlotView& slot, const platform::PointerEvent& event) {
    EndHold();
    if (_drag || _isReading || !slot.Usable() || !_playerInput.InputWork() || !slot.CanDrag) return false;
    _drag = true;
    _draggedSlot = slot;
    _cardInDeck = true;
    _grip = glm::vec2(slot.Owner().Place().LocalPosition()) - _view.ToRow(_ui.ToWorld(event.PressPosition));
    slot.BeginDrag();
    _audio.Play("event:/UI/card_slide");
    _playerInput.CardDragBegin.Publish(slot.Model());
    return true;
}

void HandSlotDragController::SlotDrag(HandSlotView& slot, const platform::PointerEvent& event) {
    if (!_drag) return;
    const glm::vec2 finger = _ui.ToWorld(event.Position);
    _cardInDeck = _view.IsInHand(finger);
    if (slot.IsDragged()) {
        const glm::vec2 place = _view.ToRow(finger);
        slot.DragTo(_cardInDeck ? place + _grip : place - glm::vec2(0, _view.FingerGap), !_cardInDeck);
        if (_cardInDeck) {
            slot.SetAim(true);
            _view.Trail->Hide();
        } else _view.Trail->Show(place - glm::vec2(0, _view.TrailLength), place);
    }
    _playerInput.CardDrag.Publish(event.Position);
}

void HandSlotDragController::SlotEndDrag(HandSlotView& slot, const platform::PointerEvent& event) {
    if (!std::exchange(_drag, false)) return;
    _view.Trail->Hide();
    _playerInput.CardDragEnd.Publish(event.Position);
    _audio.Play("event:/UI/card_drop");
    slot.EndDrag();
}

void HandSlotDragController::SetCardAim(bool willDo) {
    if (!_drag || _cardInDeck) return;
    _view.Trail->SetWillDo(willDo);
    if (_draggedSlot) _draggedSlot->SetAim(willDo);
}

}   // namespace battle
