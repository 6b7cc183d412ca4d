#pragma once
#include <boost/describe/class.hpp>

#include "base/Container.h"
#include "engine/diagnostics/DebugMenuItems.h"
#include "engine/diagnostics/Profile.h"
#include "engine/diagnostics/SampleTable.h"
#include "engine/runtime/SceneSingletons.h"

namespace base {
class Clock;
}
namespace platform {
class Button;
class IDevice;
class Text;
}   // namespace platform

namespace engine {

/// Collects what `PROFILE` measures, and shows it over the game. There is one at a time.
class Profiler final : public SingletonSceneObject {
public:
    /// Without `PROFILE` in the program there is nothing to show, and bringing it up is an error.
#ifdef NDEBUG
    static constexpr bool IsOn = false;
#else
    static constexpr bool IsOn = true;
#endif

    Profiler(const Clock& clock, Lazy<platform::IDevice> device);

    SampleTable& Samples() noexcept { return _samples; }
    bool IsVisible() const noexcept { return _visible; }
    void SetVisible(bool visible);
    void Reset();
    // To the log and a file in the folder Logs; raise an error if the disk refuses
    void Dump() { DumpToFile(_samples.GetDump()); }
    void DumpAll() { DumpToFile(_samples.GetDumpAll()); }

    /// Adds its page.
    void BuildDebugMenu(IDebugMenu& debugMenu, DebugSubMenu& parent);

protected:
    void OnCreate() override;
    void OnTick() override;
    bool WantsTick() const override { return true; }
    void OnDestroy() override;

private:
    void DumpToFile(const std::string& text);
    void DumpFromPanel();
    void ToggleStatic(std::size_t sample);

    const Clock& _clock;
    Lazy<platform::IDevice> _device;
    SampleTable _samples;
    double _timeToUpdate = 0;   // unscaled seconds

    bool _visible = true, _showAllStaticSamples = false, _showAllDynamicSamples = false, _useShortName = false,
         _logTimePerFrame = true, _logSamplesCountPerFrame = true, _logSamplesCount = true, _logTimePerSample = true;
    std::vector<ProfileSample> _staticSamplesToShow;   // from the start, where not all are shown
    std::vector<std::string> _dynamicSamplesToShow;
    platform::Handle<platform::SceneObject> _panel;
    platform::Handle<platform::Text> _text;
    platform::Handle<platform::Button> _buttonDump, _buttonReset;

    BOOST_DESCRIBE_CLASS(Profiler, (), (), (),
                         (_visible, _showAllStaticSamples, _showAllDynamicSamples, _useShortName, _logTimePerFrame,
                          _logSamplesCountPerFrame, _logSamplesCount, _logTimePerSample, _staticSamplesToShow,
                          _dynamicSamplesToShow, _panel, _text, _buttonDump, _buttonReset))
};

}   // namespace engine
