/*
 * Draws coloured strips through cameras registered under different orders and reads back which
 * colour ends on top. The strips all begin at the left edge and differ in width, so one pixel from
 * each third of the 30 pixel picture tells the stacking. The drawing callbacks use the fixture's
 * canvas, and the controller decides whether and in which order they run.
 */
#include <gtest/gtest.h>

#include "platform/render/Canvas2D.h"
#include "platform/render/PipelineCameraController.h"
#include "platform/window/GraphicsDevice.h"

namespace {
using namespace platform;

class PipelineCameras : public testing::Test {
protected:
    /// Fills the left part of the picture with its colour.
    PipelineCamera Painting(std::string name, float width, glm::vec3 colour, bool covers = false) {
        // Centre and half extents describe a strip from 0 to width over the full height of 10. A
        // width of 20 therefore colours the columns at 5 and 15 but not the one at 25.
        const CanvasQuad quad{.Centre = {width / 2, 5},
                              .Right = {width / 2, 0},
                              .Down = {0, 5},
                              .Half = {width / 2, 5},
                              .Top = glm::vec4(colour, 1),
                              .Bottom = glm::vec4(colour, 1)};
        // The callback keeps a pointer to the fixture for its canvas, so the camera must not be
        // drawn after the fixture is gone.
        return {std::move(name),
                [this, quad](const RenderTarget& to) {
                    Canvas.Begin(to);
                    Canvas.Draw(quad);
                    Canvas.End();
                },
                [covers] { return covers; }};
    }
    /// The colours of the three columns of the picture: r, g, b or . for black.
    std::string Seen() {
        // Draws anew on each call, so a test sees the effect of its last registration.
        Cameras.Draw(Device.Screen());
        const Bitmap picture = ReadPixels(Device.Screen());
        std::string seen;
        for (const int x : {5, 15, 25}) {
            const std::uint8_t* pixel = picture.At(x, 5);
            seen += pixel[0] ? 'r' : pixel[1] ? 'g' : pixel[2] ? 'b' : '.';
        }
        return seen;
    }

    // The canvas is built on the device, so the device has to be declared first.
    GraphicsDevice Device{{.Size = {30, 10}, .Offscreen = true}};
    Canvas2D Canvas{Device};
    PipelineCameraController Cameras;
};

TEST_F(PipelineCameras, the_lowest_begins_the_picture_and_the_others_lie_over_it_in_their_order) {
    const PipelineCamera scene = Painting("Scene", 30, {1, 0, 0}), page = Painting("Page", 20, {0, 1, 0}),
                         popup = Painting("Popup", 10, {0, 0, 1});
    // They are registered out of order on purpose: the number decides, not the time of
    // registration.
    Cameras.RegisterCamera(popup, 5);
    Cameras.RegisterCamera(scene, 1);
    Cameras.RegisterCamera(page, 3);
    EXPECT_EQ(Seen(), "bgr");
    EXPECT_EQ(Cameras.Cameras().front().ToString(), "Camera: Scene, Order: 1");

    Cameras.UnregisterCamera(scene);   // nothing of the last picture is left
    // The page is now the lowest and reaches only to 20, so the third column must be cleared to
    // black.
    EXPECT_EQ(Seen(), "bg.");
    // Order 4 lies between the page at 3 and the popup at 5, so red hides the green but not the
    // blue.
    Cameras.RegisterCamera(scene, 4);
    EXPECT_EQ(Seen(), "brr");
}

TEST_F(PipelineCameras, what_is_covered_costs_nothing) {
    int drawn = 0;
    // The scene says that it covers, too, which must hide neither itself nor the popup above it.
    const PipelineCamera scene{"Scene", [&](const RenderTarget&) { drawn++; }, [] { return true; }},
        page = Painting("Page", 30, {0, 1, 0}, true), popup = Painting("Popup", 10, {0, 0, 1});
    Cameras.RegisterCamera(scene, 0);
    Cameras.RegisterCamera(popup, 2);
    Seen();
    EXPECT_EQ(drawn, 1);
    // The page comes between the two and covers, so the scene beneath is skipped while the popup
    // is still drawn.
    Cameras.RegisterCamera(page, 1);
    EXPECT_EQ(Seen(), "bgg");
    EXPECT_EQ(drawn, 1);
}

}   // namespace
