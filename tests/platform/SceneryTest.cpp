/*
 * Checks that the scenes behind the pages have their named points where the interface needs them,
 * that heroes fit into them, and that a resting scene needs no further work. Show lays a page
 * under the root of the interface and gives it a Scenery, which PointOf then asks for places in
 * the page's coordinates. The placing tests draw nothing. DrawnScenery adds an offscreen device
 * and a painter, and each of its Draw calls runs a frame before it paints.
 */
#include "platform/ui/Scenery.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "platform/Allocations.h"
#include "platform/figures/FigureBuilder.h"
#include "platform/ui/Painter.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"
#include "platform/window/GraphicsDevice.h"

namespace {
using namespace platform;

class SceneryTest : public testing::Test {
protected:
    /// Behind the whole screen, and taller than it by `more` units.
    Scenery& Show(const std::string& scene, float more = 0) {
        SceneObject& page = World->CreateRectangle("Page", &Ui->Root());
        // A negative `more` makes the page lower than the screen.
        page.Rect()->SetSize(Ui->Root().Rect()->Size() + glm::vec2(0, more));
        auto& scenery = page.AddComponent<Scenery>(*Ui, Paths, Frames);
        scenery.SetScene(scene);
        return scenery;
    }

    // The order matters: fonts and styles are made from the paths, and the interface from the
    // world, the fonts and the styles.
    const ContentPaths Paths = ContentPaths::Find();
    base::FrameLoop Frames;
    base::Ref<Scene> World = base::New<Scene>(Frames);
    base::Ref<Fonts> Faces = base::New<Fonts>(Paths);
    base::Ref<StyleSheet> Styles = base::New<StyleSheet>(Paths);
    base::Ref<UserInterface> Ui = base::New<UserInterface>(*World, *Faces, *Styles);
};

TEST_F(SceneryTest, all_dungeons_of_a_map_lie_between_the_bars_on_every_screen) {
    constexpr float kPlate = 120, kStats = 168, kTabs = 188;   // half a plate's width; what the bars cover
    for (const glm::ivec2 screen : {glm::ivec2(1080, 1920), {1080, 2340}, {1080, 2640}, {1536, 2048}}) {
        Ui->SetScreen(screen);
        // The root's middle is zero, so its edges lie at plus and minus half its size.
        const glm::vec2 half = Ui->Root().Rect()->Size() * .5f;
        for (const int world : {1, 2, 3}) {
            const Scenery& map = Show(fmt::format("World{}/1", world));
            // The first map has four dungeons and the others five. Point names count worlds from
            // zero: the scene "World1/1" holds "Dungeon0.1" to "Dungeon0.4".
            for (int dungeon = 1; dungeon <= (world == 1 ? 4 : 5); dungeon++) {
                const glm::vec2 at = map.PointOf(fmt::format("Dungeon{}.{}", world - 1, dungeon), {0, -.06f, 1.05f});
                const std::string where = fmt::format("{} x {}: {}.{}", screen.x, screen.y, world - 1, dungeon);
                // The middle of a plate must stay within 540 - 120 = 420 units of the centre line,
                // so that the whole plate fits into a width of 1080.
                EXPECT_LT(std::abs(at.x), 540 - kPlate) << where;
                EXPECT_LT(at.y, half.y - kStats) << where;
                EXPECT_GT(at.y, -half.y + kTabs) << where;
            }
            // Each map goes before the next is shown, so the pages do not pile up under the root.
            map.Owner().Destroy();
        }
    }
}

TEST_F(SceneryTest, the_floors_of_a_run_begin_at_the_foot_however_tall_its_map_is) {
    for (const float more : {-900.f, 0.f, 700.f}) {
        Ui->SetScreen({1080, 2340});
        const Scenery& wall = Show("Runs/Wall", more);
        // The foot is the page's lower edge and not the screen's, so it moves with `more` while
        // the distances above it must not.
        const float foot = wall.Owner().Rect()->Area().Min.y;
        const float first = wall.PointOf("Floor0").y, second = wall.PointOf("Floor1").y;
        EXPECT_NEAR(first - foot, 200, 20) << more;
        EXPECT_NEAR(second - first, 309, 4) << more;
        // Six steps of 309 make 1854. The tolerance of 20 is tighter than six single ones of 4, so
        // small errors may not add up.
        EXPECT_NEAR(wall.PointOf("Floor6").y - first, 6 * 309, 20) << more;
    }
}

TEST_F(SceneryTest, every_hero_can_stand_wherever_a_scene_wants_one) {
    std::vector<Figure> heroes;
    for (const char* name : {"Knight", "Knight bear", "Knight lamp", "Angel", "Angel moth", "Angel brass", "Mage",
                             "Mage stars", "Mage flask"}) {
        FigureReader reader(Paths);
        heroes.push_back(BuildFigure(reader, reader.Read(name), false));
    }
    int places = 0;
    for (const char* file : {"Pages", "World1", "World2", "World3"})
        for (const ScenePicture& picture : ReadScenes(Paths, file))
            for (const ScenePicture::Actor& actor : picture.Actors) {
                if (actor.Role != "hero") continue;
                places++;
                // The clips themselves are thrown away; what counts is that they can be made for
                // each pairing of hero and place.
                for (const Figure& hero : heroes)
                    EXPECT_NO_THROW(ClipsOf(Paths, hero, actor, picture.Seconds)) << picture.Name << " " << hero.Name;
            }
    // Without this count the test would pass even if no scene had an actor with the role "hero".
    EXPECT_GT(places, 3);
}

class DrawnScenery : public SceneryTest {
protected:
    // Runs after the members below are made, so the device's size is known and the interface is
    // laid out for exactly its pixels.
    DrawnScenery() {
        Renderer.UseQuality(kPlainQuality);
        Ui->SetScreen(Device.Size());
    }
    void Draw() {
        Frames.RunFrame(1 / 60.f);
        Ui->Draw(Brush, Device.Screen());
    }
    // Adds red, green and blue, so the result lies between 0 and 765. The whole screen is read
    // back on each call, and p points into that local bitmap.
    int BrightnessAt(glm::vec2 world) const {
        const glm::ivec2 pixel = Ui->ToPixel(world);
        const Bitmap picture = ReadPixels(Device.Screen());
        const std::uint8_t* p = picture.At(pixel.x, pixel.y);
        return p[0] + p[1] + p[2];
    }

    // Each member is built from earlier ones and is destroyed before them; the painter goes first
    // and the device last.
    GraphicsDevice Device{{.Size = {180, 390}, .Offscreen = true}};
    SceneRenderer Renderer{Device};
    Atlas Pictures{*Faces, Paths};
    Painter Brush{Device, Pictures, &Renderer};
};

TEST_F(DrawnScenery, a_scene_costs_nothing_at_rest_and_gives_all_back) {
    // A first page is shown and removed before the names are counted; otherwise things made once
    // and kept would look like a leak.
    SceneObject& first = Show("Pages/Resurrection").Owner();
    Draw();   // makes what the painter keeps for ever
    first.Destroy();
    Draw();
    const GlNameCounts before = GlNamesAlive();
    Scenery& page = Show("Pages/Resurrection");
    // A new page covers nothing until it has been drawn.
    EXPECT_FALSE(page.CoversScreen());
    Draw();
    EXPECT_TRUE(page.CoversScreen());
    EXPECT_GT(BrightnessAt({0, 400}), 300);   // the flame's light
    // One second of frames lets the scene settle. The second after it must not allocate even once.
    for (int i = 0; i < 60; i++) Draw();
    const std::size_t taken = AllocationCount();
    for (int i = 0; i < 60; i++) Draw();
    EXPECT_EQ(AllocationCount(), taken);
    EXPECT_FALSE(Renderer.LastWork().StillDrawn);

    page.Owner().Destroy();
    // The names are compared after one more frame, just as the first count was taken.
    Draw();
    EXPECT_EQ(GlNamesAlive(), before);
}

TEST_F(DrawnScenery, a_map_scrolls_under_its_places_without_being_drawn_anew) {
    Scenery& map = Show("World1/4", 900);
    Draw();
    // Worked out anew on each call, so it follows the map when that is scrolled.
    const auto yard = [&] { return map.Owner().Place().PointToWorld({map.PointOf("Dungeon0.1", {0, 0, .6f}), 0}); };
    const glm::vec3 first = yard();
    const int bright = BrightnessAt(first);
    // Written straight into the field, so Changed has to follow before the next frame.
    map.Owner().Rect()->AnchoredPosition.y = 360;
    map.Owner().Rect()->Changed();
    Draw();
    EXPECT_FALSE(Renderer.LastWork().StillDrawn);
    EXPECT_NEAR(yard().y, first.y + 360, 1);
    // The brightness must have moved along with the place, while the old spot must now look
    // different; the second check fails if the picture stood still.
    EXPECT_NEAR(BrightnessAt(yard()), bright, 60);
    EXPECT_GT(std::abs(BrightnessAt(first) - bright), 60);
}

}   // namespace
