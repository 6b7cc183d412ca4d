/*
 * Keeps when the player's sessions began and publishes two moments that others can follow: the
 * start of the last long session and how far the present one has come.
 */
#pragma once
#include "base/tasks/Frames.h"
#include "engine/save/SaveProvider.h"
#include "meta/player/Player.h"

namespace meta {

struct SessionTimeState;

/// Make it when the program starts: the session begins with it.
class SessionService final : public virtual ISessionService {
public:
    SessionService(engine::SaveProvider<SessionTimeState>& save, Clock& clock, Frames& frames);

    DateTime FirstSessionStart() const override;
    DateTime PreviousDaysLastSessionStart() const override;
    const ReactiveProperty<std::optional<DateTime>>& LastLongSessionStart() const override { return _lastLongStart; }
    const ReactiveProperty<DateTime>& LastSessionEnd() const override { return _lastEnd; }

private:
    // Const, as the getter needs it, and yet it changes the document: const does not reach through
    // the reference `_save`.
    void BeginDay() const;
    Task<> WaitForLongSession(DateTime start);
    Task<> FollowClock();

    engine::SaveProvider<SessionTimeState>& _save;
    Clock& _clock;
    Frames& _frames;
    ReactiveProperty<std::optional<DateTime>> _lastLongStart;
    ReactiveProperty<DateTime> _lastEnd;
};

}   // namespace meta
