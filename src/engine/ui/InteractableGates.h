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

/// Over the whole user interface: held while screens switch, so that no finger meets half a screen. It opens one frame
/// after the last switch.
class UiInteractableGate final : public CanvasGroupInteractableGate, public IUiInteractableGate {
public:
    UiInteractableGate(platform::CanvasGroup& canvasGroup, Frames& frames);
};

}   // namespace engine
