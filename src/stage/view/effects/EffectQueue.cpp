/*
 * Completes the callers' sources in the order they came, from a single loop that ends when nobody
 * waits.
 */
#include "stage/view/effects/EffectQueue.h"

namespace battle {

Task<> EffectQueue::WaitTurnAsync(CancellationToken ct) {
    ct.ThrowIfCancelled();
    const CompletionSource<> turn;
    _waiting.push_back(turn);
    if (!_givesTurns) Forget(GiveTurns(), "the queue of a unit's effects");
    co_await turn.WaitAsync(ct);
}

Task<> EffectQueue::GiveTurns() {
    _givesTurns = true;
    while (!_waiting.empty()) {
        co_await _frames.NextAsync(_token, Timing::FrameEnd);
        CompletionSource<> next = std::move(_waiting.front());
        _waiting.pop_front();
        next.TrySetResult();
        // Waited even after the last turn, so a newcomer in that gap still keeps the distance.
        co_await _frames.DelayAsync(kSecondsApart, _token);
    }
    _givesTurns = false;
}

}   // namespace battle
