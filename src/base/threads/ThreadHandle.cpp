/*
 * Gives each thread a handle when it first asks for its own, and lets other threads break its
 * waits. Interrupt requests a stop on the handle's stop source, and Wait listens to that source's
 * token; a request made before the wait stays pending until then.
 */
#include "base/threads/ThreadHandle.h"

#include <pthread.h>

namespace base {
namespace {

std::string NameOfThisThread() {
    char name[16] = "";
    pthread_getname_np(pthread_self(), name, sizeof name);
    return name;
}

int NextId() {
    static std::atomic<int> count = 0;
    return ++count;
}

}   // namespace

ThreadHandle::ThreadHandle() : Id(NextId()), Name(NameOfThisThread()) {}

const std::shared_ptr<ThreadHandle>& ThreadHandle::Current() {
    // The name is read once, here, so a thread should be named before its first call.
    thread_local const std::shared_ptr<ThreadHandle> current(new ThreadHandle());
    return current;
}

void ThreadHandle::Interrupt() {
    const std::lock_guard lock(_lock);
    _interruption.request_stop();
}

bool ThreadHandle::Wait(std::condition_variable_any& changed, std::unique_lock<std::mutex>& lock,
                        const std::function<bool()>& isReady, std::optional<std::chrono::milliseconds> timeout) {
    ThreadHandle& self = *Current();
    const std::stop_token interruption = [&] {
        const std::lock_guard own(self._lock);
        return self._interruption.get_token();
    }();
    const bool wasReady = [&] {
        const WaitingMark mark;
        return timeout ? changed.wait_for(lock, interruption, *timeout, isReady)
                       : changed.wait(lock, interruption, isReady);
    }();
    // Being ready wins: the interruption then stays pending for a later wait.
    if (!wasReady && interruption.stop_requested()) {
        const std::lock_guard own(self._lock);
        // A stop request cannot be taken back, so without a new source every later wait that is
        // not ready would throw too.
        self._interruption = std::stop_source();
        throw ThreadInterruptedException();
    }
    return wasReady;
}

}   // namespace base
