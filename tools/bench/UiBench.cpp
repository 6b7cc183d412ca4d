#include <benchmark/benchmark.h>
#include <epoxy/gl.h>
#include <sys/resource.h>

#include "app/Modules.h"
#include "engine/Host.h"
#include "platform/render/ModelStore.h"
#include "platform/render/PictureStudio.h"
#include "platform/render/SceneRenderer.h"
#include "platform/templates/Templates.h"
#include "platform/ui/ModelPictures.h"
#include "platform/ui/Painter.h"
#include "platform/ui/UserInterface.h"
#include "platform/window/GraphicsDevice.h"

namespace {
using namespace platform;

/// Of all threads, in milliseconds: unlike the time on the wall it does not depend on who else is at work.
double ProcessorTime() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return double(usage.ru_utime.tv_sec + usage.ru_stime.tv_sec) * 1000 +
           double(usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1000;
}

/// A full page on a small phone: what the user interface adds to each frame. The software rasteriser fills the pixels
/// here, on all processors together in `all_ms`; `own_ms` is the program's part.
void DrawKit(benchmark::State& state) {
    const ContentPaths paths = ContentPaths::Find();
    const GraphicsDevice device(
        {.Size = {540, 1170}, .Offscreen = true, .ShaderFolder = (paths.Content / "shaders").string()});
    engine::Host host(paths, std::filesystem::temp_directory_path() / "bench.preferences", "en");
    app::AddModules(host);
    host.Services->Get<Templates>().Instantiate("ui/Kit", &host.Ui().Root());
    SceneRenderer renderer(device);
    ModelStore models(paths);
    PictureStudio studio(renderer, models);
    Atlas atlas(host.Ui().GetFonts(), paths);
    AddModelPictures(atlas, studio);
    Painter painter(device, atlas);

    double own = 0;
    const double before = ProcessorTime();
    for (auto _ : state) {
        host.Frames.RunFrame(0.016f);
        const auto begin = std::chrono::steady_clock::now();
        host.Ui().Draw(painter, device.Screen());
        own += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
        glFinish();
    }
    state.counters["all_ms"] = (ProcessorTime() - before) / double(state.iterations());
    state.counters["own_ms"] = own / double(state.iterations());
    state.counters["draw_calls"] = painter.DrawCalls();
}
BENCHMARK(DrawKit)->Unit(benchmark::kMillisecond);

}   // namespace
