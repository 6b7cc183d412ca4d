/*
 * Draws a few rectangles without a visible window, reads the pixels back and checks single ones by
 * their colour. The points are chosen on either side of an edge, so that a picture that is upside
 * down, clipped wrongly or drawn in the wrong order shows at once. The tests of the device check
 * resizing and the text of a shader's error.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "ErrorOf.h"
#include "platform/render/Canvas2D.h"
#include "platform/window/GraphicsDevice.h"

namespace {
using namespace platform;

GraphicsDevice::Options Offscreen(glm::ivec2 size) { return {.Size = size, .Offscreen = true}; }

// Widened to whole numbers, so that a pixel can be compared with a vector and a failure prints
// numbers instead of characters.
glm::ivec4 ColourAt(const Bitmap& image, int x, int y) {
    const std::uint8_t* p = image.At(x, y);
    return {p[0], p[1], p[2], p[3]};
}

TEST(Canvas, draws_in_order_inside_its_clip_and_upright) {
    GraphicsDevice device(Offscreen({60, 40}));
    const std::uint8_t twoRows[] = {255, 0, 0, 255, 0, 0, 255, 255};   // red above blue
    const Texture picture({1, 2}, TextureFormat::Rgba, twoRows);
    Canvas2D canvas(device);
    device.Screen().Clear({0, 0, 0, 1});

    canvas.Begin(device.Screen());
    // Green over the whole screen: centre 30, 20 with half sizes 30 and 20. It is what has to
    // remain wherever the clip keeps the next rectangle out.
    canvas.Draw({.Centre = {30, 20},
                 .Right = {30, 0},
                 .Down = {0, 20},
                 .Half = {30, 20},
                 .Top = {0, 1, 0, 1},
                 .Bottom = {0, 1, 0, 1}});
    canvas.Use(picture, {});
    canvas.Clip({10, 0, 60, 40});
    // Reaches from x 0 to 40, but the clip begins at 10, so x 5 stays green. Red fills the rows
    // down to 20 and blue those below, hence the checks at 5 and 35.
    canvas.Draw({.Centre = {20, 20}, .Right = {20, 0}, .Down = {0, 20}, .Half = {20, 20}, .Shape = {4, 0, 0, 0}});
    canvas.End();

    const Bitmap image = ReadPixels(device.Screen());
    EXPECT_EQ(ColourAt(image, 5, 5), glm::ivec4(0, 255, 0, 255));    // clipped: what lay below
    EXPECT_EQ(ColourAt(image, 20, 5), glm::ivec4(255, 0, 0, 255));   // the upper row stands above
    EXPECT_EQ(ColourAt(image, 20, 35), glm::ivec4(0, 0, 255, 255));
    // One call before the change of picture and clip, and one after it.
    EXPECT_EQ(canvas.DrawCalls(), 2);
}

TEST(Canvas, a_target_drawn_as_a_picture_stands_upright) {
    GraphicsDevice device(Offscreen({20, 20}));
    Canvas2D canvas(device);
    const RenderTarget page({20, 20}, TextureFormat::Rgba);
    page.Clear({0, 0, 0, 1});
    canvas.Begin(page);
    canvas.Draw({.Centre = {10, 5}, .Right = {10, 0}, .Down = {0, 5}, .Half = {10, 5}});   // white upper half
    canvas.End();
    canvas.Begin(device.Screen());
    canvas.Use(page.Picture(), {});
    canvas.Draw({.Centre = {10, 10},
                 .Right = {10, 0},
                 .Down = {0, 10},
                 .Half = {10, 10},
                 .Shape = {4, 0, 0, 0},
                 .Part = RenderTarget::kWhole});
    canvas.End();
    const Bitmap image = ReadPixels(device.Screen());
    EXPECT_EQ(ColourAt(image, 10, 3), glm::ivec4(255));
    EXPECT_EQ(ColourAt(image, 10, 16), glm::ivec4(0, 0, 0, 255));
}

TEST(GraphicsDevice, a_resize_changes_what_is_drawn_on) {
    GraphicsDevice device(Offscreen({30, 20}));
    device.Resize({50, 70});
    device.Screen().Clear({1, 1, 1, 1});
    const Bitmap image = ReadPixels(device.Screen());
    EXPECT_EQ(image.Width, 50);
    // The farthest corner of the new size, well outside the old 30 by 20, so it can only be white
    // if the surface really has grown.
    EXPECT_EQ(ColourAt(image, 49, 69), glm::ivec4(255));
}

TEST(GraphicsDevice, a_shader_error_names_file_and_line) {
    const auto folder = std::filesystem::temp_directory_path() / "shader-test";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "good.vert") << "void main() { gl_Position = vec4(0.0); }\n";
    std::ofstream(folder / "common.glsl") << "float Half(float x) { return x * 0.5; }\n";
    // The mistake stands in the third line, after an include that brings in a line of its own. The
    // error must still count the lines of bad.frag, not those of the joined text.
    std::ofstream(folder / "bad.frag")
        << "#include \"common.glsl\"\nout vec4 o;\nvoid main() { o = vec4(Half(nothing)); }\n";
    auto options = Offscreen({8, 8});
    options.ShaderFolder = folder.string();
    GraphicsDevice device(options);
    const std::string error = ErrorOf([&] { device.LoadProgram("good", "bad"); });
    EXPECT_THAT(error, testing::HasSubstr("bad.frag:3"));
    EXPECT_THAT(error, testing::HasSubstr("nothing"));
}

}   // namespace
