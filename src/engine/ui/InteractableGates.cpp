/*
 * Ties the use of a gate to whether a CanvasGroup can be interacted with. Holding the gate for a
 * while, as RestFingersAsync does, therefore keeps fingers off that branch.
 */
#include "engine/ui/InteractableGates.h"

#include "base/tasks/Frames.h"
#include "platform/ui/Canvas.h"

namespace engine {
namespace {

// A coroutine of its own, so that the reference lives in its frame and not in the lambda that
// calls it.
Task<> NextFrameAsync(Frames& frames) { co_await frames.NextAsync(); }

}   // namespace

CanvasGroupInteractableGate::CanvasGroupInteractableGate(platform::CanvasGroup& canvasGroup, bool takesPointer,
                                                         std::function<void()> use, std::function<void()> free,
                                                         std::function<Task<>()> delay)
    : UsingSyncGate(std::move(use), std::move(free), std::move(delay)), _canvasGroup(canvasGroup) {
    // Set once here; using and freeing the gate change only whether the group is interactable.
    _canvasGroup.SetTakesPointer(takesPointer);
}

void CanvasGroupInteractableGate::UseAction() {
    _canvasGroup.SetInteractable(false);
    UsingSyncGate::UseAction();
}
void CanvasGroupInteractableGate::FreeAction() {
    _canvasGroup.SetInteractable(true);
    UsingSyncGate::FreeAction();
}

Task<> RestFingersAsync(IUiInteractableGate& gate, Frames& frames, float seconds, CancellationToken ct) {
    // Frees the gate on every way out, also when cancelling makes the wait throw.
    const ScopedUse rest(gate.Use());
    co_await frames.DelayAsync(seconds, ct, TimeKind::Unscaled);
}

UiInteractableGate::UiInteractableGate(platform::CanvasGroup& canvasGroup, Frames& frames)
    : CanvasGroupInteractableGate(canvasGroup, true, {}, {}, [&frames] { return NextFrameAsync(frames); }) {}

}   // namespace engine
