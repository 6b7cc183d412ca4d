/*
 * Adds up time and counts for bracketed code and writes them as text. Opening a bracket starts its
 * entry and pushes it on a stack; EndSample stops whichever entry is on top, so brackets must
 * close in the reverse order of opening. Entries are referred to by pointer from the stack and the
 * name map, so they must not move once measuring has begun.
 */
#include "engine/diagnostics/SampleTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>

#include "base/log/EngineLog.h"

namespace engine {
namespace {
// An entry keeps only a reference to its clock, so the default one needs an object that lasts, not
// a temporary.
const SampleEntry::Clock kSteadyClock = std::chrono::steady_clock::now;
}

SampleEntry::SampleEntry() : SampleEntry("FakeSampleEntry", kSteadyClock) { _isFake = true; }

std::string SampleEntry::GenerateShortName(std::string_view fullName) {
    std::string name;
    for (const char letter : fullName) {
        if (letter >= 'A' && letter <= 'Z') name += static_cast<char>(letter - 'A' + 'a');
        else if (letter < 'a' || letter > 'z') name += letter;
    }
    return name;
}

void SampleEntry::Begin() {
    // A nested Begin of the same entry leaves the start time alone and only raises the count.
    if (!std::exchange(_isRunning, true)) _began = _now();
    ++_samplesCount;
}

void SampleEntry::End() {
    // Begun at 0 ms and again at 2, ended at 5 and at 9, an entry gains 5 ms and two samples: the
    // second End finds the timer stopped.
    if (std::exchange(_isRunning, false)) _total += _now() - _began;
    const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(_total).count();
    // The longest time comes from differences between totals cut to whole milliseconds. Two runs
    // of 0.6 ms give totals of 0 and 1, hence a maximum of 1.
    _maxTime = std::max<std::int64_t>(_maxTime, time - std::exchange(_previousTime, time));
}

void SampleEntry::Reset() {
    // A bracket still open now adds no time at its End, so nothing from before the reset leaks in.
    _isRunning = false;
    _total = {};
    _samplesCount = 0;
    _maxTime = _previousTime = 0;
}

void SampleEntry::Append(std::string& text, const Columns& columns, double frameDivider) const {
    // The divider is one over the number of frames. With 24 ms in 40 brackets over 20 frames it is
    // 0.05, which gives 1.20 ms and 2.0 brackets per frame, and 0.60 ms per bracket.
    const double milliseconds = std::chrono::duration<double, std::milli>(_total).count();
    const auto add = [&text]<class... Args>(fmt::format_string<Args...> format, Args&&... args) {
        fmt::format_to(std::back_inserter(text), format, std::forward<Args>(args)...);
    };
    add("{}: ", columns.UseShortName ? _shortName : _name);
    if (columns.LogTimePerFrame) add("{:.2f}; ", milliseconds * frameDivider);
    if (columns.LogSamplesCountPerFrame) add("{:.1f}; ", _samplesCount * frameDivider);
    if (columns.LogSamplesCount) add("{}; ", _samplesCount);
    if (columns.LogTimePerSample && _samplesCount == 0) add("{}; ", "NaN");
    else if (columns.LogTimePerSample) add("{:.2f}; ", milliseconds / _samplesCount);
    add("{}{}", _maxTime, columns.UseShortName ? "" : "\n");
}

SampleTable::SampleTable(const std::vector<std::string>& fixed, SampleEntry::Clock now)
    : _now(std::move(now)), _stackRoom(std::max<std::size_t>(fixed.size(), 1)) {
    // Entries refer to the table's own clock, which is one reason the table cannot be copied. The
    // vector does not grow after this loop, so pointers into it stay good.
    for (const auto& name : fixed) _static.emplace_back(name, _now);
    _stack.reserve(_stackRoom);
}

void SampleTable::BeginSample(std::string_view name) {
    const auto known = _byName.find(name);
    if (known != _byName.end()) return Begin(*known->second);
    // A list keeps its elements in place as it grows, so the pointers in the map and on the stack
    // remain valid.
    SampleEntry& entry = _dynamic.emplace_back(std::string(name), _now);
    _byName.emplace(name, &entry);
    Begin(entry);
}

void SampleTable::Begin(SampleEntry& entry) {
    entry.Begin();
    // The vector could grow unasked; the room is tracked so that growth gets reported. With four
    // fixed samples, the fifth nested bracket warns and doubles the room to eight.
    if (_stack.size() == _stackRoom) {
        EngineLog::Warning(
            "Profile stack overflow detected, consider to increase default size or don't use dynamic samples.");
        _stack.reserve(_stackRoom *= 2);
    }
    _stack.push_back(&entry);
}

void SampleTable::EndSample() {
    if (_stack.empty()) return EngineLog::Warning("Attempt to finish profile sample when stack size is 0");
    _stack.back()->End();
    _stack.pop_back();
}

void SampleTable::CountFrame() { _frameDivider = 1 / static_cast<float>(++_frameCount); }

void SampleTable::Reset() {
    for (auto& entry : _static) entry.Reset();
    // Named entries are cleared but not removed, as open brackets and the map still point to them.
    for (auto& entry : _dynamic) entry.Reset();
    _frameCount = 0;
}

std::string SampleTable::GetDump() const { return Dump(ShowAllStaticSamples, ShowAllDynamicSamples); }
std::string SampleTable::GetDumpAll() const { return Dump(true, true); }

std::string SampleTable::Dump(bool allStatic, bool allDynamic) const {
    std::string text;
    const auto add = [&](const SampleEntry& entry) { entry.Append(text, Columns, _frameDivider); };
    if (allStatic) std::ranges::for_each(_static, add);
    else
        for (const std::size_t number : StaticSamplesToShow) add(_static.at(number));
    if (allDynamic) std::ranges::for_each(_dynamic, add);
    else
        for (const auto& name : DynamicSamplesToShow)
            if (const auto known = _byName.find(name); known != _byName.end()) add(*known->second);
    return text;
}

}   // namespace engine
