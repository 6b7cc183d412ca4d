#pragma once
#include <deque>

#include "base/tasks/Frames.h"
#include "base/tasks/Sources.h"
#include "rules/Fwd.h"

namespace battle {

/// Lets the effects of one unit begin one after the other, half a second apart, so that the numbers of several hits can
/// be read. It spaces their beginnings and does not wait for their ends.
class EffectQueue final : public virtual Object {
public:
    /// The token ends the queue; who still waits then waits for his own token.
    EffectQueue(Frames& frames, CancellationToken token) : _frames(frames), _token(std::move(token)) {}

    /// Ends when it is the caller's turn: at the end of this frame, if nobody has begun lately.
    Task<> WaitTurnAsync(CancellationToken ct);

    static constexpr float kSecondsApart = 0.5f;

private:
    Task<> GiveTurns();

    Frames& _frames;
    CancellationToken _token;
    std::deque<CompletionSource<>> _waiting;
    bool _givesTurns = false;   // no frame is spent on a queue that nobody uses
};

}   // namespace battle
