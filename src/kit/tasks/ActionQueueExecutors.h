#pragma once
#include "kit/tasks/QueueExecutor.h"

namespace base {

/// Belongs to one thread.
using ActionQueueExecutor = QueueExecutor<DataQueueFlow<ExecutorItem>>;
/// Any thread may post; the work runs on the one that called `RunAsync`, which needs a context.
using ConcurrentActionQueueExecutor = QueueExecutor<ConcurrentDataQueueFlow<ExecutorItem>>;

/// Any thread may post; the work runs on a thread of the pool.
class ThreadPoolActionQueueExecutor final : public ConcurrentActionQueueExecutor, public IActionBackgroundExecutor {
public:
    Task<> RunAsync() override;
    /// Not on a thread of the pool: the work may have to run there.
    void Dispose() override;
};

// What runs tasks one after the other runs plain work as well, so these are the same.
using AsyncActionQueueExecutor = ActionQueueExecutor;
using ConcurrentAsyncActionQueueExecutor = ConcurrentActionQueueExecutor;
using ThreadPoolAsyncActionQueueExecutor = ThreadPoolActionQueueExecutor;

/// Runs everything at once, inside `Post`; a failure is the caller's. For programs with one thread.
class MockActionExecutor final : public IActionBackgroundExecutor {
public:
    void Post(std::function<void()> action) override;
    Task<> RunAsync() override;
    Task<> DisposeAsync() override;
    void Dispose() override;

private:
    std::optional<CompletionSource<>> _run;
    DisposeHelper _disposing;
};

/// Executors after `Settings::IsMultithreadMode`.
class ActionQueueExecutorFactory {
public:
    static std::unique_ptr<IAsyncActionExecutor> ConstructOverThreadPoolOrOverCurrentContext();
    static std::unique_ptr<IActionBackgroundExecutor> ConstructOverThreadPoolOrMock();
};
using AsyncActionQueueExecutorFactory = ActionQueueExecutorFactory;

}   // namespace base
