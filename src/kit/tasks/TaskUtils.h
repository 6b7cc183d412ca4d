#pragma once
#include <any>
#include <concepts>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "base/checks/Guards.h"
#include "base/tasks/Sources.h"
#include "base/threads/SingleThreadSyncContext.h"

namespace base {

namespace detail {

template <class T>
using AllResults = std::conditional_t<std::is_void_v<T>, void, std::vector<T>>;

template <class T>
struct AllSucceeding {
    CompletionSource<AllResults<T>> Combined;
    std::vector<Stored<T>> Results;
    std::size_t Left;
    CancellationSource Failed;

    static Task<> Watch(std::shared_ptr<AllSucceeding> all, Task<T> task, std::size_t place) {
        try {
            if constexpr (std::is_void_v<T>) co_await task.WaitAsync(all->Failed.Token());
            else all->Results[place] = co_await task.WaitAsync(all->Failed.Token());
        } catch (...) {
            task.Shared()->GiveUp();   // if another failed, it does not matter how this one ends
            all->Combined.TrySetException(std::current_exception());
            all->Failed.Cancel();   // the others are not waited for any more
            co_return;
        }
        all->EndOne();
    }
    void EndOne() {
        if (--Left > 0) return;
        if constexpr (std::is_void_v<T>) Combined.TrySetResult();
        else Combined.TrySetResult(std::move(Results));
    }
};

}   // namespace detail

/// What tasks and `Combine.h` do not offer by themselves. To wait for a task no longer than a token allows, await
/// `task.WaitAsync(token)`; to end a thread's work with a task, use `SingleThreadSyncContext::RunTask`.
class TaskUtils {
public:
    /// Never ends.
    static Task<> NonCompletableTask();

    /// Keeps this thread until the task has ended, and gives its result or raises its failure. Meanwhile the thread's
    /// `SingleThreadSyncContext` works off its queue, for a task can only end on the thread that it belongs to.
    template <class T>
    static T GetResult(const Task<T>& task) {
        if (!task.IsDone()) {
            auto* context = dynamic_cast<SingleThreadSyncContext*>(ISyncContext::Current().get());
            MemberGuard::Verify(context, "GetResult", "be invoked only on a thread with a SingleThreadSyncContext");
            context->RunTask([&task] { return WhenCompleted(task); });
        }
        return task.GetResult();
    }

    /// The result of a task that has ended, else the default value.
    template <class T>
    static T ResultOrDefault(const Task<T>& task) {
        return task.IsDone() ? T(task.GetResult()) : T();
    }

    /// Ends well when the task ends in any way. A failure reaches only those who await the task itself.
    template <class T>
    static Task<> WhenCompleted(const Task<T>& task) {
        MemberGuard::Verify(bool(task), "task", "not be null");
        if (!task.IsDone()) return IgnoreOutcome(task);
        task.Shared()->GiveUp();
        return Task<>::Done();
    }

    /// Ends with all results in the order of the tasks, or at once with the first failure; later ones reach nobody.
    /// Missing tasks count as done.
    template <class T>
    static Task<detail::AllResults<T>> WhenAllSucceeded(std::vector<Task<T>> tasks) {
        using All = detail::AllSucceeding<T>;
        const auto all = std::make_shared<All>(All{{}, std::vector<Stored<T>>(tasks.size()), tasks.size() + 1, {}});
        const auto combined = all->Combined.GetTask();
        for (std::size_t i = 0; i < tasks.size(); ++i) {
            if (!tasks[i]) all->EndOne();
            else if (combined.IsDone()) tasks[i].Shared()->GiveUp();
            else Forget(All::Watch(all, std::move(tasks[i]), i), "a task of several");
        }
        all->EndOne();
        return combined;
    }

    /// The task itself, or one that is cancelled as soon as the token is. The first task goes on all the same, and how
    /// it ends reaches nobody then.
    template <class T>
    static Task<T> IgnoreWhenCancellationIsRequested(Task<T> task, CancellationToken token = {}) {
        if (token.IsCancelled()) {
            task.Shared()->GiveUp();
            return Task<T>::FromError(std::make_exception_ptr(OperationCancelled{}));
        }
        if (task.IsDone() || !token.CanBeCancelled()) return task;
        return WaitNoLonger(std::move(task), std::move(token));
    }

    /// Ends the destination as the task ends. Nobody else may have ended it.
    template <class T>
    static void BindTo(Task<T> task, CompletionSource<T> destination) {
        Forget(Pass(std::move(task), std::move(destination), true), "passing on the end of a task");
    }
    /// A destination that has ended already stays as it is.
    template <class T>
    static void TryBindTo(Task<T> task, CompletionSource<T> destination) {
        Forget(Pass(std::move(task), std::move(destination), false), "passing on the end of a task");
    }

    template <class T>
    struct DoAdapter {
        Task<Ref<T>> Given;

        /// The task's object as another of its classes or interfaces; no object stays none. Raises `std::bad_cast`.
        template <class Output>
        Task<Ref<Output>> Cast() const {
            return CastLater<Output>(Given);
        }
        /// The same for a class that derives from the task's own.
        template <std::derived_from<T> Output>
        Task<Ref<Output>> Downcast() const {
            return CastLater<Output>(Given);
        }
    };
    /// `Do(loading).Cast<Door>()`
    template <class T>
    static DoAdapter<T> Do(Task<Ref<T>> task) {
        MemberGuard::Verify(bool(task), "task", "not be null");
        return {std::move(task)};
    }

private:
    template <class Output, class T>
    static Task<Ref<Output>> CastLater(Task<Ref<T>> task) {
        const Ref<T> object = co_await task;
        auto* cast = dynamic_cast<Output*>(object.Get());
        if (object && !cast) throw std::bad_cast();
        co_return Ref<Output>(cast);
    }
    template <class T>
    static Task<> IgnoreOutcome(Task<T> task) {
        try {
            co_await task;
        } catch (...) {
            if (!task.IsDone()) throw;   // the wait itself was cancelled
        }
    }
    template <class T>
    static Task<T> WaitNoLonger(Task<T> task, CancellationToken token) {
        try {
            co_return co_await task.WaitAsync(token);
        } catch (const OperationCancelled&) {
            task.Shared()->GiveUp();
            throw;
        }
    }
    template <class T>
    static Task<> Pass(Task<T> task, CompletionSource<T> destination, bool isOnlyOne) {
        bool wasSet = false;
        try {
            if constexpr (std::is_void_v<T>) {
                co_await task;
                wasSet = destination.TrySetResult();
            } else {
                wasSet = destination.TrySetResult(co_await task);
            }
        } catch (...) {
            wasSet = destination.TrySetException(std::current_exception());
        }
        if (isOnlyOne && !wasSet) throw std::logic_error("The destination has ended already");
    }
};

class TaskReflectionUtils {
public:
    /// For those who do not know what the task results in; empty when it has no result.
    template <class T>
    static Task<std::any> GetResultAsync(Task<T> task) {
        MemberGuard::Verify(bool(task), "task", "not be null");
        if constexpr (std::is_void_v<T>) {
            co_await task;
            co_return std::any();
        } else {
            co_return std::any(co_await task);
        }
    }
};

class CancellationTokenUtils {
public:
    static CancellationToken Canceled() { return CancellationToken::Cancelled(); }
    /// Ends well when the token is cancelled.
    static Task<> WhenCanceled(const CancellationToken& token);
};

}   // namespace base
