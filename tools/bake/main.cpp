// Makes beforehand what would be slow to make in the game. Every build runs it; only what has changed is made anew.
#include <fmt/format.h>

#include <atomic>
#include <thread>

#include "Kinds.h"
#include "base/log/CrashReporter.h"
#include "platform/assets/BakedFile.h"

namespace {

/// Runs the job for every index on all processors.
void ForAll(std::size_t count, const std::function<void(std::size_t)>& job) {
    // The counter hands out each index once. With 3 jobs, whoever draws 3 or more stops. A job
    // must not let an exception out, as that would end the program on a helper thread.
    std::atomic<std::size_t> next = 0;
    const auto work = [&] {
        for (std::size_t i; (i = next++) < count;) job(i);
    };
    // The helpers are joined when this goes out of scope, so ForAll returns only after the last
    // job, and next and work outlive them.
    std::vector<std::jthread> helpers;
    // Counts from 1 because the calling thread works too. If the number of processors is unknown
    // it is 0, and the caller does everything alone.
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) helpers.emplace_back(work);
    work();
}

int BakeAll() {
    const auto begin = std::chrono::steady_clock::now();
    const platform::ContentPaths paths = platform::ContentPaths::Find();
    std::vector<bake::Work> works;
    for (const auto kind : {bake::Fonts, bake::Figures, bake::Sounds, bake::Pictures})
        for (bake::Work& work : kind(paths)) works.push_back(std::move(work));

    std::atomic<int> made = 0, failed = 0;
    ForAll(works.size(), [&](std::size_t i) {
        try {
            // What needs no making counts neither as made nor as failed.
            if (platform::BakedFile::Refresh(paths, works[i].Name, works[i].Version)) return;
            works[i].Make();
            made++;
        } catch (const std::exception& fault) {
            // One failure does not stop the other works, but the exit code of 1 still tells the
            // build.
            failed++;
            fmt::print(stderr, "{}\n", fault.what());
        }
    });
    const std::chrono::duration<float> seconds = std::chrono::steady_clock::now() - begin;
    if (made) fmt::print("baked {} of {} files in {:.1f} s\n", made.load(), works.size(), seconds.count());
    return failed ? 1 : 0;
}

}   // namespace

int main() {
    const base::CrashReporter reporter(base::CrashReporter::Settings::BesideProgram());
    try {
        return BakeAll();
    } catch (const std::exception& fault) {
        fmt::print(stderr, "{}\n", fault.what());
        return 1;
    }
}
