/*
 * Drives animators through frames of a tenth of a second and compares what they report with what
 * they show. The fixture writes small controller files, puts a Puppet into a scene and subscribes
 * to its ends and moments, which are gathered as words in Story. Run hands out and empties that
 * string, so each expectation sees only what has happened since the last Run. The last tests use a
 * real figure and a real user interface in place of the Puppet.
 */
#include "platform/animator/Animator.h"

#include <gtest/gtest.h>

#include <fstream>

#include "TemporaryFolder.h"
#include "platform/animator/ClipAnimator.h"
#include "platform/animator/FigureAnimator.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"

using namespace platform;

namespace {

/// Has clips, but no body.
class Puppet final : public Animator {
public:
    explicit Puppet(AnimationLibrary& library) : Animator(library) {}
    std::string Playing() { return Clock().Clip() ? Clock().Clip()->Name : "nothing"; }

protected:
    // Null is a proper answer here: state 3 of the fixture's controller names a clip that is not
    // in the list, and a test depends on that.
    const ClipTimes* FindClip(std::string_view name) override {
        for (const ClipTimes& clip : _clips) {
            if (clip.Name == name) return &clip;
        }
        return nullptr;
    }
    void StartClip(const ClipTimes& clip) override { _clock.Start(clip); }
    void Advance(float seconds, float speed) override { _clock.Advance(seconds * speed); }
    ClipClock& Clock() override { return _clock; }
    void ResetBody() override { _clock = {}; }
    void UseClips(const std::string&) override {}

private:
    // Attack carries its moments at 0 and 0.2 seconds of its 0.3. Hit alone has a fifth value: its
    // end is reported while part of its 0.5 seconds is still to be seen.
    std::vector<ClipTimes> _clips = {{"Idle", 1, true, {}},
                                     {"Stun", 1, true, {}},
                                     {"Attack", 0.3f, false, {{0, "BeginCast"}, {0.2f, "Cast"}}},
                                     {"Death", 0.2f, false, {}},
                                     {"Hit", 0.5f, false, {}, 0.2f}};
    ClipClock _clock;
};

class AnimatorTest : public testing::Test {
protected:
    // All members are ready before this body runs, the library and the subscriptions too. The
    // files must still be written before SetController, which asks for Unit by name.
    AnimatorTest() {
        std::filesystem::create_directories(Folder / "animators");
        std::filesystem::create_directories(Folder / "clips");
        std::ofstream(Folder / "animators/Unit.animator")
            << "rest Idle\nloop Stun Stun\nstate 1 Attack\nstate 2 Death\nstate 3 Missing\nstate 4 Hit\n";
        std::ofstream(Folder / "animators/Other.animator") << "use Unit\n";
        Body.SetController("Unit");
    }
    std::string Run(int frames) {
        for (int i = 0; i < frames; ++i) Frames.RunFrame(0.1f);
        return std::exchange(Story, {});
    }
    TemporaryFolder Folder;
    base::FrameLoop Frames;
    std::string Story;
    base::Ref<Scene> World = base::New<Scene>(Frames);
    base::Ref<AnimationLibrary> Library = base::New<AnimationLibrary>(ContentPaths{Folder.Path(), {}});
    // A reference into the scene, which owns the component. World and Library must therefore be
    // declared above it, and the subscriptions below.
    Puppet& Body = World->Create("unit").AddComponent<Puppet>(*Library);
    base::Subscription Ends = Body.StateEnded.Subscribe([this](int index) {
        Story += "end" + std::to_string(index) + " ";
        // Next is emptied before SetIndex is entered, so the follow-up is asked for once. Without
        // a follow-up the number goes back to 0, except after 2, the death that has to last.
        if (Next) Body.SetIndex(std::exchange(Next, 0));
        else if (index != 2) Body.SetIndex(0);
    });
    base::Subscription Moments = Body.MomentReached.Subscribe([this](const std::string& name) { Story += name + " "; });
    int Next = 0;
};

TEST_F(AnimatorTest, a_number_plays_its_state_once_and_the_same_number_again_when_it_is_asked_again) {
    Run(2);
    EXPECT_EQ(Body.Playing(), "Idle");
    Next = 1;   // attack after attack, asked for inside the report of the first one's end
    Body.SetIndex(1);
    // The moment at 0 seconds comes in the first frame, and three more frames complete the 0.3
    // seconds. The second attack needs only three frames in all, since it is asked for in the
    // frame that ends the first.
    EXPECT_EQ(Run(1), "BeginCast ");
    EXPECT_EQ(Run(3), "Cast end1 ");
    EXPECT_EQ(Run(3), "BeginCast Cast end1 ");
    EXPECT_EQ(Body.Playing(), "Idle");

    Body.SetIndex(2);
    EXPECT_EQ(Run(9), "end2 ");
    EXPECT_EQ(Body.Playing(), "Death");   // the number stands, so the dead stay down
    Body.Reset();
    EXPECT_EQ(Run(3), "");
    EXPECT_EQ(Body.Playing(), "Idle");
}

TEST_F(AnimatorTest, whatever_cuts_a_state_short_reports_its_end_once) {
    Body.SetFlag("Stun", true);
    Body.SetIndex(1);
    Run(2);
    // Other only says that it uses Unit, so the Stun flag still finds its loop after the change.
    // The running attack is cut off, and its end must be told once, not once for each controller.
    Body.SetController("Other");
    EXPECT_EQ(Run(2), "end1 ");
    EXPECT_EQ(Body.Playing(), "Stun");

    Body.SetIndex(1);
    Run(1);
    Body.Owner().SetActive(false);   // back to its pool: nothing of this life may show in the next one
    EXPECT_EQ(Run(2), "end1 ");
    Body.Owner().SetActive(true);
    EXPECT_EQ(Run(1), "");
    // The Stun flag was never taken back by the test. Idle in place of Stun shows that switching
    // the object off has cleared the flags as well as the number.
    EXPECT_EQ(Body.Playing(), "Idle");

    Body.SetIndex(3);   // this figure has no such clip; nobody may wait for it for ever
    EXPECT_EQ(Run(1), "end3 ");
}

TEST_F(AnimatorTest, what_is_over_is_seen_to_its_end_unless_something_else_begins) {
    Body.SetIndex(4);
    // The report comes before the clip has run its 0.5 seconds. The handler then sets the number
    // to 0, yet Hit stays until its time is up; only a new state or flag, like Stun below, cuts
    // into this rest.
    EXPECT_EQ(Run(4), "end4 ");
    EXPECT_EQ(Body.Playing(), "Hit");
    Run(3);
    EXPECT_EQ(Body.Playing(), "Idle");

    Body.SetIndex(4);
    Run(4);
    Body.SetFlag("Stun", true);
    Run(1);
    EXPECT_EQ(Body.Playing(), "Stun");
}

TEST_F(AnimatorTest, a_clip_can_be_awaited_and_followed_by_another) {
    const auto attack = Body.PlayAsync("Attack");
    Body.PlayAfter("Death");
    // Attack lasts 0.3 seconds, and the frame in which it begins does not count towards them: it
    // is still running after three frames and over after the fourth, where Death takes its place.
    Run(3);
    EXPECT_FALSE(attack.IsDone());
    Run(1);
    EXPECT_TRUE(attack.IsDone());
    EXPECT_EQ(Body.Playing(), "Death");
    const auto cut = Body.PlayAsync("Attack");
    Body.Stop();
    // Stop completes the task of a clip that is cut off, so whoever awaits it goes on.
    EXPECT_TRUE(cut.IsDone());
}

TEST_F(AnimatorTest, animators_that_use_each_other_are_refused) {
    // Other.animator already uses Unit, so this line closes the circle: Other needs Unit, and Unit
    // needs Other.
    std::ofstream(Folder / "animators/Unit.animator") << "use Other\n";
    EXPECT_THROW(Library->Controller("Other"), ContentError);
}

TEST_F(AnimatorTest, a_hero_strikes_with_his_own_clips_in_both_of_his_poses) {
    // Takes the game's own content, not the fixture's folder, because a figure needs real clips
    // and joints.
    const auto library = base::New<AnimationLibrary>(ContentPaths::Find());
    auto& hero = World->Create("hero").AddComponent<FigureAnimator>(*library);
    hero.SetFigure("Knight");
    const auto ends = hero.StateEnded.Subscribe([&](int index) {
        Story += "end" + std::to_string(index) + " ";
        hero.SetIndex(0);
    });
    const auto moments = hero.MomentReached.Subscribe([&](const std::string& name) { Story += name + " "; });
    hero.SetController("Unit");
    // Looked up by name, so that the test does not depend on the order of the states in the
    // content.
    const int attack = hero.Controller()->IndexOf("Attack");
    const JointMatrices atRest = hero.Joints();
    hero.SetIndex(attack);
    EXPECT_EQ(Run(8), "Cast ");
    EXPECT_NE(hero.Joints(), atRest);
    EXPECT_EQ(Run(10), "end" + std::to_string(attack) + " ");

    hero.SetController("HeroGuard");
    hero.SetIndex(hero.Controller()->IndexOf("Attack Cast 1"));
    // Twenty characters reach just to the E of the third moment. What follows in its name, and any
    // later report, is left open.
    EXPECT_EQ(Run(20).substr(0, 20), "BeginCast Cast CastE");
}

TEST_F(AnimatorTest, clips_move_the_parts_of_a_screen) {
    std::ofstream(Folder / "clips/Popup.clips")
        << "clip Open .2\n Card position 0 0 -50 0 | .2 line 10 0 0\n Card alpha 0 0 | .2 line 1\n";
    const ContentPaths paths = ContentPaths::Find();
    const auto fonts = base::New<Fonts>(paths);
    const auto styles = base::New<StyleSheet>(paths);
    const auto ui = base::New<UserInterface>(*World, *fonts, *styles);
    std::ofstream(Folder / "animators/Popup.animator") << "clips Popup\n";
    SceneObject& popup = World->CreateRectangle("Popup", &ui->Root());
    SceneObject& card = World->CreateRectangle("Card", &popup);
    auto& animator = popup.AddComponent<ClipAnimator>(*Library, *ui);
    animator.SetController("Popup");
    const auto opening = animator.PlayAsync("Open");
    // No frame has run yet: PlayAsync puts the first keys in place at once, so the card is not
    // seen elsewhere for a frame.
    EXPECT_EQ(card.Rect()->AnchoredPosition, glm::vec2(0, -50));
    Run(2);
    // The first frame begins the clip and the second adds 0.1 of its 0.2 seconds, so the straight
    // line from 0 to 1 stands at one half.
    EXPECT_NEAR(card.Get<CanvasGroup>()->Alpha(), 0.5f, 0.01f);
    Run(1);
    EXPECT_TRUE(opening.IsDone());
    EXPECT_EQ(card.Rect()->AnchoredPosition, glm::vec2(10, 0));
}

}   // namespace
