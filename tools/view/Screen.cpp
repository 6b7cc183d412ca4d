/*
 * Opens a named screen of the program, plays the remaining words on it as steps and leaves the
 * last state drawn on the device's screen. A sample player holds the program and its clock; `pass`
 * moves that clock on in frames of 1/60 s, and `draw` saves a picture on the way. Taps fall
 * between such passes, while a "film:" word hands both functions to Film.
 */
#include <fmt/format.h>

#include <algorithm>

#include "DemoScreen.h"
#include "Kinds.h"
#include "OnScreen.h"
#include "Strip.h"
#include "app/DeveloperTools.h"
#include "app/Display.h"
#include "app/Modules.h"
#include "engine/precedents/PrecedentUtils.h"
#include "engine/ui/AddScreen.h"
#include "platform/input/PointerInput.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/UserInterface.h"
#include "samples/Samples.h"

namespace view {
namespace {

// The result refers into `all`, so the list must outlive it. An unknown name throws with the known
// ones listed.
const samples::Sample& FindSample(const std::vector<samples::Sample>& all, const std::string& name) {
    const auto found = std::ranges::find(all, name, &samples::Sample::Name);
    if (found != all.end()) return *found;
    std::string known;
    for (const auto& sample : all) known += "\n  " + sample.Name;
    throw std::runtime_error("There is no screen " + name + "; there are:" + known);
}

/// A button by its name, or a place in pixels: "540,900". "540,900>540,300" is a drag that still goes on.
void Tap(engine::Host& host, const std::string& name) {
    if (const auto comma = name.find(','); comma != std::string::npos) {
        // std::stof stops at the first character that cannot belong to a number: "540,900>540,300"
        // gives 540 from its start and 900 from what follows the comma.
        const glm::vec2 pixel(std::stof(name), std::stof(name.substr(comma + 1)));
        host.Pointer().Down(0, pixel);
        const auto way = name.find('>');
        if (way == std::string::npos) return host.Pointer().Up(0, pixel);
        const std::string end = name.substr(way + 1);
        host.Pointer().Move(0, {std::stof(end), std::stof(end.substr(end.find(',') + 1))});
        return;
    }
    onscreen::Tap(host, onscreen::Find(host, name));
}

}   // namespace

void Screen(const Desk& desk) {
    // Preferences of its own, so that looking at a screen changes nobody's game, and the template of the demonstration.
    const TestContent content;
    content.Add(platform::ContentPaths::Find().Content.parent_path() / "tools/view/content");
    auto words = desk.Words;
    const bool isRussian = !words.empty() && words.front() == "ru";
    if (isRussian) words = words.subspan(1);
    samples::SamplePlayer host(content, isRussian ? "ru" : "en", desk.Device.Size(), [](engine::Host& program) {
        engine::AddScreen<DemoScreenPresenter>(program, engine::UiLayers::DefaultStack);
        app::AddDeveloperTools(program);
    });

    app::Display display(desk.Device, desk.Renderer, desk.Models, host);
    double until = host.Frames.Time();
    const auto pass = [&](float seconds) {
        // `until` sums the time asked for, not the frames run, so rounding up to whole frames does
        // not pile up. Two passes of 20 ms take 2 frames and then 1, since 3 frames already cover
        // 40 ms.
        for (until += seconds; host.Frames.Time() < until;) host.Frames.RunFrame(1.f / 60);
    };
    const auto draw = [&](const std::string& name, int index) {
        display.Draw();
        SavePng(ReadPixels(desk.Device.Screen()), fmt::format("{}-{:02}.png", name, index));
    };
    auto all = samples::All();
    all.push_back({"Demo", [](samples::SamplePlayer& player) {
                       return engine::Entry<engine::IScreen>(*engine::Build<DemoScreenPresenter>(player.Module(), {}));
                   }});
    const auto screen = FindSample(all, words.empty() ? "" : words.front()).Open(host);
    // A film begins at once, with the way in or with what the last tap did.
    bool isFilmed = false;
    // The cap keeps the offset within the span when there are no words, as subspan beyond the end
    // is undefined.
    for (const std::string& name : words.subspan(std::min<std::size_t>(words.size(), 1))) {
        isFilmed = name.starts_with("film:");
        if (isFilmed) {
            Film(name, pass, draw);
            continue;
        }
        // The second passes before the step, so a tap meets a screen that had time to answer the
        // last one. "wait" adds nothing to it.
        pass(1);
        if (name == "tools") app::OpenDeveloperMenu(host);
        else if (name != "wait") Tap(host, name);
    }
    // After a film no more time passes, so the final picture shows the film's last moment.
    if (!isFilmed) pass(1);
    display.Draw();
}

}   // namespace view
