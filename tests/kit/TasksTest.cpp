// Work that crosses threads. These also run under the thread sanitizer.
#include <gmock/gmock.h>

#include <thread>

#include "ErrorOf.h"
#include "base/log/EngineLog.h"
#include "base/threads/Locks.h"
#include "base/threads/SingleThreadSyncContext.h"
#include "kit/tasks/TaskTracker.h"
#include "kit/tasks/TaskUtils.h"

namespace base {
namespace {

// Each thread gets its own copy of the function, so a temporary may be passed. What that function
// captured by reference stays the caller's, who must call Join before it goes; destroying a thread
// that was not joined ends the program.
std::vector<std::thread> Start(int count, const std::function<void(int)>& work) {
    std::vector<std::thread> threads;
    for (int i = 0; i < count; ++i) threads.emplace_back(work, i);
    return threads;
}
void Join(std::vector<std::thread>& threads) {
    for (auto& thread : threads) thread.join();
}

TEST(TaskTracker, lets_nobody_wait_for_ever_and_keeps_the_single_track_alone) {
    TaskTracker tracker;
    std::atomic<int> open = 0, single = 0;
    auto threads = Start(4, [&](int) {
        const auto context = std::make_shared<SingleThreadSyncContext>();
        const auto scope = SyncContextScope::Of(context);
        for (int i = 0; i < 200; ++i) {
            try {
                // Throws instead of waiting while the single track is taken. The track is declared
                // before the counting, so it is released only after open has gone down again.
                const auto track = tracker.Track();
                ++open;
                EXPECT_EQ(single, 0);
                --open;
            } catch (const std::exception&) {   // somebody has it for himself
            }
            context->RunTask([&]() -> Task<> {
                // The coroutine captures nothing and takes references as parameters, because
                // parameters live in its own frame. Captures would live in the lambda object,
                // which may be gone when the coroutine resumes after its wait.
                constexpr auto alone = [](TaskTracker& tracker, std::atomic<int>& open,
                                          std::atomic<int>& single) -> Task<> {
                    const auto track = co_await tracker.EnterSinglyAsync();
                    EXPECT_EQ(++single, 1);
                    EXPECT_EQ(open, 0);
                    --single;
                };
                return alone(tracker, open, single);
            });
        }
    });
    Join(threads);
    EXPECT_FALSE(tracker.IsTracking());
}

TEST(TaskTracker, asks_its_work_to_end_and_waits_for_it) {
    LazyCancellableTaskTracker tracker;
    CompletionSource<> source;
    const auto tracked = TaskTrackerUtils::Track(tracker, source.GetTask());
    const auto token = tracker.Token();
    // Disposal cancels the token and refuses new tracks at once, but it is done only when the work
    // tracked before has ended.
    const auto disposed = tracker.DisposeAsync();
    EXPECT_TRUE(token.IsCancelled());
    EXPECT_FALSE(disposed.IsDone());
    EXPECT_THROW(static_cast<void>(tracker.Track()), std::exception);
    source.TrySetResult();
    EXPECT_TRUE(disposed.IsDone() && tracked.IsDone());
}

TEST(TaskTracker, its_end_can_block_until_other_threads_are_ready) {
    CancellableTaskTracker tracker;
    std::atomic<bool> isReady = false;
    // The track is taken here, on the calling thread, so Dispose surely finds open work. isReady
    // has to be set before the track is released, or Dispose could return while it is still false.
    ThreadingUtils::RunDelayedAction(5, [&, work = std::make_shared<TaskTrackScope>(tracker.Track())] {
        isReady = true;
        work->Dispose();
    });
    tracker.Dispose();
    EXPECT_TRUE(isReady);
}

struct Room : virtual Object {};
struct Hall : Room {};

TEST(TaskUtils, a_thread_may_wait_for_its_task_and_take_the_object_as_what_it_is) {
    const auto context = std::make_shared<SingleThreadSyncContext>();
    // No context is set for this thread yet, so waiting for a task that never completes has to
    // give an error rather than block.
    EXPECT_NE(ErrorOf([] { TaskUtils::GetResult(TaskUtils::NonCompletableTask()); }), "");
    const auto scope = SyncContextScope::Of(context);
    CompletionSource<Ref<Room>> source;
    // The result is posted to the very context this thread waits on, so GetResult has to run
    // posted work while it waits.
    context->Post([&source] { source.TrySetResult(New<Hall>()); });
    EXPECT_TRUE(TaskUtils::GetResult(TaskUtils::Do(source.GetTask()).Downcast<Hall>()));
    CompletionSource<Ref<Room>> plain;
    context->Post([&plain] { plain.TrySetResult(New<Room>()); });
    EXPECT_THROW(TaskUtils::GetResult(TaskUtils::Do(plain.GetTask()).Cast<Hall>()), std::bad_cast);
}

TEST(TaskUtils, all_succeed_or_the_first_failure_ends_the_wait) {
    CompletionSource<int> first, second;
    // Results keep the order of the arguments, not that of completion: second ends first, yet the
    // list is 1, 2.
    const auto both = TaskUtils::WhenAllSucceeded<int>({first.GetTask(), second.GetTask()});
    second.TrySetResult(2);
    EXPECT_FALSE(both.IsDone());
    first.TrySetResult(1);
    EXPECT_EQ(both.GetResult(), (std::vector<int>{1, 2}));

    const CompletionSource<int> never;
    const auto failed = TaskUtils::WhenAllSucceeded<int>(
        {never.GetTask(), Task<int>::FromError(std::make_exception_ptr(std::runtime_error("broken")))});
    EXPECT_EQ(ErrorOf([&] { failed.GetResult(); }), "broken");
    EXPECT_EQ(TaskUtils::WhenAllSucceeded<int>({}).GetResult(), std::vector<int>());
}

TEST(TaskUtils, a_failure_behind_the_end_of_the_wait_reaches_nobody) {
    std::vector<std::string> unhandled;
    const auto listener = EngineLog::Listen([&](const EngineLog::Line& line) { unhandled.push_back(line.Message); });
    const auto broken = [](const char* what) { return std::make_exception_ptr(std::runtime_error(what)); };
    {
        // This block ends the tasks before the list is checked, so a failure reported on their
        // destruction would be found too.
        CompletionSource<int> late, slow;
        const auto all = TaskUtils::WhenAllSucceeded<int>(
            {late.GetTask(), Task<int>::FromError(broken("first")), Task<int>::FromError(broken("behind it"))});
        late.TrySetException(broken("late"));
        EXPECT_EQ(ErrorOf([&] { all.GetResult(); }), "first");

        CancellationSource patience;
        const auto impatient = TaskUtils::IgnoreWhenCancellationIsRequested(slow.GetTask(), patience.Token());
        patience.Cancel();
        slow.TrySetException(broken("slow"));
        EXPECT_EQ(impatient.Status(), TaskStatus::Cancelled);

        for (const bool isEarly : {true, false}) {
            CompletionSource<int> source;
            // In the early round the source has failed before anyone waits, and the later attempt
            // finds it already ended. In the other round it fails during the wait.
            if (isEarly) source.TrySetException(broken("early"));
            const auto completed = TaskUtils::WhenCompleted(source.GetTask());
            source.TrySetException(broken("in time"));
            EXPECT_EQ(completed.Status(), TaskStatus::Succeeded);
        }
    }
    EXPECT_THAT(unhandled, testing::IsEmpty());
}

}   // namespace
}   // namespace base
