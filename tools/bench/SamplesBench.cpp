/*
 * Measures screens of the game in two ways: DrawScreen takes the frame times of a screen at rest,
 * OpenScreen the wait after a tap and the slowest frame that follows. Both find their screen
 * through Open and move the game on with Phone::Frame. Their own figures go out as counters beside
 * the library's timing.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "Allocations.h"
#include "Phone.h"
#include "samples/Samples.h"

namespace {

/// What is no sample is the lobby with all tabs.
base::Ref<engine::IPrecedent> Open(Phone& phone, std::string_view name) {
    const auto all = samples::All();
    const auto sample = std::ranges::find(all, name, &samples::Sample::Name);
    // Both branches need one common type, hence the explicit Ref. A name that matches no sample
    // raises nothing.
    return sample != all.end() ? base::Ref<engine::IPrecedent>(sample->Open(phone.Player)) : phone.OpenLobby();
}

/// A screen at rest.
void DrawScreen(benchmark::State& state, const char* name) {
    Phone phone;
    const auto screen = Open(phone, name);
    // At 60 frames a second these are four seconds of game time, which keeps the work of opening
    // out of the figures.
    for (int i = 0; i < 240; ++i) phone.Frame();

    std::vector<double> times;
    // Reserved before the allocations are first read, so that the growth of this list is not
    // counted as the screen's.
    times.reserve(static_cast<std::size_t>(state.max_iterations));
    const std::int64_t before = allocations;
    for (auto _ : state) times.push_back(MillisecondsOf([&] { phone.Frame(); }));
    state.counters["allocations"] = static_cast<double>(allocations - before) / static_cast<double>(times.size());
    std::ranges::sort(times);
    // The list has to be sorted for this. With 300 frames the median is entry 150, and the next
    // counter takes entry 297, so the few slowest frames do not decide it.
    state.counters["median_ms"] = times[times.size() / 2];
    state.counters["99_of_100_ms"] = times[times.size() * 99 / 100];
}
BENCHMARK_CAPTURE(DrawScreen, Lobby, "the whole lobby")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Shop, "Shop")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, World, "World")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Deck, "Deck")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Run, "Run")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Reward, "Reward")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Heroes, "HeroEdit")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Tower, "Endless")->Unit(benchmark::kMillisecond)->Iterations(300);

/// A screen that nobody has seen since the game began: how long the tap on its button goes unanswered, and which later
/// frame takes longest until all of it stands.
void OpenScreen(benchmark::State& state, const char* name) {
    Phone phone;
    phone.Renderer.UseQuality(platform::kPlainQuality);
    phone.Display.OpenInSteps();
    for (const char* before : {"Loading", "World2", "Info deck"}) {   // they have seen to the shaders, as in the game
        const auto other = Open(phone, before);
        for (int i = 0; i < 60; ++i) phone.Frame();
        other->Dispose();
        phone.Frame();
    }
    for (auto _ : state) {
        base::Ref<engine::IPrecedent> screen;
        // The screen is declared outside the lambda so that it is still held during the frames
        // measured below.
        state.counters["first_ms"] = MillisecondsOf([&] {
            screen = Open(phone, name);
            phone.Frame();
        });
        double longest = 0;
        // The first frame is already in first_ms and is left out here.
        for (int i = 0; i < 40; ++i) longest = std::max(longest, MillisecondsOf([&] { phone.Frame(); }));
        state.counters["longest_ms"] = longest;
    }
}
// Only one iteration, since in a second one the screen would no longer be new. The name serves
// twice: as the benchmark's and, turned into a string, as the one that Open looks up.
#define OPEN_SCREEN(name) BENCHMARK_CAPTURE(OpenScreen, name, #name)->Unit(benchmark::kMillisecond)->Iterations(1)
OPEN_SCREEN(World);
OPEN_SCREEN(Hero);
OPEN_SCREEN(Wiki);
OPEN_SCREEN(Deck);
OPEN_SCREEN(Shop);
OPEN_SCREEN(Run);
OPEN_SCREEN(Reward);
OPEN_SCREEN(DungeonInfo);
OPEN_SCREEN(Settings);

}   // namespace
