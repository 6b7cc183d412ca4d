#pragma once
#include <exception>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

#include "base/tasks/Task.h"

namespace base {

/// Waits until all have ended, then raises the failure of the first listed one that failed. All of them were started
/// before this call, so none waits for another.
Task<> WhenAll(std::vector<Task<>> tasks);

template <class... Rest>
Task<> WhenAll(Task<> first, Rest... rest) {
    std::vector<Task<>> tasks;
    tasks.reserve(1 + sizeof...(rest));
    tasks.push_back(std::move(first));
    (tasks.push_back(std::move(rest)), ...);
    return WhenAll(std::move(tasks));
}

template <class T>
    requires(!std::is_void_v<T>)
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
    std::exception_ptr failure;
    std::vector<T> results;
    results.reserve(tasks.size());
    for (const Task<T>& task : tasks) {
        try {
            results.push_back(co_await task);
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
    co_return results;
}

/// Which wait ended first, with its value; the others' values are empty.
template <class... T>
struct FirstResult {
    int Index = -1;
    std::tuple<std::optional<Stored<T>>...> Values;

    template <std::size_t I>
    bool Is() const noexcept {
        return Index == static_cast<int>(I);
    }
    template <std::size_t I>
    auto& Get() {
        return *std::get<I>(Values);
    }
};

/// Several waits of which the first one counts; the others are given up. What has already ended wins at once, and a tie
/// goes to the first listed. If the winner was cancelled or failed, so does the whole; how the others end is nobody's
/// concern.
template <class... Awaiters>
class FirstOfAwaiter : public Awaiter<FirstOfAwaiter<Awaiters...>, FirstResult<typename Awaiters::Result...>> {
public:
    using Result = FirstResult<typename Awaiters::Result...>;
    explicit FirstOfAwaiter(Awaiters... waits) : _waits(std::move(waits)...) {}

    bool TryFinish() {
        int index = 0;
        std::apply(
            [&](auto&... wait) {
                ((_winner < 0 && wait.await_ready() ? void(_winner = index) : void(), ++index), ...);
            },
            _waits);
        return _winner >= 0;
    }
    void Enlist() {
        std::apply([&](auto&... wait) { ((wait.SleepFor(*this), wait.EnterToken(), wait.Enlist()), ...); }, _waits);
    }
    Result Take() {
        Result result;
        result.Index = _winner;
        TakeFrom(result, std::index_sequence_for<Awaiters...>());
        return result;
    }

private:
    void FollowerEnded(Wait& ended) override {
        int index = 0;
        std::apply(
            [&](auto&... wait) {
                ((static_cast<Wait*>(&wait) == &ended ? void(_winner = index) : wait.Drop(), ++index), ...);
            },
            _waits);
        this->Finish();
    }

    template <std::size_t... I>
    void TakeFrom(Result& result, std::index_sequence<I...>) {
        (TakeOne<I>(result), ...);
    }
    template <std::size_t I>
    void TakeOne(Result& result) {
        if (static_cast<int>(I) != _winner) {
            if constexpr (requires { std::get<I>(_waits).GiveUp(); }) std::get<I>(_waits).GiveUp();
            return;
        }
        using T = typename std::tuple_element_t<I, std::tuple<Awaiters...>>::Result;
        if constexpr (std::is_void_v<T>) {
            std::get<I>(_waits).await_resume();
            std::get<I>(result.Values).emplace();
        } else {
            std::get<I>(result.Values).emplace(std::get<I>(_waits).await_resume());
        }
    }

    std::tuple<Awaiters...> _waits;
    int _winner = -1;
};

namespace detail {
template <class T>
TaskAwaiter<T> AsAwaiter(const Task<T>& task) {
    return task.WaitAsync({});
}
template <class A>
    requires std::is_base_of_v<Wait, A>
A AsAwaiter(A awaiter) {
    return awaiter;
}
}   // namespace detail

/// `auto first = co_await FirstOf(drags.NextAsync(ct), releases.NextAsync(ct)); if (first.Is<0>()) ...first.Get<0>()`
template <class... Waits>
auto FirstOf(Waits... waits) {
    return FirstOfAwaiter<decltype(detail::AsAwaiter(std::move(waits)))...>(detail::AsAwaiter(std::move(waits))...);
}

}   // namespace base
