/*
 * Turns pointer events into a pressed look and clicks. Down and up set just a flag; OnTick moves
 * the pressed amount towards it, and ShowState hands that to the panel.
 */
#include "platform/ui/Button.h"

#include <algorithm>

#include "platform/audio/Audio.h"
#include "platform/scene/Scene.h"

namespace platform {

namespace {
constexpr float kDownSeconds = 0.06f, kBackSeconds = 0.12f;
}

Panel* Button::Face() const { return _panel ? _panel.Get() : Owner().Get<Panel>(); }

void Button::SetInteractable(bool interactable) {
    _interactable = interactable;
    ShowState();
}

void Button::OnCreate() { ShowState(); }

void Button::OnRestored() {
    _isDown = false;
    _pressed = 0;
    ShowState();
}

void Button::OnDisable() {
    // Otherwise a button hidden under a finger would come back pressed.
    _isDown = false;
    _pressed = 0;
    ShowState();
}

void Button::ShowState() {
    if (Panel* face = Face()) {
        face->SetOff(!_interactable);
        face->SetPressed(_pressed);
    }
}

void Button::OnTick() {
    const float target = _isDown ? 1.f : 0.f;
    // The exact comparison works because the steps below are cut off at exactly 1 and 0.
    if (_pressed == target) return;
    // Unscaled: a button answers as quickly in a slowed battle.
    const float step = GetScene().GetFrames().DeltaTime(base::TimeKind::Unscaled);
    // A step of 0.03 s adds 0.5 on the way down and takes 0.25 on the way back.
    _pressed = _isDown ? std::min(1.f, _pressed + step / kDownSeconds) : std::max(0.f, _pressed - step / kBackSeconds);
    ShowState();
}

void Button::OnPointerDown(const PointerEvent&) { _isDown = _interactable; }
void Button::OnPointerUp(const PointerEvent&) { _isDown = false; }

void Button::OnPointerClick(const PointerEvent& event) {
    if (!_interactable || !IsActiveAndEnabled()) return;
    _audio.Play(_sound);
    Clicked.Raise();
    _clicks.Publish(event);
}

}   // namespace platform
