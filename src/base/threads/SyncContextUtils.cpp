/*
 * Finds out whether a context still runs its work, and reports it when it does not. Each round of
 * HangDetection posts an empty call and looks for its answer after the allowed time: an answer
 * starts the next round, silence leads through the pool to ReportHang. The object lives on through
 * the callbacks that hold it, so the watch ends when no new one is handed out.
 */
#include "base/threads/SyncContextUtils.h"

#include <fmt/chrono.h>

#include <atomic>
#include <stdexcept>
#include <thread>

#include "base/checks/Guards.h"
#include "base/log/EngineLog.h"
#include "base/log/Logger.h"
#include "base/threads/Locks.h"
#include "base/threads/SingleThreadSyncContext.h"
#include "base/threads/ThreadPoolUtils.h"

namespace base {
namespace {

using namespace std::chrono;

class HangDetection : public std::enable_shared_from_this<HangDetection> {
public:
    HangDetection(const std::shared_ptr<ISyncContext>& context, milliseconds maxResponseTime)
        : _context(context), _maxResponseTime(maxResponseTime) {}

    void Cancel() { _isCancelled = true; }

    void Probe() {
        const auto context = _context.lock();
        if (!context) return;
        // Cleared before the post, since a context may run the call at once and the answer would
        // then be lost.
        _hasAnswered = false;
        _begin = steady_clock::now();
        context->Post([self = shared_from_this()] { self->_hasAnswered = true; });
        ThreadingUtils::RunDelayedAction(static_cast<int>(_maxResponseTime.count()),
                                         [self = shared_from_this()] { self->Look(); });
    }

private:
    void Look() {
        if (_isCancelled) return;
        // Where this comes so late, the whole program stood still: in a debugger, for example.
        const bool wasStopped = steady_clock::now() - _begin > 2 * _maxResponseTime;
        // With a limit of 5000 ms, a look after 5002 ms without an answer reports a hang; one
        // after 10001 ms just starts a new round.
        if (_hasAnswered || wasStopped) return Probe();
        // Report sleeps between its steps, so it runs on the pool and does not hold up the caller.
        // No new round follows it.
        if (const auto context = _context.lock())
            ThreadPoolUtils::Post([self = shared_from_this(), context] { self->Report(*context); });
    }

    void Report(const ISyncContext& context) const {
        const auto* single = dynamic_cast<const SingleThreadSyncContext*>(&context);
        const auto seconds = floor<std::chrono::seconds>(_maxResponseTime);
        std::string text = fmt::format("Synchronization context {} did not respond within {:%T}",
                                       single ? single->ToString() : ShownValue::Of(context).Type, seconds);
        // The format above has whole seconds only, so the rest is added in seven digits: 1500 ms
        // gives 00:00:01.5000000, and 1050 ms gives 00:00:01.0500000.
        if (const auto rest = _maxResponseTime - seconds; rest.count()) text += fmt::format(".{:03}0000", rest.count());
        SyncContextUtils::ReportHang(single ? single->Thread() : nullptr, text, [this](milliseconds time) {
            std::this_thread::sleep_for(time);
            return !_isCancelled;
        });
    }

    // Weak, so that the watch does not keep the context alive; once it is gone, the next round
    // does not start.
    const std::weak_ptr<ISyncContext> _context;
    const milliseconds _maxResponseTime;
    steady_clock::time_point _begin;
    std::atomic<bool> _hasAnswered = false, _isCancelled = false;
};

}   // namespace

void SyncContextUtils::BeginDetectHang(const std::shared_ptr<ISyncContext>& context, milliseconds maxResponseTime,
                                       const CancellationToken& cancellationToken) {
    ReferenceTypeGuard::ShouldNotBeNull(context, "context");
    const auto detection = std::make_shared<HangDetection>(context, maxResponseTime);
    cancellationToken.Register([detection] { detection->Cancel(); });
    detection->Probe();
}

void SyncContextUtils::ReportHang(const std::shared_ptr<ThreadHandle>& thread, const std::string& text,
                                  const std::function<bool(milliseconds)>& pause) {
    if (thread) {
        Logger::LogError(text);
        // A false from pause, here or below, is the one way to return without raising the failure
        // at the end.
        if (!pause(10ms)) return;
        // Reaches a thread only in ThreadHandle::Wait; one that is busy computing runs on.
        thread->Interrupt();
        if (!pause(1000ms)) return;   // it may end by itself now
    }
    MakeUnhandled(std::make_exception_ptr(std::runtime_error(text)), "a thread that hangs");
}

}   // namespace base
