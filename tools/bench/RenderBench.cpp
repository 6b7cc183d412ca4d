/*
 * Times whole frames of one battle in three variants: plain quality, fine quality, and plain
 * quality with a part of the room in motion. Loading and three first draws come before the timed
 * loop. Each frame moves the time on, fills the effects anew, draws and presents.
 */
#include <benchmark/benchmark.h>

#include "../SampleBattle.h"
#include "platform/window/GraphicsDevice.h"

using namespace platform;

namespace {

/// A battle in mid-turn with five figures, on a screen of 540 x 1170. Real time is what players feel; the processors'
/// time tells how much work it was, whatever else the machine is doing.
void BattleFrame(benchmark::State& state, const RenderQuality& quality, bool roomMoves) {
    const ContentPaths paths = ContentPaths::Find();
    GraphicsDevice device(
        {.Size = {540, 1170}, .Offscreen = true, .ShaderFolder = (paths.Content / "shaders").string()});
    SceneRenderer renderer(device);
    renderer.UseQuality(quality);
    ModelStore models(paths);
    SampleBattle battle(models, "RoomCrypt");
    battle.FillWithFoes();
    const Effects effects = ReadEffects(paths, "battle");
    const std::vector<FigureMesh> pieces = models.LoadPieces(effects);
    battle.Frame.Pieces = pieces;
    const Camera camera = BattleCamera(device.Size());

    const auto draw = [&] {
        battle.Frame.Time += 1 / 60.f;
        // Shifts one still piece a little in each frame, so that the room differs from the frame
        // before. In the other variants it keeps its place.
        if (roomMoves) battle.Frame.Still[1].Lift += .001f;
        battle.Frame.Effects.Clear();
        // The remainder makes the explosion start again every 0.9 seconds: at 1.0 seconds its age
        // is 0.1.
        AddEffect(effects.ByName.at("explosion"), {.At = {0, 0, -2}}, std::fmod(battle.Frame.Time, .9f),
                  EffectView::Of(camera.View), battle.Frame.Effects);
        renderer.Draw(battle.Frame, camera, device.Screen());
        device.Present();
    };
    for (int i = 0; i < 3; i++) draw();
    for (auto _ : state) draw();
    // Read once after the loop and stored as it is, not divided by the number of iterations.
    state.counters["calls"] = renderer.LastWork().DrawCalls;
    state.counters["triangles"] = renderer.LastWork().Triangles;
}

BENCHMARK_CAPTURE(BattleFrame, plain, kPlainQuality, false)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(BattleFrame, smooth, kFineQuality, false)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(BattleFrame, room_changes, kPlainQuality, true)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();

}   // namespace
