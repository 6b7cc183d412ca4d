#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <algorithm>

#include "Allocations.h"
#include "app/Display.h"
#include "meta/lobby/MetaGameplay.h"
#include "meta/player/Player.h"
#include "meta/shop/Offers.h"
#include "platform/render/ModelStore.h"
#include "platform/render/SceneRenderer.h"
#include "platform/window/GraphicsDevice.h"
#include "samples/Samples.h"

namespace {

/// With all its tabs, and nothing that greets the player.
base::Ref<engine::IPrecedent> OpenLobby(samples::SamplePlayer& player) {
    auto& services = *player.Services;
    using enum meta::TutorialFlag;
    for (const auto lesson : {PriestBecomeUndeadMessageShown, EndlessDungeonTutorialPassed, HeroesPreviewShown,
                              EndlessDungeonRewardReceived})
        services.Get<meta::ITutorialService>().Set(lesson);
    for (const char* comic : {"RedBook", "SkeletonsRevival"})
        services.Get<meta::IComicsService>().SetComicsAsWatched(comic);
    using enum meta::TimedOffer;
    for (const auto offer : {Started, MiniSpecial, Personal, DailySpecial})
        services.Get<meta::IOfferMetaService>().OnOfferSuggested(offer);
    return meta::MetaGameplay::Start(player.Module());
}

/// A screen at rest on a small phone, as the software rasteriser draws it. What is no sample is the lobby with all
/// tabs.
void DrawScreen(benchmark::State& state, const char* name) {
    const TestContent content;
    platform::GraphicsDevice device(
        {.Size = {540, 1170}, .Offscreen = true, .ShaderFolder = (content.Paths().Content / "shaders").string()});
    samples::SamplePlayer player(content, "en", {540, 1170});
    platform::SceneRenderer renderer(device);
    platform::ModelStore models(content.Paths());
    app::Display display(device, renderer, models, player);
    const auto all = samples::All();
    const auto sample = std::ranges::find(all, name, &samples::Sample::Name);
    const base::Ref<engine::IPrecedent> screen =
        sample != all.end() ? base::Ref<engine::IPrecedent>(sample->Open(player)) : OpenLobby(player);
    const auto frame = [&] {
        player.Frames.RunFrame(1.f / 60);
        display.Draw();
        glFinish();
    };
    for (int i = 0; i < 240; ++i) frame();

    std::vector<double> times;
    times.reserve(static_cast<std::size_t>(state.max_iterations));
    const std::int64_t before = allocations;
    for (auto _ : state) {
        const auto begin = std::chrono::steady_clock::now();
        frame();
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
    }
    state.counters["allocations"] = static_cast<double>(allocations - before) / static_cast<double>(times.size());
    std::ranges::sort(times);
    state.counters["median_ms"] = times[times.size() / 2];
    state.counters["99_of_100_ms"] = times[times.size() * 99 / 100];
}
BENCHMARK_CAPTURE(DrawScreen, Lobby, "the whole lobby")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Shop, "Shop")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, World, "World")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Deck, "Deck")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Run, "Run")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Reward, "Reward")->Unit(benchmark::kMillisecond)->Iterations(300);

}   // namespace
