/*
 * Times three jobs of the scene tree: ticking many components, moving the root of a branch, and
 * building a page from its template. The first two need only a scene and a frame loop, the last a
 * host with all modules. Each reports its items, so that the rate is given per object.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/Modules.h"
#include "engine/Host.h"
#include "platform/scene/Scene.h"
#include "platform/templates/Templates.h"
#include "platform/ui/UserInterface.h"

using namespace platform;

namespace {

// Only adds one per tick, so TickComponents measures the way to the component and hardly the
// component itself.
class Ticker final : public Component {
public:
    int Count = 0;

protected:
    bool WantsTick() const override { return true; }
    void OnTick() override { ++Count; }
};

void TickComponents(benchmark::State& state) {
    base::FrameLoop frames;
    const auto scene = base::New<Scene>(frames);
    const int count = 1000;
    for (int i = 0; i < count; ++i) scene->Create("one").AddComponent<Ticker>();
    for (auto _ : state) frames.RunFrame(0.016f);
    state.SetItemsProcessed(state.iterations() * count);
}
BENCHMARK(TickComponents);

/// A parent moves, and everything below it is asked for its place.
void MoveBranch(benchmark::State& state) {
    base::FrameLoop frames;
    const auto scene = base::New<Scene>(frames);
    SceneObject& root = scene->CreateRectangle("root");
    std::vector<SceneObject*> all{&root};
    const int count = 500;
    // Gives each object up to three children: parts 0, 1 and 2 hang on the root, parts 3, 4 and 5
    // on part 0. The 500 parts thus reach six levels below the root.
    for (std::size_t i = 0; i < count; ++i) all.push_back(&scene->CreateRectangle("part", all[i / 3]));
    float x = 0;
    for (auto _ : state) {
        root.Place().SetLocalPosition({++x, 0, 0});
        for (SceneObject* object : all) benchmark::DoNotOptimize(object->Place().ToWorld());
    }
    state.SetItemsProcessed(state.iterations() * count);
}
BENCHMARK(MoveBranch);

/// The page that shows every piece of the kit, some hundred objects.
void InstantiateScreen(benchmark::State& state) {
    engine::Host host(ContentPaths::Find(), std::filesystem::temp_directory_path() / "bench.preferences", "en");
    app::AddModules(host);
    auto& templates = host.Services->Get<Templates>();
    // A lambda cannot name itself, so it gets itself as an argument. The object counts too, which
    // makes 1 for one without children.
    const auto count = [&](auto& self, const SceneObject& object) -> int {
        int found = 1;
        for (const auto& child : object.Children()) found += self(self, *child);
        return found;
    };
    int objects = 0;
    for (auto _ : state) {
        SceneObject& made = templates.Instantiate("ui/Kit", &host.Ui().Root());
        objects = count(count, made);
        made.Destroy();
        // The count, the destruction and this frame without the page are timed along with the
        // building.
        host.Frames.RunFrame(0.016f);
    }
    state.SetItemsProcessed(state.iterations() * objects);
}
BENCHMARK(InstantiateScreen);

}   // namespace
