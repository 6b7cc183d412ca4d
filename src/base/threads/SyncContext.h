#pragma once
#include <functional>
#include <memory>
#include <string_view>

namespace base {

/// Where work is queued: on one thread, on several, or among the frames of the main thread.
///
/// A task, an object and a token stay on the thread on which they began. What goes to another thread is a call, posted
/// to its context; `RunOn` (base/threads/RunOn.h) also brings the outcome home. Make contexts with `std::make_shared`:
/// an answer that comes after the end of its home then finds nobody, and does no harm.
class ISyncContext : public std::enable_shared_from_this<ISyncContext> {
public:
    using Work = std::function<void()>;

    virtual ~ISyncContext() = default;
    /// Any thread may call it; it returns at once.
    virtual void Post(Work work) = 0;
    /// Returns when the work has run. On the context's own thread it runs at once, ahead of what is queued.
    virtual void Send(Work work) = 0;

    /// That of the calling thread, or none.
    static const std::shared_ptr<ISyncContext>& Current() noexcept;

protected:
    /// `Send` from another thread: returns when the work has run there, also when it fails.
    void PostAndWait(const Work& work);
};

/// Makes a context, or none, the current one of this thread, and puts the one before back at its end.
class [[nodiscard]] SyncContextScope {
public:
    static SyncContextScope Of(std::shared_ptr<ISyncContext> context) { return SyncContextScope(std::move(context)); }
    static SyncContextScope None() { return SyncContextScope(nullptr); }
    SyncContextScope(const SyncContextScope&) = delete;
    SyncContextScope& operator=(const SyncContextScope&) = delete;
    ~SyncContextScope();

    const std::shared_ptr<ISyncContext> Context, OverriddenContext;

private:
    explicit SyncContextScope(std::shared_ptr<ISyncContext> context);
};

/// Runs everything at once on the caller.
class FakeSynchronizationContext final : public ISyncContext {
public:
    void Post(Work work) override { work(); }
    void Send(Work work) override { work(); }
};

/// Raise an `AssertionException` when this thread has no context, or has one.
class SyncContextGuard {
public:
    static void ContextShouldExists(std::string_view because = {});
    static void ContextShouldNotExists(std::string_view because = {});
    static void MemberShouldNotBeInvokedWithoutSyncContext(std::string_view memberName);
    static void MemberShouldNotBeInvokedWithExistingSyncContext(std::string_view memberName);
};

}   // namespace base
