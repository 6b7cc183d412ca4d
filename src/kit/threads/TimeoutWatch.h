#pragma once
#include <memory>

#include "base/log/ActionNative.h"

namespace base {

/// Tells when something has taken too long: it counts from the start, or from the last `Reset`, and tells once. A
/// handler may start it again. Any thread may use it.
class TimeoutWatch {
public:
    /// Handlers run on the context of this thread, or else on a thread of the pool.
    explicit TimeoutWatch(int timeout, bool captureSyncContext = true);
    ~TimeoutWatch();

    int Timeout() const;   // milliseconds
    /// Holds from the next start or `Reset` on.
    void SetTimeout(int timeout);

    bool IsWatching() const;
    void SetWatching(bool isWatching);
    void Reset();
    /// Nothing is told any more.
    void Dispose();

    ActionNative<>& EventTimedOut() noexcept;

private:
    struct Core;
    std::shared_ptr<Core> _core;   // the timer holds it, too
};

}   // namespace base
