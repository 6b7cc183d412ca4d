#include "kit/tasks/ActionQueueExecutors.h"

#include "base/threads/Settings.h"
#include "base/threads/ThreadPoolUtils.h"

namespace base {

Task<> ThreadPoolActionQueueExecutor::RunAsync() {
    SyncContextGuard::MemberShouldNotBeInvokedWithoutSyncContext("RunAsync");   // or nobody hears of the end
    return Run([](auto loop) { ThreadPoolUtils::Post(std::move(loop)); });
}

void ThreadPoolActionQueueExecutor::Dispose() {
    MemberGuard::Verify(!ThreadPoolUtils::IsPoolThread(), "Dispose", "not be invoked on a thread of the pool");
    _core->Disposing.Set("Dispose");
    _core->Items.Produce({});
    _core->Loops.WaitForCompletion();
}

void MockActionExecutor::Post(std::function<void()> action) {
    _disposing.OnMemberWasInvokedDebug("Post");
    ReferenceTypeGuard::ShouldNotBeNull(action, "action");
    action();
}

Task<> MockActionExecutor::RunAsync() {
    _disposing.OnMemberWasInvokedDebug("RunAsync");
    MemberGuard::Verify(!_run, {}, "not be invoked when MockActionExecutor is already running");
    return _run.emplace().GetTask();
}

Task<> MockActionExecutor::DisposeAsync() {
    Dispose();
    return Task<>::Done();
}

void MockActionExecutor::Dispose() {
    _disposing.Set("Dispose");
    if (_run) _run->TrySetResult();
}

std::unique_ptr<IAsyncActionExecutor> ActionQueueExecutorFactory::ConstructOverThreadPoolOrOverCurrentContext() {
    if (Settings::IsMultithreadMode) return std::make_unique<ThreadPoolActionQueueExecutor>();
    return std::make_unique<ActionQueueExecutor>();
}

std::unique_ptr<IActionBackgroundExecutor> ActionQueueExecutorFactory::ConstructOverThreadPoolOrMock() {
    if (Settings::IsMultithreadMode) return std::make_unique<ThreadPoolActionQueueExecutor>();
    return std::make_unique<MockActionExecutor>();
}

}   // namespace base
