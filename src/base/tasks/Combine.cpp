/*
 * Awaits the listed tasks in turn and holds back the first exception until the last task has
 * ended.
 */
#include "base/tasks/Combine.h"

namespace base {

Task<> WhenAll(std::vector<Task<>> tasks) {
    std::exception_ptr failure;
    for (const Task<>& task : tasks) {
        try {
            co_await task;
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
}

}   // namespace base
