#pragma once
#include "base/Event.h"
#include "base/tasks/Sources.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Handle.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Panel.h"

namespace platform {

class Audio;

/// Makes its object a button. The Panel on the same object (or the one it names) shows the states. Each click has a
/// sound; leave it empty where what the click does is heard itself.
class Button final : public Component, public IPointerDown, public IPointerUp, public IPointerClick {
public:
    explicit Button(Audio& audio) : _audio(audio) {}

    /// Each click, for those who wait at that moment. Nothing is kept for later readers.
    base::Bus<PointerEvent>& Clicks() noexcept { return _clicks; }
    /// The same for plain listeners, who hear it first.
    base::Event<> Clicked;

    bool IsInteractable() const noexcept { return _interactable; }
    void SetInteractable(bool interactable);

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnTick() override;
    bool WantsTick() const override { return true; }
    void OnRestored() override;

private:
    Panel* Face() const;
    void ShowState();

    Audio& _audio;
    Handle<Panel> _panel;
    SoundName _sound = "event:/UI/button";
    bool _interactable = true;
    bool _isDown = false;
    float _pressed = 0;
    base::Bus<PointerEvent> _clicks;

    BOOST_DESCRIBE_CLASS(Button, (), (), (), (_panel, _sound, _interactable))
};

}   // namespace platform
