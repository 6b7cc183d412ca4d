/*
 * Splits what the views report into two routes. Card gestures are published on the channels that
 * PlayerInputController and the modes can read, while commands such as the end of the turn go
 * straight to the attached controller. Without a controller a command does nothing, answers false
 * or is done at once.
 */
#include "rules/input/PlayerInput.h"

#include "rules/abilities/IAbilityCard.h"
#include "rules/input/PlayerInputController.h"
#include "rules/map/ITileMapObject.h"

namespace battle {

void PlayerInput::OnCardClick(Ref<IHandSlot> slot) { ChannelCardClick.Publish(slot); }
void PlayerInput::BeginCardDragAsync(Ref<IHandSlot> slot) { ChannelCardDragBegin.Publish(slot); }
void PlayerInput::OnCardHoldBegin(Ref<IHandSlot> slot) { ChannelCardHoldBegin.Publish(slot); }
void PlayerInput::OnCardHold(Ref<IHandSlot> slot) { ChannelCardHold.Publish(slot); }
void PlayerInput::OnCardHoldEnd(Ref<IHandSlot> slot) { ChannelCardHoldEnd.Publish(slot); }

// The old relay goes first, so views that subscribed here hear just the controller now attached
// and need not subscribe again when it changes. Null detaches and leaves no relay.
void PlayerInput::SetInputController(PlayerInputController* controller) {
    _relay.Remove();
    _inputController = controller;
    if (!controller) return;
    _relay = controller->EventAutoBattleStateChange().Subscribe([this](bool on) { _autoBattleStateChange.Raise(on); });
}

void PlayerInput::OnEndTurn() {
    if (_inputController) _inputController->OnEndTurn();
}

Task<bool> PlayerInput::TryDropHand() {
    return _inputController ? _inputController->TryDropHand() : Task<bool>::FromResult(false);
}

bool PlayerInput::OnShowPopupInfo(IAbilityCard& card) {
    return _inputController && _inputController->OnShowPopupInfo(card);
}

Task<> PlayerInput::ShowDescription(Ref<ITileMapObject> object) {
    return _inputController ? _inputController->OnShowDescription(std::move(object)) : Task<>::Done();
}

void PlayerInput::ToggleAutoBattle() {
    if (_inputController) _inputController->ToggleAutoBattle();
}

}   // namespace battle
