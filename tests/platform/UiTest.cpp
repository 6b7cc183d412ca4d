/*
 * Tests the user interface from the parsing of rich text up to the pixels on an offscreen device.
 * The fixture builds a scene and an interface on a hand-driven frame loop; the tests hang
 * rectangles and components under Root(), then ask for places, hits, events or pictures. Places
 * are given in units from the middle of the screen with y upwards, while pointers and pictures
 * count pixels from the top left, so Ui->ToPixel() stands between the two. Animations and throws
 * move on only when a test runs a frame, and pictures change only when it draws.
 */
#include <SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

#include "base/Container.h"
#include "platform/audio/Audio.h"
#include "platform/input/PointerInput.h"
#include "platform/preferences/Preferences.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Layouts.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Painter.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/Slider.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/TextField.h"
#include "platform/ui/UserInterface.h"
#include "platform/window/GraphicsDevice.h"

namespace {
using namespace platform;

/// A screen of 1080 x 2340 units, half as many pixels.
class UiTest : public testing::Test {
protected:
    // Gives 0.5 pixels to a unit: the point {-250, 0} lies at pixel 270 - 125 = 145 across and 585
    // down. The pixel positions in the drawing tests rest on this.
    UiTest() { Ui->SetScreen({540, 1170}); }

    // Makes a bare rectangle, which a finger passes through until it gets something like a Panel.
    // The two fields are written directly, so Changed() has to follow them to make the new place
    // known.
    SceneObject& Rect(SceneObject& parent, glm::vec2 size, glm::vec2 at = {}) {
        SceneObject& object = World->CreateRectangle("", &parent);
        object.Rect()->SizeDelta = size;
        object.Rect()->AnchoredPosition = at;
        object.Rect()->Changed();
        return object;
    }
    SceneObject& PanelAt(SceneObject& parent, glm::vec2 size, glm::vec2 at = {}) {
        SceneObject& object = Rect(parent, size, at);
        object.AddComponent<Panel>(*Ui);
        return object;
    }
    /// What a finger at this point of the screen (units, from its middle) meets.
    SceneObject* At(glm::vec2 point) { return Ui->HitTest(Ui->ToPixel(point)).Object; }
    SceneObject& Root() { return Ui->Root(); }

    const ContentPaths Paths = ContentPaths::Find();
    // The order matters, as members are built from top to bottom and destroyed from bottom to top:
    // Ui refers to World, Faces and Styles, and World to Frames, so each must stand below what it
    // uses.
    base::FrameLoop Frames;
    base::Ref<Scene> World = base::New<Scene>(Frames);
    base::Ref<Fonts> Faces = base::New<Fonts>(Paths);
    base::Ref<StyleSheet> Styles = base::New<StyleSheet>(Paths);
    base::Ref<UserInterface> Ui = base::New<UserInterface>(*World, *Faces, *Styles);
    base::Ref<Audio> Sounds = base::New<Audio>(Frames, Paths);
};

// ---- Texts

TEST_F(UiTest, tags_are_no_characters_and_literal_text_has_none) {
    // Count is in characters, not bytes: the Russian words come to 10 with their blank, though
    // each letter takes two bytes in UTF-8. A bracket that opens no known tag is counted as text,
    // so "<color=nosuch>x" gives 14 + 1, and in literal text even "<b>" counts, 3 + 2 + 4 = 9.
    const struct {
        std::string_view Text;
        bool Literal;
        int Count;
    } cases[] = {
        {"Day <color=yellow>4</color>", false, 5},
        {"<sprite name=\"soft_icon\"> 400 <sprite name=hard_icon>", false, 5},
        {"Огонь <b>жжёт</b>", false, 10},
        {"a < b > c", false, 9},
        {"<color=nosuch>x", false, 15},   // an unknown tag stands as it is
        {"<b>me</b>", true, 9},
    };
    for (const auto& one : cases) EXPECT_EQ(RichText::Parse(one.Text, one.Literal).Count, one.Count) << one.Text;

    // Colours nest: c has the inner one, d gets the outer one back when the inner tag closes, and
    // a and e have none of their own. The last two digits of #FF000080 are the alpha, 128 / 255 or
    // about 0.5.
    const RichText text = RichText::Parse("a<color=#FF000080>b<color=saffron>c</color>d</color>e");
    const auto inkOf = [&](int i) { return text.Styles[text.Characters[std::size_t(i)].Style].Ink; };
    EXPECT_FALSE(inkOf(0));
    EXPECT_NEAR(inkOf(1)->a, 0.5f, 0.01f);
    EXPECT_EQ(inkOf(2), Colour::Parse("saffron"));
    EXPECT_EQ(Colour::Parse("#FFC95C"), Colour(0xFFC95C));
    EXPECT_EQ(inkOf(3), inkOf(1));
    EXPECT_FALSE(inkOf(4));
}

TEST_F(UiTest, words_wrap_between_words_and_labels_shrink_first) {
    TextLayout layout;
    // Lays the text out in the room and checks the rules that hold for every wrapped text,
    // whatever its width. A new line is known by a pen that lies lower than that of the letter
    // before it.
    const auto arrange = [&](const char* text, const TextForm& form, glm::vec2 room) {
        layout.SetText(*Faces, text, FontFace::Text, false);
        layout.Arrange(form, room);
        EXPECT_LE(layout.Size().x, room.x);
        float line = 0;
        for (const TextLayout::Letter& letter : layout.Letters()) {
            // The first letter also lies below the starting 0 but follows no break, and has no
            // character before it to look at.
            if (letter.Pen.y > line && letter.Character > 0) {
                const char32_t before = layout.Source().Characters[std::size_t(letter.Character) - 1].Code;
                EXPECT_EQ(before, U' ') << text;   // a new line begins after a blank, never inside a word
                // nor after a word of one letter, or with a dash
                const auto codeAt = [&](int i) { return layout.Source().Characters[std::size_t(i)].Code; };
                // The character at -1 is the blank, at -2 the last one of the line above, and at
                // -3 the one before that. A blank at -3 means that the line above ends in a word
                // of one letter, which only a dash may be. The first word of a text needs at least
                // two letters here, or the index would fall below 0.
                EXPECT_TRUE(codeAt(letter.Character - 3) != U' ' || codeAt(letter.Character - 2) == U'—') << text;
                EXPECT_NE(codeAt(letter.Character), U'—') << text;
            }
            line = letter.Pen.y;
        }
    };
    TextForm form{.Size = 32, .Room = TextRoom::Wrap};
    arrange("Брось её на четыре клетки: урон всем, кто стоит там", form, {300, 400});
    EXPECT_GE(layout.LineCount(), 3);
    // Many widths are tried because each moves the breaks to other words, so that the short words
    // and the dash all come near the end of a line at some width.
    for (float width = 200; width < 400; width += 10)
        arrange("Однажды ночью кто-то задул все свечи: в доме и в саду, а свет — это жизнь.", form, {width, 400});
    for (float width = 400; width < 520; width += 10) {
        arrange("Вы видели, сколько пыли на этих лестницах?", form, {width, 400});
        const auto second = std::ranges::find_if(layout.Letters(), [&](const TextLayout::Letter& letter) {
            return letter.Pen.y > layout.Letters().front().Pen.y;
        });
        ASSERT_NE(second, layout.Letters().end());
        // A line that began with this letter would have left the short word "на" alone at the end
        // of the line above, parted from the word it belongs to.
        EXPECT_NE(layout.Source().Characters[std::size_t(second->Character)].Code, U'э') << width;
    }
    // Lines of like length would meet inside the long word.
    form = {.Size = 24, .LeastSize = 21, .LineSpacing = 1.16f, .Align = TextAlign::Middle, .Room = TextRoom::Wrap};
    arrange("Возвращает здоровье.", form, {222, 60});
    // The text may go down to 21 but must not, since it fits in two lines at its full size.
    EXPECT_EQ(layout.TypeSize(), 24);
    // At the full size it would need a third line, for which there is no room.
    arrange("Сжигает 3 × 3 клетки где угодно.", form, {222, 60});
    EXPECT_EQ(layout.LineCount(), 2);

    layout.SetText(*Faces, "Heroes and skins", FontFace::Title, false);
    // With Shrink the size gives way before the line does: 300 units are met by smaller type on
    // one line, while 150 are too few even at 26, and only then is a second line begun.
    form = {.Face = FontFace::Title, .Size = 50, .Room = TextRoom::Shrink};
    layout.Arrange(form, {300, 100});
    EXPECT_EQ(layout.LineCount(), 1);
    EXPECT_LT(layout.TypeSize(), 50);
    layout.Arrange(form, {150, 100});
    EXPECT_EQ(layout.TypeSize(), 26);
    EXPECT_EQ(layout.LineCount(), 2);
    // A single word just too long at the least size stays whole.
    layout.SetText(*Faces, "Сосредоточение", FontFace::Title, false);
    // The room is what the word needs at size 24, so it is a little too narrow for it at 26,
    // whatever the font's measures are.
    layout.Arrange(form, {layout.WidthAt(24), 100});
    EXPECT_EQ(layout.LineCount(), 1);
}

TEST_F(UiTest, a_text_knows_its_edges_and_its_links) {
    SceneObject& object = Rect(Root(), {600, 60}, {0, 200});
    auto& text = object.AddComponent<Text>(*Ui);
    text.SetText("See the <link=terms>terms</link> <sprite name=soft_icon>");
    EXPECT_EQ(text.CharacterCount(), 14);
    EXPECT_LT(text.LeftEdge(), text.RightOf(0));
    EXPECT_LT(text.RightOf(11), text.RightOf(12));

    // The characters 8 to 12 are the word "terms", so its left edge is the right edge of the blank
    // at 7. The mean of the two edges is the middle of the link. The object is centred at x = 0
    // and y = 200, which lets its edges serve as places on the screen.
    const float inLink = (text.RightOf(7) + text.RightOf(12)) / 2;
    EXPECT_EQ(text.LinkAt(Ui->ToPixel({inLink, 200})), "terms");
    EXPECT_EQ(text.LinkAt(Ui->ToPixel({text.RightOf(2), 200})), "");
}

TEST_F(UiTest, a_localized_text_follows_the_language) {
    // The process id keeps test runs that go on at the same time from sharing one preferences
    // file.
    const auto file = std::filesystem::temp_directory_path() / ("ui-test-" + std::to_string(::getpid()));
    const auto preferences = base::New<Preferences>(file);
    const auto texts = base::New<Localization>(Paths, *preferences, "en");
    SceneObject& object = Rect(Root(), {300, 60});
    auto& text = object.AddComponent<Text>(*Ui);
    // Goes on the object that already has the Text, which it fills at once and again at each
    // change of language; SetTerm() is called only this one time.
    object.AddComponent<LocalizedText>(*texts).SetTerm("KEY_PLAY");
    EXPECT_EQ(text.GetText(), "Play");
    texts->SetLanguage("Russian");
    EXPECT_EQ(text.GetText(), "Играть");
    std::filesystem::remove(file);
}

// ---- Places

TEST_F(UiTest, rows_and_columns_place_what_is_active) {
    SceneObject& row = Rect(Root(), {500, 100});
    auto& layout = row.AddComponent<Row>();
    layout.SetGap(10);
    SceneObject& first = Rect(row, {100, 40});
    SceneObject& hidden = Rect(row, {70, 40});
    SceneObject& last = Rect(row, {60, 80});
    hidden.SetActive(false);
    RebuildLayout(row);
    // The row begins at -250, so the first middle is -250 + 50 = -200. The last one is -250 + 100
    // + 10 + 30 = -110: the hidden child takes neither its width nor a gap.
    EXPECT_FLOAT_EQ(first.Rect()->LocalPosition().x, -200);
    EXPECT_FLOAT_EQ(last.Rect()->LocalPosition().x, -110);
    hidden.SetActive(true);
    // No rebuild is asked for this time: Arrange() has to notice by itself that a child has come
    // back. It adds 70 + 10, which moves the last one from -110 to -30.
    Ui->Arrange();
    EXPECT_FLOAT_EQ(last.Rect()->LocalPosition().x, -30);
}

TEST_F(UiTest, a_wide_screen_keeps_the_column_in_its_middle) {
    SceneObject& page = Root().GetScene().CreateRectangle("page", &Root());
    page.AddComponent<FitScreen>(*Ui);
    EXPECT_EQ(page.Rect()->Size(), glm::vec2(1080, 2340));
    Ui->SetScreen({1920, 1080});
    EXPECT_EQ(page.Rect()->Size(), glm::vec2(1080, 1920));
    // On a wide screen the height decides the scale: 1920 units on 1080 pixels, or 0.5625 pixels
    // to a unit. The column's left edge is then at 960 - 303.75 = 656.25, and its upper edge at
    // pixel 0.
    EXPECT_EQ(Ui->ToPixel({-540, 960}), glm::vec2(960 - 540 * 1080 / 1920.f, 0));
}

TEST_F(UiTest, a_page_scrolls_to_its_ends_and_not_beyond) {
    SceneObject& window = PanelAt(Root(), {400, 300});
    SceneObject& content = Rect(window, {400, 1000});
    auto& view = window.AddComponent<ScrollView>(*Ui);
    view.SetContent(content);
    // 1 is the top and 0 the bottom. The content is 700 units taller than the window, so its
    // middle goes from -350 to 350 between the two.
    view.SetValue(1);
    EXPECT_FLOAT_EQ(content.Rect()->LocalPosition().y, -350);
    view.SetValue(0);
    EXPECT_FLOAT_EQ(content.Rect()->LocalPosition().y, 350);

    // Thrown by a finger it runs on, and comes to rest at the top.
    PointerEvent event{.Position = {270, 600}, .PressPosition = {270, 580}};
    ASSERT_TRUE(view.OnDragBegin(event));
    // A frame runs after each drag so that the movement is spread over time and leaves a speed to
    // throw with. Pixels count downwards, so a positive delta pulls the content down, towards its
    // top.
    for (int i = 0; i < 10; i++) {
        event.Delta = {0, 30};
        view.OnDrag(event);
        Frames.RunFrame(0.016f);
    }
    view.OnDragEnd(event);
    // Nearly five seconds, enough for the throw to die away and for the view to settle at its end.
    for (int i = 0; i < 300; i++) Frames.RunFrame(0.016f);
    EXPECT_NEAR(view.Value(), 1, 0.001f);
    EXPECT_NEAR(content.Rect()->LocalPosition().y, -350, 0.5f);
}

// ---- Fingers

TEST_F(UiTest, a_finger_meets_what_is_seen_on_top) {
    SceneObject& below = PanelAt(Root(), {400, 400});
    SceneObject& above = PanelAt(Root(), {100, 100});
    EXPECT_EQ(At({0, 0}), &above);
    EXPECT_EQ(At({100, 0}), &below);
    EXPECT_EQ(At({300, 0}), nullptr);

    // An order of its own lifts a canvas over later siblings, which would otherwise lie above it.
    below.AddComponent<Canvas>(*Ui).SetOrder(5);
    EXPECT_EQ(At({0, 0}), &below);
    // An index past the last child puts the object at the end. With the order dropped, the place
    // among the siblings decides again.
    below.SetSiblingIndex(99);
    below.Get<Canvas>()->DropOrder();
    EXPECT_EQ(At({0, 0}), &below);   // the last sibling lies on top

    below.AddComponent<CanvasGroup>(*Ui).SetTakesPointer(false);
    EXPECT_EQ(At({0, 0}), &above);

    SceneObject& veil = PanelAt(Root(), {10, 10});
    veil.AddComponent<FitScreen>(*Ui);
    veil.Rect()->SetSize({10, 10});   // as its pool has put it back; nothing has been drawn since
    // The hit test has to fit the veil to the screen before it looks, or a square of 10 units
    // would be missed at x = 300.
    EXPECT_EQ(At({300, 0}), &veil);
}

TEST_F(UiTest, masks_cut_what_is_touched_too) {
    // The outer mask spans -100 to 100 and the inner one 0 to 200, so only 0 to 100 is left of the
    // panel, although it reaches from -200 to 400 itself.
    SceneObject& window = Rect(Root(), {200, 200});
    window.AddComponent<Mask>(*Ui);
    SceneObject& inner = Rect(window, {200, 200}, {100, 0});
    inner.AddComponent<Mask>(*Ui);
    SceneObject& wide = PanelAt(inner, {600, 600});
    EXPECT_EQ(At({50, 0}), &wide);
    EXPECT_EQ(At({-50, 0}), nullptr);   // outside the inner one
    EXPECT_EQ(At({150, 0}), nullptr);   // outside the outer one
}

TEST_F(UiTest, a_button_clicks_only_while_it_is_on) {
    SceneObject& object = PanelAt(Root(), {300, 100});
    auto& button = object.AddComponent<Button>(*Sounds);
    int clicks = 0;
    base::CancellationSource end;
    // The task has to be kept, since it is what reads the clicks. It is cancelled at the end of
    // the test because its callback refers to the local counter.
    const base::Task<> reader = base::ForEachChange(
        button.Clicks(), [&clicks](const PointerEvent&) { clicks++; }, end.Token());
    button.OnPointerClick({});
    button.SetInteractable(false);
    button.OnPointerClick({});
    EXPECT_EQ(clicks, 1);
    end.Cancel();
}

TEST_F(UiTest, a_finger_scrolls_a_list_or_clicks_what_lies_in_it) {
    PointerInput input(Frames);
    input.AddSurface(*Ui);
    SceneObject& window = PanelAt(Root(), {400, 300});
    SceneObject& content = Rect(window, {400, 1000});
    auto& view = window.AddComponent<ScrollView>(*Ui);
    view.SetContent(content);
    // At 0.5 the content is centred in the window, so the item covers the middle of the screen,
    // 150 units to each side and 50 up and down.
    view.SetValue(0.5f);
    SceneObject& item = PanelAt(content, {300, 100});
    int clicks = 0;
    item.AddComponent<Button>(*Sounds).Clicked.SubscribeForever([&] { clicks++; });

    // A few units between press and release are still a click, as no finger holds quite still.
    input.Down(1, Ui->ToPixel({0, 10}));
    input.Up(1, Ui->ToPixel({4, 12}));
    EXPECT_EQ(clicks, 1);
    input.Down(1, Ui->ToPixel({0, 10}));
    // The list scrolls only up and down, so 40 units sideways begin no drag, and the click
    // survives if the finger is back on the item when it lifts.
    input.Move(1, Ui->ToPixel({40, 12}));   // it slips aside, and back
    input.Up(1, Ui->ToPixel({2, 13}));
    EXPECT_EQ(clicks, 2);
    input.Down(1, Ui->ToPixel({0, 0}));
    input.Move(1, Ui->ToPixel({30, 5}));   // a thumb's way is an arc
    for (int i = 1; i <= 4; i++) input.Move(1, Ui->ToPixel({30, float(i) * 25}));
    input.Up(1, Ui->ToPixel({30, 100}));
    EXPECT_EQ(clicks, 2);
    // The finger rose by 100 units but the content by 75: the drag begins at the step to 25, and
    // that first stretch is not made up for. Of the 700 units that can scroll, 75 lower the value
    // from 0.5 to about 0.393.
    EXPECT_NEAR(view.Value(), 0.5f - 75 / 700.f, 0.001f);   // the content went up with the finger, and did not jump

    // Thrown, it is caught by the next finger, which clicks nothing.
    Frames.RunFrame(1);
    // Puts the list back in its middle, so that the throw has room to run and is not stopped by an
    // end.
    view.SetValue(0.5f);
    input.Down(1, Ui->ToPixel({0, 0}));
    for (int i = 1; i <= 4; i++) input.Move(1, Ui->ToPixel({0, float(i) * -10})), Frames.RunFrame(0.016f);
    input.Up(1, Ui->ToPixel({0, -40}));
    // Taken while the list is still running, so it is the item's place at this moment. If the
    // press did not stop the list, the frame after it would carry the item away from this pixel.
    const glm::vec2 place = Ui->ToPixel(item.Place().PointToWorld({0, 0, 0}));
    input.Down(1, place);
    Frames.RunFrame(0.016f);
    input.Up(1, place);
    EXPECT_EQ(Ui->ToPixel(item.Place().PointToWorld({0, 0, 0})), place);
    EXPECT_EQ(clicks, 2);
}

TEST_F(UiTest, a_field_ends_before_the_next_one_begins) {
    const auto focus = base::New<TextFocus>(*Ui);
    auto& first = PanelAt(Root(), {300, 100}, {0, 200}).AddComponent<TextField>(*Ui, *focus);
    auto& second = PanelAt(Root(), {300, 100}).AddComponent<TextField>(*Ui, *focus);
    // Both fields write into one string, so the test sees the order of the events across them and
    // not just that each one came.
    std::string story;
    first.Changed.SubscribeForever([&](const std::string& text) { story += "changed " + text + "; "; });
    first.Ended.SubscribeForever([&](const std::string& text) { story += "ended " + text + "; "; });
    second.Focused.SubscribeForever([&] { story += "next"; });

    first.Focus();
    first.Type("Жук");
    first.MoveCaret(-1);
    // With the caret between the last two letters this removes the middle one whole, though it is
    // two bytes long. Moving the caret tells nobody of a change.
    first.EraseBefore();
    second.Focus();
    EXPECT_EQ(story, "changed Жук; changed Жк; ended Жк; next");
}

TEST_F(UiTest, a_field_pastes_with_russian_keys_too) {
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);   // it has the clipboard
    const auto focus = base::New<TextFocus>(*Ui);
    auto& field = PanelAt(Root(), {300, 100}).AddComponent<TextField>(*Ui, *focus);
    field.Focus();
    SDL_SetClipboardText("Olga");
    // A text event carries no modifier keys of its own, so SDL's global state has to say that Ctrl
    // is down when the letter arrives.
    SDL_SetModState(KMOD_LCTRL);
    SDL_Event key{}, letter{};
    // The key is known by its place on the keyboard: with a Russian layout the key of V has
    // another symbol, and a test of the symbol alone would miss the paste.
    key.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = SDL_SCANCODE_V, .sym = U'м', .mod = KMOD_LCTRL}};
    letter.text = {.type = SDL_TEXTINPUT, .text = "м"};
    focus->Take(key);
    // The system may send the letter of the same key as well. With Ctrl held it must be dropped,
    // or it would stand after the pasted text.
    focus->Take(letter);
    SDL_SetModState(SDL_Keymod(KMOD_LCTRL | KMOD_RALT));   // AltGr on some systems
    letter.text = {.type = SDL_TEXTINPUT, .text = "ł"};
    focus->Take(letter);
    // The state is global and would outlast this test.
    SDL_SetModState(KMOD_NONE);
    EXPECT_EQ(field.GetText(), "Olgał");
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

/// On a dense screen the mouse counts several pixels as one.
TEST_F(UiTest, only_a_press_beside_a_field_ends_it) {
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 270, 585, SDL_WINDOW_HIDDEN);
    const auto focus = base::New<TextFocus>(*Ui);
    auto& field = PanelAt(Root(), {300, 100}, {300, -800}).AddComponent<TextField>(*Ui, *focus);
    const auto press = [&](glm::vec2 point) {
        // The window is 270 x 585 for the mouse and the screen 540 x 1170 pixels, so a place is
        // halved. The press at {300, -800} arrives as {210, 492}; read as pixels this would be
        // about {-120, 186} in units, far from the field, and would wrongly end it.
        const glm::ivec2 place = Ui->ToPixel(point) / 2.f;
        SDL_Event event{};
        event.button = {.type = SDL_MOUSEBUTTONDOWN, .windowID = SDL_GetWindowID(window), .x = place.x, .y = place.y};
        focus->Take(event);
    };
    field.Focus();
    press({300, -800});
    EXPECT_TRUE(field.HasFocus());
    press({300, 800});
    EXPECT_FALSE(field.HasFocus());
    SDL_DestroyWindow(window);
}

// ---- Pictures

int ColoursIn(const Bitmap& image) {
    std::set<std::uint32_t> colours;
    for (std::size_t i = 0; i < image.Pixels.size(); i += 4)
        colours.insert(image.Pixels[i] | std::uint32_t(image.Pixels[i + 1]) << 8 |
                       std::uint32_t(image.Pixels[i + 2]) << 16);
    return int(colours.size());
}

TEST_F(UiTest, behind_a_popup_the_page_stands_still) {
    const GraphicsDevice device(
        {.Size = {270, 585}, .Offscreen = true, .ShaderFolder = (Paths.Content / "shaders").string()});
    Atlas atlas(*Faces, Paths);
    Painter painter(device, atlas);
    // Draws a whole frame and returns the colour in the middle of it, as the distance between two
    // such colours tells whether the page behind has changed.
    const auto middle = [&] {
        device.Screen().Clear({0, 0, 0, 1});
        Ui->Draw(painter, device.Screen());
        const Bitmap picture = ReadPixels(device.Screen());
        const std::uint8_t* pixel = picture.At(135, 292);
        return glm::ivec3(pixel[0], pixel[1], pixel[2]);
    };
    SceneObject& page = PanelAt(Root(), {1080, 2340});
    page.Get<Panel>()->SetStyle("bar-mint");
    const glm::ivec3 open = middle();
    SceneObject& popup = Rect(Root(), {1080, 2340});
    popup.AddComponent<Backdrop>(*Ui);
    // The scene counts as hidden only once a frame with the backdrop has been drawn, since that
    // frame still needs the page to make its blurred picture from.
    EXPECT_FALSE(Ui->HidesScene());
    EXPECT_LT(glm::length(glm::vec3(middle() - open)), 12);   // blurred, it looks alike in its middle
    EXPECT_TRUE(Ui->HidesScene());
    page.Get<Panel>()->SetStyle("bar-coral");
    // The page is another colour by now, but the kept picture is shown in its place. Only when the
    // popup goes is the new colour seen.
    EXPECT_LT(glm::length(glm::vec3(middle() - open)), 12);
    popup.SetActive(false);
    EXPECT_GT(glm::length(glm::vec3(middle() - open)), 60);
}

TEST_F(UiTest, letters_that_make_the_atlas_grow_leave_those_before_them_as_they_are) {
    const GraphicsDevice device(
        {.Size = {600, 600}, .Offscreen = true, .ShaderFolder = (Paths.Content / "shaders").string()});
    Atlas atlas(*Faces, Paths);
    Painter painter(device, atlas);
    // Draws 36 different letters in a 6 x 6 grid within one Begin() and End(), so that the atlas
    // has to grow while earlier letters are still waiting to be drawn.
    const auto draw = [&] {
        device.Screen().Clear({0, 0, 0, 1});
        painter.Begin(device.Screen(), 1);
        for (int i = 0; i < 36; i++)
            painter.Letter({i % 6 * 100 - 300, i / 6 * 100 - 300}, 1, {FontFace::Title, unsigned(i) + 20, 120}, {});
        painter.End();
        return ReadPixels(device.Screen());
    };
    const glm::ivec2 small = atlas.Letters().Size();
    const Bitmap whileItGrows = draw();
    EXPECT_GT(atlas.Letters().Size().y, small.y);
    EXPECT_GT(ColoursIn(whileItGrows), 50);
    // The second time all letters are in the atlas and nothing grows, which makes it the measure
    // for the first: a letter whose place in the texture had gone wrong would differ.
    EXPECT_EQ(whileItGrows.Pixels, draw().Pixels);
}

/// Each takes longer than a frame has for pictures.
struct SlowPictures final : IPictureSource {
    // Gives plain opaque white at any size, so a bright pixel on the black screen means that the
    // picture is there, even if it is stretched from another size.
    Bitmap MakePicture(std::string_view, glm::ivec2 pixels) override {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return {pixels.x, pixels.y, std::vector<std::uint8_t>(std::size_t(pixels.x) * std::size_t(pixels.y) * 4, 255)};
    }
};

TEST_F(UiTest, pictures_that_grow_stay_in_sight_while_larger_ones_are_made) {
    const GraphicsDevice device(
        {.Size = {540, 1170}, .Offscreen = true, .ShaderFolder = (Paths.Content / "shaders").string()});
    Atlas atlas(*Faces, Paths);
    atlas.AddSource("slow", base::New<SlowPictures>());
    atlas.OpenInSteps();
    Painter painter(device, atlas);
    SceneObject &left = Rect(Root(), {200, 200}, {-250, 0}), &right = Rect(Root(), {200, 200}, {250, 0});
    left.AddComponent<Image>(*Ui).SetSprite("slow:a");
    right.AddComponent<Image>(*Ui).SetSprite("slow:b");
    // Draws a frame and counts how many of the two pictures show at their middles, which stay at
    // the pixels 145 and 395 when the rectangles grow.
    const auto seen = [&] {
        device.Screen().Clear({0, 0, 0, 1});
        Ui->Draw(painter, device.Screen());
        const Bitmap picture = ReadPixels(device.Screen());
        return (*picture.At(145, 585) > 200) + (*picture.At(395, 585) > 200);
    };
    EXPECT_TRUE(atlas.FindPicture(atlas.NumberOf("sword"), {88, 88}).Exists);   // icons never wait
    EXPECT_EQ(seen(), 0);                                                       // the frame in which they come in
    // One slow picture uses up a frame's time, so they come in one by one.
    EXPECT_EQ(seen(), 1);
    EXPECT_EQ(seen(), 2);
    left.Rect()->SetSize({300, 300});
    right.Rect()->SetSize({300, 300});
    Rect(Root(), {250, 250}, {0, 400}).AddComponent<Image>(*Ui).SetSprite("slow:b");
    // Neither larger picture can be ready in this frame. The smaller ones are stretched until
    // then, so nothing goes black.
    EXPECT_EQ(seen(), 2);
    EXPECT_GT(*ReadPixels(device.Screen()).At(270, 385), 200);   // one that comes in later takes what there is, too
}

/// No part of one looks like another.
struct Speckles final : IPictureSource {
    Bitmap MakePicture(std::string_view, glm::ivec2 pixels) override {
        Bitmap picture{pixels.x, pixels.y,
                       std::vector<std::uint8_t>(std::size_t(pixels.x) * std::size_t(pixels.y) * 4)};
        // Starts from the same seed at each call, so a size always gives the same picture,
        // whatever its name, and frames can be compared byte by byte.
        std::minstd_rand random;
        for (std::size_t i = 0; i < picture.Pixels.size(); i++)
            picture.Pixels[i] = i % 4 == 3 ? 255 : std::uint8_t(random() % 256);
        return picture;
    }
};

TEST_F(UiTest, a_picture_stays_as_it_is_when_their_common_texture_was_full) {
    const GraphicsDevice device(
        {.Size = {540, 1170}, .Offscreen = true, .ShaderFolder = (Paths.Content / "shaders").string()});
    Atlas atlas(*Faces, Paths);
    atlas.AddSource("speckles", base::New<Speckles>());
    atlas.OpenInSteps();
    Painter painter(device, atlas);
    // The later sibling is drawn over the earlier one, so the changing picture never covers the
    // staying one however large it gets.
    SceneObject &changing = Rect(Root(), {}), &staying = Rect(Root(), {200, 200});
    changing.AddComponent<Image>(*Ui).SetSprite("speckles:a");
    staying.AddComponent<Image>(*Ui).SetSprite("speckles:b");
    const auto seen = [&] {
        Ui->Draw(painter, device.Screen());
        const Bitmap screen = ReadPixels(device.Screen());
        std::vector<std::uint8_t> rows;
        // Reads the 100 x 100 pixels that the staying picture covers. The pointer at column 320 is
        // the end of the row and is not read itself.
        for (int y = 535; y < 635; y++) rows.insert(rows.end(), screen.At(220, y), screen.At(320, y));
        return rows;
    };
    // The first frame only brings the picture in; the second one is kept as the measure.
    seen();
    const auto before = seen();
    int wasFull = 0;
    for (int size = 1200; size < 1260; size += 2) {   // a tenth of the texture each
        changing.Rect()->SetSize({size, size});
        const std::uint32_t texture = atlas.Pictures().Name();
        const int height = atlas.Pictures().Size().y;
        ASSERT_EQ(seen(), before) << size;
        // Another texture of the same height means that the full one was replaced and not made
        // taller. Name and height are therefore read before the frame is drawn.
        wasFull += atlas.Pictures().Name() != texture && atlas.Pictures().Size().y == height;
    }
    // Without this the test could pass without ever having met the case it is for.
    EXPECT_GT(wasFull, 0);
}

TEST_F(UiTest, a_button_looks_different_in_each_state) {
    const GraphicsDevice device(
        {.Size = {540, 960}, .Offscreen = true, .ShaderFolder = (Paths.Content / "shaders").string()});
    Atlas atlas(*Faces, Paths);
    Painter painter(device, atlas);
    SceneObject& object = PanelAt(Root(), {624, 132});
    object.Get<Panel>()->SetStyle("main");
    auto& button = object.AddComponent<Button>(*Sounds);
    Rect(object, {500, 100}).AddComponent<Text>(*Ui).SetText("Играть");

    const auto draw = [&] {
        device.Screen().Clear({0, 0, 0, 1});
        Ui->Draw(painter, device.Screen());
        // The button's shapes go out together and so do its letters; a third call would mean that
        // the batching has been broken.
        EXPECT_LE(painter.DrawCalls(), 2);   // shapes and letters
        return ReadPixels(device.Screen());
    };
    const Bitmap up = draw();
    button.OnPointerDown({});
    // About an eighth of a second, which gives the press time to show.
    for (int i = 0; i < 8; i++) Frames.RunFrame(0.016f);
    const Bitmap down = draw();
    // Switched off while it is still pressed, and drawn without another frame: the look of a
    // disabled button has to win at once.
    button.SetInteractable(false);
    const Bitmap off = draw();
    for (const Bitmap* picture : {&up, &down, &off}) EXPECT_GT(ColoursIn(*picture), 50);
    EXPECT_NE(up.Pixels, down.Pixels);
    EXPECT_NE(up.Pixels, off.Pixels);
    EXPECT_NE(down.Pixels, off.Pixels);
}

}   // namespace
