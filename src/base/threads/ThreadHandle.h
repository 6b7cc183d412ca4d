#pragma once
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <stop_token>
#include <string>

namespace base {

/// Somebody else has ended the wait of this thread.
class ThreadInterruptedException : public std::runtime_error {
public:
    ThreadInterruptedException() : std::runtime_error("The thread was interrupted while it waited") {}
};

/// A thread as others see it. Nobody can stop it by force, but it can be woken where it waits, if that is by `Wait`, as
/// in `ManualResetEvent`.
class ThreadHandle {
public:
    static const std::shared_ptr<ThreadHandle>& Current();

    const int Id;   // small, in the order in which the threads were first asked for
    const std::string Name;
    const char* State() const noexcept { return _isWaiting ? "WaitSleepJoin" : "Running"; }
    /// This thread waits while the mark lives.
    class WaitingMark {
    public:
        WaitingMark() { Current()->_isWaiting = true; }
        ~WaitingMark() { Current()->_isWaiting = false; }
        WaitingMark(const WaitingMark&) = delete;
    };

    /// Raises a `ThreadInterruptedException` in the wait of that thread, now or when it next waits.
    void Interrupt();

    /// This thread waits until `isReady`, which is asked under the lock, or no longer than that. Returns its last
    /// answer.
    static bool Wait(std::condition_variable_any& changed, std::unique_lock<std::mutex>& lock,
                     const std::function<bool()>& isReady, std::optional<std::chrono::milliseconds> timeout = {});

private:
    ThreadHandle();

    std::atomic<bool> _isWaiting = false;
    std::mutex _lock;
    std::stop_source _interruption;   // a new one after each
};

}   // namespace base
