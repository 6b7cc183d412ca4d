#pragma once
#include "base/UsingSyncGate.h"
#include "engine/Fwd.h"

namespace platform {
class CanvasGroup;
}

namespace engine {

/// A branch of the user interface takes no clicks while the gate is used.
class CanvasGroupInteractableGate : public UsingSyncGate {
public:
    /// `takesPointer`: whether the branch covers what lies behind it.
    CanvasGroupInteractableGate(platform::CanvasGroup& canvasGroup, bool takesPointer, std::function<void()> use = {},
                                std::function<void()> free = {}, std::function<Task<>()> delay = {});

protected:
    void UseAction() override;
    void FreeAction() override;

private:
    platform::CanvasGroup& _canvasGroup;
};

class IUiInteractableGate : public virtual IUsingSyncGate {};

/// Nothing can be touched for so long, or until `ct` ends it. For the moment after something has changed below a finger
/// that may be on its way to tap again.
Task<> RestFingersAsync(IUiInteractableGate& gate, Frames& frames, float seconds, CancellationToken ct);

/// Over the whole user interface: held while screens switch, so that no finger meets half a screen. It opens one frame
/// after the last switch.
class UiInteractableGate final : public CanvasGroupInteractableGate, public IUiInteractableGate {
public:
    UiInteractableGate(platform::CanvasGroup& canvasGroup, Frames& frames);
};

}   // namespace engine
