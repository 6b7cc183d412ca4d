/*
 * Tests what is put into the scene: list rows, anchors, the view of a flow, bars and scrolling.
 * The fixture writes small templates into a TestContent, then builds and starts a Host that knows
 * the classes they name; tests act on the scene and read it back. Rows count their subscriptions,
 * so one bound twice or never released shows up in the text being compared.
 */
#include "ScriptedServices.h"
#include "TestContent.h"
#include "base/log/EngineLog.h"
#include "engine/Host.h"
#include "engine/game/SceneBehaviourExtensions.h"
#include "engine/precedents/PrecedentUtils.h"
#include "engine/precedents/ScenePrecedent.h"
#include "engine/ui/CollectionController.h"
#include "engine/ui/ScreenPool.h"
#include "engine/ui/ScrollUtils.h"
#include "engine/ui/Widgets.h"
#include "platform/scene/Scene.h"
#include "platform/templates/Bind.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"

using namespace engine;

namespace rows {

/// The row of one player.
class PlayerRow final : public CollectionItemController<std::string> {
public:
    int Subscriptions = 0;
    BOOST_DESCRIBE_CLASS(PlayerRow, (), (), (), ())
};

// Takes its base as a parameter so that the same story can be told to the fixed and the rented
// rows.
template <class Base>
struct Leaderboard final : Base {
    using Base::Base;
    void Subscribe(PlayerRow& row) override { ++row.Subscriptions; }
    void Unsubscribe(PlayerRow& row) override { --row.Subscriptions; }

    /// What a player sees, and "!" where a row would answer to more or fewer than one click.
    std::string Shown() const {
        std::string text;
        for (const PlayerRow* row : this->Controllers()) {
            const bool isSeen = row->Owner().IsActive();
            if (isSeen) text += row->Model() + " ";
            // A seen row must have 1 and a hidden one 0: Ann subscribed twice gives "Ann !".
            if (row->Subscriptions != isSeen) text += "!";
        }
        return text;
    }
};

class CavePresenter;
class Cave final : public SceneView<CavePresenter> {
public:
    BOOST_DESCRIBE_CLASS(Cave, (), (), (), ())
    bool IsBound = false;
    void OnPresenterSet() override { IsBound = true; }
};
class CavePresenter final : public ScenePrecedent<Cave> {
public:
    // Noted at entry, since the view is gone after End() and could not be asked then. It must be
    // there and already have its presenter.
    void Entry() { HadView = View() && View()->IsBound; }
    void End() { CompletionSource().TryComplete(); }
    using ScenePrecedent::View;
    bool HadView = false;
};

}   // namespace rows
using namespace rows;

namespace {

class Views : public testing::Test {
protected:
    Views() {
        Content.Write("templates/test/PlayerRow.xml", "<Rect name=\"PlayerRow\" size=\"900 80\"> <PlayerRow/> </Rect>");
        Content.Write("templates/scenes/Cave.xml", "<Object name=\"Cave\"> <Cave/> </Object>");
        // TextSlider names Label and Bar before they appear, so the names cannot be resolved until
        // those are made.
        Content.Write("templates/test/Level.xml", R"(
            <Rect name="Level"> <TextSlider text="Label" slider="Bar"/>
              <Rect name="Bar"> <Slider/> </Rect>
              <Rect name="Label"> <Text/> <ParamText textFormat="{0}/{1}" text="Label"/> </Rect>
            </Rect>)");
        Content.Write(
            "templates/test/Flag.xml",
            "<Object name=\"Flag\"> <WorldAnchor worldPosition=\"1 2 3\" worldRotation=\"0 90 0\"/> </Object>");
        // Built only now, so that the files above are there when the Host first looks.
        Program.emplace(Content.Paths(), Content.Preferences(), "en");
        Program->Components.Add<PlayerRow>();
        Program->Components.Add<Cave>();
        Program->Registry.Add<CavePresenter>();
        Program->Services->Borrow<scripted::Device, platform::IDevice>(Phone);
        Program->Start();
    }
    platform::SceneObject& Make(std::string_view name) {
        return Program->Services->Get<platform::Templates>().Instantiate(name, &Program->Ui().Root());
    }

    // Members end in reverse order, so Program goes before the Phone it borrows and the Content it
    // reads.
    TestContent Content;
    scripted::Device Phone;
    std::optional<Host> Program;
};

// One sequence for both kinds of board: each list change must show at once, with no frame run.
template <class Board>
void TellAStory(Board& board) {
    ObservableList<std::string> players({"Ann", "Bo", "Cy"});
    board.Bind(players);
    EXPECT_EQ(board.Shown(), "Ann Bo Cy ");
    players.RemoveAt(1);
    EXPECT_EQ(board.Shown(), "Ann Cy ");
    players.Insert(0, "Di");
    // The list is Di, Ann, Cy by now, so index 1 is Ann.
    players.Replace(1, "Eve");
    EXPECT_EQ(board.Shown(), "Di Eve Cy ");
    players.Clear();
    EXPECT_EQ(board.Shown(), "");
    board.Bind({"Flo"});
    players.Add("Gus");   // no longer followed
    EXPECT_EQ(board.Shown(), "Flo ");
    board.Unbind();
    EXPECT_EQ(board.Shown(), "");
}

// The hill is moved and stretched to show that the anchor's figures are the world's: the flag ends
// up at local (-2, -0.75, -1), where x is (1 - 5) / 2. The hill's equal x and z scales keep the
// flag's quarter turn from skewing it.
TEST_F(Views, an_anchor_keeps_its_place_and_size_under_any_parent) {
    platform::SceneObject& hill = Program->Services->Get<platform::Scene>().Create("Hill");
    hill.Place().SetPosition({5, 5, 5});
    hill.Place().SetLocalScale({2, 4, 2});
    platform::Transform& flag = Program->Services->Get<platform::Templates>().Instantiate("test/Flag", &hill).Place();
    Program->Frames.RunFrame(0.02f);
    EXPECT_LT(glm::distance(flag.Position(), {1, 2, 3}), 1e-4f);
    EXPECT_LT(glm::distance(flag.Forward(), {1, 0, 0}), 1e-4f);
    EXPECT_LT(glm::distance(flag.LossyScale(), {1, 1, 1}), 1e-4f);
}

}   // namespace

TEST_F(Views, rows_follow_their_list_and_answer_one_click_each) {
    std::vector<PlayerRow*> rows;
    for (int i = 0; i < 5; ++i) rows.push_back(Make("test/PlayerRow").Get<PlayerRow>());
    Leaderboard<StaticCollectionController<PlayerRow, std::string>> fixed(rows);
    TellAStory(fixed);
    // Five rows are all there is, so a sixth item must be refused, not dropped.
    EXPECT_THROW(fixed.Bind(std::vector<std::string>(6, "Too many")), std::out_of_range);

    auto& pool = Program->Module().Services().Get<IUiPool>();
    platform::SceneObject& root =
        Program->Services->Get<platform::Scene>().CreateRectangle("Rows", &Program->Ui().Root());
    Leaderboard<DynamicCollectionController<PlayerRow, std::string>> rented(pool, root, "test/PlayerRow");
    TellAStory(rented);
    EXPECT_TRUE(root.Children().empty());

    const platform::Handle seen(&pool.Rent("test/PlayerRow", &root)), idle(&pool.Rent("test/PlayerRow", &root));
    pool.Return("test/PlayerRow", *idle);
    // Low memory destroys rows lying idle in the pool and spares those rented out; a Handle turns
    // false once its object is gone.
    Phone.LowMemory.Raise();
    EXPECT_TRUE(seen && !idle);
}

TEST_F(Views, a_component_tells_where_it_stands) {
    platform::SceneObject& cave = Program->Services->Get<platform::Scene>().Create("Cave");
    // The Ref keeps the component readable after cave.Destroy(), where its path is asked for once
    // more.
    const Ref<Cave> own(cave.AddComponent<Cave>());
    auto& deeper = Program->Services->Get<platform::Scene>().Create("Deeper");
    deeper.SetParent(&cave);
    Cave& inner = deeper.AddComponent<Cave>();
    EXPECT_EQ(SceneBehaviourExtensions::GetPath(inner), "/Cave/Deeper (rows::Cave)");
    // Asked through the object, the search leaves out what sits on it; asked through a component,
    // as below, it leaves out just that component, so second is found.
    EXPECT_EQ(SceneBehaviourExtensions::GetComponentsInChildrenOnly<Cave>(cave), std::vector{&inner});
    Cave& second = cave.AddComponent<Cave>();
    EXPECT_EQ(SceneBehaviourExtensions::GetComponentsInChildrenOnly<Cave>(*own), (std::vector{&second, &inner}));
    // With false just the first Cave on the object comes back, though it has two.
    EXPECT_EQ(SceneObjectExtensions::GetComponentList<Cave>(cave, false), std::vector{own.Get()});
    EXPECT_EQ(SceneObjectExtensions::GetComponentList<Cave>(cave, true).size(), 3u);
    std::string told;
    const auto listening = EngineLog::Listen([&](const EngineLog::Line& line) { told += line.Message; });
    EXPECT_FALSE(SceneBehaviourExtensions::CheckRef(inner, platform::Handle<platform::Slider>(), "_bar"));
    EXPECT_NE(told.find("Field _bar is missed on the object /Cave/Deeper"), std::string::npos) << told;
    cave.Destroy();
    EXPECT_EQ(SceneBehaviourExtensions::GetPath(*own), "Destroyed Behaviour!(rows::Cave)");
}

// Entry brings in the view's object and End() takes it out again, both without a frame; the
// presenter itself can still be asked afterwards.
TEST_F(Views, a_scene_flow_has_its_view_from_its_entry_to_its_end) {
    const auto cave = Entry<CavePresenter>(*Build<CavePresenter>(Program->Module(), {}));
    auto& scene = Program->Services->Get<platform::Scene>();
    EXPECT_TRUE(cave->HadView);
    EXPECT_NE(scene.FindRoot("Cave"), nullptr);
    cave->End();
    EXPECT_EQ(cave->View(), nullptr);
    EXPECT_EQ(scene.FindRoot("Cave"), nullptr);
}

TEST_F(Views, a_bar_shows_its_figures) {
    platform::SceneObject& level = Make("test/Level");
    auto& bar = *level.Get<TextSlider>();
    bar.SetValues(3, 4);
    EXPECT_EQ(level.Find("Label")->Get<platform::Text>()->GetText(), "3/4");
    EXPECT_FLOAT_EQ(level.Find("Bar")->Get<platform::Slider>()->Value(), 0.75f);
    // Nothing out of nothing must show an empty bar, not the 0/0 that dividing would give.
    bar.SetValues(0, 0);
    EXPECT_FLOAT_EQ(level.Find("Bar")->Get<platform::Slider>()->Value(), 0);
}

TEST_F(Views, a_row_scrolls_its_item_to_the_middle_but_not_beyond_its_ends) {
    auto& scene = Program->Services->Get<platform::Scene>();
    const auto make = [&](const char* name, platform::SceneObject* parent, float width,
                          float x) -> platform::RectTransform& {
        platform::RectTransform& place = *scene.CreateRectangle(name, parent).Rect();
        place.SetSize({width, 100});
        place.SetLocalPosition({x, 0, 0});
        return place;
    };
    auto& viewport = make("Window", &Program->Ui().Root(), 400, 0);
    auto& content = make("Row", Program->Ui().Root().Find("Window"), 1000, 0);
    platform::SceneObject* row = Program->Ui().Root().Find("Window/Row");
    auto& near = make("Near", row, 100, 120);
    auto& last = make("Last", row, 100, 450);
    // A length of 0 takes effect with no frame. Near lies 120 right of the middle, so the row
    // moves 120 left.
    Forget(ScrollUtils::Scroll(Program->Frames, Program->Ui(), near, content, viewport, 0, {}), "scrolling");
    EXPECT_EQ(content.LocalPosition(), glm::vec3(-120, 0, 0));
    // Last would need -450, but a row of 1000 in a window of 400 can move only (1000 - 400) / 2 =
    // 300 before its end shows. Four frames of 0.1 s more than cover the 0.2 s.
    const auto scroll = ScrollUtils::Scroll(Program->Frames, Program->Ui(), last, content, viewport, 0.2f, {});
    for (int i = 0; i < 4; ++i) Program->Frames.RunFrame(0.1f);
    EXPECT_TRUE(scroll.IsDone());
    EXPECT_EQ(content.LocalPosition(), glm::vec3(-300, 0, 0));
    // The row's own offset of 10 and 5 comes back negated, while x stays -120.
    content.SetLocalPosition({0, 10, 5});
    EXPECT_EQ(ScrollUtils::GetContainerPosition(near, content, viewport), glm::vec3(-120, -10, -5));
}
