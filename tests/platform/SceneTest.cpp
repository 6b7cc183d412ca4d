/*
 * Checks how scene objects and their components live, tick and end, and how their places are
 * computed. Teller components write each callback as "name:callback" into one string owned by the
 * fixture, so a whole sequence can be compared at once. Told hands out that string and empties it,
 * so an expectation covers what happened since the last reading. Words read with Told were written
 * inside the calls before it, while Frame first runs a frame and so adds starts and ticks. The
 * last two tests leave the story aside and compare coordinates.
 */
#include "platform/scene/Scene.h"

#include <gtest/gtest.h>

using namespace platform;

namespace {

/// Tells what happens to it, and does what the test asks for inside a callback.
class Teller final : public Component {
public:
    // The story is kept by reference and must outlive the component.
    Teller(std::string& story, std::string name) : _story(story), _name(std::move(name)) {}
    // Keyed by the word that Tell writes, such as "tick"; a word without an entry is just
    // recorded.
    std::map<std::string, std::function<void()>> On;

protected:
    void OnCreate() override { Tell("create"); }
    void OnEnable() override { Tell("enable"); }
    void OnDisable() override { Tell("disable"); }
    void OnStart() override { Tell("start"); }
    void OnTick() override { Tell("tick"); }
    bool WantsTick() const override { return true; }
    void OnQuit() override { Tell("quit"); }
    void OnDestroy() override { Tell("destroy"); }

private:
    // The word is written before the action runs, so whatever the action causes stands after it: a
    // tick that destroys its owner reads "a:tick a:disable a:destroy".
    void Tell(const std::string& what) {
        _story += (_story.empty() ? "" : " ") + _name + ":" + what;
        // The action may end this very component, so no member is touched after the call.
        if (const auto found = On.find(what); found != On.end()) found->second();
    }
    std::string& _story;
    std::string _name;
};

class SceneTest : public testing::Test {
protected:
    Teller& Make(const std::string& name, SceneObject* parent = nullptr) {
        return World->Create(name, parent).AddComponent<Teller>(Story, name);
    }
    std::string Told() { return std::exchange(Story, {}); }
    std::string Frame() {
        Frames.RunFrame(0.1f);
        return Told();
    }
    // Declared before World, so they are destroyed after it: components that end together with the
    // scene can still write their last words.
    std::string Story;
    base::FrameLoop Frames;
    base::Ref<Scene> World = base::New<Scene>(Frames);
};

TEST_F(SceneTest, callbacks_run_inside_the_call_children_first_at_creation_and_parents_first_after) {
    SceneObject& pool = World->Create("pool");
    pool.SetActive(false);
    Teller& view = Make("view", &pool);
    Teller& part = Make("part", &view.Owner());
    // Nothing is created below an inactive object, so neither the making nor a frame tells
    // anything.
    EXPECT_EQ(Frame(), "");   // an idle view is only inactive because its pool is

    // Leaving the pool makes the branch active, and creation happens inside SetParent. Creation
    // goes from child to parent, enabling from parent to child; the start waits for the next
    // frame.
    view.Owner().SetParent(nullptr);
    EXPECT_EQ(Told(), "part:create view:create view:enable part:enable");
    EXPECT_EQ(Frame(), "view:start part:start view:tick part:tick");

    // A part switched off by itself is not touched when its parent goes off and on: it has one
    // disable, no second enable and no tick.
    part.SetEnabled(false);
    view.Owner().SetActive(false);
    view.Owner().SetActive(true);
    EXPECT_EQ(Told(), "part:disable view:disable view:enable");
    EXPECT_EQ(Frame(), "view:tick");

    const Handle<Teller> held(part);
    const Handle<SceneObject> heldObject(part.Owner());
    const base::CancellationToken token = part.DestroyToken();
    view.Owner().Destroy();
    // There is no "part:disable" here, because the part was disabled already.
    EXPECT_EQ(Told(), "view:disable view:destroy part:destroy");
    EXPECT_FALSE(held || heldObject);
    EXPECT_TRUE(token.IsCancelled());
    // A second Destroy of the same object must add nothing to the story.
    view.Owner().Destroy();
    EXPECT_EQ(Frame(), "");
}

TEST_F(SceneTest, the_list_of_ticks_may_change_while_it_is_worked_off) {
    Teller &a = Make("a"), &b = Make("b"), &c = Make("c");
    // Uses up the starts and first ticks, so that the next frame shows the effect of the actions
    // alone.
    Frame();
    a.On["tick"] = [&] { a.Owner().Destroy(); };
    b.On["tick"] = [&] {
        // c stands behind b in the list and has not ticked yet in this frame, so it must lose its
        // tick.
        c.SetEnabled(false);
        // An object made during the ticks still gets its start and its first tick in the same
        // frame.
        Make("d");
    };
    EXPECT_EQ(Frame(), "a:tick a:disable a:destroy b:tick c:disable d:create d:enable d:start d:tick");
}

// Each of them ends something from inside a callback of the same branch; nobody may be called twice or after his end.
TEST_F(SceneTest, a_callback_may_destroy_its_object_its_parent_or_a_sibling) {
    // Six moments times four victims give 24 cases; the acting object is "two", which has a
    // sibling on either side.
    for (const std::string moment : {"create", "enable", "disable", "destroy", "tick", "start"}) {
        for (const std::string victim : {"parent", "one", "two", "three"}) {
            SCOPED_TRACE(moment + " destroys " + victim);
            SceneObject& parent = World->Create("parent");
            // While the parent is inactive nobody is created, so the action can be set before
            // "create" is told, and one SetActive then sets off the whole branch.
            parent.SetActive(false);
            for (const std::string name : {"one", "two", "three"}) Make(name, &parent);
            // The handle is captured by value and goes empty with the parent, since the action may
            // run when the parent has already ended.
            parent.Find("two")->Get<Teller>()->On[moment] = [&, handle = Handle<SceneObject>(parent)] {
                if (!handle) return;
                // Find gives null for a sibling that has gone before.
                if (SceneObject* found = victim == "parent" ? handle.Get() : handle->Find(victim)) found->Destroy();
            };
            const Handle<SceneObject> held(parent);
            parent.SetActive(true);
            Frames.RunFrame(0.1f);
            // Ends what the case left alive, so that each create and enable can be matched with
            // its counterpart.
            if (held) held->Destroy();
            const std::string told = Told();
            for (const std::string name : {"one", "two", "three"}) {
                const auto count = [&](const std::string& what) {
                    int found = 0;
                    for (std::size_t at = 0; (at = told.find(name + ":" + what, at)) != told.npos; ++at) ++found;
                    return found;
                };
                // Zero on both sides is allowed: a sibling destroyed before its creation hears
                // neither. With the limit of one destroy below, this also limits create to one.
                EXPECT_EQ(count("create"), count("destroy")) << told;
                EXPECT_EQ(count("enable"), count("disable")) << told;
                EXPECT_LE(count("destroy"), 1) << told;
            }
            EXPECT_TRUE(World->Roots().empty());
            // The story is not emptied after this frame, so a late callback would be counted in
            // the next case.
            Frames.RunFrame(0.1f);
        }
    }
}

TEST_F(SceneTest, everybody_hears_of_the_programs_end_before_anything_is_destroyed) {
    Teller& view = Make("view");
    Teller& part = Make("part", &view.Owner());
    SceneObject& pool = World->Create("pool");
    pool.SetActive(false);
    Make("never seen", &pool);
    // Once created, a part hears of the quit even while inactive, but gets no second disable.
    // "never seen" was not created and hears nothing at all.
    part.Owner().SetActive(false);
    view.On["quit"] = [&] { EXPECT_FALSE(part.IsDestroyed()); };
    Told();
    World->Quit();
    World->Clear();
    EXPECT_EQ(Told(), "view:quit part:quit view:disable view:destroy part:destroy");
}

TEST_F(SceneTest, places_follow_their_parents_and_survive_a_move_to_another_parent) {
    Transform& parent = World->Create("parent").Place();
    // The root is found with a leading slash here and without one further down; both spellings
    // must work.
    Transform& child = World->Create("child", World->FindRoot("/parent")).Place();
    child.SetLocalPosition({0, 0, 1});
    parent.SetPosition({5, 0, 0});
    parent.SetEulerAngles({0, 90, 0});
    parent.SetLocalScale(glm::vec3(2));
    const auto near = [](glm::vec3 a, glm::vec3 b) { return glm::distance(a, b) < 1e-4f; };
    // The child's offset (0, 0, 1) is doubled by the scale, turned by 90 degrees to (2, 0, 0) and
    // added to (5, 0, 0).
    EXPECT_TRUE(near(child.Position(), {7, 0, 0}));
    EXPECT_TRUE(near(child.Forward(), {1, 0, 0}));

    // With true the place in the world is kept, so the former world position and scale become the
    // local ones.
    World->FindRoot("parent")->Find("child")->SetParent(nullptr, true);
    EXPECT_TRUE(near(child.LocalPosition(), {7, 0, 0}));
    EXPECT_TRUE(near(child.LocalScale(), glm::vec3(2)));

    child.LookAlong({0, 0, 0});   // no direction: stays
    EXPECT_TRUE(near(child.EulerAngles(), {0, 90, 0}));
    // The same numbers must come back, not merely an equal rotation: 270 may not return as -90.
    for (const glm::vec3 angles : {glm::vec3(0, 270, 0), glm::vec3(55, 0, 0), glm::vec3(300, 20, 10), glm::vec3(0)}) {
        child.SetEulerAngles(angles);
        EXPECT_TRUE(near(child.EulerAngles(), angles)) << child.EulerAngles().x << " " << child.EulerAngles().y;
    }
}

TEST_F(SceneTest, a_rectangle_follows_its_parent_between_its_anchors) {
    SceneObject& screen = World->CreateRectangle("screen");
    screen.Rect()->SetSize({1080, 2000});
    SceneObject& bar = World->CreateRectangle("bar", &screen);
    RectTransform& rect = *bar.Rect();
    // Both anchors lie on the parent's top edge, from corner to corner, and the pivot is the
    // middle of the own top edge. The width is 1080 - 40 = 1040, and the top of a 2000 high screen
    // centred on zero is at 1000.
    rect.AnchorMin = {0, 1};
    rect.AnchorMax = {1, 1};
    rect.Pivot = {0.5f, 1};
    rect.SizeDelta = {-40, 100};
    // The fields are written directly, so the rectangle has to be told.
    rect.Changed();
    EXPECT_EQ(rect.Size(), glm::vec2(1040, 100));
    EXPECT_EQ(rect.Position(), glm::vec3(0, 1000, 0));

    screen.Rect()->SetHeight(1600);
    EXPECT_EQ(rect.Position(), glm::vec3(0, 800, 0));
    rect.SetPosition({10, 0, 0});
    // The anchor is at (0, 800), so reaching (10, 0) takes an offset of (10, -800).
    EXPECT_EQ(rect.AnchoredPosition, glm::vec2(10, -800));
    rect.Stretch(20);
    // A margin of 20 inside a 1080 x 1600 parent puts the lower left corner at -540 + 20 and -800
    // + 20.
    EXPECT_EQ(rect.PointToWorld({rect.Area().Min, 0}), glm::vec3(-520, -780, 0));
}

}   // namespace
