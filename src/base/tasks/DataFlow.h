#pragma once
#include <deque>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

#include "base/checks/Guards.h"
#include "base/threads/HomeSource.h"

namespace base {

template <class T>
class IProducer {
public:
    virtual ~IProducer() = default;
    /// A consumer that waits may go on inside the call.
    virtual void Produce(T item) = 0;
};

template <class T>
class IConsumer {
public:
    virtual ~IConsumer() = default;
    /// The oldest item, or none. It never waits.
    virtual std::optional<T> TryConsume() = 0;
    /// The oldest item, or the next one to come. A cancelled token leaves what is queued where it is, unless
    /// `syncExecutionIgnoresCancellation`: then it is still handed out, and the wait alone is cancelled.
    virtual Task<T> ConsumeAsync(CancellationToken token = {}, bool syncExecutionIgnoresCancellation = false) = 0;
};

/// Keeps items in their order until somebody takes them. It outlives those who wait for it.
template <class T>
class IDataFlow : public IProducer<T>, public IConsumer<T> {};

namespace detail {
template <class T>
std::optional<T> TakeFirst(std::deque<T>& queue) {
    if (queue.empty()) return {};
    std::optional<T> item = std::move(queue.front());
    queue.pop_front();
    return item;
}
}   // namespace detail

/// For one thread, with at most one consumer that waits.
template <class T>
class DataQueueFlow final : public IDataFlow<T> {
public:
    DataQueueFlow() = default;
    DataQueueFlow(const DataQueueFlow&) = delete;
    ~DataQueueFlow() override {
        if (Wait* consumer = _consumer.First()) consumer->Cancel();
    }

    void Produce(T item) override {
        if (Wait* consumer = _consumer.First()) {
            static_cast<ItemAwaiter*>(consumer)->Item = std::move(item);
            consumer->Finish();
        } else {
            _queue.push_back(std::move(item));
        }
    }
    std::optional<T> TryConsume() override { return detail::TakeFirst(_queue); }
    Task<T> ConsumeAsync(CancellationToken token = {}, bool syncExecutionIgnoresCancellation = false) override {
        if (!token.IsCancelled() || syncExecutionIgnoresCancellation) {
            if (auto item = TryConsume()) return Task<T>::FromResult(*std::move(item));
        }
        MemberGuard::Verify(_consumer.Empty() || token.IsCancelled(), {},
                            "not be invoked when there already is an executing consuming task");
        return NextAsync(*this, std::move(token));
    }

private:
    struct ItemAwaiter : Awaiter<ItemAwaiter, T> {
        ItemAwaiter(DataQueueFlow& flow, const CancellationToken& token) noexcept
            : Awaiter<ItemAwaiter, T>(token), Flow(flow) {}
        bool TryFinish() const noexcept { return false; }
        void Enlist() noexcept { Flow._consumer.Append(*this); }
        T Take() { return *std::move(Item); }

        DataQueueFlow& Flow;
        std::optional<T> Item;
    };
    static Task<T> NextAsync(DataQueueFlow& flow, CancellationToken token) {
        co_return co_await ItemAwaiter(flow, token);
    }

    std::deque<T> _queue;   // empty while somebody waits
    LinkList<Wait, InSource> _consumer;
};

/// For any number of threads on both sides. Who waits goes on where he waits, so that thread needs a context.
template <class T>
class ConcurrentDataQueueFlow final : public IDataFlow<T> {
public:
    void Produce(T item) override {
        std::vector<HomeSource<>> waiting;
        {
            const std::lock_guard lock(_lock);
            _queue.push_back(std::move(item));
            waiting.swap(_waiting);
        }
        for (const auto& arrived : waiting) arrived.SetResult();   // one gets it, the others wait again
    }
    std::optional<T> TryConsume() override {
        const std::lock_guard lock(_lock);
        return detail::TakeFirst(_queue);
    }
    Task<T> ConsumeAsync(CancellationToken token = {}, bool syncExecutionIgnoresCancellation = false) override {
        for (;;) {
            std::unique_lock lock(_lock);
            if (!token.IsCancelled() || syncExecutionIgnoresCancellation) {
                if (auto item = detail::TakeFirst(_queue)) co_return *std::move(item);
            }
            SyncContextGuard::MemberShouldNotBeInvokedWithoutSyncContext("ConsumeAsync");
            const HomeSource<> arrived;
            const Task<> arrival = arrived.GetTask();
            _waiting.push_back(arrived);
            lock.unlock();
            try {
                co_await arrival.WaitAsync(token);
            } catch (const OperationCancelled&) {
                arrived.SetResult();   // nobody waits for it any more
                // An item from another thread may be here before the word of it.
                if (syncExecutionIgnoresCancellation) {
                    if (auto item = TryConsume()) co_return *std::move(item);
                }
                throw;
            }
        }
    }

private:
    std::mutex _lock;
    std::deque<T> _queue;
    std::vector<HomeSource<>> _waiting;
};

class ConsumerUtils {
public:
    /// The item that must be there.
    template <class T>
    static T Consume(IConsumer<T>& dataFlow) {
        auto item = dataFlow.TryConsume();
        MemberGuard::Verify(item.has_value(), {}, "not be invoked for empty data flow");
        return *std::move(item);
    }
};

}   // namespace base
