#pragma once
#include <condition_variable>
#include <functional>
#include <mutex>
#include <semaphore>
#include <shared_mutex>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/threads/DdMonitor.h"
#include "base/threads/HomeSource.h"

namespace base {

/// Holds a lock of `DdMonitor`. What goes wrong is raised with the caller's own words in front.
class LockWrapper {
public:
    class [[nodiscard]] Cookie {
    public:
        Cookie(Cookie&& other) noexcept
            : _monitor(std::exchange(other._monitor, nullptr)), _errorDesc(std::move(other._errorDesc)) {}
        Cookie& operator=(Cookie&&) = delete;
        ~Cookie();
        /// Releases the lock, once.
        void Dispose();

    private:
        friend class LockWrapper;
        Cookie(DdLock& monitor, std::string errorDesc) : _monitor(&monitor), _errorDesc(std::move(errorDesc)) {}
        DdLock* _monitor;
        std::string _errorDesc;
    };
    static Cookie Lock(DdLock* object, std::string errorDesc);
};

/// Many readers or one writer. An upgradeable reader keeps writers out and may become one itself.
class ReaderWriterLock {
public:
    class [[nodiscard]] ReadCookie {
    public:
        void Dispose() {
            if (_read) _read.unlock();
        }

    private:
        friend class ReaderWriterLock;
        std::shared_lock<std::shared_mutex> _read;
    };
    class [[nodiscard]] WriteCookie {
    public:
        void Dispose() {
            if (_write) _write.unlock();
            if (_only) _only.unlock();
        }

    private:
        friend class ReaderWriterLock;
        std::unique_lock<std::mutex> _only;
        std::unique_lock<std::shared_mutex> _write;   // the first to go
    };
    class [[nodiscard]] UpgradeableReadCookie {
    public:
        /// Waits for the other readers. Nobody has written since this cookie was taken.
        std::unique_lock<std::shared_mutex> Upgrade() { return std::unique_lock(_lock->_readers); }
        void Dispose() {
            if (_only) _only.unlock();
        }

    private:
        friend class ReaderWriterLock;
        ReaderWriterLock* _lock = nullptr;
        std::unique_lock<std::mutex> _only;
    };

    ReadCookie UseReadLock();
    WriteCookie UseWriteLock();
    UpgradeableReadCookie UseUpgradeableReadLock();

private:
    std::mutex _writers;   // who may write, now or later
    std::shared_mutex _readers;
};

/// Stays set until it is reset, and lets everybody through meanwhile.
class ManualResetEvent {
public:
    explicit ManualResetEvent(bool isSet = false) : _isSet(isSet) {}
    void Set();
    void Reset();
    /// This and `WaitOrException` end early when the thread is interrupted, see `ThreadHandle`.
    void Wait();
    /// Lets this thread go on meanwhile. The token ends the waiting alone.
    Task<> WaitAsync(CancellationToken ct);
    /// Raises when it takes longer.
    void WaitOrException(int millisecondsTimeout);

private:
    std::mutex _lock;
    std::condition_variable_any _set;
    std::vector<HomeSource<>> _waiting;
    bool _isSet;
};

using Semaphore = std::counting_semaphore<>;

/// Holds one count of a semaphore.
class [[nodiscard]] SemaphoreMonitor {
public:
    /// Raises when it takes longer; below 0 it waits without limit.
    explicit SemaphoreMonitor(Semaphore& semaphore, int millisecondsTimeout = 30000);
    static SemaphoreMonitor GetNow(Semaphore& semaphore) { return SemaphoreMonitor(semaphore, 0); }
    SemaphoreMonitor(SemaphoreMonitor&& other) noexcept : _semaphore(std::exchange(other._semaphore, nullptr)) {}
    SemaphoreMonitor& operator=(SemaphoreMonitor&&) = delete;
    ~SemaphoreMonitor() { Dispose(); }
    void Dispose() {
        if (auto* held = std::exchange(_semaphore, nullptr)) held->release();
    }

private:
    Semaphore* _semaphore;
};

class ThreadingUtils {
public:
    /// Runs the action once, later: by `Settings::DelayedActionRunner` if there is one, else on a timer's thread. What
    /// the program's end comes before is not run.
    static void RunDelayedAction(int milliseconds, std::function<void()> action);
};

/// Names that may stand in an SQL text as they are.
class RegExUtils {
public:
    /// ASCII letters, digits and underscores.
    static bool ValidateSqlName(std::string_view name);
    /// Dots too.
    static bool ValidateSqlTableName(std::string_view name);
};

}   // namespace base
