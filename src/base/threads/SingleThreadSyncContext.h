#pragma once
#include <atomic>
#include <cstdint>
#include <exception>
#include <string>

#include "base/checks/Guards.h"
#include "base/tasks/MutableTask.h"
#include "base/threads/SyncContext.h"
#include "base/threads/ThreadHandle.h"

namespace base {

/// Raise an `AssertionException` on a wrong thread.
class ThreadGuard {
public:
    static int CurrentThreadId() { return ThreadHandle::Current()->Id; }
    /// No thread at all is a wrong one, too.
    static void ShouldHaveId(const std::shared_ptr<ThreadHandle>& thread, int threadId, std::string_view valueName = {},
                             std::string_view because = {});
    static void CurrentThreadShouldHaveId(int threadId, std::string_view because = {});
    static void MemberShouldBeInvokedOnlyInThreadWithId(int threadId, std::string_view memberName,
                                                        std::string_view because = {});
};

/// A queue that the thread which made it works off, in slices by `Tick` or in a loop by `Run`. Any thread may post.
class SingleThreadSyncContext final : public ISyncContext {
public:
    SingleThreadSyncContext() = default;
    /// What still waits is dropped.
    ~SingleThreadSyncContext() override;

    void Post(Work work) override;
    /// The sender hears nothing of a failure; the queue's owner does.
    void Send(Work work) override;

    // Of the owning thread only. A failing item ends the call; what stands behind it stays queued.

    /// All that is queued, and what is posted meanwhile.
    void Tick();
    /// The oldest item. False: there is none.
    bool RunOne();
    /// Until an item cancels the token, or is cancelled itself.
    void Run(const CancellationToken& cancellationToken);
    /// Starts asynchronous work and runs the queue until it has ended. The result, or its failure: as it is when it
    /// failed before its first wait, else in a `TaskRunException`.
    template <class F>
    typename std::invoke_result_t<F&>::Result RunTask(F asyncAction);

    const std::shared_ptr<ThreadHandle>& Thread() const noexcept { return _thread; }
    int ThreadId() const noexcept { return _thread->Id; }
    bool IsOwnThread() const { return ThreadHandle::Current() == _thread; }
    std::int32_t ItemsCount() const noexcept { return _itemsCount; }
    /// As JSON: thread, what it does, length of the queue.
    std::string ToString() const;

private:
    struct Item {
        Work Run;
        Item* Next = nullptr;
    };
    /// Waits for an item if there is none. False: it ended by a cancellation.
    bool RunNext(bool isAllOfThread);
    void CheckThread(std::string_view memberName) const;

    const std::shared_ptr<ThreadHandle> _thread = ThreadHandle::Current();
    std::atomic<Item*> _posted = nullptr;   // the newest first
    Item* _taken = nullptr;                 // the owner's, the oldest first
    std::atomic<std::int32_t> _itemsCount = 0;
};

template <class F>
typename std::invoke_result_t<F&>::Result SingleThreadSyncContext::RunTask(F asyncAction) {
    CheckThread("RunTask");
    const bool isAllOfThread = !Current();
    const auto scope = SyncContextScope::Of(shared_from_this());
    const auto task = asyncAction();
    MemberGuard::Verify(bool(task), "asyncAction result", "not be null");
    if (task.IsDone()) return task.GetResult();
    while (!task.IsDone()) RunNext(isAllOfThread);
    try {
        return task.GetResult();
    } catch (const OperationCancelled&) {
        throw;
    } catch (...) {
        throw TaskRunException(std::current_exception());
    }
}

}   // namespace base
