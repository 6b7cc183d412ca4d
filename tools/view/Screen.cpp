#include <fmt/format.h>

#include "DemoScreen.h"
#include "Kinds.h"
#include "TestContent.h"
#include "app/Display.h"
#include "app/Modules.h"
#include "engine/ui/AddScreen.h"
#include "platform/input/PointerInput.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/UserInterface.h"

namespace view {
namespace {

/// The one whose name is "Hero", "HeroScreen" or "HeroScreenPresenter".
const engine::PrecedentInfo& FindScreen(const engine::PrecedentRegistry& registry, const std::string& name) {
    std::string known;
    for (const engine::PrecedentInfo* info : registry.All()) {
        for (const char* ending : {"", "Presenter", "ScreenPresenter"}) {
            if (info->ShortName == name + ending) return *info;
        }
        known += fmt::format(" {}", info->ShortName);
    }
    throw std::runtime_error("There is no screen " + name + "; these are known:" + known);
}

void Tap(engine::Host& host, const std::string& name) {
    const platform::SceneObject* object = host.Ui().Root().Find(name);
    if (!object) throw std::runtime_error("Nothing on the screen is called " + name);
    const glm::vec2 middle = host.Ui().ToPixel(object->Place().PointToWorld({object->Rect()->Area().Middle(), 0}));
    host.Pointer().Down(0, middle);
    host.Pointer().Up(0, middle);
}

}   // namespace

void Screen(const Desk& desk) {
    // Preferences of its own, so that looking at a screen changes nobody's game, and the template of the demonstration.
    const TestContent content;
    const platform::ContentPaths& paths = content.Paths();
    content.Add(platform::ContentPaths::Find().Content.parent_path() / "tools/view/content");
    engine::Host host(paths, content.Preferences(), "en");
    app::AddModules(host);
    engine::AddScreen<DemoScreenPresenter>(host, engine::UiLayers::DefaultStack);
    host.Start();
    host.Ui().SetScreen(desk.Device.Size());

    const auto pass = [&] {
        for (int i = 0; i < 60; ++i) host.Frames.RunFrame(1.f / 60);
    };
    const auto& info = FindScreen(host.Module().Registry(), desk.Word(0, "a screen"));
    const auto screen = host.Module().Build(std::string(info.Id), {})->Entry();
    pass();
    for (const std::string& name : desk.Words.subspan(1)) {
        Tap(host, name);
        pass();
    }

    app::Display(desk.Device, desk.Renderer, desk.Models, host).Draw();
}

}   // namespace view
