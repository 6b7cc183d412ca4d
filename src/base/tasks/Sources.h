#pragma once
#include <deque>
#include <exception>
#include <optional>
#include <utility>

#include "base/tasks/Task.h"

namespace base {

/// A task that somebody ends by hand. The first outcome wins: a later `Try...` answers false and changes nothing.
template <class T = void>
class CompletionSource {
public:
    CompletionSource() : _outcome(new OutcomeOf<T>()) {}

    template <class... Value>
    bool TrySetResult(Value&&... value) {
        if (_outcome->IsDone()) return false;
        const OutcomeRef<T> keep = _outcome;   // a waiter may replace this source while it is resumed
        keep->Value.emplace(std::forward<Value>(value)...);
        keep->Succeed();
        return true;
    }
    /// A failure that is a cancellation ends the task as cancelled.
    bool TrySetException(std::exception_ptr error) {
        if (_outcome->IsDone()) return false;
        const OutcomeRef<T> keep = _outcome;
        keep->Fail(std::move(error));
        return true;
    }
    bool TrySetCancelled() {
        if (_outcome->IsDone()) return false;
        const OutcomeRef<T> keep = _outcome;
        keep->BeCancelled();
        return true;
    }

    bool IsDone() const noexcept { return _outcome->IsDone(); }
    Task<T> GetTask() const noexcept { return Task<T>(_outcome); }
    TaskAwaiter<T> WaitAsync(const CancellationToken& token = {}) const noexcept {
        return TaskAwaiter<T>(_outcome, token);
    }
    TaskAwaiter<T> operator co_await() const noexcept { return WaitAsync(); }

private:
    OutcomeRef<T> _outcome;
};

/// Where values are handed out, one after the other, to those who wait at that moment. Publishing resumes the readers
/// inside the call, in the order in which they began to wait, each up to its next wait. A value published meanwhile is
/// delivered after the one under way, before the outer call returns.
template <class T>
class Bus {
public:
    class NextAwaiter : public Awaiter<NextAwaiter, T> {
    public:
        NextAwaiter(Bus& bus, const CancellationToken& token) noexcept : Awaiter<NextAwaiter, T>(token), _bus(&bus) {}
        bool TryFinish() const noexcept { return false; }
        void Enlist() noexcept { _bus->_readers.Append(*this); }
        T Take() { return std::move(*_value); }

    private:
        friend class Bus;
        Bus* _bus;
        std::optional<T> _value;
    };

    Bus() = default;
    Bus(const Bus&) = delete;
    /// Whoever still waits is cancelled.
    ~Bus() {
        if (_destroyed) *_destroyed = true;
        while (Wait* reader = _readers.First()) reader->Cancel();
    }

    /// The next value that is published after this call.
    [[nodiscard]] NextAwaiter NextAsync(const CancellationToken& token = {}) noexcept {
        return NextAwaiter(*this, token);
    }

    void Publish(T value) {
        _queue.push_back(std::move(value));
        if (_destroyed) return;   // an outer call is at work and will deliver it
        bool destroyed = false;
        _destroyed = &destroyed;
        while (!destroyed && !_queue.empty()) {
            const T next = std::move(_queue.front());
            _queue.pop_front();
            // Only those who wait now get it: a resumed reader waits for the next one.
            LinkList<Wait, InSource> receivers;
            receivers.TakeInFront(_readers);
            while (Wait* reader = receivers.First()) {
                static_cast<NextAwaiter*>(reader)->_value = next;
                reader->Finish();
            }
        }
        if (!destroyed) _destroyed = nullptr;
    }

    bool HasReaders() const noexcept { return !_readers.Empty(); }

private:
    LinkList<Wait, InSource> _readers;
    std::deque<T> _queue;
    bool* _destroyed = nullptr;   // set while a value is being delivered
};

/// A value whose changes can be followed. Setting an equal value publishes it again.
template <class T>
class ReactiveProperty {
public:
    ReactiveProperty() = default;
    explicit ReactiveProperty(T value) : _value(std::move(value)) {}

    const T& Value() const noexcept { return _value; }
    void Set(T value) {
        _value = value;
        _changes.Publish(std::move(value));
    }

    /// The next value that is set after this call; the present one is not delivered.
    [[nodiscard]] auto NextAsync(const CancellationToken& token = {}) const noexcept {
        return _changes.NextAsync(token);
    }

private:
    T _value{};
    mutable Bus<T> _changes;
};

/// A one-shot signal that arms itself again once it has been awaited: a signal that comes first is kept for the next
/// waiter. Meant for one waiter at a time.
template <class T = void>
class AutoResetSource {
public:
    template <class... Value>
    void Set(Value&&... value) {
        _source.TrySetResult(std::forward<Value>(value)...);
    }
    void Reset() { _source = CompletionSource<T>(); }

    Task<T> WaitAsync(CancellationToken token = {}) { return WaitOn(this, std::move(token)); }

private:
    static Task<T> WaitOn(AutoResetSource* self, CancellationToken token) {
        const CompletionSource<T> source = self->_source;
        if constexpr (std::is_void_v<T>) {
            co_await source.WaitAsync(token);
            self->Reset();
        } else {
            T value = co_await source.WaitAsync(token);
            self->Reset();
            co_return value;
        }
    }
    CompletionSource<T> _source;
};

namespace detail {

template <class Source, class F>
Task<> ForEachLater(Source& source, F handler, CancellationToken token) {
    try {
        for (;;) {
            const auto value = co_await source.NextAsync(token);
            try {
                if constexpr (std::is_void_v<std::invoke_result_t<F&, decltype(value)>>) handler(value);
                else co_await handler(value);
            } catch (const OperationCancelled&) {   // its own affair: a popup that it had opened was closed
            }
        }
    } catch (const OperationCancelled&) {   // the token, or the end of the source
    }
}

}   // namespace detail

/// Calls `handler` (which may return a task) for each later value until the token ends it; then the task ends well. A
/// handler that was cancelled for itself does not end it.
/// What is published while an asynchronous handler is still busy is missed, so a slow purchase cannot happen twice.
template <class Source, class F>
Task<> ForEachChange(Source& source, F handler, CancellationToken token) {
    return detail::ForEachLater(source, std::move(handler), std::move(token));
}

/// Like `ForEachChange`, but begins with the present value.
template <class T, class F>
Task<> ForEachValue(const ReactiveProperty<T>& property, F handler, CancellationToken token) {
    if (token.IsCancelled()) return Task<>::Done();
    handler(property.Value());
    return detail::ForEachLater(property, std::move(handler), std::move(token));
}

}   // namespace base
