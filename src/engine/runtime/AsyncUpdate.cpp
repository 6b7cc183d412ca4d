/*
 * Turns the frame clock into loops that call a handler. `ProgressUpdateAsync` does the timed work;
 * the share variant and the timed one without an argument only wrap their handler and pass it on,
 * so all three end by the same rule. The loop without a duration stands apart: it ends only by an
 * exception, from the wait or from the handler.
 */
#include "engine/runtime/AsyncUpdate.h"

#include <algorithm>

namespace engine {

Task<> AsyncUpdate::ProgressUpdateAsync(Frames& frames, std::function<void(float)> onUpdate, float duration,
                                        CancellationToken ct, Timing stage, TimeKind time) {
    float progress = 0;
    while (progress < 1) {
        co_await frames.NextAsync(ct, stage);
        // In a fixed step `time` has no say.
        const float seconds = stage == Timing::FixedStep ? frames.FixedDeltaTime() : frames.DeltaTime(time);
        // Not seconds * (1 / duration): with a duration of 0 that is no number while the game's time stands still.
        progress = duration > 0 ? std::clamp(progress + seconds / duration, 0.0f, 1.0f) : 1;
        // With a duration of 0.5 and frames of 0.2 seconds the handler gets 0.4, 0.8 and 1; the
        // clamp cuts the last 1.2.
        onUpdate(progress);
    }
}

Task<> AsyncUpdate::DeltaUpdateAsync(Frames& frames, std::function<void(float)> onUpdate, float duration,
                                     CancellationToken ct, Timing stage, TimeKind time) {
    return ProgressUpdateAsync(
        frames,
        [onUpdate = std::move(onUpdate), before = 0.0f](float progress) mutable {
            // Progress of 0.4, 0.8 and 1 becomes shares of 0.4, 0.4 and 0.2. `before` lives in the
            // handler, so each loop counts for itself.
            const float share = progress - before;
            before = progress;
            onUpdate(share);
        },
        duration, std::move(ct), stage, time);
}

Task<> AsyncUpdate::UpdateAsync(Frames& frames, std::function<void()> onUpdate, float duration, CancellationToken ct,
                                Timing stage, TimeKind time) {
    return ProgressUpdateAsync(
        frames, [onUpdate = std::move(onUpdate)](float) { onUpdate(); }, duration, std::move(ct), stage, time);
}

Task<> AsyncUpdate::UpdateAsync(Frames& frames, std::function<void()> onUpdate, CancellationToken ct, Timing stage) {
    for (;;) {
        co_await frames.NextAsync(ct, stage);
        onUpdate();
    }
}

}   // namespace engine
