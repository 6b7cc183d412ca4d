#include "base/threads/ThreadPoolUtils.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <vector>

#include "base/checks/Guards.h"
#include "base/log/EngineLog.h"
#include "base/threads/WorkerThread.h"

namespace base {
namespace {

using Work = ISyncContext::Work;

struct Queues {
    std::mutex Lock;
    std::condition_variable Changed;
    std::deque<Work> Common;
    int Idle = 0;
    bool IsEnding = false;
};

thread_local bool isPoolThread = false;

/// The way back to one thread of the pool.
class PoolThread final : public ISyncContext {
public:
    explicit PoolThread(std::shared_ptr<Queues> queues) : _queues(std::move(queues)) {}

    void Post(Work work) override {
        const std::lock_guard lock(_queues->Lock);
        _own.push_back(std::move(work));
        _queues->Changed.notify_all();
    }
    void Send(Work work) override {
        if (Current().get() == this) work();
        else PostAndWait(work);
    }

    void RunAll() {
        isPoolThread = true;
        {
            const auto scope = SyncContextScope::Of(shared_from_this());
            while (Work work = Take()) {
                try {
                    work();
                } catch (...) {
                    MakeUnhandled(std::current_exception(), "work on a thread of the pool");
                }
                work = nullptr;
                EndWorkItem();
            }
        }
        EndWorkerThread();
    }

private:
    /// None: the pool ends.
    Work Take() {
        std::unique_lock lock(_queues->Lock);
        ++_queues->Idle;
        _queues->Changed.wait(lock, [this] { return !_own.empty() || !_queues->Common.empty() || _queues->IsEnding; });
        --_queues->Idle;
        auto& queue = _own.empty() ? _queues->Common : _own;
        if (queue.empty()) return {};
        Work work = std::move(queue.front());
        queue.pop_front();
        return work;
    }

    std::shared_ptr<Queues> _queues;
    std::deque<Work> _own;   // under the lock of the queues
};

class ThreadPoolSyncContext final : public ISyncContext {
public:
    ~ThreadPoolSyncContext() override {
        {
            const std::lock_guard lock(_queues->Lock);
            _queues->IsEnding = true;
        }
        _queues->Changed.notify_all();
        for (std::thread& thread : _threads) thread.join();
    }

    void Post(Work work) override {
        ReferenceTypeGuard::ShouldNotBeNull(work, "action");
        const std::lock_guard lock(_queues->Lock);
        _queues->Common.push_back(std::move(work));
        const std::size_t most = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
        if (static_cast<std::size_t>(_queues->Idle) < _queues->Common.size() && _threads.size() < most)
            _threads.emplace_back([thread = std::make_shared<PoolThread>(_queues)] { thread->RunAll(); });
        _queues->Changed.notify_one();
    }
    void Send(Work work) override {
        ReferenceTypeGuard::ShouldNotBeNull(work, "action");
        if (isPoolThread) work();   // so that a full pool does not wait for itself
        else PostAndWait(work);
    }

private:
    std::shared_ptr<Queues> _queues = std::make_shared<Queues>();
    std::vector<std::thread> _threads;   // under the lock of the queues
};

}   // namespace

bool ThreadPoolUtils::IsPoolThread() noexcept { return isPoolThread; }

const std::shared_ptr<ISyncContext>& ThreadPoolUtils::SyncContext() {
    static const std::shared_ptr<ISyncContext> pool = std::make_shared<ThreadPoolSyncContext>();
    return pool;
}

}   // namespace base
