#pragma once
#include <chrono>
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Fwd.h"

namespace engine {

/// The running time of one bracketed piece of code, since the last reset.
class SampleEntry {
public:
    using Clock = std::function<std::chrono::steady_clock::time_point()>;
    struct Columns {
        bool UseShortName = false, LogTimePerFrame = true, LogSamplesCountPerFrame = true, LogSamplesCount = true,
             LogTimePerSample = true;
    };

    SampleEntry(std::string name, const Clock& now)
        : _now(now), _name(std::move(name)), _shortName(GenerateShortName(_name)) {}
    /// Stands in the place of one that is not there.
    SampleEntry();

    void Begin();   // nested ones share the timer: the inner end stops it
    void End();
    void Reset();
    /// "LoadLevel: 1.20; 2.0; 40; 0.60; 3": milliseconds per frame, brackets per frame, brackets, milliseconds per
    /// bracket, and the longest one. Short names stand in one line.
    void Append(std::string& text, const Columns& columns, double frameDivider) const;

    const std::string& Name() const noexcept { return _name; }
    int Count() const noexcept { return _samplesCount; }
    bool IsFake() const noexcept { return _isFake; }
    /// "LoadLevel" gives "ll", "Ai_Move2" gives "a_m2".
    static std::string GenerateShortName(std::string_view fullName);

private:
    const Clock& _now;
    std::string _name, _shortName;
    std::chrono::nanoseconds _total{0};
    std::chrono::steady_clock::time_point _began;
    bool _isRunning = false, _isFake = false;
    int _samplesCount = 0;
    std::int64_t _maxTime = 0, _previousTime = 0;   // whole milliseconds
};

/// Measures brackets: fixed ones by number, others by any name. One thread. Finding a fixed one is an array access; a
/// name allocates when it is first used.
class SampleTable {
public:
    explicit SampleTable(const std::vector<std::string>& fixed,
                         SampleEntry::Clock now = std::chrono::steady_clock::now);
    SampleTable(const SampleTable&) = delete;

    void BeginSample(std::size_t fixed) { Begin(_static.at(fixed)); }
    void BeginSample(std::string_view name);
    void EndSample();   // of the bracket that was opened last
    void CountFrame();
    void Reset();

    // Of those that are shown, in the order in which they were chosen; all if the flag says so
    bool ShowAllStaticSamples = false, ShowAllDynamicSamples = false;
    std::vector<std::size_t> StaticSamplesToShow;
    std::vector<std::string> DynamicSamplesToShow;
    SampleEntry::Columns Columns;
    std::string GetDump() const;
    std::string GetDumpAll() const;

    const std::vector<SampleEntry>& Fixed() const noexcept { return _static; }

private:
    void Begin(SampleEntry& entry);
    std::string Dump(bool allStatic, bool allDynamic) const;

    SampleEntry::Clock _now;
    std::vector<SampleEntry> _static;
    std::list<SampleEntry> _dynamic;   // in the order of first use
    std::map<std::string, SampleEntry*, std::less<>> _byName;
    std::vector<SampleEntry*> _stack;
    std::size_t _stackRoom;
    int _frameCount = 0;
    double _frameDivider = 1;
};

}   // namespace engine
