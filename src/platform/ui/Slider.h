#pragma once
#include "base/Event.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Handle.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Graphic.h"

namespace platform {

class Audio;

/// A value between two others: a control with a knob, or a bar that only tells. The value is clamped to the range. With
/// `flow` the bar takes that many seconds to follow its value, and fills when it appears.
class Slider final : public Component, public ILayout, public IPointerDown, public IDragBegin, public IDrag {
public:
    explicit Slider(UserInterface& ui) : _ui(ui) {}

    float Value() const noexcept { return _value; }
    void SetValue(float value);
    float Least() const noexcept { return _least; }
    float Most() const noexcept { return _most; }
    void SetRange(float least, float most);
    bool IsInteractable() const noexcept { return _interactable; }
    void SetInteractable(bool interactable);
    /// After each change, by a finger or by code.
    base::Event<float> Changed;

    bool Arrange() override;

    void OnPointerDown(const PointerEvent& event) override;
    bool OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnEnable() override { _shown = 0; }
    void OnTick() override;
    bool WantsTick() const override { return _flow > 0; }
    void OnRestored() override { OnCreate(); }

private:
    float Share() const noexcept { return _most > _least ? (_value - _least) / (_most - _least) : 0; }
    void Follow(glm::vec2 pixel);

    UserInterface& _ui;
    Handle<SceneObject> _fill;   // as wide as the value, inside its parent
    Handle<SceneObject> _knob;
    float _least = 0, _most = 1, _value = 0;
    float _flow = 0;
    bool _interactable = false;
    float _shown = 0;   // the share that the bar has reached, if it flows

    BOOST_DESCRIBE_CLASS(Slider, (), (), (), (_fill, _knob, _least, _most, _value, _flow, _interactable))
};

/// A button that stays on or off. Shows `on` or `off` in turn; its panel has the off-look while it is off.
class Toggle final : public Component, public IPointerClick {
public:
    explicit Toggle(Audio& audio) : _audio(audio) {}

    bool IsOn() const noexcept { return _isOn; }
    void SetOn(bool on);
    base::Event<bool> Changed;

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnCreate() override { Show(); }
    void OnRestored() override { Show(); }

private:
    void Show();

    Audio& _audio;
    Handle<SceneObject> _on, _off;
    SoundName _sound = "event:/UI/checkbox_tap";
    bool _isOn = false, _interactable = true;

    BOOST_DESCRIBE_CLASS(Toggle, (), (), (), (_on, _off, _sound, _isOn, _interactable))
};

}   // namespace platform
