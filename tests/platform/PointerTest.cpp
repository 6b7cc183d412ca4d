/*
 * Sends presses, moves and releases into PointerInput and compares the story that the touched
 * components tell. Surfaces turn a pixel into a scene object, and the input then looks from that
 * object up through its parents for a component that handles the event. The fixture has one
 * surface of plain columns and one of boxes seen through a camera. Time passes only when a test
 * runs a frame, which matters for the pause that protects against hasty second taps.
 */
#include "platform/input/PointerInput.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "base/tasks/Combine.h"
#include "platform/input/BoxCollider.h"
#include "platform/input/DragObserver.h"
#include "platform/scene/Scene.h"

using namespace platform;

namespace {

/// Tells what it hears. It listens to drags only if it is made for it.
class Button : public Component, public IPointerDown, public IPointerUp, public IPointerClick {
public:
    Button(std::string& story, std::string name) : Story(story), Name(std::move(name)) {}
    void OnPointerDown(const PointerEvent&) override { Tell("down"); }
    void OnPointerUp(const PointerEvent&) override { Tell("up"); }
    void OnPointerClick(const PointerEvent&) override { Tell("click"); }

protected:
    // Events are joined by single spaces as name:event, so one string shows both who heard
    // something and in which order.
    void Tell(const std::string& what) { Story += (Story.empty() ? "" : " ") + Name + ":" + what; }
    std::string& Story;
    std::string Name;
};

// A button that can be dragged as well. It may refuse a drag, which then is offered further up the
// hierarchy.
class Card final : public Button, public IDragBegin, public IDrag, public IDragEnd {
public:
    using Button::Button;
    bool Accepts = true;
    // The sum of the deltas, which shows whether part of the path was lost or counted twice.
    glm::vec2 Moved{0};
    bool OnDragBegin(const PointerEvent&) override {
        Tell(Accepts ? "begin" : "refuse");
        return Accepts;
    }
    void OnDrag(const PointerEvent& event) override { Moved += event.Delta; }
    void OnDragEnd(const PointerEvent&) override { Tell("end"); }
};

// While it is closed, the objects below it in the hierarchy get no presses.
class Gate final : public Component, public IPointerGate {
public:
    bool Open = true;
    bool LetsPointerIn() const override { return Open; }
};

/// Each object fills a column 100 pixels wide, in the order of `Columns`.
class Columns final : public virtual base::Object, public IPointerSurface {
public:
    std::vector<SceneObject*> Objects;
    // Only x matters: 110 / 100 gives column 1. A pixel beyond the last column gives an empty hit.
    PointerHit HitTest(glm::vec2 pixel) const override {
        const auto column = static_cast<std::size_t>(pixel.x / 100);
        return column < Objects.size() ? PointerHit{Objects[column], {}} : PointerHit{};
    }
};

class PointerTest : public testing::Test {
protected:
    PointerTest() {
        Input->AddSurface(*Screen);
        Input->AddSurface(*Boxes);
    }
    // Empties the story as it returns it, so each check sees only what happened since the last
    // one.
    std::string Told() { return std::exchange(Story, {}); }
    // No move is sent between the two. If the release is far enough away, the input has to make a
    // drag of it by itself.
    std::string Tap(glm::vec2 from, glm::vec2 to) {
        Input->Down(1, from);
        Input->Up(1, to);
        return Told();
    }
    std::string Story;
    // The scene and the input are both made with this loop, so it is declared before them.
    base::FrameLoop Frames;
    base::Ref<Scene> World = base::New<Scene>(Frames);
    base::Ref<Columns> Screen = base::New<Columns>();
    base::Ref<SceneSurface> Boxes = base::New<SceneSurface>();
    base::Ref<PointerInput> Input = base::New<PointerInput>(Frames);
};

TEST_F(PointerTest, a_tap_clicks_where_it_began_and_only_one_finger_counts) {
    auto& a = World->Create("a").AddComponent<Button>(Story, "a");
    auto& b = World->Create("b").AddComponent<Button>(Story, "b");
    // The label has no component that listens, so its presses go up to its parent.
    SceneObject& label = World->Create("label", &a.Owner());
    Screen->Objects = {&a.Owner(), &b.Owner(), &label};
    EXPECT_EQ(Tap({10, 0}, {14, 0}), "a:down a:up a:click");
    // The release lies over b, so a is let go without a click and b hears nothing.
    EXPECT_EQ(Tap({10, 0}, {110, 0}), "a:down a:up");
    // The path is 120 pixels long, yet it is a click: nobody here takes drags, and both ends
    // belong to a.
    EXPECT_EQ(Tap({210, 0}, {90, 0}), "a:down a:up a:click");   // the label belongs to its button

    SDL_Event press{};   // what a finger sends as a mouse is not a second press
    press.type = SDL_MOUSEBUTTONDOWN;
    press.button = {.type = SDL_MOUSEBUTTONDOWN, .which = SDL_TOUCH_MOUSEID, .button = SDL_BUTTON_LEFT, .x = 10};
    EXPECT_FALSE(Input->Take(press, {1000, 1000}));
    press.button.which = 0;
    EXPECT_TRUE(Input->Take(press, {1000, 1000}));
    // Ends the press with an up but without a click.
    Input->Cancel();
    EXPECT_EQ(Told(), "a:down a:up");

    Input->Down(1, {10, 0});
    // The first finger is still down, so b must not hear the second one.
    Input->Down(2, {110, 0});
    Input->Up(2, {110, 0});
    Input->Cancel();
    EXPECT_EQ(Told(), "a:down a:up");
}

TEST_F(PointerTest, a_drag_never_clicks_and_goes_to_whoever_takes_it) {
    auto& list = World->Create("list").AddComponent<Card>(Story, "list");
    auto& card = World->Create("card", &list.Owner()).AddComponent<Card>(Story, "card");
    auto& button = World->Create("button", &list.Owner()).AddComponent<Button>(Story, "button");
    Screen->Objects = {&card.Owner(), &button.Owner()};
    // The threshold of a drag grows with the density: at 2, a path of 18 pixels is still a tap
    // while 50 is a drag.
    Input->SetDensity(2);
    EXPECT_EQ(Tap({10, 0}, {28, 0}), "card:down card:up card:click");   // below the threshold
    EXPECT_EQ(Tap({10, 0}, {10, 50}), "card:down card:begin card:up card:end");
    // The whole path arrives, including the stretch before the threshold was passed.
    EXPECT_EQ(card.Moved, glm::vec2(0, 50));
    // The button takes no drags, so its parent gets this one. The button is still released, but
    // not clicked.
    EXPECT_EQ(Tap({110, 0}, {110, 50}), "button:down list:begin button:up list:end");

    SDL_Event event{.type = SDL_WINDOWEVENT};   // another window comes up
    event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    Input->Down(1, {10, 0});
    Input->Move(1, {10, 50});
    Input->Move(2, {10, 500});   // another finger drags nothing
    // 50 from the tap before and 50 from this move.
    EXPECT_EQ(card.Moved, glm::vec2(0, 100));
    // The event ends the drag although Take answers false.
    EXPECT_FALSE(Input->Take(event, {1000, 1000}));
    EXPECT_EQ(Told(), "card:down card:begin card:up card:end");

    card.Accepts = list.Accepts = false;
    // The drag is offered from the inside out. As nobody wants it, the press stays a press and
    // ends in a click.
    EXPECT_EQ(Tap({10, 0}, {10, 50}), "card:down card:refuse list:refuse card:up card:click");
}

TEST_F(PointerTest, a_closed_group_covers_what_lies_behind_and_ends_what_had_begun) {
    auto& gate = World->Create("group").AddComponent<Gate>();
    auto& button = World->Create("button", &gate.Owner()).AddComponent<Button>(Story, "button");
    Screen->Objects = {&button.Owner()};
    gate.Open = false;
    EXPECT_EQ(Tap({10, 0}, {10, 0}), "");
    gate.Open = true;
    Input->Down(1, {10, 0});
    gate.Open = false;
    // The button was pressed while the gate was open, so it must be released, but it may no longer
    // be clicked.
    Input->Up(1, {10, 0});
    EXPECT_EQ(Told(), "button:down button:up");
}

TEST_F(PointerTest, a_second_tap_presses_nothing_that_came_with_the_first) {
    auto& close = World->Create("close").AddComponent<Button>(Story, "close");
    auto& pay = World->Create("pay").AddComponent<Button>(Story, "pay");
    Screen->Objects = {&close.Owner(), &pay.Owner()};
    const std::string closed = "close:down close:up close:click", paid = "pay:down pay:up pay:click";
    EXPECT_EQ(Tap({50, 0}, {50, 0}), closed);
    EXPECT_EQ(Tap({50, 0}, {50, 0}), closed);   // a button may be tapped quickly
    EXPECT_EQ(Tap({150, 0}, {150, 0}), paid);   // and another one far from it

    // Its story is thrown away by the empty capture below only if nothing more is told, so Tap
    // itself has already emptied it.
    Tap({95, 0}, {95, 0});
    // This is 10 pixels from the last tap but over the other button, so it is swallowed whole,
    // without even a down.
    EXPECT_EQ(Tap({105, 0}, {105, 0}), "");          // a finger that trembles
    // Together 0.35 s, which is enough for a button that was there already during the first tap.
    Frames.RunFrame(0.25f), Frames.RunFrame(0.1f);   // a frame lasts 0.25 s at most
    EXPECT_EQ(Tap({105, 0}, {105, 0}), paid);

    Tap({50, 0}, {50, 0});
    // Pay now fills the first column, where close has just been tapped. For a button that newly
    // appears under the finger, 0.35 s is too short.
    Screen->Objects = {&pay.Owner()};
    Frames.RunFrame(0.25f), Frames.RunFrame(0.1f);
    EXPECT_EQ(Tap({55, 0}, {55, 0}), "");   // nobody has read the price yet
    // 0.25 + 0.1 + 0.16 = 0.51 s since the tap on close.
    Frames.RunFrame(0.16f);
    EXPECT_EQ(Tap({55, 0}, {55, 0}), paid);
}

TEST_F(PointerTest, the_nearest_box_is_hit_where_the_camera_sees_it) {
    auto& camera = World->Create("camera").AddComponent<SceneCamera>();
    camera.SetPicture(BattleCamera({1080, 2340}));
    Boxes->SetCamera(camera);
    // The tilt comes from the battle camera's picture, so the scene object has been turned to
    // match it.
    EXPECT_NEAR(camera.Owner().Place().EulerAngles().x, 55, 0.01f);
    auto tile = [&](glm::vec3 place) -> BoxCollider& {
        auto& box = World->Create("tile").AddComponent<BoxCollider>(*Boxes);
        box.Owner().Place().SetPosition(place);
        return box;
    };
    BoxCollider &near = tile({1, 0, -1}), &far = tile({1, 0, 2});
    // The point is the middle of a box's top, half a unit above its place. The third number of a
    // pixel is the depth.
    const glm::vec3 nearPixel = camera.ToPixel({1, 0.5f, -1}), farPixel = camera.ToPixel({1, 0.5f, 2});
    EXPECT_GT(nearPixel.y, farPixel.y);   // the rows of the board go up the screen
    EXPECT_LT(nearPixel.z, farPixel.z);
    EXPECT_GT(nearPixel.x, 540);

    const PointerHit hit = Boxes->HitTest(farPixel);
    EXPECT_EQ(hit.Object, &far.Owner());
    EXPECT_NEAR(glm::distance(hit.Point, {1, 0.5f, 2}), 0, 0.001f);
    // Lowered and moved so that the ray through the near box's pixel meets it further back.
    far.Owner().Place().SetPosition({1, -1.2f, 0});   // now behind the near one
    EXPECT_EQ(Boxes->HitTest(nearPixel).Object, &near.Owner());
    near.Owner().SetActive(false);
    EXPECT_NE(Boxes->HitTest(nearPixel).Object, &near.Owner());
    // The surface leaves out inactive boxes, while Hit tests the shape alone.
    EXPECT_TRUE(near.Hit(camera.Through(nearPixel)));   // one box can be asked alone

    // A drawn figure stands and looks where its object does.
    near.Owner().Place().SetEulerAngles({0, 90, 0});
    // The picture's z runs against the scene's. The box stands at z = -1, so it is drawn at z = 1,
    // and the turn by 90 degrees makes its forward step go along x, from 1 to 2.
    const glm::mat4 drawn = ToPicture(near.Owner().Place().ToWorld());
    EXPECT_NEAR(glm::distance(glm::vec3(drawn * glm::vec4(0, 0, 1, 1)), {2, 0, 1}), 0, 0.001f);
    // Neither scaled nor mirrored, in spite of the reversed z.
    EXPECT_NEAR(glm::determinant(drawn), 1, 0.001f);
}

TEST_F(PointerTest, a_routine_reads_each_event_of_a_frame_and_leaves_unread_drags_to_others) {
    auto& list = World->Create("list").AddComponent<Card>(Story, "list");
    auto& item = World->Create("item", &list.Owner()).AddComponent<DragObserver>();
    Screen->Objects = {&item.Owner()};
    // Nobody reads the observer yet, so it lets the drag pass to the list.
    EXPECT_EQ(Tap({10, 0}, {10, 50}), "list:down list:begin list:up list:end");

    const auto reading = base::Async([&]() -> base::Task<> {
        // Both handlers exist before the first wait, so events that come while the routine is
        // still busy are kept for it.
        const auto drags = item.GetOnDragAsyncHandler({}), ends = item.GetOnEndDragAsyncHandler({});
        co_await item.GetOnBeginDragAsyncHandler({}).NextAsync();
        Story += " begin";
        for (;;) {
            const auto next = co_await base::FirstOf(drags.NextAsync(), ends.NextAsync());
            Story += next.Is<0>() ? " drag" : " end";
            if (next.Is<1>()) co_return;
        }
    });
    Input->Down(1, {10, 0});
    Story.clear();
    Input->Move(1, {10, 30});
    Input->Up(1, {10, 50});
    // The list still gets the up because it took the press, but no begin. Both drags are read one
    // by one before the end, although no frame has run between them.
    EXPECT_EQ(Told(), " begin list:up drag drag end");
    EXPECT_TRUE(reading.IsDone());
}

}   // namespace
