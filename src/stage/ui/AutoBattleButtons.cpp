/*
 * Keeps one of two buttons active, start or stop, and turns a click on either into the same toggle
 * of the player's input. A click switches no button itself: the state event does, so the buttons
 * follow what the input reports. The click handlers hold the input by reference, so hiding has to
 * end them before it goes.
 */
#include "stage/ui/AutoBattleButtons.h"

#include "platform/ui/Button.h"

namespace battle {

void AutoBattleButtons::Show(IPlayerInput& playerInput, bool available, bool runs) {
    Owner().SetActive(available);
    UpdateButtonVisibility(runs);
    if (!available) return;
    _onStart = _startAutoBattle->Clicked.Subscribe([&playerInput] { playerInput.ToggleAutoBattle(); });
    _onStop = _stopAutoBattle->Clicked.Subscribe([&playerInput] { playerInput.ToggleAutoBattle(); });
    _onStateChange =
        playerInput.EventAutoBattleStateChange().Subscribe([this](bool started) { UpdateButtonVisibility(started); });
}

void AutoBattleButtons::Hide() {
    _onStart.Remove();
    _onStop.Remove();
    _onStateChange.Remove();
}

void AutoBattleButtons::SetEnable(bool enabled) {
    _startAutoBattle->SetInteractable(enabled);
    _stopAutoBattle->SetInteractable(enabled);
}

void AutoBattleButtons::UpdateButtonVisibility(bool started) {
    _startAutoBattle->Owner().SetActive(!started);
    _stopAutoBattle->Owner().SetActive(started);
}

}   // namespace battle
