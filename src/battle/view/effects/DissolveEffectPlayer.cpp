/*
 * Moves the edge of a dissolve over a set of figures, from one height to another. ShowAsync first
 * plays the base effect, waits out the delay and runs the context's actions, then hands over to
 * Dissolve. Dissolve brings the figures to a clean end state, whether the time runs out or the
 * effect is cancelled.
 */
#include "battle/view/effects/DissolveEffectPlayer.h"

#include <algorithm>

#include "engine/runtime/AsyncUpdate.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"

namespace battle {

Task<> DissolveEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    co_await EffectPlayer::ShowAsync(context, ct);
    if (_delayBeforeStart > 0) co_await GetFrames().DelayAsync(_delayBeforeStart, ct);
    // In this order, one after the other: the second action starts when the first has ended.
    // Absent or empty ones are skipped.
    for (const char* name : {"animationExecuteAction", "additionalAction"}) {
        if (const auto* action = context.TryGet<EffectAction>(name); action && *action) {
            co_await (*action)().WaitAsync(ct);
        }
    }
    co_await Dissolve(ct);
}

Task<> DissolveEffectPlayer::Dissolve(CancellationToken ct) {
    if (_enableOnShow) {
        SetEdge(_fromToValue.x);   // first: nobody may flash up whole for a frame
        SetActive(true);
    }
    const auto isSeen = [](const auto& figure) { return figure && figure->Owner().IsActive(); };
    // One missing or inactive figure calls off the dissolve for the whole set.
    if (!std::ranges::all_of(_objectsToDissolve, isSeen)) co_return;

    // With the default heights 0 and 2, a progress of 0.25 puts the edge at 0.5.
    const auto step = [this](float progress) { SetEdge(glm::mix(_fromToValue.x, _fromToValue.y, progress)); };
    std::exception_ptr cut;
    try {
        co_await engine::AsyncUpdate::ProgressUpdateAsync(GetFrames(), step, _duration, ct);
    } catch (const OperationCancelled&) {
        cut = std::current_exception();   // nobody stays half burnt
    }
    // Before the edge is cleared, or figures that have just vanished would be whole again while
    // still active.
    if (_disableOnEnd) SetActive(false);
    SetEdge({});
    if (cut) std::rethrow_exception(cut);
}

void DissolveEffectPlayer::SetActive(bool active) const {
    for (const auto& figure : _objectsToDissolve) {
        if (figure) figure->Owner().SetActive(active);
    }
}

void DissolveEffectPlayer::SetEdge(std::optional<float> height) const {
    for (const auto& figure : _objectsToDissolve) {
        if (!figure) continue;
        if (height) figure->SetDissolve(platform::FigureView::Dissolve{*height, _noiseStrength});
        else figure->SetDissolve({});
    }
}

}   // namespace battle
