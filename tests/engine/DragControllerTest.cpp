/*
 * Checks how a drag controller tells single taps, double taps and drags apart. A subclass writes
 * each callback down with the x of the finger, while the fixture sends events in through the
 * card's DragObserver and moves time on in frames of a tenth of a second.
 */
#include "engine/ui/DragController.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "platform/scene/Scene.h"

using platform::PointerEvent;

namespace {

/// Writes down what it is told, with the place of the finger.
class Diary final : public engine::DragController {
public:
    using DragController::DragController;
    // Empties the story as it hands it over, so each check sees only what came since the last.
    std::string Told() { return std::exchange(_story, {}); }

protected:
    void OnEnable() override { Listen(); }

private:
    float DoubleClickDuration() const override { return 0.3f; }
    void OnClick(const PointerEvent& event) override { Write("tap", event); }
    void OnDoubleClick(const PointerEvent& event) override { Write("double tap", event); }
    void OnBeginDrag(const PointerEvent& event) override { Write("begin", event); }
    void OnDrag(const PointerEvent& event) override { Write("drag", event); }
    void OnEndDrag(const PointerEvent& event) override { Write("end", event); }
    void Write(const char* what, const PointerEvent& event) {
        _story += fmt::format("{} {}, ", what, event.Position.x);
    }

    std::string _story;
};

class DragController : public testing::Test {
protected:
    void Tap(float x) { Object().OnPointerClick({.Position = {x, 0}}); }
    bool BeginDrag() { return Object().OnDragBegin({.Position = {1, 0}}); }
    void Pass(int tenths) {
        for (int i = 0; i < tenths; ++i) Frames.RunFrame(0.1f);
    }
    platform::DragObserver& Object() { return *Fingers.Owner().Get<platform::DragObserver>(); }

    // Members are made in this order: the scene needs the frames, and the card needs both.
    base::FrameLoop Frames;
    base::Ref<platform::Scene> World = base::New<platform::Scene>(Frames);
    Diary& Fingers = World->Create("card").AddComponent<Diary>(Frames);
};

TEST_F(DragController, the_second_tap_counts_only_if_it_comes_in_time) {
    Tap(1);
    Pass(2);
    Tap(2);
    // The second tap comes after 0.2 of the 0.3 seconds, so the first is not told on its own.
    EXPECT_EQ(Fingers.Told(), "double tap 2, ");

    Tap(3);
    Pass(2);
    // A single tap is held back for the full 0.3 seconds, since it may yet become a double one.
    EXPECT_EQ(Fingers.Told(), "");
    Pass(1);
    Tap(4);
    Pass(3);
    EXPECT_EQ(Fingers.Told(), "tap 3, tap 4, ");

    Tap(5);
    Frames.SetTimeScale(0);   // a tap waits as long as the game does
    Pass(9);
    EXPECT_EQ(Fingers.Told(), "");
    Frames.SetTimeScale(1);
    Pass(3);
    EXPECT_EQ(Fingers.Told(), "tap 5, ");

    Tap(6);
    // Disposing drops the tap that is still waiting.
    Fingers.Dispose();
    Pass(9);
    EXPECT_EQ(Fingers.Told(), "");
}

TEST_F(DragController, only_both_marks_together_block_and_never_a_drag_that_has_begun) {
    Fingers.BlockDrag = true;
    EXPECT_TRUE(BeginDrag());
    // The second mark is set in mid-drag, and the drag must still reach its end.
    Fingers.BlockClick = true;
    Object().OnDrag({.Position = {2, 0}});
    Object().OnDragEnd({.Position = {3, 0}});
    EXPECT_EQ(Fingers.Told(), "begin 1, drag 2, end 3, ");

    EXPECT_FALSE(BeginDrag());   // a list below may have it
    Tap(4);
    Fingers.BlockDrag = false;
    // With one mark lifted taps count again, though BlockClick is still set.
    Tap(5);
    Pass(3);
    EXPECT_EQ(Fingers.Told(), "tap 5, ");
}

}   // namespace
