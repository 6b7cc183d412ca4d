/*
 * Runs the whole program off screen to check how it begins and ends, and that a changed content
 * file is noticed. The tests work in folders of their own, named through environment variables
 * that must be set before the program is built. The first test counts living objects, routines and
 * graphics names around the program's life, so that anything left behind shows as a difference.
 */
#include "app/Program.h"

#include "TemporaryFolder.h"
#include "TestContent.h"
#include "app/LiveContent.h"
#include "app/SingleBattle.h"
#include "base/storage/SafeFile.h"
#include "meta/lobby/Launcher.h"
#include "platform/scene/Scene.h"
#include "stage/view/scene/BattleScene.h"

/// The real program, but for the window: a fight begins, and the player leaves in the middle of it.
TEST(Program, a_fight_can_be_left_at_any_moment) {
    const TemporaryFolder folder;
    setenv("XDG_DATA_HOME", folder.Path().c_str(), 1);
    const auto paths = platform::ContentPaths::Find();
    platform::GraphicsDevice window(
        {.Size = {270, 585}, .Offscreen = true, .ShaderFolder = (paths.Content / "shaders").string()});
    // Counted with the window already open, so what the window owns is in both numbers and only
    // leftovers of the program can differ.
    const std::size_t objects = base::Object::AliveCount();
    const auto names = platform::GlNamesAlive();
    for (const int frames : {1, 12, 60}) {
        SCOPED_TRACE(frames);
        {
            app::Program program(window, {.Play = app::FightForever});
            for (int i = 0; i < frames; ++i) program.RunFrame(0.05f);
            const auto picture = ReadPixels(program.Window().Screen());
            EXPECT_GT(std::ranges::count_if(picture.Pixels, [](int value) { return value > 60 && value < 255; }),
                      10'000);   // a room, and not a black screen
            EXPECT_TRUE(program.Host().Services->Get<platform::Scene>().FindRoot("BattleScene"));
            // Quitting is asked for before Run, so Run has only to wind up and return.
            program.Device().Quit();
            EXPECT_TRUE(program.Run());
        }
        // The inner block has closed, so the program is already destroyed when this is counted.
        EXPECT_EQ(base::Routine::AliveCount(), 0u);
        EXPECT_EQ(base::Object::AliveCount(), objects);
        EXPECT_EQ(platform::GlNamesAlive(), names);
    }
}

/// Its starter tells the player what is wrong.
TEST(Program, does_not_begin_without_its_first_page) {
    const TestContent content;
    // The tag is never closed, so the page cannot be parsed and building the program has to throw.
    content.Write("templates/screens/LoadingScreen.xml", "<Rect");
    setenv("XDG_DATA_HOME", content.Preferences().c_str(), 1);
    setenv("GAME_CONTENT", content.Paths().Content.c_str(), 1);
    setenv("GAME_BAKED", content.Paths().Baked.c_str(), 1);
    platform::GraphicsDevice window(
        {.Size = {270, 585}, .Offscreen = true, .ShaderFolder = (content.Paths().Content / "shaders").string()});
    EXPECT_THROW(app::Program(window, {.Play = meta::Launcher::Play}), platform::ContentError);
    unsetenv("GAME_CONTENT");
    unsetenv("GAME_BAKED");
}

TEST(LiveContent, tells_each_change_once) {
    const TemporaryFolder folder;
    for (const char* name : {"balance", "config"}) std::filesystem::create_directory(folder / name);
    app::LiveContent content({.Content = folder.Path()});
    EXPECT_FALSE(content.TakeChange());
    base::WriteFileSafely(folder / "balance/CardDef.json", "[]");
    bool hasChanged = false;
    // Word of a change may come late, so this asks up to 200 times, 50 milliseconds apart, which
    // makes about ten seconds at most.
    for (int i = 0; i < 200 && !hasChanged; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        hasChanged = content.TakeChange();
    }
    EXPECT_TRUE(hasChanged);
    EXPECT_FALSE(content.TakeChange());
}
