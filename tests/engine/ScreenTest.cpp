/*
 * Drives screens through a whole Host, with templates written to temporary content, frames of 0.1
 * seconds and taps at the places where the buttons stand. The question, the counter and the slide
 * page share one stack layer, so opening one covers another and ending it brings the other back.
 * The tests follow that exchange: when clicks count, when a way in or out is cut short, and what
 * the caller is told. Screens note their steps in told, which the fixture clears. Most changes
 * need Pass before they can be seen or touched.
 */
#include "TestContent.h"
#include "base/log/EngineLog.h"
#include "engine/ui/AddScreen.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "engine/ui/InteractableGates.h"
#include "platform/input/PointerInput.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/UserInterface.h"

using namespace engine;
using platform::SceneObject;

namespace shop {

std::vector<std::string> told;

// Declared ahead because view and presenter name each other as template arguments.
class QuestionScreenPresenter;
class QuestionScreen final : public ScreenView<QuestionScreenPresenter> {
public:
    // The templates fill these handles by name: the attribute yes="Yes" belongs to the member Yes
    // and names the child to use. A renamed member needs its template changed too.
    platform::Handle<platform::Button> Yes, No;
    platform::Handle<platform::Text> Question;
    // Told once for each view that is injected, which shows whether a view is made anew or used
    // again.
    void Inject(Frames&) { told.push_back("injected"); }
    BOOST_DESCRIBE_CLASS(QuestionScreen, (), (Yes, No, Question), (), ())
};

/// A popup that answers yes or no.
class QuestionScreenPresenter final : public Screen<QuestionScreen, bool> {
public:
    void Show(std::string question) {
        View().Question->SetText(question);
        // The clicks are bound to the time the page is visible. As the view is used again, a
        // handler that stayed on would answer the next question as well.
        OnClickForeach(
            *View().Yes, [this] { Answer(true); }, VisibilityCt());
        OnClickForeach(
            *View().No, [this] { Answer(false); }, VisibilityCt());
    }
    void Hide() { told.push_back("question gone"); }
};

class CounterScreenPresenter;
class CounterScreen final : public ScreenView<CounterScreenPresenter> {
public:
    platform::Handle<platform::Button> More;
    BOOST_DESCRIBE_CLASS(CounterScreen, (), (More), (), ())
};

/// A page that counts its clicks, and only shows itself asynchronously.
class CounterScreenPresenter final : public Screen<CounterScreen> {
public:
    explicit CounterScreenPresenter(Frames& frames) : _frames(frames) {}

    // The page appears only when its entry is done, so the number of frames decides how late it
    // joins the stack.
    Task<> EntryAsync(int frames) {
        for (int i = 0; i < frames; ++i) co_await _frames.NextAsync();
    }
    void Entry() {}
    Task<> ShowAsync() {
        if (FailsToShow) throw std::runtime_error("no numbers");
        OnClickForeach(
            *View().More, [this] { return CountAsync(); }, VisibilityCt());
        // Being covered cancels this delay, and "counter in" is told only by a way in that was
        // finished. A later return runs ShowAsync again from the start.
        co_await _frames.DelayAsync(0.35f, VisibilityCt());
        told.push_back("counter in");
    }
    void Hide() {
        // Counted before the throw, so a hide that fails is counted too.
        ++Hides;
        if (FailsToHide) throw std::runtime_error("cannot hide");
    }
    using Screen::HasView;
    using Screen::View;
    int Clicks = 0;
    int Hides = 0;
    bool FailsToShow = false, FailsToHide = false, FirstClicksFail = false;

private:
    Task<> CountAsync() {
        ++Clicks;
        if (!FirstClicksFail) co_return;
        // With FirstClicksFail the first click is cancelled, the second fails and the third works,
        // which tries both ways of going wrong on one button.
        if (Clicks == 1) throw OperationCancelled{};
        if (Clicks == 2) throw std::runtime_error("no coins");
        co_return;
    }
    Frames& _frames;
};

class SlideScreenPresenter;
class SlideScreen final : public ScreenView<SlideScreenPresenter> {};

/// A page that takes its time to leave.
class SlideScreenPresenter final : public Screen<SlideScreen> {
public:
    explicit SlideScreenPresenter(Frames& frames) : _frames(frames) {}
    void Show() {}
    // Takes no token, so this delay itself is not cut short when the flow around it ends.
    Task<> HideAsync() { co_await _frames.DelayAsync(1.0f); }

private:
    Frames& _frames;
};

/// A flow with a container of its own. It opens a page, plays for a second and ends by itself.
class RunFlow final : public Precedent {
public:
    explicit RunFlow(Frames& frames) : _frames(frames) {}
    Task<> EntryAsync() {
        // The page gets the flow's token and navigation, so it goes when the flow ends after its
        // second.
        Build<SlideScreenPresenter>(Navigation(), Ct())->Entry();
        co_await _frames.DelayAsync(1.0f, Ct());
        CompletionSource().TryComplete();
    }

private:
    Frames& _frames;
};
class RunInstaller final : public virtual Object {
public:
    // The number is not used, but it is part of the signature, so StartRun has to supply one.
    void Install(int, Ref<PrecedentContext> context) {
        context->SetContainer(New<Container>(Ref(&context->Container())));
    }
};

constexpr ScreenOf<QuestionScreenPresenter, bool(std::string question)> Question;

}   // namespace shop
using namespace shop;

namespace {

/// The real user interface with two small screens, touched where their buttons stand.
class Screens : public testing::Test {
protected:
    Screens() {
        told.clear();
        Content.Write("templates/screens/QuestionScreen.xml", R"(
            <Rect name="QuestionScreen" fill="0"> <QuestionScreen yes="Yes" no="No" question="Text"/>
              <Rect name="Text" anchor="top" size="900 200"> <Text text="authored"/> </Rect>
              <Use template="ui/MainButton" name="Yes" size="300 132" at="-200 0"/>
              <Use template="ui/MainButton" name="No" size="300 132" at="200 0"/>
            </Rect>)");
        Content.Write("templates/screens/CounterScreen.xml", R"(
            <Rect name="CounterScreen" fill="0"> <CounterScreen more="More"/>
              <Use template="ui/MainButton" name="More" size="300 132" at="0 -400"/>
            </Rect>)");
        Content.Write("templates/screens/SlideScreen.xml",
                      R"(<Rect name="SlideScreen" fill="0"> <SlideScreen/> </Rect>)");
        // The host is made here and not in the initializer list because the templates have to be
        // written first. Content is declared before it and so outlives it.
        _host.emplace(Content.Paths(), Content.Preferences(), "en");
        AddScreen(*_host, Question, UiLayers::DefaultStack);
        AddScreen<CounterScreenPresenter, Entries<void(), void(int)>>(*_host, UiLayers::DefaultStack);
        AddScreen<SlideScreenPresenter>(*_host, UiLayers::DefaultStack);
        _host->Registry.Add<RunFlow, InstalledBy<RunInstaller>>();
        _host->Start();
        Ui().SetScreen({540, 960});
        Pass();
    }

    platform::UserInterface& Ui() { return _host->Ui(); }
    PrecedentModule& Module() { return _host->Module(); }
    // The default of two frames is 0.2 seconds, and Pass(5) with 0.5 seconds is enough for the
    // counter's 0.35.
    void Pass(int frames = 2) {
        for (int i = 0; i < frames; ++i) _host->Frames.RunFrame(0.1f);
    }
    Ref<CounterScreenPresenter> OpenCounter(CancellationToken ct = {}) {
        return Entry<CounterScreenPresenter>(*Build<CounterScreenPresenter>(Module(), ct));
    }

    void StartRun() {
        const auto run = Build<RunFlow>(Module(), {});
        run->AddInstallArg(1);
        run->Entry();
    }

    /// A finger on the screen, {0, 0} being its middle.
    void Tap(glm::vec2 place) {
        _host->Pointer().Down(0, Ui().ToPixel(place));
        _host->Pointer().Up(0, Ui().ToPixel(place));
    }
    // These repeat the "at" positions in the templates above and have to be changed together with
    // them.
    static constexpr glm::vec2 kYes{-200, 0}, kNo{200, 0}, kMore{0, -400};

    TestContent Content;

private:
    std::optional<Host> _host;
};

}   // namespace

TEST_F(Screens, a_popup_answers_after_it_has_gone_and_the_page_below_works_again) {
    const auto counter = OpenCounter();
    Pass(5);
    Tap(kMore);
    EXPECT_EQ(counter->Clicks, 1);

    // A popup on the page's own layer covers it.
    const auto answer = Question.AskAsync(Module(), {}, "Leave?");
    Pass();
    EXPECT_FALSE(counter->HasView());
    Tap(kMore);
    EXPECT_EQ(counter->Clicks, 1);
    Forget(Async([answer]() -> Task<> { told.push_back(co_await answer ? "yes" : "no"); }), "the caller");
    Tap(kNo);
    // "question gone" stands before "no", so the caller hears the answer only after the popup has
    // been hidden.
    EXPECT_EQ(told, (std::vector<std::string>{"counter in", "injected", "question gone", "no"}));

    EXPECT_TRUE(counter->HasView());
    Tap(kMore);   // too early: the gate opens with the next frame
    EXPECT_EQ(counter->Clicks, 1);
    Pass();
    Tap(kMore);
    EXPECT_EQ(counter->Clicks, 2);
}

TEST_F(Screens, a_view_is_used_again_as_it_was_authored_and_each_click_counts_once) {
    for (const bool isYes : {true, false, true}) {
        const auto answer = Question.AskAsync(Module(), {}, "Again?");
        Pass();
        Tap(isYes ? kYes : kNo);
        EXPECT_EQ(answer.GetResult(), isYes);
        Pass();
    }
    // Three questions with a single injection: the view was kept. The changing answers show that
    // no old handler was left on it.
    EXPECT_EQ(std::ranges::count(told, "injected"), 1);
    EXPECT_EQ(std::ranges::count(told, "question gone"), 3);
}

TEST_F(Screens, a_screen_stands_on_one_layer) {
    OpenCounter();
    // A layer counts as used when something hangs below its transform.
    const auto isUsed = [](const auto& layer) { return !layer->Transform().Children().empty(); };
    EXPECT_EQ(std::ranges::count_if(Module().Services().Get<UiLayersFactory>().Layers(), isUsed), 1);
}

TEST_F(Screens, what_ends_during_its_entry_never_appears) {
    const auto builder = Build<CounterScreenPresenter>(Module(), {});
    builder->AddEntryArg(3);
    const auto screen = Entry<CounterScreenPresenter>(*builder);
    // One frame of the three that the entry waits for, so the screen is disposed before it was
    // ever shown.
    Pass(1);
    screen->Dispose();
    CancellationSource gone;
    gone.Cancel();
    const auto late = OpenCounter(gone.Token());
    Pass(5);
    EXPECT_FALSE(screen->HasView());
    EXPECT_FALSE(late->HasView());
    EXPECT_TRUE(Module().Precedents().empty());
}

TEST_F(Screens, a_screen_that_is_covered_on_its_way_in_comes_back) {
    const auto counter = OpenCounter();
    // 0.1 of the 0.35 seconds, so the popup comes in the middle of the way in.
    Pass(1);
    const auto answer = Question.AskAsync(Module(), {}, "Now?");
    Pass(5);
    EXPECT_TRUE(told == std::vector<std::string>{"injected"});   // its way in was cut short
    EXPECT_EQ(counter->ResultTask().Status(), TaskStatus::Running);
    Tap(kYes);
    Pass(5);
    EXPECT_EQ(told.back(), "counter in");
}

TEST_F(Screens, of_two_that_come_together_one_is_seen_and_one_that_ends_below_is_gone_for_good) {
    const auto first = OpenCounter(), second = OpenCounter(), third = OpenCounter();
    Pass(5);
    // Adds up the three flags: just one page of the stack may have a view, and the next line says
    // it is the last one opened.
    EXPECT_EQ(first->HasView() + second->HasView() + third->HasView(), 1);
    EXPECT_TRUE(third->HasView());
    // The second ends while it is covered. When the third goes as well, the stack has to pass over
    // the second and show the first.
    second->Dispose();
    third->Dispose();
    Pass();
    EXPECT_TRUE(first->HasView());
    EXPECT_FALSE(second->HasView());
}

TEST_F(Screens, a_page_takes_taps_again_when_a_run_over_it_has_ended) {
    const auto answer = Question.AskAsync(Module(), {}, "Go down?");
    Pass();
    StartRun();
    // The run plays for ten frames, so fifteen go past its end and leave time for the question to
    // return and its gate to open.
    Pass(15);
    Tap(kYes);
    EXPECT_TRUE(answer.IsDone());
}

TEST_F(Screens, a_page_comes_although_the_run_ends_whose_page_it_covers) {
    StartRun();
    // The counter is opened at about 0.8 seconds. The slide page then needs a whole second to
    // leave, but its run ends at about 1.0, in the middle of that.
    Pass(8);
    const auto counter = OpenCounter();   // waits for the run's page, which is still leaving when the run ends
    Pass(20);
    EXPECT_TRUE(counter->HasView());
}

TEST_F(Screens, a_click_that_is_cancelled_or_fails_does_not_end_the_button) {
    const auto counter = OpenCounter();
    counter->FirstClicksFail = true;
    Pass(5);
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    for (int i = 0; i < 3; ++i) Tap(kMore);
    EngineLog::SetOutput({});
    EXPECT_EQ(counter->Clicks, 3);
}

TEST_F(Screens, a_page_that_fails_to_come_back_ends_with_that_failure) {
    const auto counter = OpenCounter();
    Pass(5);
    const auto answer = Question.AskAsync(Module(), {}, "Leave?");
    Pass();
    try {
        // Must throw while the popup covers the page. Reaching the next line is the failure.
        counter->View();
        ADD_FAILURE() << "a covered page has no view";
    } catch (const std::logic_error& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("CounterScreen is not shown now"));
    }
    counter->FailsToShow = true;
    const auto exit = WaitExitAsync<IPrecedent>(counter);
    // Answering uncovers the counter, whose ShowAsync now throws, and that ends the precedent with
    // the same error.
    Tap(kYes);
    EXPECT_EQ(MessageOf(exit.Error()), "no numbers");
    EXPECT_EQ(counter->Hides, 1);   // when it was covered, not after the show that failed
    EXPECT_THROW(exit.GetResult(), std::runtime_error);
}

TEST_F(Screens, the_end_of_the_program_shows_no_page_again) {
    const auto builder = Build<CounterScreenPresenter>(Module(), {});
    builder->AddEntryArg(3);   // so it stands on top of the question, which began later
    builder->Entry();
    const auto answer = Question.AskAsync(Module(), {}, "Now?");
    Pass(8);
    // The counter covers the question after its three frames, which is its one hide. If the
    // disposal showed the question again on the way down, a second would be told.
    EXPECT_EQ(std::ranges::count(told, "question gone"), 1);
    Module().Dispose();
    EXPECT_EQ(std::ranges::count(told, "question gone"), 1);
}

TEST_F(Screens, cancelling_the_caller_takes_its_screens_away_even_if_one_fails_to_hide) {
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    CancellationSource caller;
    const auto counter = OpenCounter(caller.Token());
    counter->FailsToHide = true;
    const auto exit = WaitExitAsync<IPrecedent>(counter);
    Pass();
    caller.Cancel();
    // The failing hide must not turn the cancellation into a failure, nor leave the view standing.
    EXPECT_EQ(exit.Status(), TaskStatus::Cancelled);
    EXPECT_FALSE(counter->HasView());
    EngineLog::SetOutput({});
}

TEST_F(Screens, the_gate_stays_shut_from_the_first_use_to_a_frame_after_the_last) {
    auto& gate = Module().Services().Get<IUiInteractableGate>();
    auto first = gate.Use();
    first.Dispose();
    // Taken again in the frame in which the first use ended. The opening that the first one left
    // for the next frame must not take effect now.
    auto second = gate.Use();
    Pass(1);
    EXPECT_TRUE(gate.IsUsed());
    second.Dispose();
    // A use that is disposed twice counts once, and the gate still opens no earlier than the next
    // frame.
    second.Dispose();
    EXPECT_TRUE(gate.IsUsed());
    Pass(1);
    EXPECT_FALSE(gate.IsUsed());
}
