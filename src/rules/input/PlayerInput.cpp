#include "rules/input/PlayerInput.h"

#include "rules/abilities/IAbilityCard.h"
#include "rules/input/PlayerInputController.h"
#include "rules/map/ITileMapObject.h"

namespace battle {

void PlayerInput::SetInputController(PlayerInputController* controller) {
    _relay.Remove();
    _controller = controller;
    if (!controller) return;
    _relay = controller->EventAutoBattleStateChange().Subscribe([this](bool on) { _autoBattleStateChange.Raise(on); });
}

void PlayerInput::OnEndTurn() {
    if (_controller) _controller->OnEndTurn();
}

Task<bool> PlayerInput::TryDropHand() {
    return _controller ? _controller->TryDropHand() : Task<bool>::FromResult(false);
}

bool PlayerInput::OnShowPopupInfo(IAbilityCard& card) { return _controller && _controller->OnShowPopupInfo(card); }

Task<> PlayerInput::ShowDescription(Ref<ITileMapObject> object) {
    return _controller ? _controller->OnShowDescription(std::move(object)) : Task<>::Done();
}

void PlayerInput::ToggleAutoBattle() {
    if (_controller) _controller->ToggleAutoBattle();
}

}   // namespace battle
