#pragma once
#include <atomic>
#include <chrono>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "base/log/ActionNative.h"
#include "base/threads/ThreadHandle.h"

namespace base {

/// Watches a thread that says, at least once in each interval, that it is still at work. In single-thread mode nothing
/// of this does anything.
class ThreadResponseController {
public:
    static constexpr int DefaultResponseInterval = 30'000;   // milliseconds

    explicit ThreadResponseController(int maxResponseInterval = DefaultResponseInterval)
        : MaxResponseInterval(maxResponseInterval) {}

    /// On the thread that is to be watched.
    void Init();
    /// Starts a new interval. `state` tells what the thread is doing, for the report.
    void Response(std::string_view state = {});
    void SetState(std::string_view state = {});
    /// An interval that ends meanwhile is reported afterwards, unless the thread has responded.
    void Pause(bool isPaused);
    /// Fails when a handler is at work for too long; the watch then ends after it. Refused to the handler itself.
    void DeInit();

    bool IsInited() const noexcept { return _checker.joinable(); }
    bool IsPaused() const;

    /// Called on another thread when an interval has passed without a response, then once for each that follows.
    /// Without a handler the thread is interrupted and the program ends with a failure, or, without `RaiseException`, a
    /// warning is logged.
    ActionNative<const std::shared_ptr<ThreadHandle>&, const std::string&> EventResponseTimeout;
    std::atomic<bool> RaiseException = true;
    std::atomic<int> MaxResponseInterval;

private:
    void Check(const std::stop_token& end, const std::shared_ptr<ThreadHandle>& thread);
    void Watch(const std::stop_token& end, const std::shared_ptr<ThreadHandle>& thread);
    /// False: the watch is over.
    bool OnTimeout(const std::stop_token& end, const std::shared_ptr<ThreadHandle>& thread, const std::string& text);

    mutable std::mutex _lock;
    std::condition_variable_any _changed;
    std::chrono::steady_clock::time_point _nextTimeToResponse;
    std::string _lastState;
    bool _isPaused = false;
    bool _isChecking = false;
    std::jthread _checker;   // waited for at the end
};

}   // namespace base
