/*
 * Checks locks between threads, a mutex between processes and the settings that switch the thread
 * locks off. The tests hold a lock on one side and ask for it on the other, and wait for a sign
 * that the other side has got there: a queued thread, a promise or a byte in a pipe. The mode in
 * Settings and the log output belong to the whole program, so a test that changes them puts them
 * back.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <deque>
#include <filesystem>
#include <future>

#include "base/Clock.h"
#include "base/log/EngineLog.h"
#include "base/threads/DdMonitor.h"
#include "base/threads/SafeMutex.h"
#include "base/threads/Settings.h"

namespace base {
namespace {

TEST(DdMonitor, refuses_the_wait_that_would_close_a_circle) {
    for (const int count : {2, 3}) {
        // A deque builds its elements in place and does not move them as it grows, so the
        // references given to the threads stay valid.
        std::deque<DdLock> locks;
        for (int i = 0; i < count; ++i) locks.emplace_back("lock" + std::to_string(i));
        std::vector<std::future<void>> others;
        std::string description;
        {
            const auto own = DdMonitor::Lock(locks[0]);
            // Each other thread holds one lock and waits for the next, the last of them for the first lock.
            for (std::size_t i = locks.size() - 1; i > 0; --i) {
                // With three locks, the first thread holds lock2 and waits for lock0, the second
                // holds lock1 and waits for lock2. This thread holds lock0, and its call for lock1
                // would close the circle.
                DdLock& next = locks[(i + 1) % locks.size()];
                others.push_back(std::async(std::launch::async, [&next, &held = locks[i]] {
                    const auto first = DdMonitor::Lock(held);
                    const auto second = DdMonitor::Lock(next);
                }));
                while (DdMonitor::GetWaitingThreads(next).empty()) std::this_thread::yield();
            }
            try {
                const auto second = DdMonitor::Lock(locks[1], 5000);
            } catch (const LockException& error) {
                // The message lists the waits around the whole circle, not just the refused one,
                // which is why each lock is looked for below.
                description = error.what();
            }
        }
        for (auto& other : others) other.get();   // the refused thread gave way, so all others finish
        for (int i = 0; i < count; ++i)
            EXPECT_NE(description.find("try to lock lock" + std::to_string(i)), std::string::npos);
        EXPECT_NE(description.find("ThreadingTest.cpp"), std::string::npos);
    }
}

TEST(DdMonitor, one_thread_may_enter_again_and_leaves_as_often) {
    DdLock lock("own");
    {
        const auto first = DdMonitor::Lock(lock);
        // A time limit of 0 is enough, as the thread already owns the lock.
        auto second = DdMonitor::Lock(lock, 0);
        second.Dispose();
        // The second Dispose does nothing; if it left the lock again, the hold of first would be
        // lost.
        second.Dispose();
        EXPECT_TRUE(DdMonitor::IsLockedByCurrentThread(lock));
        std::thread([&] {
            EXPECT_FALSE(DdMonitor::TryLockAndExecute(lock, [] {}));
            EXPECT_THROW(DdMonitor::Exit(lock), LockException);
        }).join();
    }
    EXPECT_THROW(DdMonitor::Exit(lock), LockException);
    // Asked from another thread, because the owner could enter in any case and would prove
    // nothing.
    EXPECT_TRUE(std::async(std::launch::async, [&] { return DdMonitor::TryLockAndExecute(lock, [] {}); }).get());
    EXPECT_EQ(DdMonitor::GetOwningThread(lock), std::thread::id());
}

TEST(DdMonitor, a_wait_ends_at_its_time_out) {
    DdLock lock("busy");
    // Kept behind a pointer so that the lock can be let go in the middle of the test.
    auto held = std::make_unique<DdMonitorCookie>(DdMonitor::Lock(lock));
    std::async(std::launch::async, [&] {
        EXPECT_THROW(static_cast<void>(DdMonitor::Lock(lock, 10)), LockException);
        EXPECT_FALSE(DdMonitor::TryEnter(lock, TimeSpan{10'000}));
        // 25 days are 2,160,000,000 ms, more than a signed 32-bit number holds, and are refused
        // before any waiting.
        EXPECT_THROW(DdMonitor::TryEnter(lock, TimeSpan::FromDays(25)), std::out_of_range);
        // Gives a limit to a Lock that names none; -1 switches this off again.
        DdMonitor::LockTimeoutForce = 20;
        try {
            static_cast<void>(DdMonitor::Lock(lock));
            ADD_FAILURE() << "locked what another thread holds";
        } catch (const LockException& error) {
            EXPECT_STREQ(error.what(), "Lock timeout exception (LockTimeoutForce is set to 20 ms)");
        }
        DdMonitor::LockTimeoutForce = -1;
    }).get();

    EngineLog::SetOutput([](const auto&) {});
    std::promise<void> impatient;
    auto patient = std::async(std::launch::async, [&] {
        // With a callback, running out of time does not end the wait: the callback is told and the
        // thread waits on until it gets the lock.
        const auto cookie = DdMonitor::Lock(lock, 10, [&](DdLock&) { impatient.set_value(); });
        return DdMonitor::IsLockedByCurrentThread(lock);
    });
    impatient.get_future().get();
    held = nullptr;
    EXPECT_TRUE(patient.get());
    EngineLog::SetOutput({});
}

TEST(DdMonitor, keeps_threads_apart) {
    DdLock lock("counter");
    int count = 0;
    std::vector<std::thread> threads;
    for (int t = 0; t < 4; ++t) {
        threads.emplace_back([&] {
            for (int i = 0; i < 2000; ++i) {
                const auto cookie = DdMonitor::Lock(lock);
                // A plain int, so increments would get lost if two threads were ever inside
                // together.
                ++count;
            }
        });
    }
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(count, 8000);
}

TEST(DdMonitor, locks_nothing_in_single_thread_mode) {
    DdLock lock("unused");
    EXPECT_THROW(Settings::SetSinglethreadMode({}), std::invalid_argument);
    Settings::SetSinglethreadMode([](int, const std::function<void()>& action) { action(); });
    {
        const auto cookie = DdMonitor::Lock(lock);
        // Another thread gets in while the cookie is held, since this mode locks nothing.
        EXPECT_TRUE(std::async(std::launch::async, [&] { return DdMonitor::TryLockAndExecute(lock, [] {}); }).get());
    }
    Settings::SetMultithreadMode();
}

TEST(Settings, say_that_the_program_runs_in_a_browser_only_when_that_is_claimed) {
    Settings::SetEnginePlatform();
    EXPECT_FALSE(Settings::IsEngineWebGL());
    Settings::ForceWebGL = true;
    EXPECT_TRUE(Settings::IsEngineWebGL());
    Settings::ForceWebGL = false;
}

TEST(SafeMutex, is_free_again_when_its_process_dies) {
    // Built before the fork, so both processes use the same name; the process id keeps parallel
    // test runs apart.
    const std::string name = "test/mutex " + std::to_string(getpid());
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t child = fork();
    if (child == 0) {
        SafeMutex mutex(name);
        mutex.Lock();
        // Tells the parent that the mutex is now held.
        static_cast<void>(!write(ready[1], "x", 1));
        pause();
        // Ends the child here if pause returns, so that it never runs on into the other tests.
        _exit(0);
    }
    char byte;
    ASSERT_EQ(read(ready[0], &byte, 1), 1);
    SafeMutex mutex(name);
    EXPECT_THROW(mutex.Lock(0), std::runtime_error);
    EXPECT_FALSE(mutex.Release());
    kill(child, SIGKILL);
    // Waits until the child is really dead, as only then is its mutex free.
    waitpid(child, nullptr, 0);

    std::string logged;
    EngineLog::SetOutput([&](const EngineLog::Line& line) { logged += line.Message; });
    mutex.Lock();
    EXPECT_TRUE(logged.starts_with("AbandonedMutexException on Lock mutex " + name));
    EXPECT_TRUE(mutex.Release());
    logged.clear();
    mutex.Lock(0);
    // After a proper Release the next Lock has nothing to report.
    EXPECT_EQ(logged, "");
    EngineLog::SetOutput({});
    // The slash in the name has become an underscore in the file name.
    std::filesystem::remove(std::filesystem::temp_directory_path() /
                            ("test_mutex " + std::to_string(getpid()) + ".lock"));
}

}   // namespace
}   // namespace base
