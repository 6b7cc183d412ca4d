/*
 * Checks how XML templates become scene objects with components. The sample classes describe their
 * members with Boost.Describe, which lets attributes and child elements be matched to them by
 * name. The fixture registers these classes and writes template files into a temporary folder,
 * from which Templates reads them. The tests then follow an instance through creation, use inside
 * another template, copying and restoring, and end with the messages for faulty templates.
 */
#include "platform/templates/Templates.h"

#include <gtest/gtest.h>

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <filesystem>
#include <fstream>

#include "ErrorOf.h"
#include "platform/templates/Bind.h"

using namespace platform;

namespace sample {

// The macro keeps the names at run time: a template may write "angry" in lower case, and an error
// can list the choices.
BOOST_DEFINE_ENUM_CLASS(Mood, Calm, Angry)

struct Tint {
    float Red = 0;
    // Knows one word, "rose", which gives a Red of 1; anything else is refused with an empty
    // optional.
    static std::optional<Tint> Parse(std::string_view text) {
        return text == "rose" ? std::optional(Tint{1}) : std::nullopt;
    }
};

struct Step {
    // The default holds for a step written without a count, such as the second one in kGuard.
    int Count = 1;
    Handle<SceneObject> Goal;
    BOOST_DESCRIBE_CLASS(Step, (), (Count, Goal), (), ())
};

// The virtual base lets a class that joins several such interfaces share one base::Object among
// them.
class ILamp : public virtual base::Object {
public:
    virtual Tint Light() const = 0;
};

class Lamp final : public Component, public ILamp {
public:
    Tint Light() const override { return _colour; }
    void Paint(Tint tint) { _colour = tint; }

private:
    Tint _colour;
    PictureName _picture;
    // Templates write these private members without the underscore, as colour and picture.
    BOOST_DESCRIBE_CLASS(Lamp, (), (), (), (_colour, _picture))
};

class Guard final : public Component {
public:
    std::string Title;
    Mood Temper = Mood::Calm;
    glm::vec3 Post{0};
    Handle<ILamp> Torch;
    std::vector<Handle<SceneObject>> Friends;
    std::vector<Step> Round;
    // Left out of the description below, so no template fills it. It records what OnCreate saw.
    glm::vec2 SizeAtCreation{0};

protected:
    void OnCreate() override {
        // An object that is no rectangle has no Rect, and the size then stays zero.
        if (Owner().Rect()) SizeAtCreation = Owner().Rect()->Size();
    }
    BOOST_DESCRIBE_CLASS(Guard, (), (Title, Temper, Post, Torch, Friends, Round), (), ())
};

}   // namespace sample

namespace {

class TemplatesTest : public testing::Test {
protected:
    // Made is built before this body runs, with a table that is still empty, so it has to see
    // entries added later.
    TemplatesTest() {
        Components.Add<sample::Lamp>();
        Components.Add<sample::Guard>();
        std::filesystem::create_directories(Folder / "templates/ui");
    }
    ~TemplatesTest() override { std::filesystem::remove_all(Folder); }

    void Write(const std::string& name, const std::string& text) {
        // The stream is a temporary that closes at the end of the statement, so the file is
        // complete before anyone reads it.
        std::ofstream(Folder / "templates" / (name + ".xml")) << text;
    }
    std::string ErrorOf(const std::string& text) {
        Write("Broken", text);
        // The leading colons reach the free function; the member of the same name would hide it.
        return ::ErrorOf([&] { Made.Instantiate("Broken"); });
    }

    // The process number keeps test programs that run side by side out of each other's folders.
    std::filesystem::path Folder = std::filesystem::temp_directory_path() / ("templates-" + std::to_string(::getpid()));
    base::FrameLoop Frames;
    base::Ref<Scene> World = base::New<Scene>(Frames);
    base::Ref<base::Container> Services = base::New<base::Container>();
    ComponentTable Components;
    Templates Made{ContentPaths{Folder, {}}, *World, Components, *Services};
};

constexpr auto kGuard = R"(
<Rect name="Guard" anchor="top wide" height="84" fill="36">
  <Guard title="Old &amp; wise" temper="angry" post="1 2 3" torch="Lamp" friends="Lamp Door">
    <round> <step count="2" goal="Door"/> <step goal="."/> </round>
  </Guard>
  <Rect name="Lamp" size="20" at="5 -5"> <Lamp colour="rose" picture="icons/lamp"/> </Rect>
  <Rect name="Door" active="false"/>
</Rect>)";

TEST_F(TemplatesTest, everything_written_is_there_before_the_first_callback) {
    Write("Guard", kGuard);
    SceneObject& screen = World->CreateRectangle("screen");
    screen.Rect()->SetSize({1080, 2000});
    SceneObject& made = Made.Instantiate("Guard", &screen);
    const auto& guard = *made.Get<sample::Guard>();
    // The guard is 1080 wide less a margin of 36 on either side, and already had this size in
    // OnCreate. The place in the layout must therefore be settled before components are created.
    EXPECT_EQ(guard.SizeAtCreation, glm::vec2(1008, 84));
    EXPECT_EQ(made.Rect()->Position(), glm::vec3(0, 1000, 0));
    EXPECT_EQ(guard.Title, "Old & wise");
    EXPECT_EQ(guard.Temper, sample::Mood::Angry);
    EXPECT_EQ(guard.Post, glm::vec3(1, 2, 3));
    // The template names an object, and the handle receives the component on it that is an ILamp.
    EXPECT_EQ(guard.Torch->Light().Red, 1);
    EXPECT_EQ(guard.Friends.at(1)->Parent(), &made);   // a part of this copy, not of the first one
    EXPECT_FALSE(guard.Friends.at(1)->IsActive());
    EXPECT_EQ(guard.Round.at(0).Count, 2);
    // A dot means the object that carries the component.
    EXPECT_EQ(guard.Round.at(1).Goal, &made);
    // The one mention is the lamp's picture, listed with the place where it was written.
    ASSERT_EQ(Made.Mentions().size(), 1u);
    EXPECT_EQ(Made.Mentions()[0].Place.Name(), "templates/Guard.xml:6");

    made.Find("Lamp")->Destroy();
    // The handle empties itself when its target is destroyed.
    EXPECT_FALSE(guard.Torch);
}

TEST_F(TemplatesTest, another_template_is_placed_with_changes_and_further_parts) {
    Write("Guard", kGuard);
    // What stands inside Use changes that copy alone. "Lamp.Rect" reaches the Rect of the part
    // named Lamp, and attributes not mentioned keep their values, so the left lamp gets a new
    // picture but stays rose.
    Write("ui/Gate", R"(
<Rect size="400">
  <Use template="Guard" name="Left" anchor="left" size="50 60">
    <Guard title="Young"/>
    <Lamp.Rect size="30"/>
    <Lamp.Lamp picture="icons/torch"/>
    <Rect name="Bench"/>
  </Use>
  <Use template="Guard" name="Right"/>
  <Guard friends="Left/Lamp, Bench"/>
</Rect>)");
    SceneObject& gate = Made.Instantiate("ui/Gate");
    // The root has no name of its own and takes the last part of the template's path.
    EXPECT_EQ(gate.Name(), "Gate");
    SceneObject& left = *gate.Find("Left");
    EXPECT_EQ(left.Rect()->Size(), glm::vec2(50, 60));
    EXPECT_EQ(left.Get<sample::Guard>()->Title, "Young");
    EXPECT_EQ(left.Get<sample::Guard>()->Torch->Light().Red, 1);
    EXPECT_EQ(left.Find("Lamp")->Rect()->Size(), glm::vec2(30));
    EXPECT_EQ(gate.Find("Right")->Get<sample::Guard>()->Title, "Old & wise");
    // "Left/Lamp" is a path; it tells the left lamp from the one on the right.
    EXPECT_EQ(gate.Get<sample::Guard>()->Friends.at(0), left.Find("Lamp"));
}

TEST_F(TemplatesTest, a_returned_instance_is_put_back_and_a_copy_looks_like_the_living_one) {
    Write("Guard", kGuard);
    SceneObject& made = Made.Instantiate("Guard");
    auto& guard = *made.Get<sample::Guard>();
    auto& lamp = *made.Find("Lamp")->Get<sample::Lamp>();
    // These changes touch a text, a list, a private member, both switches and a place, so that
    // Restore has each kind to put back.
    guard.Title = "Used";
    guard.Friends.clear();
    lamp.Paint({0.5f});
    lamp.SetEnabled(false);
    made.Find("Door")->SetActive(true);
    made.Find("Lamp")->Rect()->SetLocalPosition({99, 99, 0});
    World->Create("added by code", &made);

    SceneObject& copy = Made.Copy(made, nullptr);
    EXPECT_EQ(copy.Get<sample::Guard>()->Title, "Used");
    EXPECT_EQ(copy.Get<sample::Guard>()->Torch->Light().Red, 0.5f);
    // References inside the instance are turned to the copy's own parts, so the torch is the
    // copied lamp and not the one it was copied from.
    EXPECT_EQ(copy.Get<sample::Guard>()->Torch, dynamic_cast<sample::ILamp*>(copy.Find("Lamp")->Get<sample::Lamp>()));
    EXPECT_TRUE(copy.Find("Door")->IsActive());

    // Works on the living objects, so the references taken above stay good and show the template's
    // values again.
    Made.Restore(made);
    EXPECT_EQ(guard.Title, "Old & wise");
    EXPECT_EQ(guard.Friends.at(0), made.Find("Lamp"));
    EXPECT_EQ(lamp.Light().Red, 1);
    EXPECT_TRUE(lamp.IsEnabled());
    EXPECT_FALSE(made.Find("Door")->IsActive());
    EXPECT_EQ(made.Find("Lamp")->Rect()->AnchoredPosition, glm::vec2(5, -5));
}

TEST_F(TemplatesTest, an_error_names_file_line_and_what_was_expected) {
    const std::pair<const char*, const char*> cases[] = {
        {"<Rect>\n<Lmap/></Rect>", "templates/Broken.xml:2: there is no component \"Lmap\"; do you mean \"Lamp\"?"},
        {"<Rect>\n<Lamp\n color='rose'/></Rect>",
         "templates/Broken.xml:3: <Lamp> has no \"color\"; do you mean \"colour\"?"},
        {"<Rect>\n<Guard temper='mild'/></Rect>",
         "templates/Broken.xml:2: temper is \"mild\"; expected one of Calm, Angry"},
        {"<Rect><Guard post='1 2'/></Rect>",
         "templates/Broken.xml:1: post is \"1 2\"; expected one number or 3 with blanks between them"},
        {"<Rect name='A'>\n<Guard torch='A'/></Rect>", "templates/Broken.xml:2: torch means \"A\", which has no ILamp"},
        {"<Rect name='A'><Guard friends='B'/></Rect>",
         "templates/Broken.xml:1: friends means \"B\", which this template does not hold; do you mean \"A\"?"},
        {"<Rect><Use template='None'/></Rect>", "templates/Broken.xml:1: there is no templates/None.xml"},
        {"<Rect><Use template='Broken'/></Rect>", "templates/Broken.xml: the template uses itself"},
        {"<Object size='3'/>",
         "templates/Broken.xml:1: \"size\" is for rectangles; an object of the world has a \"position\""},
        {"<Rect>\n\n<Lamp></Rect>", "templates/Broken.xml:3: this is no valid XML: Start-end tags mismatch"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(ErrorOf(text), expected);
    EXPECT_THROW(Made.Instantiate("Nowhere"), ContentError);
    EXPECT_EQ(World->Roots().size(), 1u);   // nothing half-built is left over
}

}   // namespace
