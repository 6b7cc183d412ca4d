/*
 * Collects work from many threads in a lock-free list and runs it, oldest first, on the thread
 * that made the queue. Post pushes onto _posted and raises the count; RunOne moves that whole list
 * into _taken, the owner's own, and runs its head. Tick empties the queue and returns, while Run
 * goes through RunNext, which sleeps until the count leaves 0.
 */
#include "base/threads/SingleThreadSyncContext.h"

#include <fmt/format.h>

#include <memory>
#include <utility>

#include "base/threads/WorkerThread.h"

namespace base {

void ThreadGuard::ShouldHaveId(const std::shared_ptr<ThreadHandle>& thread, int threadId, std::string_view valueName,
                               std::string_view because) {
    if (thread && thread->Id == threadId) return;
    ShownValue shown = ShownValue::Null<ThreadHandle>();
    if (thread) shown.Text = std::to_string(thread->Id);
    Guard::FailValues(shown, valueName, "have id", ShownValue::Of(threadId), {}, because);
}

void ThreadGuard::CurrentThreadShouldHaveId(int threadId, std::string_view because) {
    ShouldHaveId(ThreadHandle::Current(), threadId, "Thread.CurrentThread", because);
}

void ThreadGuard::MemberShouldBeInvokedOnlyInThreadWithId(int threadId, std::string_view memberName,
                                                          std::string_view because) {
    if (CurrentThreadId() != threadId)
        MemberGuard::Verify(false, memberName, fmt::format("be invoked in the specified thread with id {}", threadId),
                            because);
}

void SingleThreadSyncContext::CheckThread(std::string_view memberName) const {
    ThreadGuard::MemberShouldBeInvokedOnlyInThreadWithId(ThreadId(), memberName);
}

SingleThreadSyncContext::~SingleThreadSyncContext() {
    // A dropped item takes the promise of a waiting Send with it, which wakes that sender with an
    // error.
    for (Item* list : {_taken, _posted.load()}) {
        while (list) delete std::exchange(list, list->Next);
    }
}

void SingleThreadSyncContext::Post(Work work) {
    ReferenceTypeGuard::ShouldNotBeNull(work, "action");
    auto* item = new Item{std::move(work), _posted.load(std::memory_order_relaxed)};
    // A failed exchange writes the present head into item->Next, so the next try is already linked
    // and the loop needs no body.
    while (!_posted.compare_exchange_weak(item->Next, item, std::memory_order_release, std::memory_order_relaxed)) {}
    ++_itemsCount;   // after the item: who sees the number finds it
    _itemsCount.notify_one();
}

void SingleThreadSyncContext::Send(Work work) {
    ReferenceTypeGuard::ShouldNotBeNull(work, "action");
    if (IsOwnThread()) return work();
    PostAndWait(work);
}

bool SingleThreadSyncContext::RunOne() {
    if (_itemsCount == 0) return false;
    if (!_taken) {
        // Turns the list round: 3, 2, 1 with the newest first becomes 1, 2, 3. The count rises
        // after the push and so never exceeds the items there; above 0, there is something to
        // take.
        for (Item* newest = _posted.exchange(nullptr, std::memory_order_acquire); newest;) {
            Item* next = std::exchange(newest->Next, _taken);
            _taken = std::exchange(newest, next);
        }
    }
    // Unlinked and counted off before it runs, so an item that throws is still freed and does not
    // run twice.
    const std::unique_ptr<Item> item(std::exchange(_taken, _taken->Next));
    --_itemsCount;
    item->Run();
    return true;
}

void SingleThreadSyncContext::Tick() {
    CheckThread("Tick");
    while (RunOne()) {}
}

bool SingleThreadSyncContext::RunNext(bool isAllOfThread) {
    {
        const ThreadHandle::WaitingMark mark;
        _itemsCount.wait(0);
    }
    bool wasCancelled = false;
    try {
        RunOne();
    } catch (const OperationCancelled&) {
        wasCancelled = true;
    }
    if (isAllOfThread) EndWorkItem();
    return !wasCancelled;
}

void SingleThreadSyncContext::Run(const CancellationToken& cancellationToken) {
    CheckThread("Run");
    // Must be read before the scope below sets a context. If there was one already, this loop is
    // nested in other work, and RunNext leaves out EndWorkItem.
    const bool isAllOfThread = !Current();
    const auto scope = SyncContextScope::Of(shared_from_this());
    while (!cancellationToken.IsCancelled() && RunNext(isAllOfThread)) {}
}

std::string SingleThreadSyncContext::ToString() const {
    return fmt::format("{{\n  \"ThreadId\": {},\n  \"ThreadState\": \"{}\",\n  \"ItemsCount\": {}\n}}", ThreadId(),
                       _thread->State(), ItemsCount());
}

}   // namespace base
