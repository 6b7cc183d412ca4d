#pragma once
#include "base/threads/SyncContextUtils.h"

namespace base {

/// Several threads for plain and asynchronous work, started when they are first needed. Whatever was posted runs before
/// the program ends.
class ThreadPoolUtils {
public:
    /// Leads to whichever thread is free. Tasks that began on a thread of the pool go on there.
    static const std::shared_ptr<ISyncContext>& SyncContext();

    static bool IsPoolThread() noexcept;

    static void Post(ISyncContext::Work work) { SyncContext()->Post(std::move(work)); }
    static void Send(ISyncContext::Work work) { SyncContext()->Send(std::move(work)); }
    /// Both bring the outcome home, see `RunOn`.
    template <class F>
    static auto DoAsync(F function) {
        return SyncContextUtils::ExecuteAsync(*SyncContext(), std::move(function));
    }
    template <class F>
    static auto DoTaskAsync(F asyncFunction) {
        return SyncContextUtils::ExecuteTaskAsync(*SyncContext(), std::move(asyncFunction));
    }
};

}   // namespace base
