/*
 * Follows objects of which only one may exist through their begin, their ticks and their end. Bell
 * is fetched through SceneSingletons from a template, Gate and Market are made and disposed of by
 * awaited static calls, and Mill lives outside the scene. Several hooks append to one shared
 * string, so comparing it checks the order of events as well as their number.
 */
#include "ErrorOf.h"
#include "TestContent.h"
#include "base/log/EngineLog.h"
#include "engine/Host.h"
#include "engine/runtime/InitUtils.h"
#include "engine/runtime/ManualSingletons.h"
#include "platform/scene/Scene.h"
#include "platform/templates/Bind.h"
#include "platform/ui/UserInterface.h"

using namespace engine;

namespace singletons {

// Outlives each test, so the fixture empties it first.
std::string story;

/// Of which there is one, and which is called each frame.
class Bell final : public SingletonSceneObject, public ITickable {
public:
    int Strikes = 0;
    // Described, so the template's tone attribute can replace it; "low" would mean that the
    // template was not applied.
    std::string Tone = "low";
    void Tick() override { ++Strikes; }
    void Init() override { story += "init "; }
    void DeInit() override { story += "deinit "; }
    BOOST_DESCRIBE_CLASS(Bell, (), (Tone), (), ())
};

class Gate final : public SingletonSceneObjectManual<Gate, std::string>, public ITickable {
public:
    void Tick() override { story += "tick "; }
    BOOST_DESCRIBE_CLASS(Gate, (), (), (), ())

protected:
    Task<> InitAsync(std::string from) override {
        co_await GetScene().GetFrames().NextAsync();
        story += from + " ";
    }
    Task<> DisposeAsync() override {
        story += "closed ";
        co_return;
    }
};

class Market final : public SingletonManualAsync<Market> {
public:
    CompletionSource<> Opening;

protected:
    // Stays open until the test completes Opening, which makes the time before Inited() visible.
    Task<> InitAsync() override { co_await Opening; }
    Task<> DisposeAsync() override { co_return; }
};

struct Mill final : SingletonTickable<Mill>, ITickable {
    void Tick() override { story += "tick "; }
    void Init() override { Log("turns"); }
};

}   // namespace singletons
using namespace singletons;

namespace {

class Singletons : public testing::Test {
protected:
    Singletons() {
        story.clear();
        Content.Write("templates/scripts/Bell.xml", "<Rect name=\"Bell\"> <Bell tone=\"high\"/> </Rect>");
        Content.Write("templates/scripts/Gate.xml", "<Rect name=\"Gate\"> <Gate/> </Rect>");
        Program.Components.Add<Bell>();
        Program.Components.Add<Gate>();
        Program.Start();
    }
    // The order matters: Program is built from Content's paths and destroyed before it, and Home
    // is taken from Program.
    TestContent Content;
    Host Program{Content.Paths(), Content.Preferences(), "en"};
    SceneSingletons& Home = Program.Services->Get<SceneSingletons>();
};

TEST_F(Singletons, are_made_once_ticked_and_made_again_after_their_end) {
    // Reads the template's component without making the instance, as the TryGet() that follows
    // shows.
    EXPECT_EQ(Home.GetComponentOnly<Bell>().Tone, "high");
    EXPECT_EQ(Home.TryGet<Bell>(), nullptr);
    // The Ref keeps the destroyed Bell readable below. It also keeps its address taken, so that
    // comparing addresses at the end really tells the old one from the new.
    const Ref<Bell> first(Home.Get<Bell>());
    EXPECT_EQ(&Home.Get<Bell>(), first.Get());
    EXPECT_TRUE(InitUtils::IsInited(*first));
    EXPECT_ANY_THROW(InitUtils::ValidateInit(*first));
    Program.Frames.RunFrame(0.1f);
    EXPECT_EQ(first->Strikes, 1);

    first->Owner().Destroy();   // by somebody who knows nothing of it
    Program.Frames.RunFrame(0.1f);
    EXPECT_EQ(first->Strikes, 1);
    EXPECT_EQ(story, "init deinit ");
    EXPECT_TRUE(InitUtils::InitedObjects().empty());
    EXPECT_EQ(Home.TryGet<Bell>(), nullptr);
    EXPECT_NE(&Home.Get<Bell>(), first.Get());
}

// The Gate is declared begun by hand and destroyed without ValidateDeInit, so it must turn up
// among those not ended. The last call settles that; InitUtils is not tied to a Program, and the
// entry could otherwise reach later tests.
TEST_F(Singletons, one_that_is_destroyed_without_its_end_is_found) {
    platform::SceneObject& object = Program.Ui().Root().GetScene().CreateRectangle("Tower", &Program.Ui().Root());
    Gate& gate = object.AddComponent<Gate>();
    InitUtils::ValidateInit(gate);
    EXPECT_TRUE(InitUtils::NotDeinitedObjects().empty());
    object.Destroy();
    EXPECT_EQ(InitUtils::NotDeinitedObjects(), (InitUtils::Components{Ref<platform::Component>(gate)}));
    InitUtils::ValidateDeInit(gate);
}

TEST_F(Singletons, a_second_one_in_the_scene_is_told) {
    std::string errors;
    const auto listening = EngineLog::Listen([&](const EngineLog::Line& line) { errors += line.Message; });
    Bell& placed = Program.Ui().Root().GetScene().CreateRectangle("Tower", &Program.Ui().Root()).AddComponent<Bell>();
    Home.SetInstance(placed);
    EXPECT_EQ(&Home.Get<Bell>(), &placed);
    EXPECT_EQ(ErrorOf([&] { Home.SetInstance(placed); }), "zk_instance is already inited! singletons::Bell");
    Program.Ui().Root().GetScene().CreateRectangle("Second", &Program.Ui().Root()).AddComponent<Bell>();
    Program.Frames.RunFrame(0.1f);
    // The text must match whole, so the placed Bell caused no complaint and the second just one.
    EXPECT_EQ(errors,
              "You must remove the object 'Second' from the scene. This object automatic loaded from 'scripts/Bell'!");
}

// Three cases in turn: no file, a root that is the component itself, and an object without the
// component. A failed Get() must leave nothing behind, or the next call would not look at the new
// file.
TEST_F(Singletons, without_a_fitting_template_say_what_is_wrong) {
    const auto errorOf = [&] { return ErrorOf([&] { Home.Get<Bell>(); }); };
    const std::string file = "templates/scripts/Bell.xml";
    std::filesystem::remove(Content.Paths().Content / file);
    EXPECT_EQ(errorOf(),
              "Resource 'scripts/Bell' is not found! You must specify the path to the template in the static "
              "constructor 'singletons::Bell'!");
    Content.Write(file, "<Bell/>");
    EXPECT_THAT(errorOf(), testing::StartsWith("Resource 'scripts/Bell' not a template! " + file));
    Content.Write(file, "<Rect/>");
    EXPECT_EQ(errorOf(), "Component 'singletons::Bell' is not found in template 'scripts/Bell'!");
}

TEST_F(Singletons, may_take_their_time_to_begin_and_to_end) {
    const Task<> made = Gate::CreateInstanceAsync(Home, "north");
    // True already, although the Gate is still waiting for its frame. Two frames then give only
    // one tick, after "north", since it is not ticked before it has begun.
    EXPECT_TRUE(Gate::Inited());
    Program.Frames.RunFrame(0.1f);
    Program.Frames.RunFrame(0.1f);
    EXPECT_TRUE(made.IsDone());
    EXPECT_ANY_THROW(Gate::CreateInstanceAsync(Home, "south").GetResult());
    EXPECT_TRUE(Gate::DisposeInstanceAsync(Home).IsDone());
    EXPECT_EQ(story, "north tick closed ");
    EXPECT_ANY_THROW(Gate::Instance());

    const Task<> opened = Market::CreateInstanceAsync(Home.Ticks());
    EXPECT_FALSE(Market::Inited());
    // Completing Opening carries InitAsync() to its end at once; no frame is needed.
    Market::Instance().Opening.TrySetResult();
    EXPECT_TRUE(Market::Inited());
    EXPECT_TRUE(Market::DisposeInstanceAsync(Home.Ticks()).IsDone());
}

TEST_F(Singletons, outside_the_scene_tell_of_their_begin_and_end) {
    std::string log;
    const auto listening = EngineLog::Listen([&](const EngineLog::Line& line) { log += line.Message + "\n"; });
    const auto onInit = Mill::EventOnPostInit.Subscribe([](Mill&) { story += "begun "; });
    const auto onDeInit = Mill::EventOnPreDeInit.Subscribe([](Mill&) { story += "ends "; });
    EXPECT_EQ(Mill::TryInstance(), nullptr);
    EXPECT_EQ(&Mill::Instance(Home.Ticks()), &Mill::Instance(Home.Ticks()));
    Program.Frames.RunFrame(0.1f);
    // Making a Mill by hand begins nothing: "begun" and "turns" are each noted once in the end,
    // for the instance alone.
    const Mill other;
    Mill::SetInstance(Home.Ticks(), &other);
    EXPECT_NE(Mill::TryInstance(), nullptr) << "nobody takes its place";
    // Null ends the instance: "ends" is told and the next frame brings no tick.
    Mill::SetInstance(Home.Ticks(), nullptr);
    Program.Frames.RunFrame(0.1f);
    EXPECT_EQ(story, "begun tick ends ");
    EXPECT_EQ(log, "[Singleton.singletons::Mill] turns\nUse SingletonManual for this purpose\n");
}

}   // namespace
