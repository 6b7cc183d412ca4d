#include "kit/tasks/TaskUtils.h"

namespace base {

Task<> TaskUtils::NonCompletableTask() {
    thread_local const CompletionSource<> never;
    return never.GetTask();
}

Task<> CancellationTokenUtils::WhenCanceled(const CancellationToken& token) {
    if (!token.CanBeCancelled()) return TaskUtils::NonCompletableTask();
    if (token.IsCancelled()) return Task<>::Done();
    CompletionSource<> cancelled;
    token.Register([cancelled]() mutable { cancelled.TrySetResult(); });
    return cancelled.GetTask();
}

}   // namespace base
