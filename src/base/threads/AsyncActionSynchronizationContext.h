#pragma once
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <mutex>
#include <thread>

#include "base/threads/SyncContext.h"

namespace base {

/// Runs what is posted one after the other on a thread of its own, which starts with the first item and ends when the
/// queue is empty: for files that must not hold up a frame. An item may not start tasks that wait, since its thread
/// ends. In single-thread mode, and when the system has no thread to give, everything runs at once on the caller.
class AsyncActionSynchronizationContext final : public ISyncContext {
public:
    ~AsyncActionSynchronizationContext() override;

    /// A failure is reported as unhandled, and the next item runs.
    void Post(Work work) override;
    /// Raises what the work raised.
    void Send(Work work) override;
    /// Waits until all that was posted before has run. An item of this context does not wait for itself.
    void Flush();
    void Dispose() { Flush(); }

private:
    void RunAll();
    bool IsOwnThread() const noexcept;

    std::mutex _lock;
    std::condition_variable _ran;
    std::deque<Work> _items;
    std::uint64_t _posted = 0, _finished = 0;
    bool _isWorking = false;
    std::thread _worker;
};

}   // namespace base
