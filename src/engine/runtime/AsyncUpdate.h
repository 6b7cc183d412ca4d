#pragma once
#include <functional>

#include "base/tasks/Frames.h"
#include "engine/Fwd.h"

namespace engine {

/// Loops that call a handler once per frame. The first call comes one frame after the start; a loop with a duration
/// ends with a call that makes its progress exactly 1, a duration of 0 with its first call. Cancelling ends them at
/// once.
struct AsyncUpdate {
    /// The handler gets the progress from 0 to 1.
    static Task<> ProgressUpdateAsync(Frames& frames, std::function<void(float)> onUpdate, float duration,
                                      CancellationToken ct = {}, Timing stage = Timing::Update,
                                      TimeKind time = TimeKind::Game);
    /// The handler gets the share of the whole that this frame covered; all shares together make 1.
    static Task<> DeltaUpdateAsync(Frames& frames, std::function<void(float)> onUpdate, float duration,
                                   CancellationToken ct = {}, Timing stage = Timing::Update,
                                   TimeKind time = TimeKind::Game);
    static Task<> UpdateAsync(Frames& frames, std::function<void()> onUpdate, float duration, CancellationToken ct = {},
                              Timing stage = Timing::Update, TimeKind time = TimeKind::Game);
    /// Until it is cancelled.
    static Task<> UpdateAsync(Frames& frames, std::function<void()> onUpdate, CancellationToken ct,
                              Timing stage = Timing::Update);
};

}   // namespace engine
