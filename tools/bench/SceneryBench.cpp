/*
 * Times pages that have a scene behind them: PageFrame while they rest, OpenPage from the call to
 * the first picture. Both use a Phone, which joins device, renderer, host and display. Its members
 * are built in the order of their declaration, since later ones take earlier ones.
 */
#include <benchmark/benchmark.h>

#include "TestContent.h"
#include "app/Display.h"
#include "app/Modules.h"
#include "engine/Host.h"
#include "platform/render/ModelStore.h"
#include "platform/scene/SceneObject.h"
#include "platform/templates/Templates.h"
#include "platform/ui/UserInterface.h"
#include "platform/window/GraphicsDevice.h"

namespace {

/// A small phone on which pages with a scene behind them are opened.
struct Phone {
    const TestContent Content;
    platform::GraphicsDevice Device{
        {.Size = {540, 1170}, .Offscreen = true, .ShaderFolder = (Content.Paths().Content / "shaders").string()}};
    platform::SceneRenderer Renderer{Device};
    platform::ModelStore Models{Content.Paths()};
    engine::Host Host{Content.Paths(), Content.Preferences(), "en"};
    // Held by pointer because it is made last: a plain member would be built before the
    // constructor's body has added the modules and set the screen size.
    std::unique_ptr<app::Display> Display;

    Phone() {
        Renderer.UseQuality(platform::kPlainQuality);
        app::AddModules(Host);
        Host.Ui().SetScreen(Device.Size());
        Display = std::make_unique<app::Display>(Device, Renderer, Models, Host);
    }
    platform::SceneObject& Open(const std::string& page) {
        return Host.Services->Get<platform::Templates>().Instantiate(page, &Host.Ui().Root());
    }
    void Frame() {
        // The game's frame comes first, so that the picture shows the state it leaves.
        Host.Frames.RunFrame(1.f / 60);
        Display->Draw();
        Device.Present();
    }
};

/// The page while nobody touches it; compare with FightFrame/whole.
void PageFrame(benchmark::State& state, const char* page) {
    Phone phone;
    phone.Open(page);
    // Ten frames pass untimed, so that what only the first ones cost stays out of the result.
    for (int i = 0; i < 10; ++i) phone.Frame();
    for (auto _ : state) phone.Frame();
    state.counters["calls"] = phone.Renderer.LastWork().DrawCalls;
}
BENCHMARK_CAPTURE(PageFrame, map, "ui/KitMap")->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(PageFrame, hero, "ui/KitHero")->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

/// From the call that opens a page to its first picture, with all that it shows. The letters are known already.
void OpenPage(benchmark::State& state, const char* page) {
    Phone phone;
    for (auto _ : state) {
        platform::SceneObject& shown = phone.Open(page);
        phone.Frame();
        // Clearing away is not timed. The frame after Destroy lets the next round start without
        // the old page.
        state.PauseTiming();
        shown.Destroy();
        phone.Frame();
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(OpenPage, map, "ui/KitMap")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(OpenPage, hero, "ui/KitHero")->Unit(benchmark::kMillisecond)->UseRealTime();

}   // namespace
