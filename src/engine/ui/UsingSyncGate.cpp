/*
 * Counts the users of a gate, running one action when the first arrives and another when the last
 * has gone. Use hands out a token, and disposing that token starts the release. The canvas group
 * gates switch interaction off in between, and the interface's own gate also holds each release
 * back until the next frame.
 */
#include "engine/ui/UsingSyncGate.h"

#include "base/tasks/Frames.h"
#include "platform/ui/Canvas.h"

namespace engine {
namespace {

Task<> NextFrameAsync(Frames& frames) { co_await frames.NextAsync(); }

}   // namespace

UsingToken::UsingToken(UsingSyncGate& gate) : _gate(&gate) {}

void UsingToken::Dispose() {
    // The exchange empties the token first, so a second Dispose can't lower the count twice.
    if (const auto gate = std::exchange(_gate, nullptr)) Forget(gate->ReleaseAsync(), "the release of a gate");
}

UsingToken UsingSyncGate::Use() {
    if (_useCount < 1) UseAction();
    ++_useCount;
    return UsingToken(*this);
}

Task<> UsingSyncGate::ReleaseAsync() {
    // The count drops only after the delay. If a new Use comes meanwhile, it goes from 1 to 2 and
    // back to 1, and FreeAction doesn't run between the two uses. The gate must live until the
    // delay is over.
    if (_delay) co_await _delay();
    if (--_useCount <= 0) FreeAction();
}

void UsingSyncGate::UseAction() {
    if (_use) _use();
}
void UsingSyncGate::FreeAction() {
    if (_free) _free();
}

CanvasGroupInteractableGate::CanvasGroupInteractableGate(platform::CanvasGroup& canvasGroup, bool takesPointer,
                                                         std::function<void()> use, std::function<void()> free,
                                                         std::function<Task<>()> delay)
    : UsingSyncGate(std::move(use), std::move(free), std::move(delay)), _canvasGroup(canvasGroup) {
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

UiInteractableGate::UiInteractableGate(platform::CanvasGroup& canvasGroup, Frames& frames)
    : CanvasGroupInteractableGate(canvasGroup, true, {}, {}, [&frames] { return NextFrameAsync(frames); }) {}

}   // namespace engine
