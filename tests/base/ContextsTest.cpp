// Work that crosses threads. These also run under the thread sanitizer.
#include <gmock/gmock.h>

#include <algorithm>
#include <future>
#include <thread>

#include "ErrorOf.h"
#include "base/log/EngineLog.h"
#include "base/tasks/Frames.h"
#include "base/threads/AsyncActionSynchronizationContext.h"
#include "base/threads/FramesScope.h"
#include "base/threads/Locks.h"
#include "base/threads/SingleThreadSyncContext.h"
#include "base/threads/ThreadPoolUtils.h"

using namespace base;

namespace {

// Each thread gets its own copy of the work and its index. What the work captures by reference
// must live until Join, and Join must be called, because destroying a running std::thread ends the
// program.
std::vector<std::thread> Start(int count, const std::function<void(int)>& work) {
    std::vector<std::thread> threads;
    for (int i = 0; i < count; ++i) threads.emplace_back(work, i);
    return threads;
}
void Join(std::vector<std::thread>& threads) {
    for (auto& thread : threads) thread.join();
}

}   // namespace

TEST(SingleThreadSyncContext, loses_nothing_that_other_threads_post_while_loops_nest) {
    const auto context = std::make_shared<SingleThreadSyncContext>();
    constexpr int threadCount = 4, items = 500;
    // Starts at -1, so that the first item, 0, also finds its predecessor i - 1.
    std::vector<int> last(threadCount, -1);
    // A plain int is enough, because every increment runs on the context's thread, through Post or
    // Send.
    int run = 0;
    bool sentRanAhead = false;
    auto threads = Start(threadCount, [&](int thread) {
        for (int i = 0; i < items; ++i) {
            context->Post([&, thread, i] {
                EXPECT_EQ(std::exchange(last[static_cast<std::size_t>(thread)], i), i - 1);   // each in its order
                if (++run % 100 != 0) return;
                // Sent from the context's own thread, it must run at once; put at the end of the
                // queue, it would wait for the item that is sending it.
                context->Send([&] { sentRanAhead = true; });
                EXPECT_TRUE(std::exchange(sentRanAhead, false));
                // Every hundredth item starts a loop inside the running one, and Tick another.
                // Items run there must still keep each thread's order.
                context->RunTask([] { return Task<>::Done(); });
                context->Tick();
            });
        }
        context->Send([&] { ++run; });
    });
    // The threads are joined on the pool while this thread goes on running items. Joining them
    // here would never end, since each finishes with a Send that waits for this thread.
    context->RunTask([&] { return ThreadPoolUtils::DoAsync([&] { Join(threads); }); });
    context->Tick();
    // Each thread posts 500 items and sends one more: 4 * 501 = 2004.
    EXPECT_EQ(run, threadCount * (items + 1));
    std::thread([&] { EXPECT_THROW(context->Tick(), std::exception); }).join();   // it is not this thread's
    ThreadGuard::ShouldHaveId(context->Thread(), context->ThreadId());
    EXPECT_EQ(ErrorOf([] { ThreadGuard::ShouldHaveId(nullptr, 3, "owner"); }),
              "The value \"owner\" (base::ThreadHandle : null) should have id (int : 3).");
}

TEST(SingleThreadSyncContext, runs_a_task_to_its_end_whatever_items_do) {
    const auto context = std::make_shared<SingleThreadSyncContext>();
    // The source is taken by value, so the coroutine keeps its own handle on it while it waits.
    const auto fail = [](CompletionSource<int> source) -> Task<int> {
        const int value = co_await source;
        if (value < 0) throw std::runtime_error("it is negative");
        co_return value;
    };
    for (const int value : {5, -1}) {
        CompletionSource<int> source;
        // This exception belongs to no task being run, so RunTask must go on to the next item,
        // which completes the source.
        context->Post([] { throw OperationCancelled{}; });   // another's cancellation
        context->Post([=]() mutable { source.TrySetResult(value); });
        const auto run = [&] { return context->RunTask([&] { return fail(source); }); };
        if (value > 0) EXPECT_EQ(run(), value);
        else EXPECT_THROW(run(), TaskRunException);
    }
    EXPECT_EQ(context->ItemsCount(), 0);
}

TEST(RunOn, brings_results_and_failures_home_between_frames) {
    FrameLoop loop;
    // Makes the loop this thread's context, to which awaited pool work returns.
    const FramesScope scope(loop);
    const auto home = std::this_thread::get_id();
    bool isDone = false;
    const auto work = [](FrameLoop& frames, std::thread::id home, bool& isDone) -> Task<> {
        const std::string text = co_await ThreadPoolUtils::DoAsync([] { return std::string("from afar"); });
        EXPECT_EQ(text, "from afar");
        EXPECT_EQ(std::this_thread::get_id(), home);
        // Asynchronous work waits for others in its turn, and goes on where it began.
        const bool stayed = co_await ThreadPoolUtils::DoTaskAsync([]() -> Task<bool> {
            constexpr auto ask = []() -> Task<bool> {
                const auto thread = std::this_thread::get_id();
                for (int i = 0; i < 20; ++i) co_await ThreadPoolUtils::DoAsync([] { std::this_thread::yield(); });
                co_return thread == std::this_thread::get_id();
            };
            return ask();
        });
        EXPECT_TRUE(stayed);
        std::string failure;
        try {
            co_await ThreadPoolUtils::DoAsync([] { throw std::runtime_error("no such file"); });
        } catch (const std::exception& error) {
            failure = error.what();
        }
        EXPECT_EQ(failure, "no such file");
        co_await frames.NextAsync();
        isDone = true;
    };
    Forget(work(loop, home, isDone), "the test");
    // Gives up after 20,000 rounds of at least 100 microseconds, some two seconds, so a lost
    // result fails the test and does not hang it.
    for (int i = 0; i < 20'000 && !isDone; ++i) {
        loop.RunFrame(0.01f);
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    EXPECT_TRUE(isDone);
}

TEST(ThreadPoolUtils, a_thread_begins_with_its_own_work_as_others_may_wait_for_that) {
    // Whether the order matters depends on which thread takes what, hence twenty tries.
    for (int i = 0; i < 20; ++i) {
        ManualResetEvent own, end;
        ThreadPoolUtils::Post([&] {
            // Goes to the pool thread's own context, while the next Post goes to the pool. If this
            // thread took the pool's item first, it would wait for the event that only its own
            // work can set.
            ISyncContext::Current()->Post([&] { own.Set(); });
            ThreadPoolUtils::Post([&] {
                own.WaitOrException(5'000);
                end.Set();
            });
        });
        // Keeps both events alive, as the posted work refers to them.
        end.WaitOrException(10'000);
    }
}

TEST(ThreadPoolUtils, nobody_waits_in_vain_while_the_program_ends) {
    using Call = std::packaged_task<void()>;
    // The future becomes ready in two ways: the call runs, or its last owner drops it and the
    // promise is broken. Either will do; only a call that is kept and never run leaves the asker
    // waiting.
    const auto ask = [](const std::function<void(std::function<void()>)>& post) {
        auto call = std::make_shared<Call>([] {});
        const auto hasRunOrIsDropped = call->get_future();
        // Hands over the only reference. If one stayed in this function, dropping the posted call
        // would not break the promise.
        post([call = std::exchange(call, nullptr)] { (*call)(); });
        // Leaves with code 1 without running destructors, which could hang themselves; the parent
        // expects 0.
        if (hasRunOrIsDropped.wait_for(std::chrono::seconds(10)) != std::future_status::ready) std::_Exit(1);
    };
    const auto work = [ask] {
        // The delay is far longer than the ten seconds allowed, so this passes only if the ending
        // timers run or drop what they still hold.
        ask([](auto call) { ThreadingUtils::RunDelayedAction(60'000, std::move(call)); });   // until the timers end
        ask([](auto call) { ThreadingUtils::RunDelayedAction(0, std::move(call)); });
        ask(ThreadPoolUtils::Post);
    };
    // Static objects are destroyed in the reverse order of their making, so the order of first use
    // decides whether pool or timers go first. The work runs on whichever was used first and is
    // still asking while the other is already gone.
    const auto end = [&](bool isPoolFirst) {   // what was used first is the last to go
        if (isPoolFirst) ThreadPoolUtils::Post(work);
        ThreadingUtils::RunDelayedAction(0, isPoolFirst ? std::function([] {}) : work);
        ThreadPoolUtils::Post([] {});
        // Gives the work time to begin and to wait before the exit starts.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        std::exit(0);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe");   // others have begun threads
    EXPECT_EXIT(end(true), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(end(false), testing::ExitedWithCode(0), "");
}

TEST(FramesScope, whoever_sends_to_a_thread_that_ends_is_not_left_waiting) {
    // Outlives the block below, because the loop has to end while the thread may still be sending.
    // It is joined only afterwards.
    std::thread sender;
    std::string error;
    {
        FrameLoop loop;
        const FramesScope scope(loop);
        // Current() is evaluated here, in the capture, and so gives this thread's context and not
        // the new one's. The loop runs no frame, so the Send can end only through the error.
        sender = std::thread(
            [&error, context = ISyncContext::Current()] { error = ErrorOf([&] { context->Send([] {}); }); });
    }
    sender.join();
    EXPECT_THAT(error, testing::HasSubstr("ended before"));
}

TEST(AsyncActionSynchronizationContext, runs_in_order_and_goes_on_after_failures) {
    EngineLog::SetOutput([](const auto&) {});
    int reported = 0;
    const auto listening = EngineLog::Listen([&](const EngineLog::Line&) { ++reported; });
    std::vector<int> order;
    {
        // The inner block ends before the checks, because the last item is posted without a Flush
        // and has to be done when the context is destroyed. After that the list can be read
        // without a lock.
        AsyncActionSynchronizationContext context;
        for (int burst = 0; burst < 20; ++burst) {
            for (int i = 0; i < 3; ++i) context.Post([&, burst, i] { order.push_back(burst * 3 + i); });
            // Every second burst waits until the queue is empty, so posting is tried both on an
            // idle context and on a busy one.
            if (burst % 2) context.Flush();
        }
        // Nobody waits for a posted item, so its failure goes to the log; that of a sent one goes
        // to its sender. Hence one report in all.
        context.Post([] { throw std::runtime_error("the disk is full"); });
        EXPECT_EQ(ErrorOf([&] { context.Send([] { throw std::runtime_error("for the sender"); }); }), "for the sender");
        context.Post([&] {   // who runs there does not wait for himself
            // Twenty bursts of three have written 0 to 59, so 60 keeps the list sorted and makes
            // 61 entries.
            context.Send([&] { order.push_back(60); });
            context.Flush();
        });
    }
    EXPECT_EQ(order.size(), 61u);
    EXPECT_TRUE(std::ranges::is_sorted(order));
    EXPECT_EQ(reported, 1);
}

TEST(AsyncActionSynchronizationContext, runs_on_the_caller_when_the_system_refuses_a_thread) {
    AsyncActionSynchronizationContext context;
    std::thread::id ranOn;
    pthread_attr_t usual, refused;
    pthread_getattr_default_np(&usual);
    pthread_getattr_default_np(&refused);
    // Three quarters of the address range cannot be reserved, so starting a thread fails as long
    // as this is the default.
    pthread_attr_setstacksize(&refused, ~std::size_t{0} / 4 * 3);   // nowhere is so much room
    pthread_setattr_default_np(&refused);
    context.Post([&] { ranOn = std::this_thread::get_id(); });
    // The default holds for the whole process, so it is put back before anything else can start a
    // thread.
    pthread_setattr_default_np(&usual);
    EXPECT_EQ(ranOn, std::this_thread::get_id());
    // The earlier refusal is not final: with the usual default the context gets a thread of its
    // own.
    context.Send([&] { ranOn = std::this_thread::get_id(); });
    EXPECT_NE(ranOn, std::this_thread::get_id());
}

TEST(Locks, say_what_took_too_long) {
    Semaphore semaphore(1);
    // Does not wait for the semaphore; if it gets it, it gives it back when the lambda ends.
    const auto takeNow = [&] { const auto held = SemaphoreMonitor::GetNow(semaphore); };
    {
        const SemaphoreMonitor held(semaphore, -1);
        EXPECT_EQ(ErrorOf(takeNow), "Timeout for Semaphore > 0");
    }
    // The holder went with the block above, so now nothing is thrown and the text is empty.
    EXPECT_EQ(ErrorOf(takeNow), "");
    ManualResetEvent event;
    EXPECT_EQ(ErrorOf([&] { event.WaitOrException(0); }), "Timeout for ManualResetEvent > 0");
    ThreadingUtils::RunDelayedAction(1, [&] { event.Set(); });
    event.WaitOrException(10'000);
    // The event stays set after a wait, and the waits below would be over at once without this.
    event.Reset();
    CancellationSource patience;
    // Two waiters on one event: cancelling the first must leave the second waiting until Set.
    const auto impatient = event.WaitAsync(patience.Token()), patient = event.WaitAsync({});
    patience.Cancel();
    EXPECT_TRUE(impatient.IsDone() && !patient.IsDone());
    event.Set();
    EXPECT_TRUE(patient.IsDone());
    EXPECT_EQ(ErrorOf([] { const auto held = LockWrapper::Lock(nullptr, "The list"); }), "The list (1).");
}

TEST(ThreadingUtils, a_delayed_action_may_wait_for_another) {
    ManualResetEvent first, second;
    // Blocks one delayed action until a later one has run. If they ran strictly one after another,
    // the second would never get its turn.
    ThreadingUtils::RunDelayedAction(0, [&] {
        first.WaitOrException(5'000);
        second.Set();
    });
    ThreadingUtils::RunDelayedAction(1, [&] { first.Set(); });
    second.WaitOrException(10'000);
}

TEST(Locks, an_upgrade_to_a_writer_lets_no_other_writer_in_between) {
    ReaderWriterLock lock;
    int value = 0;
    auto threads = Start(4, [&](int) {
        for (int i = 0; i < 200; ++i) {
            auto reader = lock.UseUpgradeableReadLock();
            // Read before the upgrade and written after it. If another writer came in between, its
            // increment would be overwritten and the sum fall below 4 * 200 + 200 = 1000.
            const int seen = value;
            const auto writer = reader.Upgrade();
            value = seen + 1;
        }
    });
    for (int i = 0; i < 200; ++i) {
        const auto writer = lock.UseWriteLock();
        ++value;
    }
    Join(threads);
    const auto reader = lock.UseReadLock();
    EXPECT_EQ(value, 1000);
}

TEST(RegExUtils, an_sql_name_holds_nothing_that_sql_could_read) {
    EXPECT_TRUE(RegExUtils::ValidateSqlName("Player_1") && RegExUtils::ValidateSqlName(""));
    // The newline at the end is worth its own case, since in some regex dialects $ also matches
    // just before it. The dot is refused here but allowed in a table name, where it follows the
    // schema.
    for (const char* name : {"a-b", "a b", "a.b", "a\n", "é"}) EXPECT_FALSE(RegExUtils::ValidateSqlName(name)) << name;
    EXPECT_TRUE(RegExUtils::ValidateSqlTableName("main.Player"));
}
