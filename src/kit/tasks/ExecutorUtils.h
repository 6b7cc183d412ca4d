#pragma once
#include "base/threads/RunOn.h"
#include "kit/tasks/IActionExecutor.h"

namespace base {

/// Hand work to an executor and wait for it. `Execute...` brings the outcome here, and a failure does not stop the
/// executor; `...AndWait...` leaves the failure to the executor and ends well. Work that the executor never comes to
/// leaves the task waiting.
class ActionExecutorConsumerUtils {
public:
    template <class F>
    static auto ExecuteAsync(IActionExecutorConsumer& consumer, F function) {
        return RunOn(consumer, std::move(function));
    }
    /// Ends when all that was posted before has run.
    static Task<> WhenCompleted(IActionExecutorConsumer& consumer) {
        return ExecuteAsync(consumer, [] {});
    }
    static Task<> PostAndWaitAsync(IActionExecutorConsumer& consumer, std::function<void()> action);
};

class AsyncActionExecutorConsumerUtils {
public:
    template <class F>
    static auto ExecuteTaskAsync(IAsyncActionExecutorConsumer& consumer, F asyncFunction) {
        using Result = typename std::invoke_result_t<F&>::Result;
        detail::VerifyIsThere(asyncFunction);
        SyncContextGuard::MemberShouldNotBeInvokedWithoutSyncContext("ExecuteTaskAsync");
        const HomeSource<Result> home;
        auto task = home.GetTask();
        consumer.PostTask([function = std::make_shared<F>(std::move(asyncFunction)), home] {
            return detail::BringHome<Result>(Async(std::move(*function)), home);
        });
        return task;
    }
    static Task<> PostTaskAndWaitAsync(IAsyncActionExecutorConsumer& consumer, std::function<Task<>()> asyncAction);
};

}   // namespace base
