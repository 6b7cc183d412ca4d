#pragma once
#include <cstdint>
#include <memory>
#include <thread>
#include <utility>

#include "base/tasks/Sources.h"
#include "base/threads/SyncContext.h"

namespace base {

namespace detail {

/// What this thread still waits to hear. Other threads know it by its number only, and never touch what it holds.
class OpenAnswers {
public:
    static std::uint64_t Add(std::shared_ptr<void> source);
    static std::shared_ptr<void> Find(std::uint64_t number);
    static std::shared_ptr<void> Take(std::uint64_t number);
    /// Logs that another thread has ended a wait on a thread without a context, where nothing can resume it.
    static void ReportUnheard();
};

}   // namespace detail

/// A task that any thread may end. Whoever awaits it is resumed on the thread that made this source: inside the call
/// when that is the same thread, otherwise through its context. Copies stand for the same task; the first end wins.
/// A thread without a context can only wait for its own end; one that comes from elsewhere is an error in the log.
template <class T = void>
class HomeSource {
public:
    HomeSource()
        : _number(detail::OpenAnswers::Add(std::make_shared<CompletionSource<T>>())),
          _home(ISyncContext::Current()),
          _hasHome(!_home.expired()),
          _thread(std::this_thread::get_id()) {}

    /// On the home thread, before anybody could end it.
    Task<T> GetTask() const {
        return static_cast<CompletionSource<T>*>(detail::OpenAnswers::Find(_number).get())->GetTask();
    }

    template <class... Value>
    void SetResult(Value&&... value) const {
        End([kept = std::make_shared<std::tuple<std::decay_t<Value>...>>(std::forward<Value>(value)...)](
                CompletionSource<T>& source) {
            std::apply([&](auto&... item) { source.TrySetResult(std::move(item)...); }, *kept);
        });
    }
    void SetException(std::exception_ptr error) const {
        End([error = std::move(error)](CompletionSource<T>& source) { source.TrySetException(error); });
    }

private:
    template <class F>
    void End(F end) const {
        auto run = [number = _number, end = std::move(end)] {
            if (const auto source = detail::OpenAnswers::Take(number))
                end(*static_cast<CompletionSource<T>*>(source.get()));
        };
        if (std::this_thread::get_id() == _thread) run();
        else if (!_hasHome) detail::OpenAnswers::ReportUnheard();
        else if (const auto home = _home.lock()) home->Post(std::move(run));   // else nobody waits any more
    }

    std::uint64_t _number;
    std::weak_ptr<ISyncContext> _home;
    bool _hasHome;
    std::thread::id _thread;
};

}   // namespace base
