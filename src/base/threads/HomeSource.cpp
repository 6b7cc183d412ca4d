/*
 * Keeps for each thread the sources it still waits on, under numbers that are unique in the whole
 * process. Other threads carry only the number, so the table needs no lock.
 */
#include "base/threads/HomeSource.h"

#include <atomic>
#include <unordered_map>

#include "base/log/EngineLog.h"

namespace base::detail {
namespace {
thread_local std::unordered_map<std::uint64_t, std::shared_ptr<void>> open;
}

std::uint64_t OpenAnswers::Add(std::shared_ptr<void> source) {
    static std::atomic<std::uint64_t> last = 0;
    const std::uint64_t number = ++last;
    open.emplace(number, std::move(source));
    return number;
}

std::shared_ptr<void> OpenAnswers::Find(std::uint64_t number) {
    const auto found = open.find(number);
    return found == open.end() ? nullptr : found->second;
}

// Removes the entry before the source is used, so a second end finds nothing and changes nothing.
std::shared_ptr<void> OpenAnswers::Take(std::uint64_t number) {
    auto source = Find(number);
    open.erase(number);
    return source;
}

void OpenAnswers::ReportUnheard() {
    EngineLog::Error(
        "A task on a thread without a SyncContext waits for ever: another thread has ended what it waits for");
}

}   // namespace base::detail
