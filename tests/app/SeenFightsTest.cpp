#include "TestContent.h"
#include "app/Modules.h"
#include "app/SingleBattle.h"
#include "base/EngineLog.h"
#include "battle/input/IPlayerInput.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "platform/ui/UserInterface.h"

/// Whole fights with their scene and HUD, though nobody draws them. The hero plays by himself.
TEST(SeenFights, the_third_is_like_the_first_and_leaves_nothing_behind) {
    const TestContent content;
    engine::Host host(content.Paths(), content.Preferences(), "en");
    app::AddModules(host);
    host.Start();
    host.Ui().SetScreen({1080, 2340});
    std::vector<std::string> errors;
    const int listener = base::EngineLog::Listen([&](const base::EngineLog::Line& line) {
        if (line.Level == base::LogLevel::Exception || line.Level == base::LogLevel::Error)
            errors.push_back(line.Message);
    });
    const auto run = host.Module().Services().Make<app::SingleBattle>();
    std::size_t objects = 0, routines = 0;
    for (int fight = 0; fight < 4; ++fight) {
        SCOPED_TRACE(fight);
        auto battle = run->NewServices();
        const auto result = run->Fight(battle);
        battle->Get<battle::IPlayerInput>().ToggleAutoBattle();
        battle = nullptr;
        for (int frame = 0; frame < 20'000 && !result.IsDone(); ++frame) host.Frames.RunFrame(0.05f);
        ASSERT_TRUE(result.IsDone());
        EXPECT_FALSE(result.GetResult().IsExit);
        for (int frame = 0; frame < 100; ++frame) host.Frames.RunFrame(0.05f);   // toasts and pools come to rest
        if (fight == 2) objects = base::Object::AliveCount(), routines = base::Routine::AliveCount();
    }
    EXPECT_EQ(base::Object::AliveCount(), objects);
    EXPECT_EQ(base::Routine::AliveCount(), routines);
    EXPECT_EQ(errors, std::vector<std::string>());
    base::EngineLog::Unlisten(listener);
}
