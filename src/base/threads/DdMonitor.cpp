/*
 * Implements a lock that its owner may enter repeatedly, with timeouts and a search for deadlocks.
 * The `Lock` overloads go through `TryEnter` and return a cookie, which calls `Exit` when it is
 * disposed of or destroyed. One mutex guards the state of all locks; a waiting thread gives it up
 * while it sleeps. In single-thread mode entering and leaving record nothing, so the mode must not
 * change while a lock is held.
 */
#include "base/threads/DdMonitor.h"

#include <fmt/ostream.h>

#include <algorithm>
#include <limits>
#include <mutex>

#include "base/Clock.h"
#include "base/log/EngineLog.h"
#include "base/log/Logger.h"
#include "base/text/StringUtils.h"
#include "base/threads/Settings.h"

namespace base {
namespace {

constexpr std::int64_t kTicksPerMillisecond = TimeSpan::kPerSecond / 1000;

struct Table {
    std::mutex Lock;                    // guards this list and the state of every DdLock
    std::vector<const DdLock*> Owned;   // in the order in which they were taken
};
Table& All() {
    static auto* table = new Table();   // never destroyed: others lock while the program ends
    return *table;
}

}   // namespace

DdMonitorCookie DdMonitor::Lock(DdLock& monitor, const Where& where) {
    // Read once, so that the limit waited for is the one reported. Below 1 the wait has no limit,
    // and this exception cannot arise.
    const int limit = LockTimeoutForce;
    if (!TryEnter(monitor, limit >= 1 ? limit : -1, where))
        throw LockException(fmt::format("Lock timeout exception (LockTimeoutForce is set to {} ms)", limit));
    return DdMonitorCookie(monitor);
}

DdMonitorCookie DdMonitor::Lock(DdLock& monitor, int millisecondsTimeout, const Where& where) {
    if (!TryEnter(monitor, millisecondsTimeout, where))
        throw LockException(fmt::format("Lock timeout exception ({} ms)", millisecondsTimeout));
    return DdMonitorCookie(monitor);
}

DdMonitorCookie DdMonitor::Lock(DdLock& monitor, int millisecondsTimeout,
                                const std::function<void(DdLock&)>& timeoutHandler, const Where& where) {
    // Running out of time is no failure here: it is logged, the handler is told, and the thread
    // enters again. If the handler throws, that second attempt is not made.
    if (!TryEnter(monitor, millisecondsTimeout, where)) {
        Logger::LogError("Object " + TextOf(monitor) + " can't be locked extremely long time!");
        if (timeoutHandler) timeoutHandler(monitor);
        Enter(monitor, where);
    }
    return DdMonitorCookie(monitor);
}

bool DdMonitor::TryEnter(DdLock& monitor, int millisecondsTimeout, const Where& where) {
    return TryEnter(monitor, TimeSpan{millisecondsTimeout * kTicksPerMillisecond}, where);
}

bool DdMonitor::TryEnter(DdLock& monitor, TimeSpan timeout, const Where& where) {
    // The division drops fractions, so a timeout shorter than a millisecond becomes 0 and does not
    // wait.
    const std::int64_t milliseconds = timeout.Ticks / kTicksPerMillisecond;
    if (milliseconds < -1 || milliseconds > std::numeric_limits<int>::max())
        throw std::out_of_range(fmt::format("The timeout is {} ms; use -1 to wait without limit", milliseconds));
    // Stands after the range check, so a bad timeout is raised in single-thread mode too.
    if (!Settings::IsMultithreadMode) return true;

    const std::thread::id thread = std::this_thread::get_id();
    std::unique_lock table(All().Lock);
    // `_reentrance` counts the entries after the first: three entries leave it at 2, and three
    // calls of `Exit` are needed. The recorded place stays that of the first.
    if (monitor._owner == thread) {
        ++monitor._reentrance;
        return true;
    }
    const auto isFree = [&monitor] { return monitor._owner == std::thread::id(); };
    if (!isFree()) {
        if (milliseconds == 0) return false;   // who does not wait cannot take part in a deadlock
        // Shows other threads' deadlock searches what this thread waits for. The destructor takes
        // the entry out on success, timeout and exception alike, and runs while the mutex is still
        // held, because `table` was declared earlier and is released later.
        struct Waiting {
            Waiting(DdLock& monitor, std::thread::id thread) : Threads(monitor._waiting), Thread(thread) {
                Threads.push_back(thread);
            }
            ~Waiting() { std::erase(Threads, Thread); }
            std::vector<std::thread::id>& Threads;
            std::thread::id Thread;
        } waiting(monitor, thread);
        // One search before sleeping is enough: a circle closes only when its last thread begins
        // to wait, and that thread searches under the same mutex.
        ThrowIfDeadlockDetected(monitor);
        if (milliseconds < 0) monitor._freed.wait(table, isFree);
        else if (!monitor._freed.wait_for(table, std::chrono::milliseconds(milliseconds), isFree)) return false;
    }
    // The list grows first: should that throw, the lock still has no owner.
    All().Owned.push_back(&monitor);
    monitor._owner = thread;
    monitor._whereLocked = where;
    return true;
}

void DdMonitor::Exit(DdLock& monitor) {
    if (!Settings::IsMultithreadMode) return;
    const std::lock_guard table(All().Lock);
    if (monitor._owner == std::thread::id()) throw LockException("DdMonitor: Can't get monitor state.");
    if (monitor._owner != std::this_thread::get_id())
        throw LockException("DdMonitor: Object has not been locked by this thread.");
    // An inner exit only counts down; the lock stays owned until the outermost one.
    if (monitor._reentrance > 0) {
        --monitor._reentrance;
        return;
    }
    monitor._owner = {};
    std::erase(All().Owned, &monitor);
    // One waiter is enough, since only one can become the owner. It takes itself off the waiting
    // list, and can go on only after the mutex is released here.
    monitor._freed.notify_one();
}

std::thread::id DdMonitor::GetOwningThread(const DdLock& monitor) {
    const std::lock_guard table(All().Lock);
    return monitor._owner;
}

std::vector<std::thread::id> DdMonitor::GetWaitingThreads(const DdLock& monitor) {
    const std::lock_guard table(All().Lock);
    return monitor._waiting;
}

bool DdMonitor::IsLockedByCurrentThread(const DdLock& monitor) {
    // With a single thread nothing is recorded, so the answer is yes without a look at the lock.
    return !Settings::IsMultithreadMode || GetOwningThread(monitor) == std::this_thread::get_id();
}

/// A thread waits for one lock at most, and a lock has one owner, so the threads in each other's way form a chain: from
/// the target to its owner, to the lock that this one waits for, and so on. It is a deadlock when the chain leads back
/// here.
void DdMonitor::ThrowIfDeadlockDetected(const DdLock& target) {
    const std::thread::id self = std::this_thread::get_id();
    std::vector<Waiter> chain;
    // Say thread 1 holds A and wants B, while thread 2 holds B and waits for A. The walk starts at
    // 2, finds A, and A's owner is 1, this thread: a deadlock with the chain 2 to A, 1 to B.
    for (std::thread::id thread = target._owner; thread != self;) {
        // Only owned locks are searched. A lock just freed no longer holds up its waiters, so the
        // chain ends there without a deadlock.
        const auto awaited = std::ranges::find_if(All().Owned, [&](const DdLock* monitor) {
            return std::ranges::find(monitor->_waiting, thread) != monitor->_waiting.end();
        });
        if (awaited == All().Owned.end()) return;
        chain.push_back({thread, *awaited});
        thread = (*awaited)->_owner;
    }
    chain.push_back({self, &target});
    throw LockException(CreateDeadlockDescription(chain));
}

// Runs with the table's mutex held by `TryEnter`, so it reads the owners directly;
// `GetOwningThread` would lock the same mutex a second time, which `std::mutex` does not allow.
std::string DdMonitor::CreateDeadlockDescription(const std::vector<Waiter>& cycle) {
    std::string text;
    for (const auto& [thread, awaited] : cycle) {
        text += fmt::format("\nThread {} try to lock {}, that already locked by another thread at:{}",
                            fmt::streamed(thread), TextOf(*awaited), WhereLocked(*awaited));
        text += fmt::format("Thread {} holding object ", fmt::streamed(thread));
        std::string_view separator;
        for (const DdLock* held : All().Owned) {
            if (held->_owner != thread) continue;
            text += fmt::format("{}{}, locked at:{}", separator, TextOf(*held), WhereLocked(*held));
            separator = ", ";
        }
        text += "\n";
    }
    return text;
}

std::string DdMonitor::TextOf(const DdLock& monitor) { return StringUtils::ObjectToString(monitor._name, &monitor); }

std::string DdMonitor::WhereLocked(const DdLock& monitor) {
    const auto& where = monitor._whereLocked;
    return StringUtils::WrapStackTrace(
        fmt::format("{}:{}: {}", where.file_name(), where.line(), where.function_name()));
}

void DdMonitorCookie::Dispose() {
    // The cookie is emptied before `Exit` is called, so a second call, or the destructor after an
    // explicit one, does nothing, even if `Exit` has thrown.
    if (DdLock* monitor = std::exchange(_monitor, nullptr)) DdMonitor::Exit(*monitor);
}

DdMonitorCookie::~DdMonitorCookie() {
    try {
        Dispose();
    } catch (const LockException&) {   // a destructor cannot raise; the lock stays taken, so this must be seen
        MakeUnhandled(std::current_exception(), "leaving a lock");
    }
}

}   // namespace base
