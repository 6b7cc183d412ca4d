#include "base/threads/AsyncActionSynchronizationContext.h"

#include <exception>
#include <system_error>
#include <utility>

#include "base/log/EngineLog.h"
#include "base/threads/Settings.h"

namespace base {
namespace {
thread_local const AsyncActionSynchronizationContext* working = nullptr;   // whose worker this thread is
}

AsyncActionSynchronizationContext::~AsyncActionSynchronizationContext() {
    Flush();
    if (_worker.joinable()) _worker.join();
}

bool AsyncActionSynchronizationContext::IsOwnThread() const noexcept { return working == this; }

void AsyncActionSynchronizationContext::Post(Work work) {
    if (!Settings::IsMultithreadMode) return work();
    std::unique_lock lock(_lock);
    _items.push_back(std::move(work));
    ++_posted;
    if (std::exchange(_isWorking, true)) return;
    if (_worker.joinable()) _worker.join();   // it has found the queue empty and needs the lock no more
    try {
        _worker = std::thread([this] { RunAll(); });
    } catch (const std::system_error&) {   // there is room for no further thread
        lock.unlock();
        RunAll();
    }
}

void AsyncActionSynchronizationContext::RunAll() {
    const auto* const before = std::exchange(working, this);
    // Not owned: the destructor waits for this thread.
    const auto scope = SyncContextScope::Of(std::shared_ptr<ISyncContext>(std::shared_ptr<void>(), this));
    std::unique_lock lock(_lock);
    while (!_items.empty()) {
        Work work = std::move(_items.front());
        _items.pop_front();
        lock.unlock();
        try {
            work();
        } catch (...) {
            MakeUnhandled(std::current_exception(), "work in the background");
        }
        work = nullptr;   // what it held goes before anybody hears that it has run
        lock.lock();
        ++_finished;
        _ran.notify_all();
    }
    _isWorking = false;
    working = before;
}

void AsyncActionSynchronizationContext::Send(Work work) {
    if (!Settings::IsMultithreadMode || IsOwnThread()) return work();
    std::exception_ptr error;
    bool hasRun = false;   // under the lock
    Post([&] {
        try {
            work();
        } catch (...) {
            error = std::current_exception();
        }
        const std::lock_guard lock(_lock);
        hasRun = true;
    });
    std::unique_lock lock(_lock);
    _ran.wait(lock, [&] { return hasRun; });
    if (error) std::rethrow_exception(error);
}

void AsyncActionSynchronizationContext::Flush() {
    if (IsOwnThread()) return;
    std::unique_lock lock(_lock);
    _ran.wait(lock, [&, last = _posted] { return _finished >= last; });
}

}   // namespace base
