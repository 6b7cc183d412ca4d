/*
 * Times one frame of a fight and counts the allocations it makes. The replaced operator new adds
 * to a counter for the whole program, and FightFrame reads it before and after the timed loop.
 * Before that it builds the game with an offscreen device and runs it until the hero's turn.
 */
#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "Allocations.h"
#include "TestContent.h"
#include "app/Display.h"
#include "app/Modules.h"
#include "app/SingleBattle.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"   // the container wants to know all that it may have to build
#include "platform/render/ModelStore.h"
#include "platform/ui/ModelPictures.h"
#include "platform/ui/UserInterface.h"
#include "platform/window/GraphicsDevice.h"

std::atomic<std::int64_t> allocations{0};

// The standard array form calls this one, so arrays are counted too. malloc may answer a size of 0
// with null, which would look like a failure here, so it gets 1.
void* operator new(std::size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {

// kGame only advances the game, kUserInterface draws the interface of a fight that stands still,
// and kWhole advances and draws everything.
enum Part { kGame, kUserInterface, kWhole };

/// The first fight of the game as a player sees it, on a screen of 540 x 1170, while he thinks about his turn.
void FightFrame(benchmark::State& state, Part part) {
    constexpr float kFrame = 1.f / 60;
    const TestContent content;
    platform::GraphicsDevice device(
        {.Size = {540, 1170}, .Offscreen = true, .ShaderFolder = (content.Paths().Content / "shaders").string()});
    platform::SceneRenderer renderer(device);
    platform::ModelStore models(content.Paths());
    engine::Host host(content.Paths(), content.Preferences(), "en");
    app::AddModules(host);
    host.Start();
    host.Ui().SetScreen(device.Size());
    app::Display display(device, renderer, models, host);
    const auto run = host.Module().Services().Make<app::SingleBattle>();
    const auto fight = run->Fight(run->NewServices());
    // 480 frames of 1/60 second, which are 8 seconds of the game.
    constexpr int kUntilHisTurn = 8 * 60;
    for (int i = 0; i < kUntilHisTurn; ++i) host.Frames.RunFrame(kFrame);

    platform::Atlas atlas(host.Ui().GetFonts(), content.Paths());
    platform::PictureStudio studio(renderer, models);
    AddModelPictures(atlas, studio);
    platform::Painter painter(device, atlas);
    const auto frame = [&] {
        if (part != kUserInterface) host.Frames.RunFrame(kFrame);
        if (part == kUserInterface) host.Ui().Draw(painter, device.Screen());
        if (part == kWhole) display.Draw();
        if (part != kGame) device.Present();
    };
    for (int i = 0; i < 10; ++i) frame();   // pictures of letters and cards are made once
    // Read after the warm-up, so neither the setup nor the first pictures count.
    const std::int64_t before = allocations;
    for (auto _ : state) frame();
    // The draw calls of the last frame alone, while the allocations are an average over all
    // frames.
    if (part == kWhole) state.counters["calls"] = renderer.LastWork().DrawCalls;
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}
// Processor time covers all threads of the process, and real time decides how many iterations are
// run.
BENCHMARK_CAPTURE(FightFrame, game, kGame)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(FightFrame, user_interface, kUserInterface)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();
BENCHMARK_CAPTURE(FightFrame, whole, kWhole)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}   // namespace
