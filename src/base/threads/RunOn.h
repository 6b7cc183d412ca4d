#pragma once
#include <cstddef>
#include <memory>
#include <type_traits>
#include <utility>

#include "base/checks/Guards.h"
#include "base/threads/HomeSource.h"

namespace base {

namespace detail {

template <class T>
struct TaskResult {
    using Type = T;
    static constexpr bool IsTask = false;
};
template <class T>
struct TaskResult<Task<T>> {
    using Type = T;
    static constexpr bool IsTask = true;
};

template <class F>
void VerifyIsThere(const F& work) {
    using Made = TaskResult<std::invoke_result_t<F&>>;
    constexpr bool hasResult = !std::is_void_v<typename Made::Type>;
    if constexpr (std::is_constructible_v<F, std::nullptr_t>)
        ReferenceTypeGuard::ShouldNotBeNull(work, Made::IsTask ? hasResult ? "asyncFunction" : "asyncAction"
                                                  : hasResult  ? "function"
                                                               : "action");
}

template <class T>
Task<> BringHome(Task<T> task, HomeSource<T> home) {
    try {
        if constexpr (std::is_void_v<T>) {
            co_await task;
            home.SetResult();
        } else {
            home.SetResult(co_await std::move(task));
        }
    } catch (...) {
        home.SetException(std::current_exception());
    }
}

}   // namespace detail

/// Runs work on another context (or whatever else has a `Post`) and ends the task here with its outcome. The work may
/// be asynchronous; its tasks then stay there. What it captures and returns must be values: no object, `Ref`, task or
/// token may change threads. To stop waiting, await the task by `WaitAsync(token)`; the work goes on.
template <class Queue, class F>
auto RunOn(Queue& context, F work) {
    using Made = std::invoke_result_t<F&>;
    using Result = typename detail::TaskResult<Made>::Type;
    detail::VerifyIsThere(work);
    SyncContextGuard::MemberShouldNotBeInvokedWithoutSyncContext("RunOn");
    const HomeSource<Result> home;
    auto task = home.GetTask();
    context.Post([work = std::make_shared<F>(std::move(work)), home] {
        if constexpr (detail::TaskResult<Made>::IsTask) {
            Forget(detail::BringHome<Result>(Async(std::move(*work)), home), "work for another thread");
        } else {
            try {
                if constexpr (std::is_void_v<Made>) {
                    (*work)();
                    home.SetResult();
                } else {
                    home.SetResult((*work)());
                }
            } catch (...) {
                home.SetException(std::current_exception());
            }
        }
    });
    return task;
}

}   // namespace base
