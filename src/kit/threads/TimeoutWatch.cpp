/*
 * Times out by means of delayed actions that are never cancelled, only ignored or renewed. Restart
 * sets End and LookLater schedules a Look; one that comes before a moved End schedules the next,
 * and one that finds End passed clears it and posts the handlers to the context. The state lives
 * in a shared Core under its Lock, so a pending look can outlive the TimeoutWatch that started it.
 */
#include "kit/threads/TimeoutWatch.h"

#include <chrono>
#include <mutex>
#include <optional>

#include "base/checks/Guards.h"
#include "base/threads/Locks.h"
#include "base/threads/ThreadPoolUtils.h"
#include "kit/checks/DisposeHelper.h"

namespace base {

using std::chrono::steady_clock;

struct TimeoutWatch::Core : std::enable_shared_from_this<Core> {
    explicit Core(const std::shared_ptr<ISyncContext>& context) : Context(context) {}

    // Needs Lock held. With a timeout of 1000 ms, a start at 0 plans a look at 1000; a Reset at
    // 400 moves End to 1400 and plans nothing, since the look at 1000 will plan the one at 1400.
    // Only an End before NextLook, after a shorter Timeout, needs a look of its own.
    void Restart() {
        End = steady_clock::now() + std::chrono::milliseconds(Timeout);
        if (!NextLook || *End < *NextLook) LookLater();
    }

    /// One look is enough however often the count begins anew.
    void LookLater() {
        NextLook = End;
        // Rounded up, since a wait cut to whole milliseconds would look just before End and have
        // to look again.
        const auto wait = std::chrono::ceil<std::chrono::milliseconds>(*End - steady_clock::now());
        ThreadingUtils::RunDelayedAction(static_cast<int>(std::max<std::int64_t>(wait.count(), 0)),
                                         [self = shared_from_this(), look = *End] { self->Look(look); });
    }

    void Look(steady_clock::time_point look) {
        {
            const std::lock_guard lock(Lock);
            // Also true when NextLook is empty, so a look that was overtaken by an earlier one
            // does nothing even after that one has run.
            if (look != NextLook) return;   // an earlier one has taken its place
            NextLook.reset();
            if (!End) return;
            if (steady_clock::now() < *End) return LookLater();
            // Cleared before the handlers are told, so that in a handler IsWatching is false and
            // SetWatching(true) begins a new count.
            End.reset();
        }
        // Built and posted outside the lock, which a handler takes again when it restarts the
        // watch. Disposing is checked when the action runs, as Dispose may come between the post
        // and the run.
        const auto tell = [self = shared_from_this()] {
            if (!self->Disposing.IsSet()) self->TimedOut.Invoke();
        };
        // The context is held weakly: if it is gone by now, nobody is told.
        if (const auto context = Context.lock()) context->Post(tell);
    }

    const std::weak_ptr<ISyncContext> Context;
    ActionNative<> TimedOut;
    DisposeHelper Disposing;
    std::mutex Lock;   // of what follows
    int Timeout = 0;
    std::optional<steady_clock::time_point> End;        // while watching
    std::optional<steady_clock::time_point> NextLook;   // never later than the end
};

TimeoutWatch::TimeoutWatch(int timeout, bool captureSyncContext) {
    IntegerGuard<int>::ShouldBePositive(timeout, "timeout");
    if (captureSyncContext) SyncContextGuard::MemberShouldNotBeInvokedWithoutSyncContext("TimeoutWatch");
    _core = std::make_shared<Core>(captureSyncContext ? ISyncContext::Current() : ThreadPoolUtils::SyncContext());
    _core->Timeout = timeout;
}

TimeoutWatch::~TimeoutWatch() {
    if (!_core->Disposing.IsSet()) Dispose();
}

int TimeoutWatch::Timeout() const {
    const std::lock_guard lock(_core->Lock);
    return _core->Timeout;
}

void TimeoutWatch::SetTimeout(int timeout) {
    IntegerGuard<int>::ShouldBePositive(timeout, "value");
    const std::lock_guard lock(_core->Lock);
    _core->Timeout = timeout;
}

bool TimeoutWatch::IsWatching() const {
    const std::lock_guard lock(_core->Lock);
    return _core->End.has_value();
}

void TimeoutWatch::SetWatching(bool isWatching) {
    _core->Disposing.OnMemberWasInvokedDebug("IsWatching");
    const std::lock_guard lock(_core->Lock);
    // Starting a watch that already runs leaves its End alone; only Reset moves it.
    if (!isWatching) _core->End.reset();
    else if (!_core->End) _core->Restart();
}

void TimeoutWatch::Reset() {
    const std::lock_guard lock(_core->Lock);
    // End is empty after a timeout too, so a Reset that comes too late fails this check and the
    // watch has to be started anew.
    MemberGuard::Verify(_core->End.has_value(), {}, "not be invoked when TimeoutWatch is not being watched");
    _core->Restart();
}

void TimeoutWatch::Dispose() {
    // Set before End is cleared, so that handlers already posted but not yet run stay silent.
    _core->Disposing.Set("Dispose");
    const std::lock_guard lock(_core->Lock);
    _core->End.reset();
}

ActionNative<>& TimeoutWatch::EventTimedOut() noexcept { return _core->TimedOut; }

}   // namespace base
