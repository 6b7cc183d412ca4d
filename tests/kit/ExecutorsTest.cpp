// Queues of items and of work. These also run under the thread sanitizer.
#include <gmock/gmock.h>

#include <thread>

#include "ErrorOf.h"
#include "base/checks/AssertionException.h"
#include "base/threads/Locks.h"
#include "base/threads/Settings.h"
#include "base/threads/SingleThreadSyncContext.h"
#include "kit/tasks/ActionQueueExecutors.h"
#include "kit/tasks/ExecutorUtils.h"
#include "kit/tasks/TaskUtils.h"

using namespace base;
using testing::ElementsAre;

namespace {

/// A thread that others can answer.
struct Home {
    // Declared before Scope, whose initializer reads it; members are destroyed in reverse, so the
    // scope ends while the context still exists.
    const std::shared_ptr<SingleThreadSyncContext> Context = std::make_shared<SingleThreadSyncContext>();
    const SyncContextScope Scope = SyncContextScope::Of(Context);
};

// Runs the same tests over the single-threaded and the concurrent flow, so both must keep the same
// contract.
template <class Flow>
class DataFlow : public testing::Test {
protected:
    // Stands before _flow so that the context is in place when the flow is made and is still there
    // when the flow goes.
    Home _home;
    Flow _flow;
};
using Flows = testing::Types<DataQueueFlow<int>, ConcurrentDataQueueFlow<int>>;
TYPED_TEST_SUITE(DataFlow, Flows);

[[noreturn]] void Fail() { throw std::runtime_error("broken"); }

}   // namespace

TYPED_TEST(DataFlow, hands_out_what_is_queued_or_what_comes_next) {
    auto& flow = this->_flow;
    flow.Produce(1);
    flow.Produce(2);
    // An item is already queued, so the task is finished when it is returned and GetResult has
    // nothing to wait for.
    EXPECT_EQ(flow.ConsumeAsync().GetResult(), 1);
    EXPECT_EQ(ConsumerUtils::Consume(flow), 2);
    // Consume does not wait: on an empty flow it throws.
    EXPECT_NE(ErrorOf([&] { ConsumerUtils::Consume(flow); }), "");
    const auto next = flow.ConsumeAsync();
    EXPECT_FALSE(next.IsDone());
    // The item goes straight to the waiting consumer and is not queued as well, which is why
    // TryConsume finds nothing afterwards.
    flow.Produce(3);
    EXPECT_EQ(next.GetResult(), 3);
    EXPECT_FALSE(flow.TryConsume());
}

TYPED_TEST(DataFlow, a_cancelled_consumer_takes_nothing_away) {
    auto& flow = this->_flow;
    CancellationSource patience;
    const auto waiting = flow.ConsumeAsync(patience.Token());
    patience.Cancel();
    EXPECT_EQ(waiting.Status(), TaskStatus::Cancelled);
    // The cancelled consumer has left the line, so this item stays in the queue and is not lost to
    // a task that nobody reads.
    flow.Produce(1);
    // By default the token is looked at first, so the item stays where it is.
    EXPECT_EQ(flow.ConsumeAsync(patience.Token()).Status(), TaskStatus::Cancelled);
    // With true the queue is looked at first: the item is handed out in spite of the cancelled
    // token, and only the next call, on an empty queue, ends as cancelled.
    EXPECT_EQ(flow.ConsumeAsync(patience.Token(), true).GetResult(), 1);
    EXPECT_EQ(flow.ConsumeAsync(patience.Token(), true).Status(), TaskStatus::Cancelled);
}

TEST(DataQueueFlow, has_one_consumer_that_waits) {
    DataQueueFlow<int> flow;
    const auto first = flow.ConsumeAsync();
    // A second waiting consumer is refused, and the refusal must leave the first one in place to
    // receive the next item.
    EXPECT_NE(ErrorOf([&] { static_cast<void>(flow.ConsumeAsync()); }), "");
    flow.Produce(1);
    EXPECT_EQ(first.GetResult(), 1);
}

TEST(ConcurrentDataQueueFlow, gives_each_item_to_one_of_those_who_wait) {
    const Home home;
    ConcurrentDataQueueFlow<int> flow;
    const auto first = flow.ConsumeAsync(), second = flow.ConsumeAsync();
    flow.Produce(1);
    // Exactly one of the two is served. Which one is left open, so the check at the end adds the
    // results: 1 + 2 = 3.
    EXPECT_NE(first.IsDone(), second.IsDone());
    flow.Produce(2);
    EXPECT_EQ(first.GetResult() + second.GetResult(), 3);
}

TEST(ConcurrentDataQueueFlow, an_item_that_came_before_the_cancellation_is_still_handed_out) {
    const Home home;
    ConcurrentDataQueueFlow<int> flow;
    CancellationSource patience;
    const auto waiting = flow.ConsumeAsync(patience.Token(), true);
    std::thread([&] { flow.Produce(1); }).join();   // the word of it waits in this thread's queue
    // The item is already assigned when the cancellation arrives. Were the task to end as
    // cancelled now, the item would be gone from the queue and in nobody's hands.
    patience.Cancel();
    EXPECT_EQ(waiting.GetResult(), 1);
}

TEST(ActionQueueExecutor, runs_one_piece_after_the_other) {
    ActionQueueExecutor executor;
    std::vector<int> run;
    // Keeps the second piece unfinished until the test completes it by hand.
    CompletionSource<> slow;
    executor.Post([&] { run.push_back(1); });
    executor.PostTask([&] {
        run.push_back(2);
        return slow.GetTask();
    });
    executor.Post([&] { run.push_back(3); });
    // The run starts on this thread inside the call and comes back when the second piece has to
    // wait, so piece 3 has not run yet.
    const auto end = executor.RunAsync();
    EXPECT_THAT(run, ElementsAre(1, 2));
    // From here new work is refused, but work already queued is still run; the disposal is done
    // when the queue is empty.
    const auto disposal = executor.DisposeAsync();
    EXPECT_FALSE(disposal.IsDone());
    EXPECT_NE(ErrorOf([&] { executor.Post([] {}); }), "");
    // Completing the task resumes the loop inside this call, so piece 3 and both ends are finished
    // on the next line.
    slow.TrySetResult();
    EXPECT_THAT(run, ElementsAre(1, 2, 3));
    EXPECT_TRUE(end.IsDone() && disposal.IsDone());
    EXPECT_NE(ErrorOf([&] { executor.DisposeAsync().GetResult(); }), "");
}

TEST(ActionQueueExecutor, a_failure_or_a_cancellation_ends_the_run_and_leaves_the_rest_for_another) {
    ActionQueueExecutor executor;
    int run = 0;
    executor.PostTask([] { return Task<>::FromError(std::make_exception_ptr(OperationCancelled{})); });
    executor.Post(Fail);
    executor.Post([&] { ++run; });
    // The cancelled piece ends the first run without an error. The failing piece is still queued
    // and ends the second run with its own error.
    executor.RunAsync().GetResult();
    EXPECT_EQ(ErrorOf([&] { executor.RunAsync().GetResult(); }), "broken");
    EXPECT_EQ(run, 0);
    // The third run takes the last piece and then waits for more, so its task stays open.
    const auto last = executor.RunAsync();
    EXPECT_EQ(run, 1);
    EXPECT_FALSE(last.IsDone());
}   // whose end goes with the executor

TEST(ActionQueueExecutor, its_own_work_may_end_it) {
    ActionQueueExecutor executor;
    Task<> disposal;
    bool hasRunRest = false;
    // Disposal waits for the loop that is running this very piece, so it cannot be finished here.
    // The piece behind it still runs and sees it pending.
    executor.Post([&] { disposal = executor.DisposeAsync(); });
    executor.Post([&] { hasRunRest = !disposal.IsDone(); });
    const auto end = executor.RunAsync();
    EXPECT_TRUE(hasRunRest && end.IsDone() && disposal.IsDone());
}

TEST(ActionQueueExecutor, its_own_work_may_destroy_it) {
    auto executor = std::make_unique<ActionQueueExecutor>();
    const auto end = executor->RunAsync();
    // The run is waiting on an empty queue, so Post executes the piece on the spot. The piece
    // destroys the executor under the running loop, which must then carry the failure to the task
    // without touching the executor again.
    executor->Post([&] {
        executor = nullptr;
        Fail();
    });
    EXPECT_EQ(ErrorOf([&] { end.GetResult(); }), "broken");
}

TEST(ThreadPoolActionQueueExecutor, loses_and_mixes_nothing_when_it_ends_at_once) {
    const Home home;
    // One loop must keep the order of each posting thread; with two loops only the number of
    // pieces run is checked.
    for (const int loops : {1, 2}) {
        ThreadPoolActionQueueExecutor executor;
        std::vector<int> last(4, -1);   // in the order of each thread that posts; by one loop, so without a lock
        std::atomic<int> run = 0;
        std::vector<Task<>> ends;
        for (int i = 0; i < loops; ++i) ends.push_back(executor.RunAsync());
        std::vector<std::thread> threads;
        for (std::size_t thread = 0; thread < last.size(); ++thread) {
            threads.emplace_back([&, thread] {
                for (int i = 0; i < 250; ++i) {
                    // The thread number and i are captured by value because the piece can run
                    // after both have changed or gone.
                    executor.Post([&, thread, i] {
                        ++run;
                        // exchange stores i and returns the number before it, so a lost or swapped
                        // piece shows at once; -1 stands before the first. With two loops the
                        // vector would be written from two threads, so it is left alone.
                        if (loops == 1) EXPECT_EQ(std::exchange(last[thread], i), i - 1);
                    });
                }
            });
        }
        for (auto& thread : threads) thread.join();
        // Both ways of ending are tried right after the last Post, most likely with work still
        // queued. All 4 * 250 = 1000 pieces must have run when they return.
        if (loops == 1) executor.Dispose();
        else home.Context->RunTask([&] { return executor.DisposeAsync(); });
        EXPECT_EQ(run, 1000);
        // Also shows that no loop ended with an error.
        home.Context->RunTask([&] { return TaskUtils::WhenAllSucceeded(ends); });
    }
}

TEST(ThreadPoolActionQueueExecutor, runs_whatever_it_has_not_refused) {
    const Home home;
    for (int i = 0; i < 200; ++i) {
        ThreadPoolActionQueueExecutor executor;
        const auto end = executor.RunAsync();
        std::atomic<int> accepted = 0, run = 0;
        std::thread posting([&] {
            try {
                // The count rises only after Post has returned, so a refused piece is not counted.
                // The exception is the way out of this endless loop.
                for (;; ++accepted) executor.Post([&] { ++run; });
            } catch (const AssertionException&) {   // the end has begun
            }
        });
        while (accepted < i % 3) std::this_thread::yield();
        // Begins the end after at least 0, 1 or 2 accepted pieces, depending on i, to move the
        // moment at which it meets a Post.
        executor.Dispose();
        // The last accepted piece is counted after its Post returns, so the numbers can be
        // compared only once the thread has ended.
        posting.join();
        ASSERT_EQ(run, accepted);
        home.Context->RunTask([&] { return end; });
    }
}

TEST(ThreadPoolActionQueueExecutor, does_not_hold_up_another) {
    const Home home;
    for (int i = 0; i < 20; ++i) {
        ThreadPoolActionQueueExecutor slow, other;
        ManualResetEvent event;
        const auto slowEnd = slow.RunAsync();
        home.Context->RunTask([&] { return ActionExecutorConsumerUtils::WhenCompleted(slow); });   // it waits for work
        const auto otherEnd = other.RunAsync();
        // Holds the slow executor until the other one has run its piece. If both depended on one
        // thread, the event would never be set and the wait would run out and throw.
        slow.Post([&] { event.WaitOrException(10'000); });
        other.Post([&] { event.Set(); });
        slow.Dispose();
        other.Dispose();
        home.Context->RunTask([&] { return TaskUtils::WhenAllSucceeded<void>({slowEnd, otherEnd}); });
    }
}

TEST(ActionQueueExecutorFactory, follows_the_mode_of_threading) {
    // Runs each action at once on the calling thread. The mode is shared by the whole program, so
    // it is set back straight after the executor is made.
    Settings::SetSinglethreadMode([](int, const std::function<void()>& action) { action(); });
    const auto executor = ActionQueueExecutorFactory::ConstructOverThreadPoolOrMock();
    Settings::SetMultithreadMode();
    bool hasRun = false;
    executor->Post([&] { hasRun = true; });
    // The executor keeps the kind it was made with: the piece has run inside Post, before any
    // RunAsync and after the mode was set back.
    EXPECT_TRUE(hasRun);
    const auto end = executor->RunAsync();
    // One run at a time: a second is refused while the first is open.
    EXPECT_NE(ErrorOf([&] { static_cast<void>(executor->RunAsync()); }), "");
    executor->Dispose();
    EXPECT_TRUE(end.IsDone());
}

TEST(ExecutorUtils, a_failure_goes_to_who_executes_or_to_the_executor) {
    using Plain = ActionExecutorConsumerUtils;
    using Async = AsyncActionExecutorConsumerUtils;
    const Home home;
    AsyncActionQueueExecutor executor;
    // co_return makes the lambda a coroutine, so the error is kept in the returned task and is not
    // thrown by the call itself.
    const auto failTask = []() -> Task<> {
        Fail();
        co_return;
    };
    auto end = executor.RunAsync();
    // With the Execute calls the caller gets the result or the error, and the run goes on; the
    // same run serves all of them.
    EXPECT_EQ(Plain::ExecuteAsync(executor, [] { return 5; }).GetResult(), 5);
    EXPECT_EQ(ErrorOf([&] { Plain::ExecuteAsync(executor, Fail).GetResult(); }), "broken");
    EXPECT_EQ(ErrorOf([&] { Async::ExecuteTaskAsync(executor, failTask).GetResult(); }), "broken");
    CompletionSource<int> slow;
    const auto first = Async::ExecuteTaskAsync(executor, [&] { return slow.GetTask(); });
    // Queued behind the slow piece, so it can finish only after that one has.
    const auto second = Plain::WhenCompleted(executor);
    EXPECT_FALSE(second.IsDone());
    slow.TrySetResult(7);
    EXPECT_EQ(first.GetResult(), 7);
    EXPECT_TRUE(second.IsDone() && !end.IsDone());

    // With the Post calls the waiting caller hears only that the piece is over. The error ends the
    // run instead, so a new one is started before the next piece.
    Plain::PostAndWaitAsync(executor, Fail).GetResult();
    EXPECT_EQ(ErrorOf([&] { end.GetResult(); }), "broken");
    end = executor.RunAsync();
    Async::PostTaskAndWaitAsync(executor, failTask).GetResult();
    EXPECT_EQ(ErrorOf([&] { end.GetResult(); }), "broken");

    // An empty function is refused by the call, not later when its turn would come.
    EXPECT_THROW(static_cast<void>(Plain::ExecuteAsync(executor, std::function<int()>())), AssertionException);
    EXPECT_THROW(static_cast<void>(Async::ExecuteTaskAsync(executor, std::function<Task<>()>())), AssertionException);
}

TEST(ExecutorUtils, who_could_never_hear_of_the_end_is_refused_at_once) {
    AsyncActionQueueExecutor executor;
    const auto wait = [] { return Task<>::Done(); };
    std::thread([&] {   // has no context
        // The refusal comes from the call itself. No run has been started, so a task returned here
        // would stay pending and the mistake would go unnoticed.
        EXPECT_THROW(static_cast<void>(ActionExecutorConsumerUtils::PostAndWaitAsync(executor, [] {})),
                     AssertionException);
        EXPECT_THROW(static_cast<void>(AsyncActionExecutorConsumerUtils::ExecuteTaskAsync(executor, wait)),
                     AssertionException);
    })
        .join();
}
