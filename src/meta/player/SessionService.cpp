/*
 * The start of a session moves the saved dates on; two tasks then run beside the game, one for the
 * tenth minute and one that looks at the clock each minute. Both a getter and the second task call
 * `BeginDay`, so a new day is noticed by whichever comes first.
 */
#include "meta/player/SessionService.h"

#include <utility>

#include "base/log/EngineLog.h"
#include "meta/player/State.h"

namespace meta {
namespace {

constexpr float kLongSessionSeconds = 600, kTickSeconds = 60;

}   // namespace

SessionService::SessionService(engine::SaveProvider<SessionTimeState>& save, Clock& clock, Frames& frames)
    : _save(save),
      _clock(clock),
      _frames(frames),
      _lastLongStart(save.State.LastLongSessionStart),
      _lastEnd(clock.Now()) {
    auto& state = save.State;
    const DateTime now = _lastEnd.Value();
    if (now < state.LastSessionStart)
        EngineLog::Warning("The clock was set back: the last session began at " + FormatIso(state.LastSessionStart));
    // This comes before `LastSessionStart` is overwritten, or the earlier day would be lost. A
    // second session on one day leaves the previous day's alone.
    if (now.StartOfDay() > state.LastSessionStart.StartOfDay())
        state.PreviousDaysLastSessionStart = state.LastSessionStart;
    state.LastSessionStart = now;
    _save.Save();
    // Neither task takes a token and both use `this`, so the service has to live as long as frames
    // run.
    Forget(WaitForLongSession(now), "the tenth minute of a session");
    Forget(FollowClock(), "the minutes of a session");
}

DateTime SessionService::FirstSessionStart() const { return _save.State.FirstSessionStart; }
DateTime SessionService::PreviousDaysLastSessionStart() const {
    BeginDay();
    return _save.State.PreviousDaysLastSessionStart;
}

/// A program that is left open over midnight is played on the new day, too.
void SessionService::BeginDay() const {
    auto& state = _save.State;
    const DateTime now = _clock.Now();
    if (now.StartOfDay() <= state.LastSessionStart.StartOfDay()) return;
    // Opened on Monday at 23:50 and seen at 0:01: Monday 23:50 becomes the previous day's, Tuesday
    // 0:01 the last.
    state.PreviousDaysLastSessionStart = std::exchange(state.LastSessionStart, now);
    _save.Save();
}

Task<> SessionService::WaitForLongSession(DateTime start) {
    co_await _frames.DelayAsync(kLongSessionSeconds);
    _save.State.LastLongSessionStart = start;
    _save.Save();
    _lastLongStart.Set(start);
}

Task<> SessionService::FollowClock() {
    for (;;) {
        co_await _frames.DelayAsync(kTickSeconds);
        BeginDay();
        _lastEnd.Set(_clock.Now());
    }
}

}   // namespace meta
