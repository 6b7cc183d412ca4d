#include <benchmark/benchmark.h>

#include "platform/effects/Effects.h"
#include "platform/figures/FigureLibrary.h"

using namespace platform;

namespace {

/// From the baked file to a figure that can be sent to the graphics card.
void LoadFigure(benchmark::State& state, const char* name) {
    const FigureLibrary library(ContentPaths::Find());
    for (auto _ : state) benchmark::DoNotOptimize(library.Load(name));
}
BENCHMARK_CAPTURE(LoadFigure, knight, "Knight");
BENCHMARK_CAPTURE(LoadFigure, room, "RoomCrypt");

/// A frame of one unit: its clip, its joints and its cape.
void MoveFigure(benchmark::State& state) {
    const ContentPaths paths = ContentPaths::Find();
    const Figure knight = FigureLibrary(paths).Load("Knight");
    const FigureClips clips = ReadFigureClips(paths, knight);
    FigurePlayer player(knight, clips);
    player.Play("Move");
    JointMatrices joints;
    glm::mat4 place(1);
    for (auto _ : state) {
        player.Advance(.016f);
        place[3].z += .08f;
        player.PlaceJoints(place, joints);
        benchmark::DoNotOptimize(joints);
    }
}
BENCHMARK(MoveFigure);

/// A frame of the largest effect.
void Explosion(benchmark::State& state) {
    const Effects effects = ReadEffects(ContentPaths::Find(), "battle");
    const Effect& explosion = effects.ByName.at("explosion");
    const EffectView view{{0, 16, 12}, {1, 0, 0}, {0, .6f, -.8f}};
    EffectPicture picture;
    float time = 0;
    for (auto _ : state) {
        picture.Clear();
        AddEffect(explosion, {}, time = time > .9f ? 0 : time + .016f, view, picture);
        benchmark::DoNotOptimize(picture);
    }
}
BENCHMARK(Explosion);

}   // namespace
