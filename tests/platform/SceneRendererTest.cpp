/*
 * Renders a small floor with a post on it offscreen and compares colours at chosen places of the
 * picture. The fixture's frame holds pointers to its meshes and light, and tests move the post,
 * mark tiles or change the quality before they draw again. Places are given in the scene and
 * turned into pixels by the same camera that draws. LastWork tells whether the resting part was
 * drawn again or taken from what the renderer keeps.
 */
#include "platform/render/SceneRenderer.h"

#include <gtest/gtest.h>

#include "platform/Allocations.h"
#include "platform/figures/Turns.h"
#include "platform/render/FigureMesh.h"
#include "platform/render/SceneLight.h"
#include "platform/window/GraphicsDevice.h"

namespace {
using namespace platform;

constexpr glm::ivec2 kSize{180, 390};

/// A box that stands on the floor.
std::vector<FigureVertex> Box(glm::vec3 size, glm::u8vec3 colour) {
    // Six sides of two triangles each give 36 corners, none of them shared, so that each side has
    // its own flat normal.
    std::vector<FigureVertex> corners;
    for (int axis = 0; axis < 3; axis++)
        for (const int side : {-1, 1}) {
            // The two other axes in cyclic order: for axis 1 they are 2 and 0.
            const int right = (axis + 1) % 3, up = (axis + 2) % 3;
            const auto add = [&](float x, float y) {
                glm::vec3 place(0), normal(0);
                place[axis] = normal[axis] = float(side);
                // Mirrored on the negative side, so the triangles face outwards on both sides.
                place[right] = x * float(side);
                place[up] = y;
                // Halves the range of -1 to 1 and lifts it, so the height runs from 0 to size.y:
                // for 1.2, the bottom gives (-.5 + .5) * 1.2 = 0 and the top 1.2.
                place = (place * .5f + glm::vec3(0, .5f, 0)) * size;
                // Normals are stored as signed bytes, where 127 means a length of one.
                normal *= 127;
                corners.push_back({{place.x, place.y, place.z},
                                   {std::int8_t(normal.x), std::int8_t(normal.y), std::int8_t(normal.z)},
                                   0,
                                   {colour.r, colour.g, colour.b},
                                   0,
                                   0,
                                   0,
                                   255});
            };
            for (const auto& [x, y] :
                 {std::pair{-1.f, -1.f}, {1.f, -1.f}, {1.f, 1.f}, {-1.f, -1.f}, {1.f, 1.f}, {-1.f, 1.f}})
                add(x, y);
        }
    return corners;
}

/// A stone floor of 7 by 9 tiles with a red post on it that can move.
class RenderedScene : public testing::Test {
protected:
    // The renderer is built on the device, so this order matters.
    GraphicsDevice _device{{.Size = kSize, .Offscreen = true}};
    SceneRenderer _renderer{_device};
    FigureMesh _floor{Box({7, .2f, 9}, {140, 135, 135})}, _post{Box({.4f, 1.2f, .4f}, {230, 40, 40})};
    SceneLight _light;
    SceneFrame _frame;
    Camera _camera = BattleCamera(kSize);

    RenderedScene() {
        _renderer.UseQuality(kPlainQuality);
        _frame.Light = &_light;
        // The floor is .2 thick, so lowering it by .2 puts its upper side at height 0, where the
        // post stands.
        _frame.Still.push_back({.Mesh = &_floor, .Place = Moved({0, -.2f, 0})});
        // StandAt relies on the post being the first figure.
        _frame.Figures.push_back({.Mesh = &_post});
    }
    void StandAt(float x, float z) { _frame.Figures[0].Place = Moved({x, 0, z}); }
    Bitmap Draw() {
        _renderer.Draw(_frame, _camera, _device.Screen());
        return ReadPixels(_device.Screen());
    }
    glm::ivec3 ColourOn(const Bitmap& picture, glm::vec3 place) const {
        const glm::ivec2 pixel = _camera.ToPixel(place);
        const std::uint8_t* p = picture.At(pixel.x, pixel.y);
        return {p[0], p[1], p[2]};
    }
    static int Brightness(glm::ivec3 colour) { return colour.r + colour.g + colour.b; }
};

TEST_F(RenderedScene, the_floor_is_lit_and_the_surroundings_are_dark_blue) {
    StandAt(0, 2);
    const Bitmap picture = Draw();
    const glm::ivec3 floor = ColourOn(picture, {0, 0, 0}),
                     outside = {picture.At(4, 4)[0], picture.At(4, 4)[1], picture.At(4, 4)[2]};
    // The brightness is the sum of three channels and can reach 765.
    EXPECT_GT(Brightness(floor), 330);
    EXPECT_GT(floor.r, floor.b);   // honey light
    EXPECT_LT(Brightness(outside), 110);
    EXPECT_GT(outside.b, outside.r);
    // The middle of the post's front: it stands at z = 2 and is .4 deep, so the front lies at 2.2.
    const glm::ivec3 post = ColourOn(picture, {0, .6f, 2.2f});
    EXPECT_GT(post.r, 2 * post.g);
}

TEST_F(RenderedScene, a_shadow_follows_its_figure_over_what_is_kept) {
    StandAt(0, 2);
    // Both points have the same offset from the post, .5 to the side and .25 back, once for its
    // place at z = 2 and once at z = 0.
    const glm::vec3 beside(.5f, 0, 1.75f), besideLater(.5f, 0, -.25f);   // away from the light
    const Bitmap before = Draw();
    EXPECT_TRUE(_renderer.LastWork().StillDrawn);
    StandAt(0, 0);
    const Bitmap after = Draw();
    EXPECT_FALSE(_renderer.LastWork().StillDrawn);
    // The shadow must take at least a quarter of the light. The first point lies in it only before
    // the move, the second only after.
    EXPECT_LT(Brightness(ColourOn(before, beside)), Brightness(ColourOn(after, beside)) * 3 / 4);
    EXPECT_LT(Brightness(ColourOn(after, besideLater)), Brightness(ColourOn(before, besideLater)) * 3 / 4);
}

TEST_F(RenderedScene, a_nudge_moves_everything_by_whole_pixels) {
    StandAt(0, 0);
    const Bitmap still = Draw();
    _camera.Nudge = {3, -2};
    const Bitmap nudged = Draw();
    // The kept picture is shifted, not drawn anew.
    EXPECT_FALSE(_renderer.LastWork().StillDrawn);
    for (const glm::ivec2 at : {glm::ivec2(60, 150), {90, 160}, {91, 185}, {120, 240}})
        for (int channel = 0; channel < 3; channel++)
            EXPECT_NEAR(still.At(at.x, at.y)[channel], nudged.At(at.x + 3, at.y - 2)[channel], 6)
                << at.x << " " << at.y;
}

TEST_F(RenderedScene, a_marked_tile_changes_colour_but_not_the_figure_on_it) {
    StandAt(0, 0);
    const Bitmap plain = Draw();
    constexpr glm::ivec2 kTiles[] = {{0, 0}, {0, 1}};
    MarkTiles(_frame.Marks, MarkKind::Struck, kTiles);
    const Bitmap marked = Draw();
    // The first point is on the marked tile but outside the post, which reaches only .2 from its
    // middle. The second is on the post's front.
    const glm::vec3 onFloor(-.35f, 0, .3f), onPost(0, .9f, .2f);
    // Compares red minus green, so a tile that merely got brighter would not pass.
    EXPECT_GT(ColourOn(marked, onFloor).r - ColourOn(marked, onFloor).g,
              ColourOn(plain, onFloor).r - ColourOn(plain, onFloor).g + 40);
    EXPECT_NEAR(Brightness(ColourOn(marked, onPost)), Brightness(ColourOn(plain, onPost)), 12);
}

TEST_F(RenderedScene, a_touched_figure_has_a_line_around_it_and_keeps_its_own_look) {
    StandAt(0, 0);
    _frame.Figures.push_back(_frame.Figures[0]);   // the two lines do not get into each other's way
    _frame.Figures[1].Place = Moved({1.2f, 0, 0});
    const Bitmap plain = Draw();
    for (DrawnFigure& figure : _frame.Figures) figure.Outlined = true;
    const Bitmap touched = Draw();
    for (const float x : {0.f, 1.2f}) {
        // The post's edge is .2 from its middle, so .24 lies just outside, where the line should
        // be.
        const glm::vec3 beside(x - .24f, .6f, .2f), onPost(x, .6f, .2f);
        EXPECT_GT(Brightness(ColourOn(touched, beside)), Brightness(ColourOn(plain, beside)) + 120);
        // Exactly equal: the line may not tint the figure itself.
        EXPECT_EQ(ColourOn(touched, onPost), ColourOn(plain, onPost));
    }
    // Halfway between the posts, where neither line may reach.
    const glm::vec3 between(.6f, .6f, 0);
    EXPECT_EQ(ColourOn(touched, between), ColourOn(plain, between));
}

TEST_F(RenderedScene, both_qualities_show_the_same_scene) {
    StandAt(1, 1);
    const Bitmap plain = Draw();
    _renderer.UseQuality(kFineQuality);
    const Bitmap fine = Draw();
    // Open floor, the post's front, its shadow at the known offset, and floor again far from it.
    for (const glm::vec3 place : {glm::vec3(0, 0, 0), {1, 1, 1.2f}, {1.5f, 0, .75f}, {-2, 0, 3}})
        EXPECT_NEAR(Brightness(ColourOn(plain, place)), Brightness(ColourOn(fine, place)), 20);
}

TEST_F(RenderedScene, goes_on_when_the_fine_quality_was_too_slow) {
    StandAt(0, 2);
    // The second pass goes back from fine to plain, and the first picture after each switch must
    // already be complete.
    for (const RenderQuality& quality : {kFineQuality, kPlainQuality}) {
        _renderer.UseQuality(quality);
        EXPECT_GT(Brightness(ColourOn(Draw(), {0, 0, 0})), 330);
    }
}

TEST_F(RenderedScene, scenes_that_open_in_steps_at_once_all_end_as_they_would_in_one) {
    StandAt(0, 2);
    // Drawn by the fixture's renderer in one go, as the measure for the others.
    const Bitmap whole = Draw();
    SceneRenderer renderer(_device);
    renderer.UseQuality(kFineQuality);
    renderer.OpenInSteps();
    SceneRenderer::Memory memories[2];
    const auto prepareBoth = [&] {
        // The first answer is stored and the second call comes first in the condition below, so
        // both scenes advance in each round even while one is unfinished.
        const bool isReady = renderer.Prepare(_frame, _camera, &memories[0]);
        return renderer.Prepare(_frame, _camera, &memories[1]) && isReady;
    };
    prepareBoth();
    // Changes the quality after one step, so the work begun for the fine one must not end up in
    // the result.
    renderer.UseQuality(kPlainQuality);
    // The bound keeps the test from hanging if a scene never gets ready.
    int frames = 0;
    while (!prepareBoth() && frames < 200) frames++;
    EXPECT_LT(frames, 200);
    for (auto& memory : memories) {
        renderer.Draw(_frame, _camera, _device.Screen(), &memory);
        // Preparation has already done the resting part for this memory, so even the first picture
        // only uses it.
        EXPECT_FALSE(renderer.LastWork().StillDrawn);
        const Bitmap steps = ReadPixels(_device.Screen());
        int most = 0;
        for (std::size_t i = 0; i < whole.Pixels.size(); i++)
            most = std::max(most, std::abs(steps.Pixels[i] - whole.Pixels[i]));
        // Compares whole pictures, alpha included, and allows 3 of 255 levels.
        EXPECT_LE(most, 3);
    }
}

TEST_F(RenderedScene, a_running_scene_allocates_nothing) {
    _frame.Figures[0].Outlined = true;
    // Changes what a running game changes in each frame: time, a figure's place and the marked
    // tiles. The frame is reused, not built anew.
    const auto fill = [&](float time) {
        _frame.Time = time;
        StandAt(time, 1);
        _frame.Marks.clear();
        constexpr glm::ivec2 kTiles[] = {{0, 0}, {0, 1}, {1, 1}};
        MarkTiles(_frame.Marks, MarkKind::Reachable, kTiles);
        _renderer.Draw(_frame, _camera, _device.Screen());
    };
    // The first frames may allocate while buffers grow to their size. Counting starts only after
    // them.
    for (int i = 0; i < 4; i++) fill(float(i) * .1f);
    const std::size_t before = AllocationCount();
    fill(.15f);
    EXPECT_EQ(AllocationCount() - before, 0u);
}

TEST(Camera, a_pixel_finds_the_tile_it_shows) {
    for (const glm::ivec2 size : {glm::ivec2(540, 1170), {1080, 1920}, {1600, 900}}) {
        const Camera camera = BattleCamera(size);
        for (const glm::vec3 tile : {glm::vec3(-3, 0, -4), {0, 0, 0}, {3, 0, 4}}) {
            const glm::vec2 pixel = camera.ToPixel(tile);
            EXPECT_GT(pixel.x, 0);
            EXPECT_LT(pixel.x, size.x);
            const auto [eye, direction] = camera.Through(pixel);
            // Follows the ray down to the floor at height 0: with an eye at height 10 and a
            // direction falling by .5, that is 20 steps along it.
            EXPECT_LT(glm::distance(eye - direction * eye.y / direction.y, tile), .01f);
        }
        // The board keeps to a column of 9:16 in the middle of wide screens.
        const float width = camera.ToPixel({3.5f, 0, 4}).x - camera.ToPixel({-3.5f, 0, 4}).x;
        // The floor is 7 wide, so 3.5 to each side, measured at the row z = 4. For 1600 by 900 the
        // limit is 900 * 9 / 16 = 506 pixels, for 540 by 1170 it is the full width of 540.
        EXPECT_LT(width, std::min(float(size.x), float(size.y) * 9 / 16));
    }
}

}   // namespace
