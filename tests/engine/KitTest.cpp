/*
 * Builds pieces of the user interface from templates in a running Host and checks how they behave
 * once frames pass: sizes that follow their content, moves, hanging panels, animated numbers,
 * clips and button texts. Some pieces are shipped templates, others are short XML written into the
 * test's own content first. Tests run frames or arrange the layout before they measure, and
 * several restore the template to see that a piece starts afresh.
 */
#include "TestContent.h"
#include "engine/Host.h"
#include "engine/ui/Counters.h"
#include "engine/ui/RichTextAsyncUtils.h"
#include "engine/ui/Widgets.h"
#include "platform/animator/ClipAnimator.h"
#include "platform/input/PointerInput.h"
#include "platform/scene/Scene.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Beside.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Moves.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"

using namespace engine;
using namespace platform;

namespace {

/// The pieces of content/templates/ui that code drives, as they are shipped.
class Kit : public testing::Test {
protected:
    Kit() {
        Program.Start();
        Program.Ui().SetScreen({1080, 2340});
    }
    SceneObject& Make(std::string_view name) {
        return Program.Services->Get<Templates>().Instantiate(name, &Program.Ui().Root());
    }
    // Writes the XML as a template of the test's content and makes it from there, so the piece is
    // loaded like a shipped one and may use shipped ones inside.
    SceneObject& MakeFrom(const std::string& text) {
        Content.Write("templates/test/Piece.xml", text);
        return Make("test/Piece");
    }
    void Pass(float seconds) {
        for (float passed = 0; passed < seconds; passed += 1.f / 60) Program.Frames.RunFrame(1.f / 60);
        // Arranged once more after the last frame, so that sizes and places are up to date when
        // the test reads them.
        Program.Ui().Arrange();
    }
    static std::string TextOf(SceneObject& object, std::string_view name) {
        return object.Find(name)->Get<Text>()->GetText();
    }
    // In world coordinates, so that objects with different parents can be compared.
    static glm::vec3 MiddleOf(const SceneObject& object) {
        return object.Place().PointToWorld({object.Rect()->Area().Middle(), 0});
    }

    TestContent Content;
    // Declared after the content, whose paths and preferences it is built from.
    Host Program{Content.Paths(), Content.Preferences(), "en"};
};

TEST_F(Kit, a_popup_is_as_high_as_what_stands_in_it) {
    SceneObject& popup = MakeFrom(R"(<Use template="ui/Popup"> <Title.Rect active="false"/>
        <Content.Rect> <Column padding="48 36 48 48"/> <Rect name="Words" size="800 300"/> </Content.Rect> </Use>)");
    Pass(0.3f);
    // The title is switched off and takes no room: 36 above, 300 of content and 48 below make 384.
    // With 500 of content it becomes 584.
    EXPECT_FLOAT_EQ(popup.Find("Sheet")->Rect()->Size().y, 36 + 300 + 48);
    popup.Find("Words")->Rect()->SetHeight(500);
    Program.Ui().Arrange();
    EXPECT_FLOAT_EQ(popup.Find("Sheet")->Rect()->Size().y, 36 + 500 + 48);
}

TEST_F(Kit, a_page_that_is_shown_again_has_its_size_at_once) {
    SceneObject& view = MakeFrom(R"(<Rect fill="0"> <Rect name="Page"> <FitScreen fit="page"/> </Rect> </Rect>)");
    const RectTransform& page = *view.Find("Page")->Rect();
    const glm::vec2 size = page.Size();
    // No frame and no Arrange comes between Restore and the check, so the size has to be right at
    // once.
    Program.Services->Get<Templates>().Restore(view);
    EXPECT_EQ(page.Size(), size);
}

TEST_F(Kit, a_move_passes_and_leaves_everything_where_a_layout_has_put_it) {
    // The scale of 2 shows whether a move comes back to the row's own scale and not simply to 1.
    SceneObject& list = MakeFrom(R"(<Rect size="500 300"> <Column/>
        <Rect name="Row" size="400 80" scale="2"> <Moves/> </Rect> </Rect>)");
    SceneObject& row = *list.Find("Row");
    auto& moves = *row.Get<Moves>();
    Program.Ui().Arrange();
    const glm::vec3 rest = MiddleOf(row);

    const auto refused = moves.PlayAsync("Refuse");
    Pass(0.05f);
    // In the middle of the move the row is visibly off its place; half a second later it must be
    // back exactly, with no rest of the shift left over.
    EXPECT_GT(glm::distance(MiddleOf(row), rest), 5);
    EXPECT_FALSE(refused.IsDone());
    Pass(0.5f);
    EXPECT_TRUE(refused.IsDone());
    EXPECT_EQ(MiddleOf(row), rest);

    // Gone by a move, it is there again when it is shown the next time; and nobody waits for what is hidden.
    const auto out = moves.PlayAsync("PageOut");
    Pass(0.3f);
    EXPECT_TRUE(out.IsDone());
    EXPECT_EQ(row.Get<CanvasGroup>()->Alpha(), 0);
    const auto cut = moves.PlayAsync("Call");
    // Switching the object off in mid-move finishes the task at once, so whoever awaits it is not
    // left hanging.
    row.SetActive(false);
    EXPECT_TRUE(cut.IsDone());
    row.SetActive(true);
    // Shown again, the row has lost both the fading of PageOut and whatever Call had done.
    EXPECT_EQ(row.Get<CanvasGroup>()->Alpha(), 1);
    EXPECT_EQ(row.Place().LocalScale(), glm::vec3(2));
}

TEST_F(Kit, a_panel_finds_room_beside_its_button) {
    SceneObject& page = MakeFrom(R"(<Rect size="1080 2000">
        <Rect name="Top" anchor="top right" size="80"/> <Rect name="Foot" anchor="bottom left" size="80"/>
        <Use template="ui/HangingPanel"> <Content.Rect> <Rect size="500 300"/> </Content.Rect> </Use> </Rect>)");
    SceneObject& tip = *page.Find("Sheet");
    // The two buttons sit in opposite corners, so the panel has to hang below one and stand above
    // the other.
    for (const char* name : {"Top", "Foot"}) {
        SceneObject& thing = *page.Find(name);
        tip.Get<Beside>()->PointAt(thing);
        Pass(0.3f);
        const glm::vec3 beak = MiddleOf(*tip.Find("Beak")), at = MiddleOf(thing), own = MiddleOf(tip);
        EXPECT_LT(std::abs(beak.x - at.x), 60) << name;
        EXPECT_EQ(own.y < at.y, std::string_view(name) == "Top") << name;
        // 540 is half the width of the page: the panel must stay 35 clear of either side, even if
        // only its beak can then reach the button.
        EXPECT_LE(std::abs(own.x) + tip.Rect()->Size().x / 2, 540 - 35) << name;
    }
}

TEST_F(Kit, a_purse_shows_how_its_number_has_changed) {
    SceneObject& purse = Make("ui/Purse");
    auto& number = *purse.Get<AnimatedValueText>();
    number.SetValue(120);
    // A change to the same number has nothing to show and is done at once.
    const auto same = number.ChangeValueWithDeltaAsync(120, {}, false);
    EXPECT_TRUE(same.IsDone());

    const struct {
        int To;
        const char *Now, *Delta, *Old;
        const char* Colour;
    } changes[] = {{100, "100", "-20", "120", "coral"}, {2147483647, "2147483647", "+2147483547", "100", "mint"}};
    for (const auto& change : changes) {
        CancellationSource cancel;
        const auto shown = number.ChangeValueWithDeltaAsync(change.To, cancel.Token(), false);
        EXPECT_EQ(TextOf(purse, "Label"), change.Now);
        EXPECT_EQ(TextOf(purse, "Delta"), change.Delta);
        EXPECT_EQ(TextOf(purse, "Old"), change.Old);
        EXPECT_EQ(purse.Find("Label")->Get<Text>()->GetColour(), Colour::Parse(change.Colour));
        Pass(0.2f);
        // The token does not end the task: it is still running right after Cancel, and done once
        // the rest has played out.
        cancel.Cancel();   // only cuts it short
        EXPECT_FALSE(shown.IsDone());
        Pass(1.2f);
        EXPECT_TRUE(shown.IsDone());
        EXPECT_EQ(purse.Find("Label")->Get<Text>()->GetColour(), Colour::Parse("cream"));
        EXPECT_EQ(purse.Find("Delta")->Get<CanvasGroup>()->Alpha(), 0);
    }
}

TEST_F(Kit, a_clip_ends_with_its_token_and_leaves_no_animator_at_work) {
    SceneObject& counter = Make("ui/Counter");
    auto& player = *counter.Get<SingleAnimationPlayer>();
    const auto isAtWork = [&] { return counter.Get<ClipAnimator>()->IsEnabled(); };
    EXPECT_FALSE(isAtWork());
    CancellationSource cancel;
    const auto first = player.PlayAnimation({});
    const auto second = player.PlayAnimation(cancel.Token());
    // Starting a second clip finishes the first, even though the first was given no token to
    // cancel.
    EXPECT_TRUE(first.IsDone());
    EXPECT_TRUE(isAtWork());
    cancel.Cancel();
    EXPECT_EQ(second.Status(), TaskStatus::Cancelled);
    EXPECT_FALSE(isAtWork());
    // With true as the second argument the animator stays enabled after the clip has ended, until
    // Restore switches it off.
    const auto third = player.PlayAnimation({}, true);
    Pass(1);
    EXPECT_TRUE(third.IsDone());
    EXPECT_TRUE(isAtWork());
    Program.Services->Get<Templates>().Restore(counter);
    EXPECT_FALSE(isAtWork());
}

TEST_F(Kit, words_are_pale_while_their_button_is_off_and_tell_where_a_finger_comes_down) {
    SceneObject& link = MakeFrom(R"(<Rect size="400 100"> <Button/> <TextColorTransition textComponent="Words"/>
        <Rect name="Words" fill="0"> <Text text="&lt;link=terms&gt;Terms&lt;/link&gt;" colour="#FF8000"/> </Rect> </Rect>)");
    Text& words = *link.Find("Words")->Get<Text>();
    Pass(0.05f);
    // The second round runs after a Restore, which must leave the text able to turn pale and
    // regain its own colour.
    for (int use = 0; use < 2; ++use) {
        link.Get<Button>()->SetInteractable(false);
        Pass(0.05f);
        EXPECT_EQ(words.GetColour(), Colour(glm::vec4(0.5f, 0.5f, 0.5f, 1)));
        link.Get<Button>()->SetInteractable(true);
        Pass(0.05f);
        EXPECT_EQ(words.GetColour(), Colour::Parse("#FF8000"));
        Program.Services->Get<Templates>().Restore(link);
    }

    std::string touched;
    CancellationSource cancel;
    // Adds up the links that were hit, so a touch reported once too often would show as
    // "termsterms".
    const auto touch = [&](const PointerEvent& at) { touched += words.LinkAt(at.Position); };
    engine::RichTextAsyncUtils::OnPointerDownForEach(words, touch, cancel.Token());
    // The origin of the interface is the middle of the screen, where the words stand.
    const glm::vec2 middle = Program.Ui().ToPixel({0, 0});
    Program.Pointer().Down(0, middle);
    Program.Pointer().Up(0, middle);
    cancel.Cancel();
    // Comes after the cancel and must not be heard any more.
    Program.Pointer().Down(0, middle);
    EXPECT_EQ(touched, "terms");
}

}   // namespace
