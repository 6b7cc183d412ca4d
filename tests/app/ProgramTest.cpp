#include "app/Program.h"

#include "TemporaryFolder.h"
#include "battle/view/scene/BattleScene.h"
#include "platform/scene/Scene.h"

/// The real program, but for the window. That it can be left at any moment is a story of tests/play.
TEST(Program, shows_a_fight_and_leaves_nothing_behind) {
    const TemporaryFolder folder;
    setenv("XDG_DATA_HOME", folder.Path().c_str(), 1);
    const std::size_t objects = base::Object::AliveCount();
    {
        const auto paths = platform::ContentPaths::Find();
        app::Program program(
            {.Size = {270, 585}, .Offscreen = true, .ShaderFolder = (paths.Content / "shaders").string()});
        for (int i = 0; i < 12; ++i) program.RunFrame(0.05f);
        const auto picture = ReadPixels(program.Window().Screen());
        EXPECT_GT(std::ranges::count_if(picture.Pixels, [](int value) { return value > 60 && value < 255; }),
                  10'000);   // a room, and not a black screen
        EXPECT_TRUE(program.Host().Services->Get<platform::Scene>().FindRoot("BattleScene"));
        program.Device().Quit();
        EXPECT_TRUE(program.Run());
    }
    EXPECT_EQ(base::Routine::AliveCount(), 0u);
    EXPECT_EQ(base::Object::AliveCount(), objects);
    EXPECT_EQ(platform::GlNamesAlive(), platform::GlNameCounts());
}
