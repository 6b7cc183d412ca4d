#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <algorithm>

#include "app/Display.h"
#include "platform/render/ModelStore.h"
#include "platform/render/SceneRenderer.h"
#include "platform/window/GraphicsDevice.h"
#include "samples/Samples.h"

namespace {

/// A screen at rest on a small phone, as the software rasteriser draws it.
void DrawScreen(benchmark::State& state, const char* name) {
    const TestContent content;
    platform::GraphicsDevice device(
        {.Size = {540, 1170}, .Offscreen = true, .ShaderFolder = (content.Paths().Content / "shaders").string()});
    samples::SamplePlayer player(content, "en", {540, 1170});
    platform::SceneRenderer renderer(device);
    platform::ModelStore models(content.Paths());
    app::Display display(device, renderer, models, player);
    const auto all = samples::All();
    const auto screen = std::ranges::find(all, name, &samples::Sample::Name)->Open(player);
    const auto frame = [&] {
        player.Frames.RunFrame(1.f / 60);
        display.Draw();
        glFinish();
    };
    for (int i = 0; i < 240; ++i) frame();

    std::vector<double> times;
    for (auto _ : state) {
        const auto begin = std::chrono::steady_clock::now();
        frame();
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
    }
    std::ranges::sort(times);
    state.counters["median_ms"] = times[times.size() / 2];
    state.counters["99_of_100_ms"] = times[times.size() * 99 / 100];
}
BENCHMARK_CAPTURE(DrawScreen, Deck, "Deck")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Run, "Run")->Unit(benchmark::kMillisecond)->Iterations(300);
BENCHMARK_CAPTURE(DrawScreen, Reward, "Reward")->Unit(benchmark::kMillisecond)->Iterations(300);

}   // namespace
