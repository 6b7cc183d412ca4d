/*
 * Runs a second thread that sleeps until a deadline and reports the watched thread when that
 * deadline passes. The watched thread moves the deadline with Response; the checker loops in Watch
 * and hands an overdue one to OnTimeout, which calls the handlers, logs a warning or reports a
 * hang. Both sides share the deadline, the last state and the pause under _lock, and _changed
 * wakes the sleeper. Init comes first, on the thread to be watched; DeInit stops the loop and
 * waits for it.
 */
#include "kit/threads/ThreadResponseController.h"

#include <fmt/format.h>

#include <stdexcept>
#include <utility>

#include "base/checks/Guards.h"
#include "base/log/EngineLog.h"
#include "base/log/Logger.h"
#include "base/threads/Settings.h"
#include "base/threads/SyncContextUtils.h"

namespace base {

using std::chrono::milliseconds;
using std::chrono::steady_clock;

namespace {

constexpr milliseconds kTimeToEnd(1500);
thread_local const ThreadResponseController* checkedHere = nullptr;   // by this thread, if it is a checker

}   // namespace

void ThreadResponseController::Init() {
    if (!Settings::IsMultithreadMode) return;
    Response("ThreadResponseController.Init");
    _checker = {};   // one that a failed end has left behind goes first
    Pause(false);
    // Raised before the thread starts, so that a DeInit right afterwards does not take a checker
    // that has yet to run for one that has finished.
    _isChecking = true;
    // The handle is captured here, on the calling thread; taken inside the lambda it would name
    // the checker itself.
    _checker = std::jthread([this, thread = ThreadHandle::Current()](const auto& end) { Check(end, thread); });
}

void ThreadResponseController::Response(std::string_view state) {
    const std::lock_guard lock(_lock);
    const auto next = steady_clock::now() + milliseconds(MaxResponseInterval);
    // A later deadline needs no wake-up, as the checker wakes at the old one and sleeps again. If
    // 30000 ms is lowered to 1000 after 5 s, the deadline moves from 30 s to 6 s, and the sleeper
    // must be woken.
    if (next < std::exchange(_nextTimeToResponse, next)) _changed.notify_all();   // the interval is a shorter one now
    _lastState = state;
}

void ThreadResponseController::SetState(std::string_view state) {
    const std::lock_guard lock(_lock);
    _lastState = state;
}

void ThreadResponseController::Pause(bool isPaused) {
    const std::lock_guard lock(_lock);
    _isPaused = isPaused;
    _changed.notify_all();
}

bool ThreadResponseController::IsPaused() const {
    const std::lock_guard lock(_lock);
    return _isPaused;
}

void ThreadResponseController::DeInit() {
    // It would wait for its own end.
    MemberGuard::Verify(checkedHere != this, "DeInit", "not be invoked by a handler of EventResponseTimeout");
    _checker.request_stop();
    std::unique_lock lock(_lock);
    // Without a running checker this passes at once. On failure _checker stays joinable, so
    // IsInited remains true and the next Init joins it.
    if (!_changed.wait_for(lock, kTimeToEnd, [this] { return !_isChecking; }))
        throw std::runtime_error(fmt::format(
            "ThreadReponseController.DeInit, but checker thread doesn't finish in {} ms.", kTimeToEnd.count()));
    lock.unlock();
    _checker = {};
}

void ThreadResponseController::Check(const std::stop_token& end, const std::shared_ptr<ThreadHandle>& thread) {
    checkedHere = this;
    Watch(end, thread);
    const std::lock_guard lock(_lock);
    _isChecking = false;
    _changed.notify_all();
}

void ThreadResponseController::Watch(const std::stop_token& end, const std::shared_ptr<ThreadHandle>& thread) {
    std::unique_lock lock(_lock);
    while (!end.stop_requested()) {
        if (_isPaused) {
            _changed.wait(lock, end, [this] { return !_isPaused; });
        } else if (const auto next = _nextTimeToResponse; steady_clock::now() < next) {
            // Only a stop, a pause or an earlier deadline cuts the sleep short; a later one is
            // read on the next turn of the loop.
            _changed.wait_until(lock, end, next, [&] { return _isPaused || _nextTimeToResponse < next; });
        } else {
            const std::string text = fmt::format(
                "Response time for thread name[{}], manage id[{}], state[{}], user last state[{}] > {} "
                "milliseconds!",
                thread->Name, thread->Id, thread->State(), _lastState, MaxResponseInterval.load());
            // The text needed _lastState and so the lock. Handlers run without it, because they
            // may call Response or Pause, which take the same non-recursive mutex.
            lock.unlock();
            if (!OnTimeout(end, thread, text)) return;
            // Without a new deadline the loop would report again at once. This also replaces the
            // last state in the next report, unless the thread sets another.
            Response("ThreadReponseController.OnTimeoutResponse");
            lock.lock();
        }
    }
}

bool ThreadResponseController::OnTimeout(const std::stop_token& end, const std::shared_ptr<ThreadHandle>& thread,
                                         const std::string& text) {
    if (EventResponseTimeout.HasHandlers()) {
        try {
            EventResponseTimeout.Invoke(thread, text);
        } catch (...) {
            // An exception that left the thread function would terminate the program on the spot.
            MakeUnhandled(std::current_exception(), "the report of a thread that does not respond");
        }
    } else if (!RaiseException) {
        Logger::LogWarning(text);
    } else {
        // The callback waits for the given time: true when it has passed in full, false as soon as
        // a stop is requested.
        SyncContextUtils::ReportHang(thread, text, [&](milliseconds time) {
            std::unique_lock lock(_lock);
            return !_changed.wait_for(lock, end, time, [&] { return end.stop_requested(); });
        });
        return false;
    }
    return true;
}

}   // namespace base
