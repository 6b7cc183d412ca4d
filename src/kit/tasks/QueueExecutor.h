#pragma once
#include <memory>
#include <utility>

#include "base/tasks/DataFlow.h"
#include "kit/tasks/IActionExecutor.h"
#include "kit/tasks/TaskTracker.h"

namespace base {

/// A piece of work: plain work returns no task.
using ExecutorItem = std::function<Task<>()>;

/// Runs what is posted, one piece after the other, where its owner has called `RunAsync`. What was posted before that
/// runs inside the call. The run ends with the first failure, and well with a cancellation or by `DisposeAsync`, once
/// all that was posted has run. Work must not wait for the disposal of its own executor.
///
/// After a failure the rest stays queued, for another `RunAsync`. Without a run, disposal drops what is queued.
template <class Flow>
class QueueExecutor : public IAsyncActionExecutor {
public:
    QueueExecutor() = default;
    QueueExecutor(const QueueExecutor&) = delete;
    ~QueueExecutor() override {
        if (_core->Disposing.TrySet()) _core->Items.Produce({});
    }

    // These three refuse, in the call, once the disposal has begun.
    void Post(std::function<void()> action) override {
        const auto core = _core;   // the work may run at once, and destroy this executor
        const auto post = core->Posts.Track();
        core->Disposing.OnMemberWasInvokedDebug("Post");
        ReferenceTypeGuard::ShouldNotBeNull(action, "action");
        core->Items.Produce([action = std::move(action)] {
            action();
            return Task<>();
        });
    }
    void PostTask(std::function<Task<>()> asyncAction) override {
        const auto core = _core;
        const auto post = core->Posts.Track();
        core->Disposing.OnMemberWasInvokedDebug("PostTask");
        ReferenceTypeGuard::ShouldNotBeNull(asyncAction, "asyncAction");
        core->Items.Produce(std::move(asyncAction));
    }
    Task<> RunAsync() override {
        return Run([](const auto& loop) { loop(); });
    }

    Task<> DisposeAsync() override { return DisposeNow(_core); }

protected:
    struct Core {
        Flow Items;
        TaskTracker Loops, Posts;
        DisposeHelper Disposing;
    };

    /// `start` calls the loop on the thread that is to run it.
    template <class Start>
    Task<> Run(Start start) {
        TaskTrackScope track = _core->Loops.Track();   // first: what runs in the loop may dispose the executor
        _core->Disposing.OnMemberWasInvokedDebug("RunAsync");
        const HomeSource<> end;
        Task<> run = end.GetTask();
        start([core = _core, track = std::make_shared<TaskTrackScope>(std::move(track)), end] {
            Forget(RunAll(core, std::move(*track), end), "an executor");
        });
        return run;
    }

    // The loops keep it, and may outlive the executor.
    const std::shared_ptr<Core> _core = std::make_shared<Core>();

private:
    static Task<> RunAll(std::shared_ptr<Core> core, TaskTrackScope, HomeSource<> end) {
        std::exception_ptr failure;
        try {
            for (;;) {
                const bool isEnding = core->Disposing.IsSet(), isLast = isEnding && !core->Posts.IsTracking();
                auto item = core->Items.TryConsume();
                if (!item && isLast) break;
                if (!item && isEnding) co_await core->Posts.WhenCompleted();   // another thread was not refused in time
                else if (!item) item = co_await core->Items.ConsumeAsync();
                if (!item || !*item) continue;   // an empty one says that the disposal has begun
                if (const Task<> task = (*item)()) co_await task;
            }
        } catch (const OperationCancelled&) {
        } catch (...) {
            failure = std::current_exception();
        }
        if (core->Disposing.IsSet()) core->Items.Produce({});   // another loop may still wait
        if (failure) end.SetException(failure);
        else end.SetResult();
    }

    static Task<> DisposeNow(std::shared_ptr<Core> core) {
        core->Disposing.Set("DisposeAsync");
        core->Items.Produce({});
        co_await core->Loops.WhenCompleted();
    }
};

}   // namespace base
