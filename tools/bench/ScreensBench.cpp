/*
 * Opens and closes one screen again and again and fails if something stays behind. The screen's
 * template is written into a test copy of the content and its presenter is registered with the
 * host. After ten rounds of warming up, the living objects, the tasks and the heap are compared
 * before and after the timed rounds.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "TestContent.h"
#include "app/Modules.h"
#include "engine/precedents/PrecedentUtils.h"
#include "engine/ui/AddScreen.h"
#include "platform/ui/UserInterface.h"

namespace bench {

// Declared ahead because the view and its presenter name each other as template arguments.
class KitScreenPresenter;
class KitScreen final : public engine::ScreenView<KitScreenPresenter> {
    BOOST_DESCRIBE_CLASS(KitScreen, (), (), (), ())
};
class KitScreenPresenter final : public engine::Screen<KitScreen> {
public:
    void Close() { Answer(); }
};

namespace {

// A snapshot: the initialisers read the three totals at the moment one is constructed, so the
// place of its declaration decides what it sees.
struct Held {
    std::size_t Objects = base::Object::AliveCount();
    std::size_t Tasks = base::Routine::AliveCount();
    std::size_t Bytes = mallinfo2().uordblks;
};

std::size_t CountObjects(const platform::SceneObject& root) {
    std::size_t count = 1;
    for (const auto& child : root.Children()) count += CountObjects(*child);
    return count;
}

/// A screen that comes and goes a thousand times must leave nothing behind.
void OpenAndCloseAScreen(benchmark::State& state) {
    const TestContent content;
    content.Write("templates/screens/KitScreen.xml",
                  "<Rect name=\"KitScreen\" fill=\"0\"> <KitScreen/> <Use template=\"ui/Kit\"/> </Rect>");
    engine::Host host(content.Paths(), content.Preferences(), "en");
    app::AddModules(host);
    engine::AddScreen<KitScreenPresenter>(host, engine::UiLayers::DefaultStack);
    host.Start();
    host.Ui().SetScreen({1080, 2340});

    std::size_t elements = 0;
    const auto openAndClose = [&] {
        const auto screen = engine::Entry<KitScreenPresenter>(*engine::Build<KitScreenPresenter>(host.Module(), {}));
        host.Frames.RunFrame(1.f / 60);
        // Counted while the screen is open and has had one frame, so the number includes it.
        elements = CountObjects(host.Ui().Root());
        screen->Close();
        host.Frames.RunFrame(1.f / 60);
    };
    for (int i = 0; i < 10; ++i) openAndClose();   // what is made once, such as pools and letters

    const Held before;
    for (auto _ : state) openAndClose();
    // Taken before the counters are filled, because their entries need heap memory of their own.
    const Held after;
    state.counters["elements"] = static_cast<double>(elements);
    state.counters["bytesLeft"] = static_cast<double>(after.Bytes) - static_cast<double>(before.Bytes);
    if (after.Objects != before.Objects) state.SkipWithError("objects were left behind");
    if (after.Tasks != before.Tasks) state.SkipWithError("tasks were left behind");
    // The heap may shift by a few blocks; a leak of one byte in each round would show.
    if (after.Bytes > before.Bytes + 900) state.SkipWithError("memory was left behind");
}
// The limit of 900 bytes above depends on this number: one byte per round makes 1000. With 900
// rounds or fewer such a leak would pass.
BENCHMARK(OpenAndCloseAScreen)->Iterations(1000)->Unit(benchmark::kMicrosecond);

}   // namespace
}   // namespace bench
