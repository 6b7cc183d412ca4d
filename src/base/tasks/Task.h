#pragma once
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <source_location>
#include <type_traits>
#include <utility>
#include <variant>

#include "base/tasks/Failure.h"
#include "base/tasks/Pool.h"
#include "base/tasks/Wait.h"

namespace base {

enum class TaskStatus { Running, Succeeded, Failed, Cancelled };

/// The outcome of a task, shared by the routine that makes it and all who hold or await the task.
class Outcome {
public:
    TaskStatus Status() const noexcept { return _status; }
    bool IsDone() const noexcept { return _status != TaskStatus::Running; }
    std::exception_ptr Error() const noexcept { return _failure ? _failure->Error : nullptr; }

    void AddUser() noexcept { ++_users; }
    bool DropUser() noexcept { return --_users == 0; }
    bool HasOneUser() const noexcept { return _users == 1; }

    void Join(Wait& wait) noexcept { _waiters.Append(wait); }
    void ThrowIfFailed() {
        if (_status == TaskStatus::Cancelled) throw OperationCancelled{};
        if (_status == TaskStatus::Failed) Failure::Raise(_failure);
    }

    /// Ends the outcome and resumes all waiters before it returns. The caller holds a user.
    void Succeed();
    /// `place` is the routine that the failure has left, if there is one.
    void Fail(std::exception_ptr error, const std::source_location* place = nullptr);
    void BeCancelled();

    /// Nobody will await it: a failure goes to the log, under this name.
    void Forget(const char* what, bool isCosmetic = false) noexcept;
    /// Nobody wants to know how it ends.
    void GiveUp() noexcept;
    /// Whether it has failed and nobody has dealt with that. Then the caller has to.
    bool TakeFailure() noexcept;
    bool IsFailureTaken() const noexcept { return _failure && _failure->IsTaken; }

protected:
    ~Outcome();

private:
    void End(TaskStatus status);

    int _users = 1;
    TaskStatus _status = TaskStatus::Running;
    bool _isCosmetic = false, _isGivenUp = false;
    const char* _forgottenAs = nullptr;
    std::shared_ptr<Failure> _failure;
    LinkList<Wait, InSource> _waiters;
};

template <class T>
using Stored = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

template <class T>
class OutcomeOf : public Outcome {
public:
    std::optional<Stored<T>> Value;

    static void* operator new(std::size_t size) { return Pool::Take(size); }
    static void operator delete(void* memory, std::size_t size) noexcept { Pool::GiveBack(memory, size); }
};

template <class T>
class OutcomeRef {
public:
    OutcomeRef() noexcept = default;
    /// Takes over the first user of a new outcome.
    explicit OutcomeRef(OutcomeOf<T>* made) noexcept : _outcome(made) {}
    OutcomeRef(const OutcomeRef& other) noexcept : _outcome(other._outcome) {
        if (_outcome) _outcome->AddUser();
    }
    OutcomeRef(OutcomeRef&& other) noexcept : _outcome(std::exchange(other._outcome, nullptr)) {}
    ~OutcomeRef() {
        if (_outcome && _outcome->DropUser()) delete _outcome;
    }
    OutcomeRef& operator=(OutcomeRef other) noexcept {
        std::swap(_outcome, other._outcome);
        return *this;
    }
    OutcomeOf<T>* operator->() const noexcept { return _outcome; }
    OutcomeOf<T>& operator*() const noexcept { return *_outcome; }
    explicit operator bool() const noexcept { return _outcome != nullptr; }
    bool operator==(const OutcomeRef&) const noexcept = default;

private:
    OutcomeOf<T>* _outcome = nullptr;
};

template <class T>
class TaskAwaiter : public Awaiter<TaskAwaiter<T>, T> {
public:
    explicit TaskAwaiter(OutcomeRef<T> outcome, const CancellationToken& token = {}) noexcept
        : Awaiter<TaskAwaiter<T>, T>(token), _outcome(std::move(outcome)) {}

    bool TryFinish() const noexcept { return _outcome->IsDone(); }
    void Enlist() noexcept { _outcome->Join(*this); }
    /// Something else that was awaited with it came first.
    void GiveUp() noexcept { _outcome->GiveUp(); }
    T Take() {
        _outcome->ThrowIfFailed();
        if constexpr (!std::is_void_v<T>) {
            if constexpr (std::is_copy_constructible_v<T>) {
                if (!_outcome->HasOneUser()) return *_outcome->Value;
            }
            return std::move(*_outcome->Value);
        }
    }

private:
    OutcomeRef<T> _outcome;
};

/// Waits for the end of a task, whatever it is. A failure stays with the task, for whoever awaits that.
template <class T>
class EndAwaiter : public Awaiter<EndAwaiter<T>, void> {
public:
    explicit EndAwaiter(OutcomeRef<T> outcome) noexcept : _outcome(std::move(outcome)) {}
    bool TryFinish() const noexcept { return _outcome->IsDone(); }
    void Enlist() noexcept { _outcome->Join(*this); }
    void Take() const noexcept {}

private:
    OutcomeRef<T> _outcome;
};

template <class T>
class Promise;

/// Work that runs by itself: the call that returned it has already run up to its first real wait. It can be awaited
/// many times, also after its end; awaiting what has ended goes on without a pause. Dropping a task does not stop it.
///
/// A member routine keeps its object and the object's container alive. Arguments are taken by value; a reference only
/// where the caller awaits in the same expression. A coroutine lambda must not capture: give it parameters, or pass it
/// to `Async`, which keeps the closure.
template <class T = void>
class [[nodiscard]] Task {
public:
    using promise_type = Promise<T>;
    using Result = T;

    Task() noexcept = default;
    explicit Task(OutcomeRef<T> outcome) noexcept : _outcome(std::move(outcome)) {}

    static Task Done()
        requires std::is_void_v<T>
    {
        Task task(OutcomeRef<T>(new OutcomeOf<T>()));
        task._outcome->Value.emplace();
        task._outcome->Succeed();
        return task;
    }
    template <class U = T>
        requires(!std::is_void_v<T>)
    static Task FromResult(U&& value) {
        Task task(OutcomeRef<T>(new OutcomeOf<T>()));
        task._outcome->Value.emplace(std::forward<U>(value));
        task._outcome->Succeed();
        return task;
    }
    static Task FromError(std::exception_ptr error) {
        Task task(OutcomeRef<T>(new OutcomeOf<T>()));
        task._outcome->Fail(std::move(error));
        return task;
    }

    /// Whether there is a task at all; a default-made one is none and must not be awaited.
    explicit operator bool() const noexcept { return bool(_outcome); }
    bool IsDone() const noexcept { return _outcome->IsDone(); }
    TaskStatus Status() const noexcept { return _outcome->Status(); }
    std::exception_ptr Error() const noexcept { return _outcome->Error(); }

    /// The result of a task that has ended well; raises its failure otherwise.
    decltype(auto) GetResult() const {
        _outcome->ThrowIfFailed();
        if constexpr (!std::is_void_v<T>) return static_cast<const T&>(*_outcome->Value);
    }

    TaskAwaiter<T> operator co_await() const& noexcept { return TaskAwaiter<T>(_outcome); }
    TaskAwaiter<T> operator co_await() && noexcept { return TaskAwaiter<T>(std::move(_outcome)); }
    /// Awaits the task, but no longer than the token allows. The task itself goes on.
    TaskAwaiter<T> WaitAsync(const CancellationToken& token) const noexcept { return TaskAwaiter<T>(_outcome, token); }

    EndAwaiter<T> EndAsync() const noexcept { return EndAwaiter<T>(_outcome); }

    bool operator==(const Task&) const noexcept = default;

    const OutcomeRef<T>& Shared() const noexcept { return _outcome; }

private:
    OutcomeRef<T> _outcome;
};

/// Starts work that nobody awaits. A cancellation ends it quietly; any other failure goes to the log, with `what` (a
/// literal) saying which work it was.
template <class T>
void Forget(const Task<T>& task, const char* what) {
    task.Shared()->Forget(what);
}

/// The same for work without which the game goes on as well: an animation, a sound, a notice. Its failure is an error
/// in the log and does not end the game.
template <class T>
void ForgetCosmetic(const Task<T>& task, const char* what) {
    task.Shared()->Forget(what, true);
}

namespace detail {

template <class T>
const Object* SelfOf(const T& first) noexcept {
    if constexpr (std::is_base_of_v<Object, T>) return &first;
    else return nullptr;
}

}   // namespace detail

template <class T>
class PromiseBase : public Routine {
public:
    PromiseBase() = default;
    /// Gets the routine's arguments, the first of which is the object whose member it is.
    template <class First, class... Rest>
    explicit PromiseBase(First& first, Rest&...) noexcept : Routine(detail::SelfOf(first)) {}

    Task<T> get_return_object(std::source_location place = std::source_location::current()) {
        NameAfter(place);
        return Task<T>(_outcome);
    }
    std::suspend_never initial_suspend() const noexcept { return {}; }

    struct End {
        bool await_ready() const noexcept { return false; }
        // The frame goes first, with its arguments and its hold on its object; then the waiters are resumed. Not
        // inlined, or the compiler may keep these locals in the frame that is being destroyed.
        [[gnu::noinline]] void await_suspend(std::coroutine_handle<Promise<T>> handle) const noexcept {
            OutcomeRef<T> outcome = std::move(handle.promise()._outcome);
            std::exception_ptr error = std::move(handle.promise()._error);
            const std::source_location place = handle.promise().Place();
            handle.destroy();
            if (error) outcome->Fail(std::move(error), &place);
            else outcome->Succeed();
        }
        void await_resume() const noexcept {}
    };
    End final_suspend() const noexcept { return {}; }
    void unhandled_exception() noexcept { _error = std::current_exception(); }

protected:
    OutcomeRef<T> _outcome{new OutcomeOf<T>()};
    std::exception_ptr _error;
};

template <class T>
class Promise : public PromiseBase<T> {
public:
    using PromiseBase<T>::PromiseBase;
    template <class U = T>
    void return_value(U&& value) {
        this->_outcome->Value.emplace(std::forward<U>(value));
    }
};

template <>
class Promise<void> : public PromiseBase<void> {
public:
    using PromiseBase::PromiseBase;
    void return_void() {}
};

/// Calls a function that returns a task, and keeps the function (with what it captured) until the task has ended.
template <class F>
std::invoke_result_t<F&> Async(F function) {
    struct Kept {
        F Function;
    };
    // The closure is a parameter, so it lives in the frame of this helper.
    constexpr auto keep = [](Kept kept) -> std::invoke_result_t<F&> { co_return co_await kept.Function(); };
    return keep(Kept{std::move(function)});
}

}   // namespace base
