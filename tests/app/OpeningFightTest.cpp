/*
 * Checks that the dark over an opening fight goes away and leaves a drawn room behind, whatever
 * disturbs it. The fixture builds the game's display off screen around a sample player, and the
 * tests drive it frame by frame: the game's frame runs first, then the picture is drawn.
 * Disturbances such as a new fight, a turned screen or another quality come between two frames.
 * The picture is then read back from the device and its bright values are counted.
 */
#include "app/Display.h"
#include "meta/endless/EndlessDungeonGameplay.h"
#include "meta/fight/Screens.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/window/GraphicsDevice.h"
#include "samples/SamplePlayer.h"

namespace {

constexpr glm::ivec2 kPhone{270, 585}, kTurned{585, 270};

/// A fight in the tower, drawn in steps as in the game.
class OpeningFight : public testing::Test {
protected:
    OpeningFight() {
        _renderer.UseQuality(platform::kPlainQuality);
        _display.OpenInSteps();
        Begin();
    }
    void Begin() { _fight = engine::Build<meta::EndlessDungeonGameplay>(_player.Module(), {})->Entry(); }
    void BeginAgain() {
        _fight->Dispose();
        Begin();
    }
    void Turn(glm::ivec2 size) {
        // Both the device and the interface have to be told, or the layout would no longer match
        // the picture.
        _device.Resize(size);
        _player.Ui().SetScreen(size);
    }
    void UseQuality(const platform::RenderQuality& quality) { _renderer.UseQuality(quality); }

    /// The dark over it, or none.
    const platform::CanvasGroup* Cover() {
        auto* cover = _player.Ui().Root().Find("PreloadingScreen");   // a pool keeps it
        return cover && cover->IsActiveInHierarchy() ? cover->Find("Dark")->Get<platform::CanvasGroup>() : nullptr;
    }
    void Frame(float seconds) {
        _player.Frames.RunFrame(seconds);
        _display.Draw();
    }
    /// How much of the screen shines at all.
    int LitPixels() const {
        const auto picture = ReadPixels(_device.Screen());
        // Counts single values from 61 to 254, so neither near-black nor a full 255 adds to the
        // sum.
        return int(std::ranges::count_if(picture.Pixels, [](int value) { return value > 60 && value < 255; }));
    }

    base::Ref<engine::IPrecedent> OpenPage() { return meta::ResurrectionScreen.Open(_player.Module(), {}); }

private:
    // The order matters: the content gives its paths to the device and the models, the display is
    // built from the four members above it, and the fight, declared last, is released first.
    const TestContent _content;
    platform::GraphicsDevice _device{
        {.Size = kPhone, .Offscreen = true, .ShaderFolder = (_content.Paths().Content / "shaders").string()}};
    samples::SamplePlayer _player{_content, "en", kPhone};
    platform::SceneRenderer _renderer{_device};
    platform::ModelStore _models{_content.Paths()};
    app::Display _display{_device, _renderer, _models, _player};
    base::Ref<engine::IPrecedent> _fight;
};

TEST_F(OpeningFight, leaves_the_dark_when_its_room_stands_whatever_happens_meanwhile) {
    const std::function<void()> events[] = {[] {}, [&] { BeginAgain(); }, [&] { Turn(kTurned); },
                                            [&] { UseQuality(platform::kFineQuality); },
                                            [&] { UseQuality(platform::kPlainQuality); }};
    // A slow machine has three frames for all of it.
    for (const auto& [seconds, framesBefore] : {std::pair{1 / 60.f, 5}, {0.2f, 1}}) {
        for (const auto& event : events) {
            SCOPED_TRACE(testing::Message() << seconds << " " << &event - events);
            BeginAgain();
            for (int frame = 0; frame < framesBefore; ++frame) Frame(seconds);
            event();
            Frame(seconds);
            ASSERT_TRUE(Cover());
            int frames = 0;
            // As soon as the cover is less than half dark, the room behind it must already be
            // drawn. The limit of 200 frames ends the loop if the cover never goes.
            for (; Cover() && frames < 200; Frame(seconds), ++frames)
                if (Cover()->Alpha() < .5f) EXPECT_GT(LitPixels(), 30'000);   // more than cards and signs
            EXPECT_LT(frames, 200);
            EXPECT_GT(LitPixels(), 30'000);
        }
    }
}

/// As for a hero who has died in a trap.
TEST_F(OpeningFight, does_not_keep_the_dark_over_a_page_that_hides_it) {
    for (const int framesBefore : {1, 5}) {
        BeginAgain();
        for (int frame = 0; frame < framesBefore; ++frame) Frame(1 / 60.f);
        const auto page = OpenPage();
        int frames = 0;
        // The loop may run for 100 frames, but fewer than 60 are asked for, which is less than a
        // second at this pace.
        for (; Cover() && frames < 100; ++frames) Frame(1 / 60.f);
        EXPECT_LT(frames, 60);
        page->Dispose();
    }
}

}   // namespace
