/*
 * Checks tweens and curves against known values on a frame loop that is driven by hand. A tween is
 * started through Moves, Run() carries it on in frames of a tenth of a second, and At() or the
 * tween's task shows what came of it. No real time is waited for: a duration of 1 is ten frames.
 */
#include "platform/tween/Tweens.h"

#include <gtest/gtest.h>

#include "platform/scene/Scene.h"
#include "platform/tween/Curve.h"

using namespace platform;

namespace {

class TweensTest : public testing::Test {
protected:
    glm::vec3 At() const { return Card.Place().Position(); }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) Frames.RunFrame(0.1f);
    }
    // Built in this order: World and Moves take Frames, and Card comes out of World.
    base::FrameLoop Frames;
    base::Ref<Scene> World = base::New<Scene>(Frames);
    base::Ref<Tweens> Moves = base::New<Tweens>(Frames);
    SceneObject& Card = World->Create("card");
};

TEST_F(TweensTest, it_begins_a_frame_later_slows_down_and_ends_exactly) {
    const Tween move = Moves->Move(Card, {10, 0, 0}, 1);
    EXPECT_EQ(At().x, 0);
    Run(5);
    // Half the time gives three quarters of the way, 1 - (1 - 0.5)² = 0.75.
    EXPECT_NEAR(At().x, 7.5f, 0.01f);
    Run(4);
    EXPECT_TRUE(move.IsRunning());
    Run(1);
    EXPECT_FALSE(move.IsRunning());
    EXPECT_EQ(At().x, 10);

    // Even a duration of 0 waits for the next frame.
    const Tween atOnce = Moves->Move(Card, {3, 0, 0}, 0);
    EXPECT_EQ(At().x, 10);
    Run(1);
    EXPECT_EQ(At().x, 3);
    EXPECT_FALSE(atOnce.IsRunning());
}

TEST_F(TweensTest, a_kill_ends_it_well_and_a_token_ends_it_as_cancelled_both_on_the_spot) {
    base::CancellationSource source;
    Tween killed = Moves->MoveAtSpeed(Card, {10, 0, 0}, 10);
    Run(3);
    killed.Kill();
    EXPECT_EQ(killed.GetTask().Status(), base::TaskStatus::Succeeded);
    const Tween cancelled = Moves->MoveAtSpeed(Card, {13, 0, 0}, 10, source.Token());
    Run(2);
    source.Cancel();
    EXPECT_EQ(cancelled.GetTask().Status(), base::TaskStatus::Cancelled);
    Run(3);
    // At 10 a second, 3 frames reach 3, where the kill leaves the card, and 2 more reach 5.
    EXPECT_NEAR(At().x, 5, 0.001f);
    EXPECT_EQ(Moves->Move(Card, {0, 0, 0}, 1, source.Token()).GetTask().Status(), base::TaskStatus::Cancelled);

    // Losing its object ends a tween as succeeded, not as cancelled.
    const Tween orphan = Moves->Move(Card, {0, 0, 0}, 1);
    Card.Destroy();
    Run(1);
    EXPECT_EQ(orphan.GetTask().Status(), base::TaskStatus::Succeeded);
}

TEST_F(TweensTest, unscaled_time_ignores_a_pause_and_who_is_killed_stays_where_he_is) {
    Frames.SetTimeScale(0);
    Tween growth = Moves->Scale(Card, glm::vec3(2), 0.4f, {}, {EaseLinear, base::TimeKind::Unscaled});
    Run(2);
    growth.Kill();
    Run(5);
    // 0.2 of 0.4 seconds, evenly from 1 to 2.
    EXPECT_FLOAT_EQ(Card.Place().LocalScale().x, 1.5f);
}

TEST_F(TweensTest, a_jump_rises_and_lands_and_a_shake_comes_to_rest) {
    const Tween jump = Moves->Jump(Card, {4, 0, 0}, 1.2f, 0.4f);
    Run(2);
    EXPECT_NEAR(glm::distance(At(), {2, 1.2f, 0}), 0, 0.001f);
    Run(2);
    EXPECT_EQ(At(), glm::vec3(4, 0, 0));

    Card.Place().SetEulerAngles({0, 90, 0});
    const glm::quat rest = Card.Place().LocalRotation();
    const Tween shake = Moves->ShakeRotation(Card, 1, {.Strength = {0, 0, 40}, .SwingsPerSecond = 7});
    Run(1);
    // The absolute value is taken because q and -q are the same rotation.
    EXPECT_LT(std::abs(glm::dot(Card.Place().LocalRotation(), rest)), 0.99f);
    Run(9);
    EXPECT_EQ(Card.Place().LocalRotation(), rest);
}

TEST(CurveTest, it_can_be_read_at_any_time) {
    const Curve curve = *Curve::Parse("0.5 2 | 1 line 4");
    EXPECT_EQ(curve(-1), 2);
    // Halfway between the keys: 2 + (4 - 2) * 0.25 / 0.5 = 3.
    EXPECT_EQ(curve(0.75f), 3);
    EXPECT_EQ(curve(9), 4);
    EXPECT_FALSE(Curve::Parse("0 0 | x"));
    EXPECT_FALSE(Curve::Parse(""));
}

}   // namespace
