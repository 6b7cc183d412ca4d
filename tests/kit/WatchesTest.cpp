// What watches threads and tasks. These also run under the thread sanitizer.
#include <gmock/gmock.h>

#include <thread>

#include "ErrorOf.h"
#include "base/log/EngineLog.h"
#include "base/threads/Locks.h"
#include "base/threads/SingleThreadSyncContext.h"
#include "base/threads/SyncContextUtils.h"
#include "kit/tasks/TaskAggregator.h"
#include "kit/tasks/TaskGuard.h"
#include "kit/tasks/TaskUtils.h"
#include "kit/threads/ThreadResponseController.h"
#include "kit/threads/TimeoutWatch.h"

using namespace base;
using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

/// What nobody handled; any thread may add to it.
class Unhandled {
public:
    // Lines may come from any thread, hence the lock. Other levels wake a waiter as well, but
    // leave the text as it is, so NextText looks at the text again.
    Unhandled() {
        EngineLog::SetOutput([this](const EngineLog::Line& line) {
            const std::lock_guard lock(_lock);
            if (line.Level == LogLevel::Exception) _text += line.Message;
            _came.notify_all();
        });
    }
    // There is one output for the whole process, so two of these must not overlap: the second
    // would replace the first, and either destructor clears it.
    ~Unhandled() { EngineLog::SetOutput({}); }
    std::string Text() const {
        const std::lock_guard lock(_lock);
        return _text;
    }
    /// Waits for the first.
    std::string NextText() {
        // Gives up after ten seconds and returns an empty text, so a report that never comes fails
        // the test instead of hanging it.
        std::unique_lock lock(_lock);
        _came.wait_for(lock, 10s, [this] { return !_text.empty(); });
        return _text;
    }

private:
    mutable std::mutex _lock;
    std::condition_variable _came;
    std::string _text;
};

using Clock = std::chrono::steady_clock;

const std::exception_ptr kBroken = std::make_exception_ptr(std::runtime_error("broken"));

}   // namespace

TEST(SyncContextUtils, a_context_that_answers_no_more_is_reported_and_its_thread_woken) {
    Unhandled unhandled;
    ManualResetEvent never;
    std::atomic<bool> isWoken = false;
    std::thread hanging([&] {
        const auto context = std::make_shared<SingleThreadSyncContext>();
        SyncContextUtils::BeginDetectHang(context, 1s);
        // Ticks for longer than the 1 s limit, so the empty text afterwards shows that answering
        // is what keeps the watch quiet.
        for (const auto end = Clock::now() + 1200ms; Clock::now() < end; std::this_thread::sleep_for(1ms))
            context->Tick();
        EXPECT_EQ(unhandled.Text(), "");
        EXPECT_THROW(never.Wait(), ThreadInterruptedException);
        isWoken = true;
        // Keeps the thread and its context alive until the report is there, since a context that
        // is gone is not reported.
        unhandled.NextText();
    });
    EXPECT_THAT(unhandled.NextText(), HasSubstr(" did not respond within 00:00:01"));
    // Checked right after the report arrives, so the thread has to be woken before the report is
    // written.
    EXPECT_TRUE(isWoken);
    hanging.join();
}

TEST(SyncContextUtils, a_watch_that_is_over_reports_nothing) {
    const Unhandled unhandled;
    const auto context = std::make_shared<SingleThreadSyncContext>();
    CancellationSource end;
    SyncContextUtils::BeginDetectHang(context, 10ms, end.Token());
    end.Cancel();
    // The temporary pointer is the only owner here. Neither context is ever ticked, so without the
    // cancellation and this early end both reports would be due within the 50 ms below.
    SyncContextUtils::BeginDetectHang(std::make_shared<SingleThreadSyncContext>(), 10ms);   // it is gone at once
    std::this_thread::sleep_for(50ms);
    EXPECT_EQ(unhandled.Text(), "");
}

TEST(ThreadResponseController, reports_each_interval_without_a_response) {
    constexpr auto interval = 50ms;
    ThreadResponseController controller(interval.count());
    std::atomic<int> reports = 0;
    std::string report;
    controller.EventResponseTimeout.SubscribeForever([&](const auto&, const std::string& text) {
        report = text;
        ++reports;
        reports.notify_all();
    });
    controller.Init();
    std::int64_t mostReports = 0;   // a busy machine may let this thread sleep too long
    auto last = Clock::now();
    for (int i = 0; i < 20; ++i) {
        controller.Response();
        std::this_thread::sleep_for(5ms);
        // Whole intervals that passed between two responses are the reports allowed: a sleep of 5
        // ms adds 0, one that took 120 ms adds 2.
        mostReports += (Clock::now() - std::exchange(last, Clock::now())) / interval;
    }
    controller.Response();
    controller.Pause(true);
    controller.SetState("loading");
    mostReports += (Clock::now() - last) / interval;
    std::this_thread::sleep_for(interval + 20ms);
    EXPECT_LE(reports, mostReports);
    // Set back while the watch is paused, so that the reports counted from here on belong to the
    // time after the pause.
    reports = 0;
    controller.Pause(false);
    // The first wait ends when the count leaves 0, the second when it is not 1, so two reports
    // must come without a response between them. If the count is already 2, the second returns at
    // once.
    reports.wait(0);
    reports.wait(1);
    controller.Pause(true);
    controller.DeInit();
    reports = 0;
    controller.Init();   // a new watch is not paused
    reports.wait(0);
    controller.DeInit();
    // The handler writes this string on another thread without a lock, so it is read only after
    // DeInit has ended the watch.
    EXPECT_THAT(report, HasSubstr("] > 50 milliseconds!"));
}

TEST(ThreadResponseController, a_shorter_interval_counts_from_the_next_response) {
    ThreadResponseController controller(60'000);
    std::atomic<int> reports = 0;
    controller.EventResponseTimeout.SubscribeForever([&](const auto&, const auto&) {
        ++reports;
        reports.notify_all();
    });
    controller.Init();
    std::this_thread::sleep_for(20ms);   // now it waits for the end of the long one
    controller.MaxResponseInterval = 1;
    const auto begin = Clock::now();
    controller.Response();
    reports.wait(0);
    // The wait above has no limit of its own. If the old interval still counted, the report would
    // come after about 60 s and fail here.
    EXPECT_LT(Clock::now() - begin, 30s);
    controller.DeInit();
}

TEST(ThreadResponseController, goes_on_when_its_own_handler_tries_to_end_it) {
    Unhandled unhandled;
    ThreadResponseController controller(1);
    // DeInit throws when a handler calls it. The error ends up in the log, the controller stays
    // inited, and the call from the test's own thread below then succeeds.
    controller.EventResponseTimeout.SubscribeForever([&](const auto&, const auto&) { controller.DeInit(); });
    controller.Init();
    EXPECT_THAT(unhandled.NextText(), HasSubstr("The member \"DeInit\" should not be invoked by a handler"));
    EXPECT_TRUE(controller.IsInited());
    controller.DeInit();
}

TEST(TimeoutWatch, tells_once_and_only_when_nothing_has_reset_it) {
    constexpr auto timeout = 80ms;
    const auto context = std::make_shared<SingleThreadSyncContext>();
    const auto scope = SyncContextScope::Of(context);
    TimeoutWatch watch(timeout.count());
    int told = 0;
    // The watch is already off when the handler runs, which lets it switch the watch on again; it
    // does so the first time only.
    watch.EventTimedOut().SubscribeForever([&] {
        EXPECT_FALSE(watch.IsWatching());
        if (++told == 1) watch.SetWatching(true);   // once more
    });
    EXPECT_NE(ErrorOf([&] { watch.Reset(); }), "");
    watch.SetWatching(true);
    // Ten rounds of 20 ms last well beyond the 80 ms timeout, so only the resets keep the count at
    // 0. A round that overslept the timeout proves nothing and skips the test.
    for (int i = 0; i < 10; ++i) {
        const auto reset = Clock::now();
        watch.Reset();
        std::this_thread::sleep_for(timeout / 4);
        if (Clock::now() - reset > timeout) GTEST_SKIP() << "This machine is too busy to measure time.";
        context->Tick();
        ASSERT_EQ(told, 0);
    }
    watch.SetWatching(false);
    std::this_thread::sleep_for(timeout * 2);
    context->Tick();
    EXPECT_EQ(told, 0);
    watch.SetTimeout(5);
    // The first timeout arms the watch again from its handler and the second leaves it off, so the
    // loop ends with a count of 2.
    watch.SetWatching(true);
    while (told < 2) context->Tick();
    EXPECT_FALSE(watch.IsWatching());
    watch.SetWatching(true);
    // Disposed while it is watching: 20 ms is four times the timeout, yet the count must stay at
    // 2.
    watch.Dispose();
    std::this_thread::sleep_for(20ms);
    context->Tick();
    EXPECT_EQ(told, 2);
    EXPECT_NE(ErrorOf([&] { watch.SetWatching(true); }), "");
}

TEST(TaskAggregator, ends_with_the_first_failure_or_when_all_have_ended) {
    for (const bool fails : {false, true}) {
        TaskAggregator aggregator;
        EXPECT_NE(ErrorOf([&] { aggregator.Aggregate(Task<>::Done()); }), "");   // it does not run yet
        CompletionSource<> first;
        CompletionSource<int> second;
        const auto run = aggregator.RunAsync();
        aggregator.Aggregate(first.GetTask());
        aggregator.Aggregate(second.GetTask());
        const auto all = aggregator.WhenAll(), succeeded = aggregator.WhenAllSucceeded();
        if (fails) first.TrySetException(kBroken);
        else first.TrySetResult();
        // A failure ends these two while second is still open; after a success they go on waiting
        // for it. WhenAll and the disposal wait for second in both rounds.
        EXPECT_EQ(run.IsDone(), fails);
        EXPECT_EQ(succeeded.IsDone(), fails);
        const auto disposal = aggregator.DisposeAsync();
        EXPECT_FALSE(all.IsDone() || disposal.IsDone());
        second.TrySetResult(1);
        EXPECT_TRUE(all.IsDone() && disposal.IsDone());
        for (const auto& task : {run, succeeded}) EXPECT_EQ(ErrorOf([&] { task.GetResult(); }), fails ? "broken" : "");
    }
}

TEST(TaskGuard, a_task_that_ends_otherwise_is_a_failure_that_names_the_check) {
    const auto cancelled = Task<>::FromError(std::make_exception_ptr(OperationCancelled{}));
    const auto failed = [] { return Task<>::FromError(kBroken); };
    {
        const Unhandled unhandled;
        TaskGuard::IsToBeSucceeded(Task<int>::FromResult(1));
        TaskGuard::IsToBeCanceled(cancelled);
        EXPECT_EQ(unhandled.Text(), "");
    }
    const std::function<void()> wrong[] = {[&] { TaskGuard::IsToBeSucceeded(cancelled, "saving"); },
                                           [&] { TaskGuard::IsToBeSucceeded(failed(), "saving"); },
                                           [&] { TaskGuard::IsToBeCanceled(Task<>::Done(), "saving"); },
                                           [&] { TaskGuard::IsToBeCanceled(failed(), "saving"); }};
    for (const auto& check : wrong) {
        // A fresh one for each check, so a message from the check before cannot satisfy this one.
        const Unhandled unhandled;
        check();
        // The message has to name the file of the caller, not that of the guard, besides the text
        // passed in.
        EXPECT_THAT(unhandled.Text(), testing::AllOf(HasSubstr("saving"), HasSubstr("WatchesTest.cpp")));
    }
}

TEST(TaskReflectionUtils, a_result_of_unknown_type) {
    EXPECT_EQ(std::any_cast<int>(TaskReflectionUtils::GetResultAsync(Task<int>::FromResult(42)).GetResult()), 42);
    // A task without a result gives an empty any, while a default-made task, which stands for no
    // work, is an error.
    EXPECT_FALSE(TaskReflectionUtils::GetResultAsync(Task<>::Done()).GetResult().has_value());
    EXPECT_NE(ErrorOf([] { TaskReflectionUtils::GetResultAsync(Task<>()).GetResult(); }), "");
}
