#include "app/Program.h"

#include "TemporaryFolder.h"
#include "platform/input/PointerInput.h"
#include "platform/preferences/Preferences.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/UserInterface.h"

namespace {

void Tap(engine::Host& host, std::string_view name) {
    const platform::SceneObject& object = *host.Ui().Root().Find(name);
    const glm::vec2 middle = host.Ui().ToPixel(object.Place().PointToWorld({object.Rect()->Area().Middle(), 0}));
    host.Pointer().Down(0, middle);
    host.Pointer().Up(0, middle);
}

}   // namespace

/// The real program, but for the window: a knight walks to a tapped place and strikes, and nothing outlives the end.
TEST(Program, a_short_evening_in_the_guardroom_ends_clean) {
    const TemporaryFolder folder;
    setenv("XDG_DATA_HOME", folder.Path().c_str(), 1);
    const std::size_t objects = base::Object::AliveCount();
    {
        const auto paths = platform::ContentPaths::Find();
        app::Program program(
            {.Size = {270, 585}, .Offscreen = true, .ShaderFolder = (paths.Content / "shaders").string()});
        const auto pass = [&](int frames) {
            for (int i = 0; i < frames; ++i) program.RunFrame(0.05f);
        };
        pass(10);
        const auto bright = [&] {
            const auto picture = ReadPixels(program.Window().Screen());
            return std::ranges::count_if(picture.Pixels, [](int value) { return value > 60 && value < 255; });
        };
        EXPECT_GT(bright(), 10'000);   // a room, and not a black screen

        auto& scene = program.Host().Services->Get<platform::Scene>();
        const platform::SceneObject& knight = *scene.FindRoot("Guardroom")->Find("Knight");
        program.Host().Pointer().Down(0, {60, 230});
        program.Host().Pointer().Up(0, {60, 230});
        pass(60);
        EXPECT_LT(knight.Place().Position().x, -1);
        Tap(program.Host(), "Strike");
        pass(2);
        program.Device().Quit();
        program.Run();
    }
    EXPECT_EQ(base::Routine::AliveCount(), 0u);
    EXPECT_EQ(base::Object::AliveCount(), objects);
}
