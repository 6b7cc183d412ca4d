#pragma once
#include <atomic>
#include <exception>
#include <stdexcept>
#include <string_view>

#include "base/tasks/Sources.h"

namespace base {

/// A task that somebody ends by hand, for those who do not know its result type.
class IMutableTask {
public:
    virtual ~IMutableTask() = default;
    virtual Task<> AsTask() const = 0;
    /// False: it has ended already, and nothing changes. The forms without `Try` raise then.
    virtual bool TrySetException(std::exception_ptr error) = 0;
    virtual bool TrySetCanceled() = 0;
    void SetException(std::exception_ptr error) { Verify(TrySetException(std::move(error))); }
    void SetCanceled() { Verify(TrySetCanceled()); }

protected:
    static void Verify(bool wasSet) {
        if (!wasSet) throw std::logic_error("The task has ended already");
    }
};

template <class T = void>
class MutableTask : public CompletionSource<T>, public IMutableTask {
public:
    Task<> AsTask() const override { return WithoutValue(this->GetTask()); }
    bool TrySetException(std::exception_ptr error) override {
        return CompletionSource<T>::TrySetException(std::move(error));
    }
    bool TrySetCanceled() override { return CompletionSource<T>::TrySetCancelled(); }

    bool TrySetSucceeded()
        requires std::is_void_v<T>
    {
        return this->TrySetResult();
    }
    void SetSucceeded()
        requires std::is_void_v<T>
    {
        Verify(TrySetSucceeded());
    }

private:
    static Task<> WithoutValue(Task<T> task) { co_await task; }
};

/// A task ran to its end on the caller's thread and failed; `Inner` is its failure.
class TaskRunException : public std::runtime_error {
public:
    explicit TaskRunException(std::exception_ptr inner);
    const std::exception_ptr& Inner() const noexcept { return _inner; }

private:
    std::exception_ptr _inner;
};

/// The mark, inside an object, that its one run has begun. Any thread may ask.
class RunHelper {
public:
    bool IsSet() const noexcept { return _isSet; }
    /// True for the one call that set the mark.
    bool TrySet() noexcept { return !_isSet.exchange(true); }
    /// Raises when the mark is set already.
    void Set(std::string_view runMethodName = {});
    /// At the start of every operation that needs the run.
    void OnMemberWasInvoked(std::string_view memberName = {}) const;
    void OnMemberWasInvokedDebug(std::string_view memberName = {}) const { OnMemberWasInvoked(memberName); }

private:
    std::atomic<bool> _isSet = false;
};

}   // namespace base
