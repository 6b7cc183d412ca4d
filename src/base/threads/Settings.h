#pragma once
#include <atomic>
#include <functional>
#include <stdexcept>
#include <utility>

namespace base {

/// The switches of threading for the whole process. They are set once at the start, before any lock is taken; without
/// that, locks and system mutexes work.
class Settings {
public:
    /// Runs the action once, after the delay.
    using DelayedActionDelegate = std::function<void(int delayMilliseconds, std::function<void()> action)>;

    static inline std::atomic<bool> IsMultithreadMode = true;
    static inline std::atomic<bool> IsMutexesEnabled = true;
    static inline DelayedActionDelegate DelayedActionRunner;   // none: whoever needs one has its own

    static void SetMultithreadMode(bool enableMutexes = true, DelayedActionDelegate delayedActionRunner = {}) {
        IsMultithreadMode = true;
        IsMutexesEnabled = enableMutexes;
        DelayedActionRunner = std::move(delayedActionRunner);
    }
    /// No lock is taken any more. There is no timer thread then, so the host must say how to wait.
    static void SetSinglethreadMode(DelayedActionDelegate delayedActionRunner) {
        if (!delayedActionRunner) throw std::invalid_argument("SetSinglethreadMode needs a delayedActionRunner");
        IsMultithreadMode = false;
        IsMutexesEnabled = false;
        DelayedActionRunner = std::move(delayedActionRunner);
    }

    /// Whether the program runs in a browser. A host may claim it, to try what follows from that.
    static bool IsEngineWebGL() noexcept { return _engineWebGL || ForceWebGL; }
    static inline std::atomic<bool> ForceWebGL = false;
    /// Looks where the program runs. There is no build for browsers, so it is never one.
    static void SetEnginePlatform() noexcept { _engineWebGL = false; }

private:
    static inline std::atomic<bool> _engineWebGL = false;
};

}   // namespace base
