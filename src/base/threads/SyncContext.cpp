/*
 * Keeps the current context of each thread in a thread-local pointer, which SyncContextScope swaps
 * and the guards check. PostAndWait builds a blocking call out of Post: the sender sleeps on a
 * future until the posted call has run or has been dropped.
 */
#include "base/threads/SyncContext.h"

#include <future>
#include <stdexcept>
#include <utility>

#include "base/checks/Guards.h"

namespace base {
namespace {

thread_local std::shared_ptr<ISyncContext> current;
constexpr std::string_view kNameOfCurrent = "SynchronizationContext.Current";

}   // namespace

const std::shared_ptr<ISyncContext>& ISyncContext::Current() noexcept { return current; }

void ISyncContext::PostAndWait(const Work& work) {
    // Shared because std::function needs a callable that can be copied, and a promise can only be
    // moved.
    auto running = std::make_shared<std::promise<void>>();
    auto hasRun = running->get_future();
    // Owned by the call alone: where it is dropped, the promise is broken, and nobody waits for ever.
    Post([&work, running = std::move(running)] {
        // Its destructor wakes the sender even when the work throws; the exception itself goes on
        // to whoever runs the queue.
        struct Release {
            std::promise<void>& Sender;
            ~Release() { Sender.set_value(); }
        } const release{*running};
        work();
    });
    try {
        // The sender stays here while the work may still run, which keeps the captured reference
        // to it valid.
        hasRun.get();
    } catch (const std::future_error&) {
        throw std::runtime_error("The context ended before it could run what was sent to it");
    }
}

// Context is declared first and so is already filled when it is copied into current.
SyncContextScope::SyncContextScope(std::shared_ptr<ISyncContext> context)
    : Context(std::move(context)), OverriddenContext(std::exchange(current, Context)) {}

// Nested scopes have to end in reverse order, on the thread that opened them.
SyncContextScope::~SyncContextScope() { current = OverriddenContext; }

void SyncContextGuard::ContextShouldExists(std::string_view because) {
    if (!current) Guard::FailValue(ShownValue::Null<ISyncContext>(), kNameOfCurrent, "exists", because);
}

void SyncContextGuard::ContextShouldNotExists(std::string_view because) {
    if (current) Guard::FailValue(ShownValue::Of(*current), kNameOfCurrent, "not exists", because);
}

void SyncContextGuard::MemberShouldNotBeInvokedWithoutSyncContext(std::string_view memberName) {
    MemberGuard::Verify(current != nullptr, memberName,
                        "not be invoked in a thread that doens't have a synchronization context");
}

void SyncContextGuard::MemberShouldNotBeInvokedWithExistingSyncContext(std::string_view memberName) {
    MemberGuard::Verify(!current, memberName, "not be invoked in a thread that has a context");
}

}   // namespace base
