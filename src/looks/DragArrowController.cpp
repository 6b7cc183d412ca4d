/*
 * Moves an arrow from a start to an end, presses there, fades and begins again, to show a drag.
 * Begin runs ShowAsync under a token of its own, and switching the object off cancels it through
 * OnDisable. A DragArrowHandler waits for a condition and then raises StopOnEnd, which the loop
 * reads on arrival: while it is up, an arrow in local space stays at the end and goes on pressing.
 */
#include "looks/DragArrowController.h"

#include <algorithm>
#include <cmath>

#include "base/tasks/Combine.h"
#include "engine/runtime/Cancel.h"
#include "platform/ui/Canvas.h"

namespace battle {

void DragArrowController::Show(glm::vec2 start, glm::vec2 end) { Begin({start, 0}, {end, 0}, false); }
void DragArrowController::ShowInWorldSpace(glm::vec3 start, glm::vec3 end) { Begin(start, end, true); }

void DragArrowController::Begin(glm::vec3 start, glm::vec3 end, bool inWorldSpace) {
    // Ends an earlier showing first; two loops would otherwise move the same arrow.
    engine::TryCancelDisposeNull(_cts);
    Owner().SetActive(true);
    // Made from the destroy token, so that the loop ends with the component as well as with Hide.
    _cts.emplace(DestroyToken());
    _inWorldSpace = inWorldSpace;
    ForgetCosmetic(ShowAsync(start, end, _cts->Token()), "the arrow that shows a drag");
}

Ref<DragArrowHandler> DragArrowController::ShowWithHandler(glm::vec2 start, glm::vec2 end) {
    const auto handler = New<DragArrowHandler>(*this, _frames);
    Show(start, end);
    return handler;
}

void DragArrowController::Hide() { Owner().SetActive(false); }

void DragArrowController::OnDisable() { engine::TryCancelDisposeNull(_cts); }

Task<> DragArrowController::ShowAsync(glm::vec3 start, glm::vec3 end, CancellationToken ct) {
    _canvasGroup->SetAlpha(0);
    _arrow->Place().SetLocalScale(glm::vec3(1));   // the last showing may have ended in a press
    StandAt(start);
    co_await Fade(1, ct);
    for (;;) {
        co_await (_inWorldSpace ? _tweens.Move(*_arrow, end, _moveDuration, ct)
                                : _tweens.MoveLocal(*_arrow, end, _moveDuration, ct));
        // StopOnEnd has no effect in world space, where the arrow goes on looping.
        if (StopOnEnd && !_inWorldSpace) {
            while (StopOnEnd) co_await PositionAnimationAsync(ct);
            co_await Fade(0, ct);
        } else {
            co_await WhenAll(PositionAnimationAsync(ct), LeaveEndAsync(ct));
        }
        StandAt(start);
        // Awaited only after the presses, so that the arrow fades in while it presses at the
        // start.
        const platform::Tween fade = Fade(1, ct);
        co_await PositionAnimationAsync(ct);
        co_await fade;
    }
}

Task<> DragArrowController::PositionAnimationAsync(CancellationToken ct) {
    co_await _tweens.Run(_pressDuration * float(_animationTimes),
                         [this](float share) {
                             // The absolute sine gives one dip for each press: with two presses
                             // the arrow is smallest at shares 0.25 and 0.75 and at full size at
                             // 0, 0.5 and 1. Linear easing keeps the presses equally long.
                             const float press = std::abs(std::sin(share * float(_animationTimes) * glm::pi<float>()));
                             _arrow->Place().SetLocalScale(glm::vec3(1 - (1 - _pressScale) * press));
                             return true;
                         },
                         ct, {.Way = platform::EaseLinear});
}

/// It has faded when the last press ends.
Task<> DragArrowController::LeaveEndAsync(CancellationToken ct) {
    // With three presses of 0.5 s and a fade of 0.3 s it waits 1.2 s. A fade longer than all
    // presses starts at once and outlasts them.
    co_await _frames.DelayAsync(std::max(0.0f, _pressDuration * float(_animationTimes) - _fadeDuration), ct);
    co_await Fade(0, ct);
}

platform::Tween DragArrowController::Fade(float alpha, CancellationToken ct) {
    // Starts from the present alpha, so a fade does not jump wherever the last one stopped.
    return _tweens.Change(
        _canvasGroup->Alpha(), alpha, _fadeDuration, [this](float value) { _canvasGroup->SetAlpha(value); },
        std::move(ct));
}

void DragArrowController::StandAt(glm::vec3 place) {
    if (_inWorldSpace) _arrow->Place().SetPosition(place);
    else _arrow->Place().SetLocalPosition(place);
}

// The watch hangs on the controller's destroy token and so ends with the controller, even if the
// handler is kept.
DragArrowHandler::DragArrowHandler(DragArrowController& controller, Frames& frames)
    : _controller(controller), _frames(frames), _watch(controller.DestroyToken()) {}

void DragArrowHandler::EnableOn(std::function<bool()> condition) {
    ForgetCosmetic(WatchAsync(std::move(condition), _watch.Token()), "the arrow that waits for a drag");
}

Task<> DragArrowHandler::WatchAsync(std::function<bool()> condition, CancellationToken ct) {
    // A condition that holds at once skips the wait below and with it the token, so without this
    // line a call to EnableOn after Dispose could still raise StopOnEnd.
    ct.ThrowIfCancelled();
    while (!condition()) co_await _frames.NextAsync(ct);
    if (_controller) _controller->StopOnEnd = true;
}

void DragArrowHandler::Dispose() {
    // Cancelled first, so that the watch cannot raise StopOnEnd again once it is lowered. Lowering
    // it lets the loop leave the end after the presses under way and start over.
    _watch.Cancel();
    if (_controller) _controller->StopOnEnd = false;
}

}   // namespace battle
