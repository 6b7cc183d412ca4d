#pragma once
#include <atomic>
#include <concepts>
#include <condition_variable>
#include <functional>
#include <source_location>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace base {

struct TimeSpan;

/// A lock was refused: it would wait for ever, took too long, or was not held.
class LockException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// What `DdMonitor` locks. One thread holds it at a time and may take it again. It must outlive every thread that
/// waits.
class DdLock {
public:
    /// The name stands in the description of a deadlock.
    explicit DdLock(std::string name) : _name(std::move(name)) {}
    DdLock(const DdLock&) = delete;
    DdLock& operator=(const DdLock&) = delete;

private:
    friend class DdMonitor;

    std::string _name;
    std::condition_variable _freed;
    std::thread::id _owner;   // the empty id: nobody
    int _reentrance = 0;      // entries of the owner beyond its first
    std::source_location _whereLocked;
    std::vector<std::thread::id> _waiting;
};

/// Holds a lock until it ends. Keep it on the stack of the thread that locked, and never across an await: the routine
/// may go on long after, or on another thread.
class [[nodiscard]] DdMonitorCookie {
public:
    explicit DdMonitorCookie(DdLock& monitor) noexcept : _monitor(&monitor) {}
    DdMonitorCookie(DdMonitorCookie&& other) noexcept : _monitor(std::exchange(other._monitor, nullptr)) {}
    DdMonitorCookie& operator=(DdMonitorCookie&&) = delete;
    ~DdMonitorCookie();

    /// Leaves the lock, once.
    void Dispose();

private:
    DdLock* _monitor;
};

/// Locks that notice a deadlock. Before a thread begins to wait, the detector looks whether the owner, directly or
/// through others, already waits for a lock of this thread; if so it raises a `LockException` that tells who holds what
/// and where. Time-outs are in milliseconds: 0 does not wait, -1 waits without limit. In single-thread mode nothing is
/// locked.
class DdMonitor {
    using Where = std::source_location;

public:
    /// When it is 1 or more, no `Lock` without its own time-out waits longer.
    static inline std::atomic<int> LockTimeoutForce = -1;

    static DdMonitorCookie Lock(DdLock& monitor, const Where& where = Where::current());
    static DdMonitorCookie Lock(DdLock& monitor, int millisecondsTimeout, const Where& where = Where::current());
    /// Never gives up; after the first time-out it logs an error and calls the handler, once.
    static DdMonitorCookie Lock(DdLock& monitor, int millisecondsTimeout,
                                const std::function<void(DdLock&)>& timeoutHandler,
                                const Where& where = Where::current());

    /// For callers that cannot hold a cookie; each entry needs its `Exit` on the same thread.
    static void Enter(DdLock& monitor, const Where& where = Where::current()) { TryEnter(monitor, -1, where); }
    static bool TryEnter(DdLock& monitor, int millisecondsTimeout = 0, const Where& where = Where::current());
    static bool TryEnter(DdLock& monitor, TimeSpan timeout, const Where& where = Where::current());
    static void Exit(DdLock& monitor);

    /// Runs the action under the lock, or returns false when another thread holds it.
    template <std::invocable Act>
    static bool TryLockAndExecute(DdLock& monitor, Act act, const Where& where = Where::current()) {
        if (!TryEnter(monitor, 0, where)) return false;
        const DdMonitorCookie cookie(monitor);
        act();
        return true;
    }

    /// The empty id when nobody owns it.
    static std::thread::id GetOwningThread(const DdLock& monitor);
    static std::vector<std::thread::id> GetWaitingThreads(const DdLock& monitor);
    static bool IsLockedByCurrentThread(const DdLock& monitor);

private:
    /// A thread and the lock it waits for.
    struct Waiter {
        std::thread::id Thread;
        const DdLock* Monitor;
    };
    static void ThrowIfDeadlockDetected(const DdLock& target);
    static std::string CreateDeadlockDescription(const std::vector<Waiter>& cycle);
    static std::string TextOf(const DdLock& monitor);
    static std::string WhereLocked(const DdLock& monitor);
};

}   // namespace base
