#include "base/threads/SyncContext.h"

#include <semaphore>
#include <utility>

#include "base/checks/Guards.h"

namespace base {
namespace {

thread_local std::shared_ptr<ISyncContext> current;
constexpr std::string_view kNameOfCurrent = "SynchronizationContext.Current";

}   // namespace

const std::shared_ptr<ISyncContext>& ISyncContext::Current() noexcept { return current; }

void ISyncContext::PostAndWait(const Work& work) {
    // Shared: the other thread may still be inside `release` when this call has gone.
    const auto hasRun = std::make_shared<std::binary_semaphore>(0);
    Post([&work, hasRun] {
        struct Release {
            std::binary_semaphore& Sender;
            ~Release() { Sender.release(); }
        } const release{*hasRun};
        work();
    });
    hasRun->acquire();
}

SyncContextScope::SyncContextScope(std::shared_ptr<ISyncContext> context)
    : Context(std::move(context)), OverridedContext(std::exchange(current, Context)) {}

SyncContextScope::~SyncContextScope() { current = OverridedContext; }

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
