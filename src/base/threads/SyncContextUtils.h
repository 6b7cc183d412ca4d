#pragma once
#include <chrono>
#include <functional>
#include <memory>
#include <string>

#include "base/tasks/Cancellation.h"
#include "base/threads/RunOn.h"

namespace base {

class ThreadHandle;

class SyncContextUtils {
public:
    /// Both run the work on the context and bring the outcome home, see `RunOn`.
    template <class F>
    static auto ExecuteAsync(ISyncContext& context, F function) {
        return RunOn(context, std::move(function));
    }
    template <class F>
    static auto ExecuteTaskAsync(ISyncContext& context, F asyncFunction) {
        return RunOn(context, std::move(asyncFunction));
    }

    /// Watches from other threads whether a context still runs what is posted to it: an empty call once in that time.
    /// The first time that it does not, the thread of a `SingleThreadSyncContext` is interrupted; then the hang becomes
    /// a failure that nobody handles. The watch ends with that, with the context, or by the token.
    static void BeginDetectHang(const std::shared_ptr<ISyncContext>& context, std::chrono::milliseconds maxResponseTime,
                                const CancellationToken& cancellationToken = {});

    /// The end of a thread that hangs, if it is known which. `pause` waits so long and says whether to go on.
    static void ReportHang(const std::shared_ptr<ThreadHandle>& thread, const std::string& text,
                           const std::function<bool(std::chrono::milliseconds)>& pause);
};

}   // namespace base
