/*
 * Owns the sample table that the brackets write to between OnCreate and OnDestroy, and shows its
 * dump on the panel about once a second while visible. OnCreate copies the scene's settings into
 * the table; from then on the debug menu changes the table directly, so the copied fields no
 * longer matter. Dumps on request go to the log and to a file.
 */
#include "engine/diagnostics/Profiler.h"

#include <fmt/format.h>

#include <algorithm>
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>

#include "base/Clock.h"
#include "base/log/EngineLog.h"
#include "base/storage/SafeFile.h"
#include "base/tasks/Frames.h"
#include "engine/diagnostics/Profile.h"
#include "platform/device/IDevice.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Button.h"
#include "platform/ui/Text.h"

namespace engine {
namespace {

constexpr double kSecondsBetweenTexts = 1;

std::vector<std::string> NamesOfSamples() {
    std::vector<std::string> names;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<ProfileSample>>(
        [&](auto one) { names.emplace_back(one.name); });
    // The table finds a fixed sample by the number of its enumerator, so the names must keep the
    // order of the enumeration and `Count` must stay last: DrawInterface is 1 and so is its name's
    // index.
    names.pop_back();   // `Count`
    return names;
}

std::string Flag(const char* name, bool value) { return fmt::format("{} {}", name, value ? "True" : "False"); }

}   // namespace

Profiler::Profiler(const Clock& clock, Lazy<platform::IDevice> device)
    : _clock(clock), _device(device), _samples(NamesOfSamples()) {}

void Profiler::OnCreate() {
    if (!IsOn) throw std::logic_error("Profiler disabled but something trying to access it!");
    _samples.ShowAllStaticSamples = _showAllStaticSamples;
    _samples.ShowAllDynamicSamples = _showAllDynamicSamples;
    for (const ProfileSample sample : _staticSamplesToShow)
        _samples.StaticSamplesToShow.push_back(static_cast<std::size_t>(sample));
    _samples.DynamicSamplesToShow = _dynamicSamplesToShow;
    // These go in by position and are all bool, so their order must follow the members of Columns;
    // a swap would still compile.
    _samples.Columns = {_useShortName, _logTimePerFrame, _logSamplesCountPerFrame, _logSamplesCount, _logTimePerSample};
    _buttonDump->Clicked.SubscribeForever([this] { DumpFromPanel(); });
    _buttonReset->Clicked.SubscribeForever([this] { Reset(); });
    _panel->SetActive(_visible);
    // Published last, so that no bracket writes to a table that is only half set up.
    ProfileBracket::Table = &_samples;
}

void Profiler::OnDestroy() {
    // If another profiler has put its own table here since, that one stays.
    if (ProfileBracket::Table == &_samples) ProfileBracket::Table = nullptr;
}

void Profiler::SetVisible(bool visible) {
    _visible = visible;
    _panel->SetActive(visible);
}

void Profiler::Reset() {
    _samples.Reset();
    // Zero makes the next tick with a visible panel redraw it, instead of leaving old numbers up
    // for the rest of the second.
    _timeToUpdate = 0;
}

void Profiler::OnTick() {
    // Frames count while the panel is hidden too, because brackets go on measuring then and the
    // averages per frame need both.
    _samples.CountFrame();
    const double now = GetScene().GetFrames().Time(TimeKind::Unscaled);
    if (!_visible || now <= _timeToUpdate) return;
    _text->SetText(_samples.GetDump());
    _timeToUpdate = now + kSecondsBetweenTexts;
}

void Profiler::DumpToFile(const std::string& text) {
    // Logged before the file is written, so the text is kept even if the disk refuses.
    EngineLog::Warning(text);
    const auto now = _clock.UtcNow().Split();
    const auto name = fmt::format("profiler_dump_{:04}-{:02}-{:02} {:02}.{:02}.{:02}.txt", now.Year, now.Month, now.Day,
                                  now.Hour, now.Minute, now.Second);
    WriteFileSafely(_device->DataFolder() / "Logs" / name, text);
}

/// A full disk ends no game.
void Profiler::DumpFromPanel() {
    // The panel's button comes through here, so a failed write ends as a log entry and a message
    // on the panel. Other callers of Dump get the exception.
    try {
        Dump();
    } catch (const std::exception& error) {
        EngineLog::Error(std::current_exception(), "Dump");
        _text->SetText(error.what());
    }
}

void Profiler::BuildDebugMenu(IDebugMenu& debugMenu, DebugSubMenu& parent) {
    const auto page = New<DebugSubMenu>(debugMenu, "Profiler");
    parent.Add(page);
    // The items keep references to the table's own fields, so a switch takes effect at the next
    // dump. They must not be used after the profiler is gone.
    const auto addFlag = [&](const char* name, bool& value) {
        page->Add([name, &value] { return Flag(name, value); }, [&value] { value = !value; });
    };
    const auto addClear = [&](const char* name, auto& list) {
        page->Add([name, &list] { return fmt::format("{} {}", name, list.size()); }, [&list] { list.clear(); });
    };
    page->Add([this] { return Flag("Visible", _visible); }, [this] { SetVisible(!_visible); });
    addFlag("Show All Static Samples", _samples.ShowAllStaticSamples);
    addFlag("Show All Dynamic Samples", _samples.ShowAllDynamicSamples);
    addClear("Clear Static Samples To Show", _samples.StaticSamplesToShow);
    addClear("Clear Dynamic Samples To Show", _samples.DynamicSamplesToShow);
    page->Add("Reset", [this] { Reset(); });
    page->Add("Dump", [this] { Dump(); });
    page->Add("Dump All", [this] { DumpAll(); });

    const auto samples = New<DebugSubMenu>(debugMenu, "StaticSamples");
    page->Add(samples);
    for (std::size_t i = 0; i < _samples.Fixed().size(); ++i) {
        const auto name = [this, i] {
            const bool isShown = std::ranges::count(_samples.StaticSamplesToShow, i) > 0;
            return Flag(_samples.Fixed()[i].Name().c_str(), isShown);
        };
        samples->Add(name, [this, i] { ToggleStatic(i); });
    }
}

void Profiler::ToggleStatic(std::size_t sample) {
    auto& shown = _samples.StaticSamplesToShow;
    // Nothing erased means that the sample was not shown, so it goes to the front and leads the
    // dump. With 0 and 2 shown, toggling 3 gives 3, 0, 2, and toggling 0 then gives 3, 2.
    if (std::erase(shown, sample) == 0) shown.insert(shown.begin(), sample);
}

}   // namespace engine
