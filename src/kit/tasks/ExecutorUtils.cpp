#include "kit/tasks/ExecutorUtils.h"

#include "base/checks/Guards.h"

namespace base {
namespace {

Task<> RunAndTell(std::function<Task<>()> asyncAction, HomeSource<> end) {
    try {
        co_await asyncAction();
    } catch (...) {
        end.SetResult();
        throw;
    }
    end.SetResult();
}

}   // namespace

Task<> ActionExecutorConsumerUtils::PostAndWaitAsync(IActionExecutorConsumer& consumer, std::function<void()> action) {
    ReferenceTypeGuard::ShouldNotBeNull(action, "action");
    SyncContextGuard::MemberShouldNotBeInvokedWithoutSyncContext("PostAndWaitAsync");
    const HomeSource<> end;
    auto task = end.GetTask();
    consumer.Post([action = std::move(action), end] {
        try {
            action();
        } catch (...) {
            end.SetResult();
            throw;
        }
        end.SetResult();
    });
    return task;
}

Task<> AsyncActionExecutorConsumerUtils::PostTaskAndWaitAsync(IAsyncActionExecutorConsumer& consumer,
                                                              std::function<Task<>()> asyncAction) {
    ReferenceTypeGuard::ShouldNotBeNull(asyncAction, "asyncAction");
    SyncContextGuard::MemberShouldNotBeInvokedWithoutSyncContext("PostTaskAndWaitAsync");
    const HomeSource<> end;
    auto task = end.GetTask();
    consumer.PostTask([asyncAction = std::move(asyncAction), end] { return RunAndTell(asyncAction, end); });
    return task;
}

}   // namespace base
