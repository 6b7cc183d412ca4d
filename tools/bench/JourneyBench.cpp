#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <ctime>

#include "Phone.h"
#include "base/log/EngineLog.h"
#include "meta/fight/BattleGameplay.h"
#include "meta/lobby/MetaGameplay.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/UserInterface.h"

namespace {

double ResidentMegabytes() {
    constexpr double kPage = 4096;
    double size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return resident * kPage / 1e6;
}

/// Of all threads. It hardly depends on what else the machine does.
double WorkMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// Somebody looks at every page of the lobby, twice, and fights in the tower ten times. Each line tells of one step:
/// its longest frame, which is the one that he feels, the frame with the most work, a usual one, and the memory at the
/// end. LP_NUM_THREADS=0 keeps the rasteriser's work on one thread.
class Journey {
public:
    Journey() {
        _phone.Renderer.UseQuality(platform::kPlainQuality);
        _phone.Display.OpenInSteps();
        fmt::print("{:16}{:>12}{:>12}{:>12}{:>12}\n", "", "longest ms", "most work", "usual work", "memory MB");
    }

    void Go() {
        using enum meta::MetaScreenType;
        constexpr std::pair<const char*, meta::MetaScreenType> kTabs[] = {
            {"hero", Hero}, {"deck", Deck}, {"wiki", Wiki}, {"shop", Shop}, {"world", World}};
        const base::Ref<engine::IPrecedent> flow = _phone.OpenLobby();
        _phone.Display.Draw();   // as the program does before its window is seen
        See("lobby", 3, [] {});
        auto& lobby = dynamic_cast<meta::MetaGameplay&>(*flow);
        for (const char* visit : {"", " again"})
            for (const auto& [name, tab] : kTabs)
                See(std::string(name) + visit, 2, [&] { lobby.SwitchScreen(tab, {}); });
        See("tower", 2, [&] { Forget(lobby.ShowEndlessDungeonScreen(), "the tower"); });
        for (int fight = 1; fight <= 10; ++fight) {
            See(fmt::format("to fight {}", fight), 3, [&] { lobby.StartEndlessBattle(); });
            See(fmt::format("fight {}", fight), 4, [&] { Touch("StartAuto"); });
            See(fmt::format("after fight {}", fight), 4, [&] { GiveUp(); });
        }
    }

private:
    void See(const std::string& step, int seconds, const std::function<void()>& begin) {
        constexpr int kFramesPerSecond = 60;
        std::vector<double> works;
        double longest = 0;
        for (int frame = 0; frame < seconds * kFramesPerSecond; ++frame) {
            const double before = WorkMilliseconds();
            longest = std::max(longest, MillisecondsOf([&] {
                                   if (frame == 0) begin();
                                   _phone.Frame();
                               }));
            works.push_back(WorkMilliseconds() - before);
        }
        std::ranges::sort(works);
        fmt::print("{:16}{:12.1f}{:12.1f}{:12.1f}{:12.0f}\n", step, longest, works.back(), works[works.size() / 2],
                   ResidentMegabytes());
    }
    void Touch(const char* name) {
        platform::SceneObject* button = _phone.Player.Ui().Root().Find(name);
        if (!button) throw std::runtime_error(std::string("there is no button ") + name);
        button->Get<platform::Button>()->OnPointerClick({});
    }
    void GiveUp() {
        for (const auto& flow : _phone.Player.Module().Precedents())
            if (auto* fight = dynamic_cast<battle::BattleGameplay*>(flow.Get())) return fight->ExitToMeta();
    }

    Phone _phone;
};

void GoThroughTheGame(benchmark::State& state) {
    const auto filter = base::EngineLog::Filter();
    base::EngineLog::SetFilter(base::LogLevel::Error);
    for (auto _ : state) Journey().Go();
    base::EngineLog::SetFilter(filter);
}
BENCHMARK(GoThroughTheGame)->Unit(benchmark::kSecond)->Iterations(1);

}   // namespace
