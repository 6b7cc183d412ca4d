#pragma once
#include <memory>

#include "base/checks/Guards.h"
#include "base/tasks/MutableTask.h"
#include "kit/tasks/IActionExecutor.h"
#include "kit/tasks/TaskTracker.h"

namespace base {

/// Gathers tasks that nobody awaits one by one: first `RunAsync`, then any number of `Aggregate`, at last
/// `DisposeAsync`. The run fails at once with the first of them that fails; else it ends well with the disposal.
class TaskAggregator final : public IAsyncRunnable {
public:
    Task<> RunAsync() override;

    template <class T>
    void Aggregate(Task<T> task) {
        OnMemberWasInvokedDebug("Aggregate");
        MemberGuard::Verify(bool(task), "task", "not be null");
        Forget(Watch(_core, std::move(task)), "an aggregated task");
    }

    /// Ends when no task is left, and always well.
    Task<> WhenAll();
    /// Ends with the run's failure, or well when no task is left.
    Task<> WhenAllSucceeded();
    /// Ends when no task is left.
    Task<> DisposeAsync() override;

private:
    struct Core {
        CompletionSource<> Run;
        TaskTracker Tasks;
        DisposeHelper Disposing;
        RunHelper Running;
    };
    template <class T>
    static Task<> Watch(std::shared_ptr<Core> core, Task<T> task) {
        const auto track = core->Tasks.Track();
        try {
            co_await task;
        } catch (...) {
            core->Run.TrySetException(std::current_exception());
        }
    }
    void OnMemberWasInvokedDebug(std::string_view memberName) const;

    const std::shared_ptr<Core> _core = std::make_shared<Core>();   // the tasks may outlive the aggregator
};

}   // namespace base
