/*
 * Gives out locks and semaphore counts as objects that return them when they end, offers an event
 * for both blocked threads and awaiting tasks, runs delayed actions and checks SQL names. The
 * write path of the reader-writer lock takes two mutexes, writers first, then readers. Delayed
 * actions wait in a map ordered by due time, from which a few threads take them.
 */
#include "base/threads/Locks.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <exception>
#include <map>
#include <stdexcept>
#include <system_error>
#include <thread>

#include "base/checks/Guards.h"
#include "base/log/EngineLog.h"
#include "base/threads/Settings.h"
#include "base/threads/ThreadHandle.h"

namespace base {

using std::chrono::milliseconds;

LockWrapper::Cookie LockWrapper::Lock(DdLock* object, std::string errorDesc) {
    try {
        ReferenceTypeGuard::ShouldNotBeNull(object, "obj");
        DdMonitor::Enter(*object);
    } catch (const std::exception&) {
        // The cause stays nested inside. The number tells the place: "Save" becomes "Save (1)."
        // when entering fails and "Save (3)." when leaving does.
        std::throw_with_nested(std::runtime_error(errorDesc + " (1)."));
    }
    return Cookie(*object, std::move(errorDesc));
}

void LockWrapper::Cookie::Dispose() {
    if (!_monitor) return;
    try {
        DdMonitor::Exit(*_monitor);
    } catch (const std::exception&) {
        std::throw_with_nested(std::runtime_error(_errorDesc + " (3)."));
    }
    // Cleared only after Exit succeeded. If that raises, the cookie still counts as holding, and
    // its destructor tries again.
    _monitor = nullptr;
}

LockWrapper::Cookie::~Cookie() {
    try {
        Dispose();
    } catch (...) {   // a destructor cannot raise; the lock stays taken, so this must be seen
        MakeUnhandled(std::current_exception(), "leaving a lock");
    }
}

ReaderWriterLock::ReadCookie ReaderWriterLock::UseReadLock() {
    ReadCookie cookie;
    cookie._read = std::shared_lock(_readers);
    return cookie;
}

ReaderWriterLock::WriteCookie ReaderWriterLock::UseWriteLock() {
    WriteCookie cookie;
    // Writers and upgradeable readers queue here. A writer held up by an upgradeable reader has
    // not yet asked for the other mutex, so plain readers still get in.
    cookie._only = std::unique_lock(_writers);
    cookie._write = std::unique_lock(_readers);
    return cookie;
}

// Takes no share of _readers: Upgrade wants that mutex alone and would wait for ever for a share
// of its own thread.
ReaderWriterLock::UpgradeableReadCookie ReaderWriterLock::UseUpgradeableReadLock() {
    UpgradeableReadCookie cookie;
    cookie._lock = this;
    cookie._only = std::unique_lock(_writers);
    return cookie;
}

void ManualResetEvent::Set() {
    std::vector<HomeSource<>> waiting;
    {
        const std::lock_guard lock(_lock);   // also while notifying: the waiter may destroy the event
        _isSet = true;
        waiting.swap(_waiting);
        _set.notify_all();
    }
    // Outside the lock, because SetResult may resume a waiter of this same thread at once, and
    // that one may call this event again.
    for (const auto& source : waiting) source.SetResult();
}

void ManualResetEvent::Reset() {
    const std::lock_guard lock(_lock);
    _isSet = false;
}

void ManualResetEvent::Wait() {
    std::unique_lock lock(_lock);
    ThreadHandle::Wait(_set, lock, [this] { return _isSet; });
}

Task<> ManualResetEvent::WaitAsync(CancellationToken ct) {
    Task<> isSet = Task<>::Done();
    {
        const std::lock_guard lock(_lock);
        // Test and entry happen under one lock, so a Set cannot slip in between and be missed.
        if (!_isSet) isSet = _waiting.emplace_back().GetTask();
    }
    co_await isSet.WaitAsync(ct);
}

void ManualResetEvent::WaitOrException(int millisecondsTimeout) {
    std::unique_lock lock(_lock);
    if (!ThreadHandle::Wait(
            _set, lock, [this] { return _isSet; }, milliseconds(millisecondsTimeout)))
        throw std::runtime_error(fmt::format("Timeout for ManualResetEvent > {}", millisecondsTimeout));
}

// With 0 it tries without waiting, with the default 30000 it waits up to 30 seconds. When it
// raises, no count was taken and the destructor does not run, so none is given back.
SemaphoreMonitor::SemaphoreMonitor(Semaphore& semaphore, int millisecondsTimeout) : _semaphore(&semaphore) {
    if (millisecondsTimeout < 0) semaphore.acquire();
    else if (!semaphore.try_acquire_for(milliseconds(millisecondsTimeout)))
        throw std::runtime_error(fmt::format("Timeout for Semaphore > {}", millisecondsTimeout));
}

namespace {

/// One thread waits for the next delayed action. While it runs that one, another waits, so none holds up the rest. Many
/// that take long at once have to share a few threads.
class Timer {
    static constexpr std::size_t kMostThreads = 8;

public:
    Timer() { StartThread(); }
    /// What has not begun is dropped.
    void End() {
        decltype(_actions) dropped;
        {
            const std::lock_guard lock(_lock);
            _isEnding = true;
            dropped.swap(_actions);
        }
        _changed.notify_all();
        dropped.clear();   // somebody may wait for what they held
        // The list can be read without the lock: threads are added only under it and while
        // _isEnding is false. An action that has begun is waited for.
        for (std::thread& thread : _threads) thread.join();
    }
    void Add(int delay, std::function<void()> action) {
        {
            const std::lock_guard lock(_lock);
            if (_isEnding) return;
            _actions.emplace(std::chrono::steady_clock::now() + milliseconds(delay), std::move(action));
        }
        // Wakes all, since the new action may come first: threads that sleep until one due in 500
        // ms must notice one due in 200.
        _changed.notify_all();
    }

private:
    void StartThread() {
        _threads.emplace_back([this] { RunAll(); });
        ++_free;
    }

    void RunAll() {
        std::unique_lock lock(_lock);
        while (!_isEnding) {
            if (_actions.empty()) {
                _changed.wait(lock);
            } else if (const auto time = _actions.begin()->first; time > std::chrono::steady_clock::now()) {
                // The time is a copy of the key, because the lock is free during the wait and
                // another thread may take the entry out.
                _changed.wait_until(lock, time);
            } else {
                auto action = std::move(_actions.extract(_actions.begin()).mapped());
                try {
                    // The first thread takes an action, _free falls from 1 to 0, and a second
                    // thread starts, which makes it 1 again. With all eight busy it stays 0, and
                    // due actions wait until one of them is done.
                    if (--_free == 0 && _threads.size() < kMostThreads) StartThread();
                } catch (const std::system_error&) {   // there are no more, so the rest has to wait
                }
                lock.unlock();
                try {
                    action();
                } catch (...) {
                    MakeUnhandled(std::current_exception(), "a delayed action");
                }
                action = nullptr;   // what it held may want this timer when it ends
                lock.lock();
                ++_free;
            }
        }
    }

    std::mutex _lock;
    std::condition_variable _changed;
    std::multimap<std::chrono::steady_clock::time_point, std::function<void()>> _actions;
    bool _isEnding = false;
    std::vector<std::thread> _threads;
    int _free = 0;   // of them, those without an action
};

bool IsPlain(char character) {
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
           (character >= '0' && character <= '9') || character == '_';
}

}   // namespace

void ThreadingUtils::RunDelayedAction(int delay, std::function<void()> action) {
    if (!action) throw std::invalid_argument("action is missing");
    if (delay < 0) throw std::out_of_range(fmt::format("milliseconds is {}; it cannot be negative", delay));
    if (Settings::DelayedActionRunner) return Settings::DelayedActionRunner(delay, std::move(action));
    static auto* timer = new Timer();   // never destroyed: work on the pool may outlast its threads
    // Ends the threads at exit but leaves the timer itself, so a later call still finds a valid
    // object, whose Add then drops the action.
    static struct AtExit {
        ~AtExit() { timer->End(); }
    } atExit;
    timer->Add(delay, std::move(action));
}

// "order_2" passes, "a-b" does not; an empty name passes, as it has no character to refuse.
bool RegExUtils::ValidateSqlName(std::string_view name) { return std::ranges::all_of(name, IsPlain); }

bool RegExUtils::ValidateSqlTableName(std::string_view name) {
    return std::ranges::all_of(name, [](char character) { return IsPlain(character) || character == '.'; });
}

}   // namespace base
