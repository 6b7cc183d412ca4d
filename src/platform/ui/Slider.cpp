/*
 * Turns a number within a range into a fill's width and a knob's place, and a finger's place back
 * into the number. Touches and drags go through Follow to SetValue, which clamps, arranges the
 * parts and then raises Changed. With a flow, OnTick moves only the shown share, and Arrange uses
 * that instead of the value.
 */
#include "platform/ui/Slider.h"

#include <algorithm>
#include <cmath>

#include "platform/audio/Audio.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Panel.h"
#include "platform/ui/UserInterface.h"

namespace platform {

void Slider::SetValue(float value) {
    // std::clamp needs its bounds in order, so an inverted range shrinks to its least value.
    value = std::clamp(value, _least, std::max(_least, _most));
    if (value == _value) return;
    _value = value;
    Arrange();
    Changed.Raise(value);
}

void Slider::SetRange(float least, float most) {
    _least = least;
    _most = most;
    SetValue(_value);
    // SetValue returns early when the value still fits, yet its share is new: 5 is half of 0 to 10
    // but a quarter of 0 to 20.
    Arrange();
}

void Slider::SetInteractable(bool interactable) {
    _interactable = interactable;
    // A bar without a knob only tells, so it keeps its normal look.
    for (const Handle<SceneObject>& part : {_fill, _knob})
        if (Panel* panel = part ? part->Get<Panel>() : nullptr) panel->SetOff(!interactable && _knob);
}

void Slider::OnCreate() {
    _value = std::clamp(_value, _least, std::max(_least, _most));
    SetInteractable(_interactable);
    Arrange();
}

void Slider::OnTick() {
    const float to = Share(), step = GetScene().GetFrames().DeltaTime(base::TimeKind::Unscaled) / _flow;
    if (_shown == to) return;
    // Fast at first, and never slower than a tenth of the bar in that time.
    const float way = std::max(std::abs(to - _shown) * 3, 0.1f) * step;
    // Landing exactly on the target is what ends the movement at the comparison above. With a flow
    // of 0.5 s and a frame of 0.02 s, a gap of 0.5 shrinks by 0.06.
    _shown = std::abs(to - _shown) <= way ? to : _shown + std::copysign(way, to - _shown);
}

bool Slider::Arrange() {
    bool moved = false;
    const float share = _flow > 0 ? _shown : Share();
    if (RectTransform* fill = _fill ? _fill->Rect() : nullptr) {
        const SceneObject* track = _fill->Parent();
        const glm::vec2 room = track && track->Rect() ? track->Rect()->Size() : glm::vec2(0);
        // Never narrower than its round ends; at nothing it is gone.
        const float width = share <= 0 ? 0 : std::max(fill->Size().y, room.x * share);
        if (std::abs(fill->Size().x - width) > 0.01f) fill->SetWidth(width), moved = true;
    }
    if (RectTransform* knob = _knob ? _knob->Rect() : nullptr) {
        const RectArea area = Owner().Rect()->Area();
        const float width = knob->Size().x;
        // The knob stays within both ends: 40 wide with a middle pivot, on an area of 200 that
        // begins at 0, it stands at 100 for a share of 0.5.
        const float x = area.Min.x + width * knob->Pivot.x + (area.Size().x - width) * share;
        const glm::vec3 at = knob->LocalPosition();
        if (std::abs(at.x - x) > 0.01f) knob->SetLocalPosition({x, at.y, at.z}), moved = true;
    }
    return moved;
}

void Slider::Follow(glm::vec2 pixel) {
    const RectArea area = Owner().Rect()->Area();
    const float half = _knob ? _knob->Rect()->Size().x / 2 : 0;
    // The reverse of Arrange, with the knob's middle under the finger: on that same area, 100
    // gives 80 of 160, so 0.5.
    const float x = Owner().Place().PointToLocal({_ui.ToWorld(pixel), 0}).x - area.Min.x - half;
    SetValue(_least + (_most - _least) * std::clamp(x / std::max(area.Size().x - 2 * half, 1.f), 0.f, 1.f));
}

void Slider::OnPointerDown(const PointerEvent& event) {
    if (_interactable) Follow(event.Position);
}
bool Slider::OnDragBegin(const PointerEvent&) { return _interactable; }
void Slider::OnDrag(const PointerEvent& event) { Follow(event.Position); }

void Toggle::SetOn(bool on) {
    if (on == _isOn) return;
    _isOn = on;
    Show();
    Changed.Raise(on);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    if (!_interactable) return;
    // Played here and not in SetOn, so a change by code makes no sound.
    _audio.Play(_sound);
    SetOn(!_isOn);
}

void Toggle::Show() {
    if (_on) _on->SetActive(_isOn);
    if (_off) _off->SetActive(!_isOn);
    if (Panel* panel = Owner().Get<Panel>()) panel->SetOff(!_isOn);
}

}   // namespace platform
