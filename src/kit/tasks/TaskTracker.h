#pragma once
#include <condition_variable>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

#include "base/checks/Guards.h"
#include "base/threads/HomeSource.h"
#include "kit/checks/DisposeHelper.h"
#include "kit/objects/Lazy.h"

namespace base {

class TaskTracker;

/// One piece of work in progress. It ends with this value, or earlier by `Dispose`.
class [[nodiscard]] TaskTrackScope {
public:
    TaskTrackScope(TaskTrackScope&& other) noexcept
        : _tracker(std::exchange(other._tracker, nullptr)), _isSingle(other._isSingle) {}
    TaskTrackScope& operator=(TaskTrackScope&&) = delete;
    ~TaskTrackScope() { End(); }
    /// Raises the second time.
    void Dispose();

private:
    friend class TaskTracker;
    TaskTrackScope(TaskTracker& tracker, bool isSingle) noexcept : _tracker(&tracker), _isSingle(isSingle) {}
    void End();

    TaskTracker* _tracker;
    bool _isSingle;
};

/// Counts what is in progress, so that an owner can wait until nothing is left. Any number of plain tracks may be open
/// together; the single one opens only when nothing else does, and then keeps all others out. Any thread may track and
/// wait. The tracker outlives its tracks; it allocates nothing until somebody waits.
class TaskTracker {
public:
    TaskTracker() = default;
    TaskTracker(const TaskTracker&) = delete;

    bool IsTracking() const;
    /// Raises while the single track is open.
    TaskTrackScope Track();
    /// Raises while any track is open.
    TaskTrackScope TrackSingly();
    /// Waits until the single track can be opened.
    Task<TaskTrackScope> EnterSinglyAsync();
    /// Ends at the first moment, from now on, at which no track is open. It never fails.
    Task<> WhenCompleted();
    /// Blocks this thread until then. Only for the work of other threads: what needs this one would never end.
    void WaitForCompletion();

    /// Holds a track as long as the task runs, and ends as the task did. A refused track is the failure of the result.
    template <class T>
    Task<T> Track(Task<T> task) {
        return HoldDuring([this] { return Track(); }, std::move(task));
    }
    template <class T>
    Task<T> TrackSingly(Task<T> task) {
        return HoldDuring([this] { return TrackSingly(); }, std::move(task));
    }

private:
    friend class TaskTrackScope;
    std::optional<TaskTrackScope> TryTrackSingly();
    void EndTrack(bool isSingle);

    template <class Open, class T>
    static Task<T> HoldDuring(const Open& open, Task<T> task) {
        try {
            MemberGuard::Verify(bool(task), "task", "not be null");
            return Hold(open(), std::move(task));
        } catch (...) {
            return Task<T>::FromError(std::current_exception());
        }
    }
    // The scope is gone before whoever awaits the result goes on.
    template <class T>
    static Task<T> Hold(TaskTrackScope, Task<T> task) {
        co_return co_await task;
    }

    mutable std::mutex _lock;
    std::condition_variable _completed;
    int _count = 0;
    bool _isSingle = false;
    std::vector<HomeSource<>> _waiting;
};

/// A tracker whose work is asked to end when the owner goes. The token and the disposal belong to the thread that made
/// it.
class CancellableTaskTracker {
public:
    bool IsTracking() const { return _tasks.IsTracking(); }
    // These refuse once the disposal has begun.
    TaskTrackScope Track();
    TaskTrackScope TrackSingly();
    Task<TaskTrackScope> EnterSinglyAsync();
    Task<> WhenCompleted();
    template <class T>
    Task<T> Track(Task<T> task) {
        _disposing.OnMemberWasInvokedDebug("Track");
        return _tasks.Track(std::move(task));
    }
    template <class T>
    Task<T> TrackSingly(Task<T> task) {
        _disposing.OnMemberWasInvokedDebug("TrackSingly");
        return _tasks.TrackSingly(std::move(task));
    }

    /// What the work watches. Asked for the first time after the disposal has begun, it is cancelled.
    CancellationToken Token();
    /// Cancels the token if something is in progress, and ends when that has ended.
    Task<> DisposeAsync();
    /// The same, and blocks this thread meanwhile (see `WaitForCompletion`).
    void Dispose();

private:
    TaskTracker _tasks;
    DisposeHelper _disposing;
    LazyByDefault<CancellationSource> _cancellator;
};

// For owners that may never track anything: the trackers themselves allocate nothing before somebody waits.
using LazyTaskTracker = TaskTracker;
using LazyCancellableTaskTracker = CancellableTaskTracker;

/// For those who do not know which tracker they have.
class TaskTrackerUtils {
public:
    /// Holds a track as long as the task runs, and ends as the task did.
    template <class Tracker, class T>
    static Task<T> Track(Tracker& taskTracker, Task<T> task) {
        return taskTracker.Track(std::move(task));
    }
    template <class Tracker, class T>
    static Task<T> TrackSingly(Tracker& taskTracker, Task<T> task) {
        return taskTracker.TrackSingly(std::move(task));
    }
};

}   // namespace base
