#pragma once
#include <memory>

#include "base/tasks/DataFlow.h"
#include "engine/Fwd.h"

namespace engine {

/// A queue between who makes things and the one who works on them. Unlike a bus it keeps what comes while nobody reads.
template <class T>
using Channel = std::shared_ptr<IDataFlow<T>>;

struct ChannelUtils {
    /// For the main thread. Where other threads write, make a `ConcurrentDataQueueFlow`.
    template <class T>
    static Channel<T> Create() {
        return std::make_shared<DataQueueFlow<T>>();
    }
    /// False: there is no channel.
    template <class T>
    static bool TryWrite(const Channel<T>& channel, std::type_identity_t<T> value) {
        if (channel) channel->Produce(std::move(value));
        return channel != nullptr;
    }
    /// Calls `action` with each value, also with those that wait already, until the token ends it.
    template <class T, class Action>
    static void ReadAllForeachAsync(const Channel<T>& reader, Action action, CancellationToken token) {
        Forget(ReadAllAsync<T, Action>(reader, std::move(action), std::move(token)), "the reader of a channel");
    }

private:
    template <class T, class Action>
    static Task<> ReadAllAsync(Channel<T> reader, Action action, CancellationToken token) {
        for (;;) action(co_await reader->ConsumeAsync(token));
    }
};

}   // namespace engine
