/*
 * Checks two things: a channel on which one side asks and waits while another consumes and
 * answers, and the tutorial controller that shows messages and waits for their closing. The
 * channel tests note answers and departures in Story, so the order of the words is the order in
 * which the coroutines went on. The tutorial tests use a screen whose messages stay open until the
 * test closes or fails them, which lets them look at the state in between.
 */
#include "rules/turns/SyncProcessingChannel.h"

#include "rules/flow/TutorialController.h"
#include "rules/map/MapSketch.h"
#include "rules/still/StillScreen.h"

namespace battle {
namespace {

class Channel : public testing::Test {
protected:
    void Note(const std::string& text) { Story += (Story.empty() ? "" : " ") + text; }
    /// The asking side: notes its answer.
    void Ask(int value, int defaultResult) {
        Forget(Async([this, value, defaultResult]() -> Task<> {
                   const int answer = co_await Questions.ProcessAsync(value, defaultResult);
                   Note(std::to_string(value) + "->" + std::to_string(answer));
               }),
               "a question");
    }
    // Empties the story as it reads it, so an expectation sees just what has happened since the
    // one before.
    std::string Told() { return std::exchange(Story, {}); }

    std::string Story;
    CancellationSource Source;
    SyncProcessingChannel<int, int> Questions;
};

TEST_F(Channel, the_consumer_runs_inside_the_question_and_later_ones_get_their_defaults) {
    Ask(1, 10);
    // Nobody consumes yet, so the question is answered at once with its default.
    EXPECT_EQ(Told(), "1->10");

    const auto script = Async([this]() -> Task<> {
        const int value = co_await Questions.Consume(Source.Token());
        Note("consumed" + std::to_string(value));
    });
    const Task<int> answer = Questions.ProcessAsync(2, 20);
    EXPECT_EQ(Told(), "consumed2");   // before the asking side had its answer in hand
    ASSERT_TRUE(answer.IsDone());
    // The consumer took the question but set no result. The asker then gets the 0 of an empty int
    // and not the default 20, which is for questions that nobody takes.
    EXPECT_EQ(answer.GetResult(), 0);
    Ask(3, 30);
    EXPECT_EQ(Told(), "3->30");
}

TEST_F(Channel, a_question_to_a_busy_consumer_waits_for_him_and_gets_its_default_when_he_leaves) {
    CompletionSource<> busy;
    // Takes two questions and leaves. The first is held until busy is set, so questions 2 and 3
    // queue up behind it: 1 and 2 come back a hundredfold, and 3 finds the consumer gone and gets
    // its default 30.
    const auto script = Async([&]() -> Task<> {
        auto questions = Questions.GetAsyncEnumerator(Source.Token());
        for (int i = 0; i < 2; ++i) {
            co_await questions.MoveNextAsync();
            const auto question = questions.Current();
            if (i == 0) co_await busy;
            question.SetResult(question.Value * 100);
            question.Complete();   // too late to count
        }
    });
    Ask(1, 10);
    Ask(2, 20);
    Ask(3, 30);
    EXPECT_EQ(Told(), "");
    busy.TrySetResult();
    EXPECT_EQ(Told(), "1->100 2->200 3->30");
}

// A second consumer takes the seat from the first, whose MoveNextAsync then returns false, so his
// loop ends in the normal way. Cancelling is different: it ends the second as Cancelled and skips
// his note, so the story holds no "second left".
TEST_F(Channel, who_loses_the_seat_is_not_left_waiting) {
    const auto consume = [this](std::string name, CancellationToken ct) {
        return Async([this, name, ct]() -> Task<> {
            auto questions = Questions.GetAsyncEnumerator(ct);
            while (co_await questions.MoveNextAsync()) questions.Current().SetResult(7);
            Note(name + " left");
        });
    };
    const Task<> first = consume("first", {});
    const Task<> second = consume("second", Source.Token());
    EXPECT_EQ(Told(), "first left");
    Ask(1, 10);
    EXPECT_EQ(Told(), "1->7");
    Source.Cancel();
    EXPECT_EQ(second.Status(), TaskStatus::Cancelled);
    Ask(2, 20);
    EXPECT_EQ(Told(), "2->20");
}

// The failure at question 2 ends the subscription. That question was already taken and gets 0,
// while question 3 comes when nobody listens and gets its default 30. The exception stays in the
// subscriber's task until somebody asks for the result.
TEST_F(Channel, a_subscriber_that_fails_still_answers) {
    const Task<> subscriber = Questions.Subscribe(
        [](const auto& question) {
            if (question.Value == 2) throw std::runtime_error("broken script");
            question.SetResult(5);
        },
        Source.Token());
    Ask(1, 10);
    Ask(2, 20);
    Ask(3, 30);
    EXPECT_EQ(Told(), "1->5 2->0 3->30");
    EXPECT_THROW(subscriber.GetResult(), std::runtime_error);
}

// The tutorial's questions

class Screen final : public StillScreen {
public:
    // Stays open until End is completed. A test can do that with Close, as a player would, or with
    // an exception to play a message that fails.
    class Message final : public virtual ITutorialMessage {
    public:
        Task<> Closed() override { return End.GetTask(); }
        void Close() override { End.TrySetResult(); }
        CompletionSource<> End;
    };
    void ShowHealthHint() override { ++Hints; }
    void HideHealthHint() override { --Hints; }
    Ref<ITutorialMessage> ShowTutorialMessage(std::string_view id, CancellationToken) override {
        Shown = id;
        // Keeps the message that it hands out, so the test can end the very one the controller is
        // waiting for.
        return Open = New<Message>();
    }
    // Shown less hidden: 0 after a review means that the hint was taken back, and 2 would betray
    // one shown twice.
    int Hints = 0;
    std::string Shown;
    Ref<Message> Open;
};

class Flags final : public virtual ITutorialFlags {
public:
    bool IsSet(TutorialFlag flag) const override { return std::ranges::count(Known, flag) > 0; }
    void Set(TutorialFlag flag) override { Known.push_back(flag); }
    std::vector<TutorialFlag> Known;
};

class Analytics final : public virtual ITutorialEvents {
public:
    void LogEvent(std::string_view name) override { Logged += name; }
    std::string Logged;
};

class Tutorial : public testing::Test {
protected:
    // Controllers made in one test share the screen, the saved flags and the events, so a flag set
    // through one is seen by the next.
    Ref<DefaultTutorialController> Make(TutorialConfig config) {
        return New<DefaultTutorialController>(*Hud, *Hud, Sketch.Map, Saved, Events, config, CancellationToken());
    }
    // The last string is the row Z = 0, so the enemy stands at X 2, Z 0 and the hero at X 0, Z 1.
    MapSketch Sketch{{"H..", "..E"}};
    Ref<Screen> Hud = New<Screen>();
    Flags Saved;
    Analytics Events;
};

TEST_F(Tutorial, reviews_the_first_wound_once_and_takes_the_hint_back_also_when_the_message_fails) {
    const auto tutorial = Make({.ReviewDamage = true});
    // The task is kept and not awaited: the message is still open here, and the hint and the gate
    // can be checked while they are in use.
    const Task<bool> failed = tutorial->TryReviewDamage();
    EXPECT_EQ(Hud->Hints, 1);
    EXPECT_TRUE(Hud->ShowingTurnEffectGate().IsUsed());
    // A failed message must undo the hint and the gate and must not save the flag. Otherwise the
    // player would be left with the hint, or would miss the review on his next wound.
    Hud->Open->End.TrySetException(std::make_exception_ptr(std::runtime_error("no such message")));
    EXPECT_THROW(failed.GetResult(), std::runtime_error);
    EXPECT_EQ(Hud->Hints, 0);
    EXPECT_FALSE(Hud->ShowingTurnEffectGate().IsUsed());
    EXPECT_TRUE(Saved.Known.empty());

    const Task<bool> reviewed = tutorial->TryReviewDamage();
    EXPECT_EQ(Hud->Shown, "WatchYourHealth");
    Hud->Open->Close();
    EXPECT_TRUE(reviewed.GetResult());
    EXPECT_EQ(Hud->Hints, 0);
    // The review that ended well has saved its flag, so the next wound is not reviewed.
    EXPECT_FALSE(tutorial->TryReviewDamage().GetResult());
}

TEST_F(Tutorial, reviews_every_death) {
    const auto tutorial = Make({.ReviewDeath = true});
    for (int i = 0; i < 2; ++i) {
        const Task<bool> review = tutorial->TryReviewDeath();
        EXPECT_EQ(Hud->Shown, "HpMessage");
        Hud->Open->Close();
        EXPECT_TRUE(review.GetResult());
    }
    // Names are logged without a blank between them; two deaths give the name twice.
    EXPECT_EQ(Events.Logged, "tutorial_deathtutorial_death");
    EXPECT_FALSE(Make({})->TryReviewDeath().GetResult());
}

TEST_F(Tutorial, refuses_cards_that_hit_nothing_while_it_is_told_to) {
    const auto strict = Make({.RestrictUseCardWhenNoTargets = true}), usual = Make({});
    // The first area holds a free tile and one far outside the 3 by 2 map, so tiles off the map
    // must be tolerated. The second holds one free tile and the enemy's, and one target is enough.
    const TileMapArea empty({{.Z = 0, .X = 0}, {.Z = 9, .X = 9}}), enemy({{.Z = 0, .X = 0}, {.Z = 0, .X = 2}});
    EXPECT_FALSE(strict->CanUseCardAsync(empty).GetResult());
    EXPECT_TRUE(strict->CanUseCardAsync(enemy).GetResult());
    EXPECT_TRUE(usual->CanUseCardAsync(empty).GetResult());
}

}   // namespace
}   // namespace battle
