/*
 * Starts small precedents through a PrecedentModule and checks how their lives begin, end and
 * fail. The fixture registers them, lends the module a frame loop that the tests turn by hand, and
 * gathers log messages in Log. The precedents write what they do into the shared list told, so
 * that a test can compare the order as well as the content. An entry that waits for frames goes on
 * only when the test calls RunFrame. Precedents opened by another one get its Navigation() and its
 * token, and the tests follow ends, failures and cancellations along that chain up to the caller.
 */
#include "ErrorOf.h"
#include "base/log/EngineLog.h"
#include "engine/precedents/PrecedentModule.h"
#include "engine/precedents/PrecedentUtils.h"

using namespace engine;

namespace {

std::vector<std::string> told;   // what the precedents of a test did, in order

struct RunResult : virtual Object {
    explicit RunResult(int won = 0) : Won(won) {}
    int Won;
};
struct BattleResult : RunResult {
    using RunResult::RunResult;
};

/// A meta loop that is entered anew with what the last run left.
class Lobby : public Precedent {
public:
    void Entry() { told.push_back("fresh"); }
    // A null result is told as -1, so it can't be mistaken for a run with 0 wins.
    void Entry(Ref<RunResult> result) { told.push_back("after a run " + std::to_string(result ? result->Won : -1)); }
    // The result is read without a null check, so this entry needs a real BattleResult. What it
    // returns becomes the result of EntryTask().
    Task<int> EntryAsync(Ref<BattleResult> result) {
        told.push_back("after a battle");
        co_return result->Won;
    }
    // Because it only tries to set the result, a second End leaves the first one standing.
    void End(Value result) { CompletionSource().TrySetResult(std::move(result)); }
    using Precedent::Context;
    bool FailsToHide = false;
    // The base is disposed before the throw, so a failing clean up is simulated only after the
    // regular one has been done.
    void Dispose() override {
        told.push_back("cleaned up");
        Precedent::Dispose();
        if (FailsToHide) throw std::runtime_error("cannot hide");
    }
};

class Stuck : public Precedent {
public:
    // Opens a Lobby and then fails after the given number of frames, which leaves a child behind
    // that the module has to end.
    explicit Stuck(Frames& frames) : _frames(frames) {}
    Task<> EntryAsync(int frames) {
        // The child gets this precedent's own token, and that ties its life to the failure below.
        Build<Lobby>(Navigation(), Ct())->Entry();
        for (int i = 0; i < frames; ++i) co_await _frames.NextAsync(Ct());
        throw std::runtime_error("no such dungeon");
    }

private:
    Frames& _frames;
};

struct Rewards : virtual Object {
    int Coins = 0;
    void Dispose() { told.push_back("rewards disposed"); }
};
class DungeonRun : public Precedent {
public:
    // The reference comes from the container the precedent is built on, so a container that knows
    // Rewards has to be in place before the constructor runs.
    explicit DungeonRun(Rewards& rewards) : _rewards(rewards) {}
    void Entry() { told.push_back("coins " + std::to_string(_rewards.Coins)); }
    void End() { CompletionSource().TryComplete(); }

private:
    Rewards& _rewards;
};
// Gives each run a container of its own below the current one. The coins are set before the
// context takes the scope, so the run's constructor already finds them.
class RunInstaller : public virtual Object {
public:
    void Install(int coins, Ref<PrecedentContext> context) {
        auto scope = New<Container>(Ref(&context->Container()));
        scope->Single<Rewards>();
        scope->Get<Rewards>().Coins = coins;
        context->SetContainer(scope);
    }
};
// Registered without an installer, so its Rewards can only come from the services of whoever opens
// it.
class Room : public DungeonRun {
public:
    using DungeonRun::DungeonRun;
};

/// Opens its page again whenever somebody has closed it, as long as it lives itself.
class Faithful final : public Precedent {
public:
    explicit Faithful(Frames& frames) : _frames(frames) {}
    Task<> EntryAsync(bool loads) {
        if (loads) co_await _frames.NextAsync();
        // The token is looked at first, so a cancelled flow leaves Opened as it is. The limit of
        // 10 keeps a broken cancellation from looping for ever.
        while (!Ct().IsCancelled() && Opened++ < 10) {
            const auto exit = WaitExitAsync<IPrecedent>(Build<Lobby>(Navigation(), Ct())->Entry());
            try {
                // A closed page arrives here as a cancellation. It is swallowed, and the loop
                // condition decides whether the flow itself is still alive.
                co_await exit;
            } catch (const OperationCancelled&) {}
        }
    }
    int Opened = 0;

private:
    Frames& _frames;
};

class Curious final : public Precedent {
public:
    explicit Curious(PrecedentContext& own) : Own(own) {}
    bool HasOwnContext() const { return &Own == &Context(); }
    PrecedentContext& Own;
};

class Precedents : public testing::Test {
protected:
    Precedents() {
        // The list outlives a single test, so each one has to start by emptying it.
        told.clear();
        _services->Borrow<FrameLoop, Frames>(Loop);
        PrecedentRegistry registry;
        // Lobby has several entries, so their signatures are listed for the choice by arguments.
        registry.Add<Lobby, Entries<void(), void(Ref<RunResult>), void(Ref<BattleResult>)>>();
        registry.Add<Stuck>();
        registry.Add<DungeonRun, InstalledBy<RunInstaller>>();
        registry.Add<Room>();
        registry.Add<Curious>();
        registry.Add<Faithful>();
        Module = New<PrecedentModule>(_services, std::move(registry));
        _listening = EngineLog::Listen([this](const EngineLog::Line& line) { Log.push_back(line.Message); });
        EngineLog::SetOutput([](const EngineLog::Line&) {});
    }
    ~Precedents() override {
        // The output is given back first, then the module goes before the services it was built
        // on.
        EngineLog::SetOutput({});
        Module->Dispose();
        _services->Dispose();
    }
    template <class T>
    Ref<T> Start(std::vector<Value> args = {}, CancellationToken ct = {}) {
        const auto builder = Build<T>(*Module, ct);
        // Without arguments the builder is left untouched, which is not the same as adding an
        // empty list: the first test checks that difference.
        if (!args.empty()) builder->AddEntryArgs(args);
        return Entry<T>(*builder);
    }

    FrameLoop Loop;
    std::vector<std::string> Log;
    Ref<PrecedentModule> Module;

private:
    Ref<Container> _services = New<Container>();
    ActionSubscription _listening;
};

}   // namespace

TEST_F(Precedents, the_entry_is_chosen_by_what_the_arguments_really_are) {
    // Declared as a RunResult but made as a BattleResult, so a choice by the declared type would
    // tell "after a run 3" instead.
    const Ref<RunResult> battle = New<BattleResult>(3);
    Start<Lobby>();
    Start<Lobby>({New<RunResult>(2)});
    const auto lobby = Start<Lobby>({battle});
    EXPECT_EQ(told, (std::vector<std::string>{"fresh", "after a run 2", "after a battle"}));
    EXPECT_EQ(lobby->EntryTask().GetResult().As<int>(), 3);
    EXPECT_TRUE(Log.empty());

    Start<Lobby>({std::string("a text")});   // starts, but its entry did nothing
    EXPECT_EQ(Log, std::vector<std::string>{
                       "event Entry (anonymous namespace)::Lobby doesnt exist for args[1]:\nstd::string"});
    Log.clear();
    // Stuck needs a number of frames. Started without one, it leaves exactly one message.
    Start<Stuck>();
    EXPECT_EQ(Log.size(), 1u);
    Build<Stuck>(*Module, {})->AddEntryArgs({}).Entry();   // an empty list promises nothing
    EXPECT_EQ(Log.size(), 1u);
}

TEST_F(Precedents, an_end_cleans_up_then_tells_the_result_then_cancels) {
    const auto lobby = Start<Lobby>();
    // The caller already waits before End is called, so its lines show at which point of the
    // ending it goes on.
    Forget(Async([&]() -> Task<> {
               const int result = co_await GetResultAsync<int>(lobby);
               told.push_back("result " + std::to_string(result) + (lobby->Ct().IsCancelled() ? " late" : ""));
               told.push_back("live " + std::to_string(Module->Precedents().size()));
           }),
           "the caller");
    const auto onCancel = lobby->Ct().Register([] { told.push_back("cancelled"); });
    lobby->End(5);
    lobby->End(6);
    lobby->Dispose();
    // End(5) yields the first clean up, the result without " late" since the token still holds,
    // and then the cancellation. End(6) adds nothing. The last "cleaned up" is the direct call of
    // Dispose.
    EXPECT_EQ(told, (std::vector<std::string>{"fresh", "cleaned up", "result 5", "live 0", "cancelled", "cleaned up"}));
    EXPECT_TRUE(Log.empty());
}

TEST_F(Precedents, a_clean_up_that_fails_still_lets_the_caller_go_on) {
    const auto lobby = Start<Lobby>();
    lobby->FailsToHide = true;
    const auto result = GetResultAsync<int>(lobby);
    lobby->End(5);
    EXPECT_EQ(result.GetResult(), 5);
    EXPECT_TRUE(lobby->Ct().IsCancelled());
    ASSERT_EQ(Log.size(), 1u);
    EXPECT_THAT(Log[0], testing::HasSubstr("cannot hide"));
}

TEST_F(Precedents, cancelling_the_caller_ends_what_it_started) {
    CancellationSource caller;
    const auto lobby = Start<Lobby>({}, caller.Token());
    const auto result = GetResultAsync<int>(lobby);
    caller.Cancel();
    EXPECT_EQ(result.Status(), TaskStatus::Cancelled);
    EXPECT_TRUE(Module->Precedents().empty());

    const auto late = Start<Lobby>({}, caller.Token());   // still entered, but already at its end
    EXPECT_EQ(late->ResultTask().Status(), TaskStatus::Cancelled);
    EXPECT_TRUE(Module->Precedents().empty());
    EXPECT_TRUE(Log.empty());
}

TEST_F(Precedents, a_failed_entry_fails_the_precedent_and_frees_what_it_opened) {
    // With 2 frames the entry is still waiting after the first RunFrame and throws during the
    // second.
    const auto stuck = Start<Stuck>({2});
    const auto exit = WaitExitAsync<IPrecedent>(stuck);
    Loop.RunFrame(0.1f);
    EXPECT_EQ(exit.Status(), TaskStatus::Running);
    Loop.RunFrame(0.1f);
    EXPECT_EQ(exit.Status(), TaskStatus::Failed);
    EXPECT_TRUE(stuck->Ct().IsCancelled());
    EXPECT_TRUE(Module->Precedents().empty());
}

TEST_F(Precedents, a_failure_that_the_caller_takes_is_his_alone) {
    // With 0 the entry throws before the caller begins to wait, with 2 while it is waiting. Both
    // have to reach the caller.
    for (const int frames : {0, 2}) {
        // The lambda captures nothing and takes the precedent by value, so the coroutine keeps
        // what it needs after the lambda itself is gone.
        const auto caught = [](Ref<IPrecedent> stuck) -> Task<std::string> {
            try {
                co_await WaitExitAsync(stuck);
            } catch (const std::runtime_error& error) {
                co_return error.what();
            }
            co_return "";
        }(Start<Stuck>({frames}));
        for (int i = 0; i < 4; ++i) Loop.RunFrame(0.1f);
        EXPECT_EQ(caught.GetResult(), "no such dungeon");
    }
    // The streamed part is evaluated only when the check fails, so Log[0] is not touched while the
    // log is empty.
    EXPECT_TRUE(Log.empty()) << Log[0];
}

TEST_F(Precedents, a_failure_that_nobody_takes_is_told_once_with_its_place) {
    Start<Stuck>({1});
    // The entry fails in the first frame. The other three would show a message that is repeated.
    for (int i = 0; i < 4; ++i) Loop.RunFrame(0.1f);
    ASSERT_EQ(Log.size(), 1u);
    EXPECT_THAT(Log[0], testing::HasSubstr("Stuck: no such dungeon\n  in "));
    EXPECT_THAT(Log[0], testing::HasSubstr("Stuck::EntryAsync"));
}

TEST_F(Precedents, a_start_for_a_cancelled_caller_leaves_nothing_behind) {
    const auto builder = Build<DungeonRun>(*Module, CancellationToken::Cancelled());
    // The installer runs although the caller is cancelled, so the container it made must be
    // disposed again.
    builder->AddInstallArg(7);
    builder->Entry();
    EXPECT_EQ(told.back(), "rewards disposed");
    EXPECT_TRUE(Module->Precedents().empty());
}

TEST_F(Precedents, a_precedent_may_take_its_context_in_its_constructor) {
    EXPECT_TRUE(Start<Curious>()->HasOwnContext());
}

TEST_F(Precedents, one_that_is_not_disposed_with_its_result_works_on_until_somebody_ends_it) {
    const auto lobby = Start<Lobby>();
    // Setting the result now leaves the precedent running. Ending it through its context cancels
    // the token without calling Lobby::Dispose, which is why told holds nothing but "fresh".
    lobby->Context().AutoDispose = false;
    lobby->End(5);
    EXPECT_EQ(GetResultAsync<int>(lobby).GetResult(), 5);
    EXPECT_FALSE(lobby->Ct().IsCancelled());
    lobby->Context().Dispose();
    EXPECT_TRUE(lobby->Ct().IsCancelled());
    EXPECT_EQ(told, std::vector<std::string>{"fresh"});
}

TEST_F(Precedents, asynchronous_methods_can_be_asked_for_alone) {
    const auto lobby = Start<Lobby>();
    const LifecycleMethods& entry = lobby->Context().Info().Entry;
    const Arguments battle{New<BattleResult>(3)}, run{New<RunResult>(2)}, none;
    // Only the entry for a BattleResult is asynchronous. No arguments give an empty value without
    // a complaint, while a plain RunResult finds no asynchronous method and fails.
    EXPECT_EQ(entry.InvokeAsyncEventAsync(*lobby, &battle).GetResult().As<int>(), 3);
    EXPECT_TRUE(entry.InvokeAsyncEventAsync(*lobby, &none).GetResult().IsEmpty());
    EXPECT_TRUE(Log.empty());
    EXPECT_EQ(ErrorOf([&] { entry.InvokeAsyncEventAsync(*lobby, &run).GetResult(); }), Log.at(0));
    EXPECT_THAT(Log[0], testing::HasSubstr("Lobby doesnt exist for args count 1:\n"));
}

TEST_F(Precedents, the_end_of_the_program_ends_a_flow_before_it_opens_its_page_again) {
    // One flow opens its page during its start, the other only in the frame that follows, so the
    // end is tried on both ways into the loop.
    const auto atOnce = Start<Faithful>({false}), later = Start<Faithful>({true});
    Loop.RunFrame(0.1f);
    Module->Dispose();
    // A count of 2 would mean that the page ended before the flow's own token was cancelled, so
    // that the loop ran once more.
    EXPECT_EQ(atOnce->Opened, 1);
    EXPECT_EQ(later->Opened, 1);
}

TEST_F(Precedents, what_a_run_opens_lives_on_the_services_of_the_run) {
    const auto builder = Build<DungeonRun>(*Module, {});
    builder->AddInstallArg(7);
    const auto run = Entry<DungeonRun>(*builder);
    // Navigation is not public in DungeonRun. The using declaration makes its name reachable, and
    // the member pointer still belongs to the class that declared it, so it can be applied to a
    // run that is no Opener.
    struct Opener : DungeonRun {
        using DungeonRun::Navigation;
    };
    Entry<Room>(*Build<Room>((run.Get()->*&Opener::Navigation)(), run->Ct()));
    // The second "coins 7" is the Room's. It has no installer, so it read the run's Rewards.
    EXPECT_EQ(told, (std::vector<std::string>{"coins 7", "coins 7"}));
    run->End();
    EXPECT_EQ(told.back(), "rewards disposed");
    EXPECT_TRUE(Module->Precedents().empty());
}

TEST_F(Precedents, a_start_that_cannot_work_says_why_and_leaves_nothing) {
    // Building an unknown name succeeds, and only the entry throws.
    const auto unknown = Module->Build("nobody::Knows", {});
    EXPECT_THROW(unknown->Entry(), std::out_of_range);
    EXPECT_TRUE(Log.empty());
    EXPECT_THROW(Build<DungeonRun>(*Module, {})->Entry(), std::runtime_error);   // its installer needs the coins
    EXPECT_EQ(Log.size(), 1u);   // what is missing; the failure itself is the caller's
    EXPECT_TRUE(Module->Precedents().empty());
}
