/*
 * Fills the bubble from a message's configuration, moves it to its preset place and, if asked,
 * waits for a tap before hiding it.
 */
#include "looks/MessageController.h"

#include "platform/ui/Button.h"
#include "platform/ui/LocalizedText.h"

namespace battle {

void MessageController::Show(const std::string& id) {
    SetData(id);
    _button->Owner().SetActive(false);
    Owner().SetActive(true);
}

// Takes the id by value, because the coroutine can outlive the caller's string.
Task<> MessageController::ShowUntilClick(std::string id, CancellationToken ct) {
    Show(id);
    // Show has just switched the button off, so this must come after it.
    _button->Owner().SetActive(true);
    co_await _frames.DelayAsync(kRestOfWords, ct, TimeKind::Unscaled);
    co_await _button->Clicks().NextAsync(ct);
    Hide();
}

void MessageController::Hide() { Owner().SetActive(false); }

// The configuration and the place are looked up before anything changes, so a failed lookup leaves
// the bubble as it was.
void MessageController::SetData(const std::string& id) {
    const auto& config = _configs.GetConfig(id);
    auto preset = std::ranges::find(_presets, id, &PositionPreset::Key);
    if (preset == _presets.end()) preset = std::ranges::find(_presets, "Default", &PositionPreset::Key);
    if (preset == _presets.end())
        throw std::out_of_range("The bubble of " + Owner().Name() + " has neither a place for " + id +
                                " nor \"Default\"");
    _back->SetActive(config.ShowBackground);
    _message->SetTerm(config.Message);
    _plane->Rect()->AnchoredPosition = preset->PositionPoint;
    _plane->Place().Changed();
}

}   // namespace battle
