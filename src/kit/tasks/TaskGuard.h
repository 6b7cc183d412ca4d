#pragma once
#include <source_location>
#include <string>
#include <utility>

#include "base/checks/AssertBuild.h"
#include "base/checks/AssertionException.h"
#include "base/tasks/Task.h"

namespace base {

/// Says how a task is to end, without waiting for it. One that ends otherwise becomes a failure that nobody handles,
/// and names the place of the check.
class TaskGuard {
    using Where = std::source_location;

public:
    template <class T>
    static void IsToBeSucceeded(Task<T> task, std::string taskName = {}, std::string because = {},
                                const Where& where = Where::current()) {
        Forget(Check(std::move(task), {TaskStatus::Succeeded, "be succeeded"}, std::move(taskName), std::move(because),
                     where),
               "a task that was to succeed");
    }
    template <class T>
    static void IsToBeCanceled(Task<T> task, std::string taskName = {}, std::string because = {},
                               const Where& where = Where::current()) {
        Forget(Check(std::move(task), {TaskStatus::Cancelled, "be canceled"}, std::move(taskName), std::move(because),
                     where),
               "a task that was to be cancelled");
    }

private:
    struct Expected {
        TaskStatus End;
        const char* Should;
    };
    template <class T>
    static Task<> Check(Task<T> task, Expected expected, std::string taskName, std::string because, Where where) {
        std::exception_ptr failure;
        try {
            co_await task;
        } catch (...) {
            if (!task.IsDone()) throw;   // this wait was cancelled
            failure = std::current_exception();
        }
        if (task.Status() == expected.End) co_return;
        throw AssertionException(AssertBuild::TaskAssertion(task, taskName, expected.Should), because,
                                 AssertBuild::InvocationLocationInfo(where), failure);
    }
};

}   // namespace base
