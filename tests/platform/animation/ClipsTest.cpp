/*
 * Tests how clips are read, timed and played, on figures and on named children. ClipClock is
 * tested alone first: Start() and Advance() make moments due, and TakeMoment() and TakeEnd() hand
 * them out. The figure tests then read clips from short texts or from the content folder and let a
 * FigurePlayer pose the joints. The last test does the same with a ClipPlayer that finds its
 * targets by name. Time moves only by the steps given to Advance(), so the results do not depend
 * on the machine.
 */
#include <gmock/gmock.h>

#include "ErrorOf.h"
#include "platform/animation/Clips.h"
#include "platform/animation/FigurePlayer.h"
#include "platform/figures/FigureLibrary.h"
#include "platform/figures/Turns.h"

namespace platform {
namespace {
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// Empties the clock: the moments first, until a null pointer says that none is left, and then the
// end. What has been taken is not told again, so each call returns only what is new since the one
// before.
std::vector<std::string> Told(ClipClock& clock) {
    std::vector<std::string> told;
    while (const Moment* moment = clock.TakeMoment()) told.push_back(moment->Name);
    if (clock.TakeEnd()) told.push_back("end");
    return told;
}

TEST(ClipClock, tells_each_moment_once_and_in_order_however_long_a_frame_is) {
    const ClipTimes blow{"Blow", 1, false, {{0, "Begin"}, {.5f, "Hit"}, {.5f, "Echo"}, {1, "Last"}}};
    ClipClock clock;
    clock.Start(blow);
    // A moment at 0 is due from the start, without any Advance().
    EXPECT_THAT(Told(clock), ElementsAre("Begin"));
    clock.Advance(.4f);
    EXPECT_THAT(Told(clock), ElementsAre());
    clock.Advance(.1f);
    // Both stand at 0.5 and come in the order in which the clip lists them.
    EXPECT_THAT(Told(clock), ElementsAre("Hit", "Echo"));
    clock.Advance(30);
    EXPECT_THAT(Told(clock), ElementsAre("Last", "end"));
    clock.Advance(1);
    EXPECT_THAT(Told(clock), ElementsAre());
    clock.Start(blow);   // the same clip again
    clock.Advance(30);
    EXPECT_THAT(Told(clock), ElementsAre("Begin", "Hit", "Echo", "Last", "end"));
}

TEST(ClipClock, tells_the_moments_of_every_round_of_a_loop) {
    const ClipTimes steps{"Steps", 1, true, {{0, "left"}, {.5f, "right"}}};
    ClipClock clock;
    // Starting at 0.25 passes over the moment at 0, so "left" is first told when the second round
    // begins.
    clock.Start(steps, .25f);
    EXPECT_THAT(Told(clock), ElementsAre());
    clock.Advance(2.5f);   // to the middle of the third round
    // The clock goes from 0.25 to 2.75 and meets 0.5, 1, 1.5, 2 and 2.5 on its way. A loop tells
    // no end.
    EXPECT_THAT(Told(clock), ElementsAre("right", "left", "right", "left", "right"));
    EXPECT_FLOAT_EQ(clock.Time(), .75f);
}

TEST(ClipClock, forgets_what_was_not_taken_when_another_clip_starts) {
    const ClipTimes first{"First", 1, false, {{.1f, "a"}, {.2f, "b"}}}, second{"Second", 1, false, {{.1f, "c"}}};
    ClipClock clock;
    clock.Start(first);
    // Makes both a and b due. Only a is taken, so b is still waiting when the second clip starts
    // and has to be dropped.
    clock.Advance(.5f);
    ASSERT_EQ(clock.TakeMoment()->Name, "a");
    clock.Start(second);   // as an answer to it
    EXPECT_THAT(Told(clock), ElementsAre());
    clock.Advance(5);
    EXPECT_THAT(Told(clock), ElementsAre("c", "end"));
}

class FigureClipsTest : public testing::Test {
protected:
    const Figure _knight = FigureLibrary(ContentPaths::Find()).Load("Knight");
};

TEST_F(FigureClipsTest, a_fault_names_the_file_the_line_and_the_word) {
    struct Case {
        const char *Text, *Place, *Word;
    };
    for (const Case& wrong : {
             Case{"clip Idle 1\n tail 0 =", "test.clips:2:", "\"tail\""},
             Case{"clip Idle 1\n head 0 = | .2 fast 0 0 0", "test.clips:2:", "\"fast\""},
             Case{"clip Idle 1\n head 0 = | .5 hold | .2 =", "test.clips:2:", "not later"},
             Case{"clip Idle 1\n moment 2 Cast", "test.clips:1:", "\"Cast\""},
             Case{"clip Idle 0", "test.clips:1:", "\"Idle\""},
             Case{"head 0 =", "test.clips:1:", "\"head\""},
         }) {
        const std::string fault = ErrorOf([&] { ReadFigureClips(_knight, "test.clips", wrong.Text); });
        EXPECT_THAT(fault, StartsWith(wrong.Place)) << wrong.Text;
        EXPECT_THAT(fault, HasSubstr(wrong.Word)) << wrong.Text;
    }
}

TEST(FigureClips, every_unit_has_the_clips_that_a_battle_plays) {
    const ContentPaths paths = ContentPaths::Find();
    const FigureLibrary library(paths);
    const std::vector<std::string> all = {"Idle",  "Move",  "Attack",  "GetHit", "Block",
                                          "Death", "Spawn", "Victory", "Stun",   "Roll"};
    for (const char* name :
         {"Knight", "Angel", "Mage", "SkeletonWarrior", "SkeletonArcher", "ZombieMurderer", "UndeadKing", "GhoulMiner",
          "MineLord", "DemonImp", "DemonBomb", "DemonFattyBoss", "DemonLord", "Chest", "Barrel", "Bomb", "Wall"}) {
        const Figure figure = library.Load(name);
        const FigureClips clips = ReadFigureClips(paths, figure);
        for (const std::string& clip : all) EXPECT_TRUE(clips.Find(clip)) << name << " " << clip;
    }
    // Hazards are not held to the list above; this one clip is what they must have.
    for (const char* hazard : {"Trap", "FireDragon", "LightningStella"})
        EXPECT_TRUE(ReadFigureClips(paths, library.Load(hazard)).Find("action_start")) << hazard;
    const Figure knight = library.Load("Knight"), angel = library.Load("Angel");
    // The name of a variant changes how the knight stands, so the same joint must be turned
    // differently with it and without it.
    EXPECT_NE(ReadFigureClips(paths, knight, "HeroGuard").Stance[1].Turn,
              ReadFigureClips(paths, knight).Stance[1].Turn);
    EXPECT_TRUE(ReadFigureClips(paths, angel, "HeroGuard").Find("Attack"));
}

TEST_F(FigureClipsTest, the_next_clip_begins_in_the_pose_in_which_the_figure_stands) {
    const FigureClips clips = ReadFigureClips(_knight, "test.clips",
                                              "clip Bow 1\n chest 0 0 0 0 | .5 line 80 0 0\n"
                                              "clip Turn 1\n chest 0 0 350 0");
    FigurePlayer player(_knight, clips);
    JointMatrices joints, after;
    const auto chest = static_cast<std::size_t>(_knight.JointIndex("chest"));
    // Compares where two axes of the chest point. The position is left out, so only turning
    // counts.
    const auto apart = [&] {
        return glm::distance(joints[chest][1], after[chest][1]) + glm::distance(joints[chest][0], after[chest][0]);
    };
    ASSERT_TRUE(player.Play("Bow", 0));
    player.Advance(1);
    player.PlaceJoints(glm::mat4(1), joints);
    // The blend takes 0.2 seconds. Before any time has passed it must still show the pose that Bow
    // ended in, or the figure would jump.
    ASSERT_TRUE(player.Play("Turn", .2f));
    player.PlaceJoints(glm::mat4(1), after);
    EXPECT_LT(apart(), 1e-4f);
    player.Advance(.1f);
    player.PlaceJoints(glm::mat4(1), after);
    // The bow turns about x and leaves the x axis where it is, so the first number of that column
    // is the cosine of the turn about y. Half of the short way is about 5 degrees, half of the
    // long way about 175.
    const float halfWay = glm::degrees(std::acos(after[chest][0].x));
    EXPECT_LT(halfWay, 11) << "350 degrees are reached by turning back by 10";
    player.Advance(.2f);
    player.PlaceJoints(glm::mat4(1), after);
    // The blend is over. Giving up the bow of 80 degrees alone moves the tip of the y axis by 2
    // sin 40°, about 1.3.
    EXPECT_GT(apart(), .5f);
    EXPECT_FALSE(player.Play("Fly"));
}

TEST_F(FigureClipsTest, a_cape_lags_behind_a_walk_and_stops_at_the_floor) {
    const FigureClips clips = ReadFigureClips(ContentPaths::Find(), _knight);
    FigurePlayer player(_knight, clips);
    JointMatrices joints;
    const auto cape = static_cast<std::size_t>(_knight.JointIndex("cape"));
    // A point 0.33 below the cape's joint, in the joint's own space, stands for the lower edge of
    // the cloth.
    const auto hem = [&] { return joints[cape] * glm::vec4(0, -.33f, 0, 1); };
    player.Play("Idle", 0);
    player.PlaceJoints(glm::mat4(1), joints);
    const float hanging = hem().z;
    float at = 0;
    for (int frame = 0; frame < 40; frame++) {
        player.Advance(1 / 30.f);
        // 0.15 a frame is 4.5 units a second. The joints are given relative to the figure, which
        // is why z can be compared with that of the standing figure after a walk of 6 units.
        player.PlaceJoints(Moved({0, 0, at += .15f}), joints);
    }
    EXPECT_LT(hem().z, hanging - .05f);
    // The floor must hold for short, long and very long frames alike; 0.05 is the depth to which
    // the hem may sink.
    for (const float frame : {1 / 60.f, 1 / 15.f, 2.f}) {
        player.Play("Death");
        for (int i = 0; i < 200; i++) {
            player.Advance(frame);
            player.PlaceJoints(Moved({0, 0, at}), joints);
            ASSERT_GT(hem().y, -.05f) << frame;
        }
    }
}

TEST(Clips, move_named_children_and_need_no_child_to_be_there) {
    // Stands in for a child on the screen and keeps the last value it was given. Set() accepts
    // nothing but rotations, as the clip has no other property for Card.
    struct Child : IClipTarget {
        glm::vec3 Turn{0};
        std::string Sprite;
        void Set(ClipProperty property, const glm::vec3& value) override {
            ASSERT_EQ(property, ClipProperty::Rotation);
            Turn = value;
        }
        void SetSprite(const std::string& name) override { Sprite = name; }
    } card;
    const std::vector<Clip> clips = ReadClips("test.clips",
                                              "clip Open 1\n"
                                              " moment .5 Shown\n"
                                              " Card rotation 0 0 0 0 | .5 line 0 90 0 | 1 line 0 0 0\n"
                                              " Card sprite 0 back | .5 face\n"
                                              " Glow alpha 0 0 | 1 1\n");
    // There is no child called Glow, so its track meets a null pointer and must be passed over
    // without disturbing those of Card.
    ClipPlayer player([&](std::string_view name) { return name == "Card" ? &card : nullptr; });
    player.Play(clips[0]);
    // Play() sets the first keys at once, before any time has passed.
    EXPECT_EQ(card.Sprite, "back");
    player.Advance(.25f);
    EXPECT_EQ(card.Turn, glm::vec3(0, 45, 0));
    EXPECT_EQ(card.Sprite, "back");
    player.Advance(.5f);
    // At 0.75 the card is halfway back from 90 to 0, so the turn is the same 45 as at 0.25. The
    // sprite tells the two apart: it does not blend but switches at its key.
    EXPECT_EQ(card.Turn, glm::vec3(0, 45, 0));
    EXPECT_EQ(card.Sprite, "face");
    EXPECT_EQ(player.Clock().TakeMoment()->Name, "Shown");
}

}   // namespace
}   // namespace platform
