/*
 * Checks coroutine tasks, their cancellation and the frame loop that resumes them. A test starts
 * routines, which run at once up to their first unfinished wait, and then moves them on by
 * completing a source, publishing to a bus, cancelling a token or running a frame. The routines
 * write their steps into one story with Note, and Told hands it over and clears it, so the checks
 * are about the exact order of events. After each test the fixture ends what still waits on its
 * token or its loop and fails the test if a routine is left.
 */
#include "base/Tasks.h"

#include <gtest/gtest.h>

#include "base/Container.h"
#include "base/log/EngineLog.h"

using namespace base;

namespace {

constexpr float kFrame = 1 / 60.f;

/// Collects what happened, in order, and checks that nobody was left waiting.
class Tasks : public testing::Test {
protected:
    ~Tasks() override {
        _source.Cancel();
        // The assignment puts a new loop in place before it destroys the old one, so code that
        // runs during that destruction still finds a loop in Frames. The reset then destroys the
        // new one, with whatever was asked of it meanwhile.
        Frames = std::make_unique<FrameLoop>();
        Frames.reset();
        for (const auto& routine : Routine::Alive()) ADD_FAILURE() << "still waiting: " << routine;
        EngineLog::SetOutput({});
    }
    void Note(std::string_view text) { Story += (Story.empty() ? "" : " ") + std::string(text); }
    std::string Told() { return std::exchange(Story, {}); }
    CancellationToken Token() const { return _source.Token(); }

    std::string Story;
    std::vector<std::string> Logged;
    std::unique_ptr<FrameLoop> Frames = std::make_unique<FrameLoop>();

private:
    CancellationSource _source;
    // Declared after Logged, which its callback writes to, so it is destroyed before Logged is.
    ActionSubscription _listening = [this] {
        EngineLog::SetOutput([](const auto&) {});
        return EngineLog::Listen([this](const EngineLog::Line& line) { Logged.push_back(line.Message); });
    }();
};

TEST_F(Tasks, completing_a_source_resumes_the_waiters_inside_the_call_in_their_order) {
    CompletionSource<int> source;
    auto wait = [&](std::string name) {
        // The name is captured by copy, because the parameter of wait is gone while the routine
        // still waits.
        return Async([&, name]() -> Task<> {
            const int value = co_await source;
            Note(name + std::to_string(value));
            if (name == "b") source = CompletionSource<int>();   // replaced while the others still wait for the old one
        });
    };
    const auto a = wait("a"), b = wait("b"), c = wait("c");
    // The routine b replaces source during the delivery, so this copy keeps hold of the old
    // outcome for the checks below.
    const CompletionSource<int> first = source;
    source.TrySetResult(7);
    Note("after");
    EXPECT_EQ(Told(), "a7 b7 c7 after");

    // Late and repeated awaits go on at once; a second outcome is refused.
    EXPECT_FALSE(CompletionSource<int>(first).TrySetResult(8));
    // Both awaits find the value 7 already there, so the sum is ready without a frame being run.
    EXPECT_EQ(Async([&]() -> Task<int> { co_return co_await first + co_await first; }).GetResult(), 14);
}

TEST_F(Tasks, a_value_published_while_another_is_delivered_comes_after_it) {
    Bus<int> bus;
    auto read = [&](std::string name) {
        return ForEachChange(
            bus,
            [&, name](int value) {
                Note(name + std::to_string(value));
                // Publishing from inside a delivery does not overtake it: b still reads 1 before
                // anybody reads 2. The condition on the value keeps a from publishing again when
                // the 2 arrives.
                if (name == "a" && value == 1) bus.Publish(2);
            },
            Token());
    };
    const auto a = read("a"), b = read("b");
    bus.Publish(1);
    Note("after");
    bus.Publish(2);   // an equal value is a value like any other
    EXPECT_EQ(Told(), "a1 b1 a2 b2 after a2 b2");
}

TEST_F(Tasks, a_failure_names_its_road_and_is_reported_only_if_nobody_took_it) {
    std::vector<EngineLog::Line> log;
    const auto listening = EngineLog::Listen([&](const EngineLog::Line& line) { log.push_back(line); });
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    struct Shop : virtual Object {
        static Task<> PayAsync(Task<> answer) {
            co_await answer;
            throw std::out_of_range("no such coin");
        }
        static Task<> BuyAsync(Task<> answer) { co_await PayAsync(answer); }
    };
    // Holds all the calls back until they are set up; the single TrySetResult then makes them
    // fail.
    CompletionSource<> answer;
    {
        Forget(Shop::BuyAsync(answer.GetTask()), "buying");
        ForgetCosmetic(Shop::PayAsync(answer.GetTask()), "a jingle");
        // The race is decided at once by the finished task, so this call fails only after it has
        // lost. FirstOf has taken it over, and its failure is not reported.
        const auto loser = Shop::BuyAsync(answer.GetTask());
        const auto race = Async([&]() -> Task<> { co_await FirstOf(loser, Task<>::Done()); });
        const auto handled = Async([&]() -> Task<> {
            try {
                co_await Shop::BuyAsync(answer.GetTask());
            } catch (const std::out_of_range&) {}
        });
        answer.TrySetResult();
    }
    EngineLog::SetOutput({});
    // Four Shop calls have failed, but only the two forgotten ones are logged. The tasks are
    // already destroyed at the closing brace above, so a report made at their end would be counted
    // too.
    ASSERT_EQ(log.size(), 2u);
    EXPECT_EQ(log[0].Level, LogLevel::Exception);
    // The road is told from the inside out: first PayAsync, which threw, then BuyAsync, which
    // awaited it.
    EXPECT_THAT(log[0].Message,
                testing::MatchesRegex("buying: no such coin\n  in [^\n]*PayAsync[^\n]*\n  in [^\n]*BuyAsync[^\n]*"));
    // A cosmetic failure is logged too, but at the lower level Error instead of Exception.
    EXPECT_EQ(log[1].Level, LogLevel::Error);
}

TEST_F(Tasks, cancelling_runs_callbacks_newest_first_and_then_ends_waits_oldest_first) {
    CancellationSource outer;
    CancellationSource inner(outer.Token());
    CompletionSource<> never;
    auto wait = [&](std::string name, CancellationToken token) {
        return Async([&, name, token]() -> Task<> {
            try {
                co_await never.WaitAsync(token);
            } catch (const OperationCancelled&) {
                Note(name);
                // Passing the cancellation on is what gives the task the status Cancelled; if it
                // were swallowed here, the routine would end normally.
                throw;
            }
        });
    };
    const auto first = wait("wait1", inner.Token()), second = wait("wait2", outer.Token()),
               third = wait("wait3", inner.Token());
    auto old = outer.Token().Register([&] { Note("old"); });
    auto linked = inner.Token().Register([&] { Note("linked"); });
    auto removed = outer.Token().Register([&] { Note("removed"); });
    // Declared before it is assigned, so that the callback can refer to its own registration.
    CancellationRegistration newest;
    newest = outer.Token().Register([&] {
        Note("newest");
        // Callbacks run newest first, so the turn of this older one has not come yet and it never
        // runs.
        removed.Remove();
        newest.Remove();   // itself, while it runs
        // The token is already cancelled, so this callback runs inside Register, before "old".
        outer.Token().Register([&] { Note("late"); });
        throw std::runtime_error("a callback that fails");
    });
    outer.Cancel();
    Note("done");
    // The link to inner is the oldest registration on outer, so "linked" comes after "old". Waits
    // follow only when the callbacks of both sources are through, and in the order they were
    // begun, whichever source they wait on.
    EXPECT_EQ(Told(), "newest late old linked wait1 wait2 wait3 done");
    EXPECT_EQ(first.Status(), TaskStatus::Cancelled);
    // The exception is logged and does not keep the remaining callbacks from running.
    EXPECT_THAT(Logged, testing::ElementsAre(testing::HasSubstr("a callback that fails")));
}

TEST_F(Tasks, a_linked_source_can_go_alone_and_leaves_nothing_behind) {
    CancellationSource outer;
    {
        CancellationSource inner(outer.Token());
        inner.Cancel();
        // Cancelling goes from outer to inner, never back up.
        EXPECT_FALSE(outer.IsCancelled());
        CancellationSource disposed(outer.Token());
        disposed.Dispose();
        outer.Cancel();
        EXPECT_FALSE(disposed.IsCancelled());
    }
    // A source linked to a token that is already cancelled starts out cancelled.
    EXPECT_TRUE(CancellationSource(outer.Token()).IsCancelled());
}

TEST_F(Tasks, a_wait_never_resumes_in_the_frame_that_asked) {
    const auto routine = Async([&]() -> Task<> {
        for (int i = 0; i < 3; ++i) {
            co_await Frames->NextAsync();
            Note(std::to_string(Frames->FrameNumber()));
        }
        // The end of frame 3 is still to come when its update asks for it, so this wait ends
        // within the same frame, as "end3" shows.
        co_await Frames->NextAsync({}, Timing::FrameEnd);
        Note("end" + std::to_string(Frames->FrameNumber()));
    });
    Frames->Post([&] {
        Forget(Async([&]() -> Task<> {
                   co_await Frames->NextAsync();   // asked at the start of frame 1, before its update
                   Note("posted" + std::to_string(Frames->FrameNumber()));
               }),
               "a posted call");
    });
    // The routine first asks before frame 1 and so notes 1. The posted call asks at the start of
    // frame 1, ahead of that routine's second wait, and so comes before it in frame 2.
    for (int i = 0; i < 4; ++i) Frames->RunFrame(kFrame);
    EXPECT_EQ(Told(), "1 posted2 2 3 end3");
}

TEST_F(Tasks, delays_follow_their_clock) {
    auto delay = [&](std::string name, float seconds, TimeKind kind) {
        return Async([&, name, seconds, kind]() -> Task<> {
            co_await Frames->DelayAsync(seconds, {}, kind);
            Note(name + std::to_string(Frames->FrameNumber()));
        });
    };
    Frames->SetTimeScale(0.5f);
    const auto game = delay("game", 0.2f, TimeKind::Game), real = delay("real", 0.2f, TimeKind::Unscaled),
               none = delay("none", 0, TimeKind::Game);
    // At half speed a frame of 0.1 s adds 0.05 s of game time, so 0.2 s take four frames; on the
    // unscaled clock they take two. A delay of 0 still waits for the next frame.
    for (int i = 0; i < 5; ++i) Frames->RunFrame(0.1f);
    EXPECT_EQ(Told(), "none1 real2 game4");
    const auto late = delay("late", 0.9f, TimeKind::Unscaled);
    // The long frame counts for only a small part of its length. The delay of 0.9 s ends in frame
    // 9 after three more frames of 0.25 s, so this one added at least 0.15 s, and less than 0.4 s,
    // or the delay would have ended in frame 8.
    Frames->RunFrame(3600);   // the program was suspended
    for (int i = 0; i < 3; ++i) Frames->RunFrame(0.25f);
    EXPECT_EQ(Told(), "late9");
    // The call itself throws, before there is a task to await.
    EXPECT_THROW((void)Frames->DelayAsync(-1), std::invalid_argument);
}

TEST_F(Tasks, the_first_of_several_waits_wins_and_the_others_are_given_up) {
    Bus<int> drags;
    Bus<std::string> releases;
    const auto gesture = Async([&]() -> Task<> {
        for (;;) {
            // Publish resumes this routine inside the call, so the next pair of waits is in place
            // before the following Publish begins.
            auto next = co_await FirstOf(drags.NextAsync(), releases.NextAsync());
            if (next.Is<1>()) {
                Note(next.Get<1>());
                co_return;
            }
            Note(std::to_string(next.Get<0>()));
        }
    });
    drags.Publish(1);
    drags.Publish(2);
    releases.Publish("up");   // in the same frame: must not be missed
    EXPECT_EQ(Told(), "1 2 up");
    // The wait for a drag that lost against the release has been withdrawn from the bus.
    EXPECT_FALSE(drags.HasReaders());

    const auto done = Task<>::Done();
    EXPECT_EQ(
        Async([&]() -> Task<int> { co_return (co_await FirstOf(drags.NextAsync(), done, done)).Index; }).GetResult(),
        1);

    const auto cancelled = Async([&]() -> Task<> {
        // A cancelled wait decides the race as well, and the cancellation passes on to the routine
        // that awaits it.
        co_await FirstOf(drags.NextAsync(Token()), CompletionSource<>().WaitAsync(CancellationToken::Cancelled()));
    });
    EXPECT_EQ(cancelled.Status(), TaskStatus::Cancelled);
}

TEST_F(Tasks, all_are_awaited_before_the_first_failure_is_raised) {
    CompletionSource<> slow;
    auto fail = [](std::string text) -> Task<> {
        throw std::runtime_error(text);
        // Never reached, but it makes the lambda a coroutine. Without it the exception would leave
        // the call instead of being kept in the task.
        co_return;
    };
    const auto all = WhenAll(slow.GetTask(), fail("one"), fail("two"));
    EXPECT_FALSE(all.IsDone());
    slow.TrySetResult();
    // Both failures were there before slow finished; the one that stands first among the arguments
    // is raised.
    EXPECT_EQ(MessageOf(all.Error()), "one");
}

TEST_F(Tasks, only_real_failures_of_forgotten_work_are_logged) {
    CompletionSource<> source;
    // The source is a parameter and not a capture: a coroutine keeps its parameters in its own
    // frame, while captures stay in the lambda object.
    auto work = [](CompletionSource<> source) -> Task<> { co_await source; };
    Forget(work(source), "saving the game");
    source.TrySetException(std::make_exception_ptr(std::runtime_error("the disk is full")));
    CompletionSource<> cancelled;
    Forget(work(cancelled), "a sound");
    // A cancellation is an expected end, so the log below holds just the full disk.
    cancelled.TrySetException(std::make_exception_ptr(OperationCancelled{}));
    EXPECT_THAT(Logged, testing::ElementsAre(testing::StartsWith("saving the game: the disk is full")));
}

/// A unit that dies in its own turn, killed by what it awaits.
struct Unit : virtual Object {
    explicit Unit(std::string& story) : Story(story) {}
    ~Unit() override { Story += "freed"; }
    Task<> TurnAsync(std::vector<Ref<Unit>>* roster) {
        co_await StepAsync(roster);
        Story += Name + " goes on, ";   // reads a member after its last owner has gone
    }
    Task<> StepAsync(std::vector<Ref<Unit>>* roster) {
        co_await Trap;
        roster->clear();
    }
    CompletionSource<> Trap;
    std::string Name = "the dead unit";
    // Refers to the story of the fixture, so the destructor can still write to it when the unit is
    // dying.
    std::string& Story;
};

TEST_F(Tasks, a_routine_keeps_its_object_until_it_has_ended) {
    std::vector<Ref<Unit>> roster{New<Unit>(Story)};
    // A copy outside the unit, since completing the trap empties the roster and with it the last
    // Ref held by the test.
    const CompletionSource<> trap = roster[0]->Trap;
    Forget(roster[0]->TurnAsync(&roster), "a turn");
    CompletionSource<>(trap).TrySetResult();
    EXPECT_EQ(Story, "the dead unit goes on, ") << "not freed under its own stack";
    // The running routine kept the unit alive past its own end; the next frame lets it go.
    Frames->RunFrame(kFrame);
    EXPECT_EQ(Told(), "the dead unit goes on, freed");
}

TEST_F(Tasks, a_screen_may_end_itself_inside_its_own_cancellation) {
    struct Popup : virtual Object {
        Task<> ShowAsync() {
            try {
                co_await Clicks.NextAsync(Visible.Token());
            } catch (const OperationCancelled&) {
                Closed = true;
            }
        }
        CancellationSource Visible;
        Bus<int> Clicks;
        bool Closed = false;
    };
    Ref<Popup> popup = New<Popup>();
    const WeakRef<Popup> seen = popup;
    Forget(popup->ShowAsync(), "a popup");
    // Drops the last Ref of the test while Cancel of a member of that same popup is running. The
    // waiting ShowAsync still keeps the popup, so both Cancel and the catch block can finish on a
    // living object.
    popup->Visible.Token().Register([&popup] { popup = nullptr; });
    popup->Visible.Cancel();
    EXPECT_TRUE(seen.Get()->Closed);
    Frames->RunFrame(kFrame);
    EXPECT_EQ(seen.Get(), nullptr);
}

/// Ends frames while others are being resumed, in all the ways that a fight does, many times over.
TEST_F(Tasks, a_storm_of_completions_cancellations_and_deaths_leaves_nothing) {
    struct Fighter : virtual Object {
        Fighter(FrameLoop& frames, unsigned seed) : Loop(frames), Seed(seed) {}
        // A simple generator whose unsigned overflow wraps by the rules of the language, so the
        // same seed gives the same fight in each run. The upper bits are taken, since the low bits
        // of such a generator repeat after short periods.
        unsigned Roll() { return Seed = Seed * 1664525u + 1013904223u, Seed >> 16; }
        Task<> FightAsync(std::vector<Ref<Fighter>>* all, CancellationToken ct) {
            for (int turn = 0; turn < 20; ++turn) {
                switch (Roll() % 6) {
                    case 0:
                        co_await Loop.NextAsync(ct);
                        break;
                    case 1:
                        // Here Life of this fighter can end the wait, and so can the token of the
                        // battle, whichever comes first.
                        co_await FirstOf(Hit.NextAsync(Life.Token()), Loop.DelayAsync(0.01f, ct));
                        break;
                    case 2:
                        (*all)[Roll() % all->size()]->Hit.Publish(turn);
                        break;
                    case 3:
                        (*all)[Roll() % all->size()]->Life.Cancel();
                        break;
                    case 4:
                        (*all)[Roll() % all->size()] = New<Fighter>(Loop, Roll());
                        break;
                    case 5:
                        // Loop2 publishes Hit at the end of the frame, which also ends the first
                        // wait if nobody has hit this fighter before.
                        co_await WhenAll(Async([this, ct]() -> Task<> { co_await Hit.NextAsync(ct); }), Loop2(ct));
                        break;
                }
            }
        }
        Task<> Loop2(CancellationToken ct) {
            co_await Loop.NextAsync(ct, Timing::FrameEnd);
            Hit.Publish(0);
        }
        FrameLoop& Loop;
        unsigned Seed;
        Bus<int> Hit;
        CancellationSource Life;
    };
    const std::size_t before = Object::AliveCount();
    for (unsigned round = 0; round < 30; ++round) {
        CancellationSource battle;
        std::vector<Ref<Fighter>> all;
        // Rounds are 100 apart and have 12 fighters, so no two starting seeds are equal.
        for (unsigned i = 0; i < 12; ++i) all.push_back(New<Fighter>(*Frames, round * 100 + i));
        // Goes through a copy, because the fights begin inside this loop and may replace entries
        // of the roster at once.
        for (const auto& fighter : std::vector(all)) Forget(fighter->FightAsync(&all, battle.Token()), "a fight");
        for (int frame = 0; frame < 12; ++frame) Frames->RunFrame(kFrame);
        battle.Cancel();
        for (const auto& fighter : std::vector(all)) fighter->Life.Cancel();
        // Lets go of the whole roster but for one fresh fighter; the frame after it clears up
        // before routines are counted.
        all.assign(1, New<Fighter>(*Frames, 0));
        Frames->RunFrame(kFrame);
        EXPECT_EQ(Routine::AliveCount(), 0u);
    }
    Frames->RunFrame(kFrame);
    EXPECT_EQ(Object::AliveCount(), before);
    EXPECT_TRUE(Logged.empty());
}

}   // namespace
