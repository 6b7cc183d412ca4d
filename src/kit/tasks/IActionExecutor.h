#pragma once
#include <functional>

#include "base/tasks/Task.h"

namespace base {

class IAsyncDisposable {
public:
    virtual ~IAsyncDisposable() = default;
    /// Ends when nothing is in progress any more.
    virtual Task<> DisposeAsync() = 0;
};

class IAsyncRunnable : public IAsyncDisposable {
public:
    /// Ends when the run does.
    virtual Task<> RunAsync() = 0;
};

/// Takes work that somebody else runs, one piece after the other, in the order in which it was posted.
class IActionExecutorConsumer {
public:
    virtual ~IActionExecutorConsumer() = default;
    virtual void Post(std::function<void()> action) = 0;
};

/// The same for asynchronous work too: the next piece begins when the task of the one before has ended.
class IAsyncActionExecutorConsumer : public virtual IActionExecutorConsumer {
public:
    virtual void PostTask(std::function<Task<>()> asyncAction) = 0;
};

class IActionExecutor : public virtual IActionExecutorConsumer, public IAsyncRunnable {};
class IAsyncActionExecutor : public IAsyncActionExecutorConsumer, public virtual IActionExecutor {};

class IActionBackgroundExecutor : public virtual IActionExecutor {
public:
    /// `DisposeAsync` that blocks the caller.
    virtual void Dispose() = 0;
};

}   // namespace base
