#include "base/threads/ThreadPoolUtils.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <system_error>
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
    std::size_t Threads = 0;
    std::size_t Idle = 0;   // of them, those without work or tasks
    bool IsFull = false;    // one more was needed, and could not be had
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
        // Tasks that wait go on here alone, so other work would hold them up. It goes elsewhere as long as it can.
        const bool hasTasks = HasTasks();
        std::unique_lock lock(_queues->Lock);
        const bool isIdle = !hasTasks && _own.empty();
        const auto hasCommon = [&] {
            const std::size_t count = _queues->Common.size();
            return hasTasks ? _queues->IsFull && _queues->Idle < count : count > 0;
        };
        // Work that still runs may post more and wait for it, so the idle ones stay until there is none.
        const auto mayEnd = [&] { return _queues->IsEnding && (hasTasks || _queues->Idle == _queues->Threads); };
        _queues->Idle += isIdle;
        _queues->Changed.wait(lock, [&] { return !_own.empty() || hasCommon() || mayEnd(); });
        _queues->Idle -= isIdle;
        // What was posted counts on the idle ones, so it comes first there.
        auto& queue = hasCommon() && (_own.empty() || isIdle) ? _queues->Common : _own;
        if (queue.empty()) {
            --_queues->Threads;
            _queues->Changed.notify_all();
            return {};
        }
        Work work = std::move(queue.front());
        queue.pop_front();
        return work;
    }

    std::shared_ptr<Queues> _queues;
    std::deque<Work> _own;   // under the lock of the queues
};

class ThreadPoolSyncContext final : public ISyncContext {
public:
    /// Returns when all has run. What comes later is dropped.
    void End() {
        std::unique_lock lock(_queues->Lock);
        _queues->IsEnding = true;
        _queues->Changed.notify_all();
        _queues->Changed.wait(lock, [this] { return _queues->Threads == 0; });
        lock.unlock();
        for (std::thread& thread : _threads) thread.join();
    }

    void Post(Work work) override {
        ReferenceTypeGuard::ShouldNotBeNull(work, "action");
        const std::lock_guard lock(_queues->Lock);
        if (_queues->IsEnding && _queues->Threads == 0) return;
        if (_queues->Idle <= _queues->Common.size() && !StartThread()) _queues->IsFull = true;
        _queues->Common.push_back(std::move(work));
        _queues->Changed.notify_all();
    }
    void Send(Work work) override {
        ReferenceTypeGuard::ShouldNotBeNull(work, "action");
        if (isPoolThread) work();   // so that a full pool does not wait for itself
        else PostAndWait(work);
    }

private:
    /// False: those that are there have to do.
    bool StartThread() {
        static const std::size_t most = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
        if (_queues->Threads == most) return false;
        try {
            _threads.emplace_back([thread = std::make_shared<PoolThread>(_queues)] { thread->RunAll(); });
        } catch (const std::system_error&) {
            if (_queues->Threads == 0) throw;
            return false;
        }
        ++_queues->Threads;
        return true;
    }

    std::shared_ptr<Queues> _queues = std::make_shared<Queues>();
    std::vector<std::thread> _threads;   // under the lock of the queues
};

}   // namespace

bool ThreadPoolUtils::IsPoolThread() noexcept { return isPoolThread; }

const std::shared_ptr<ISyncContext>& ThreadPoolUtils::SyncContext() {
    static const auto made = std::make_shared<ThreadPoolSyncContext>();
    static auto* pool = new std::shared_ptr<ISyncContext>(made);   // never destroyed: a timer may outlast its threads
    static struct AtExit {
        ~AtExit() { made->End(); }
    } atExit;
    return *pool;
}

}   // namespace base
