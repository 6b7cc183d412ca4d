/*
 * Declares the scene object behind the on-screen log, which asks for ticks to stay current. The
 * constructor takes the services, and the log itself is made later in OnCreate from them and the
 * flags below.
 */
#pragma once
#include <boost/describe/class.hpp>
#include <memory>

#include "base/Container.h"
#include "engine/runtime/SceneSingletons.h"

namespace base {
class Clock;
}
namespace platform {
class Button;
class IDevice;
class ScrollView;
class Templates;
}   // namespace platform

namespace engine {

class ConsoleLog;
class LogContainer;

/// Shows the engine log over the game.
class Console final : public SingletonSceneObject {
public:
    Console(platform::Templates& templates, LogContainer& lines, const Clock& clock, Lazy<platform::IDevice> device);
    // Defined in the .cpp, where ConsoleLog is a complete type; the unique_ptr could not delete it
    // here.
    ~Console() override;

protected:
    void OnCreate() override;
    void OnTick() override;
    bool WantsTick() const override { return true; }

private:
    void ShowLogs();

    platform::Templates& _templates;
    LogContainer& _lines;
    const Clock& _clock;
    Lazy<platform::IDevice> _device;
    // Empty until OnCreate.
    std::unique_ptr<ConsoleLog> _log;

    // All but _visible are starting values that OnCreate copies into the log; the button for
    // automatic writing changes the log's copy, not this one.
    bool _visible = true, _autoWriteFile = true, _showFrameNumber = false, _showTime = false, _showDeltaTime = false;
    platform::Handle<platform::Button> _visibleButton, _deInit, _autoWrite, _dumpToFile, _clear, _loadAutoLog;
    platform::Handle<platform::SceneObject> _area, _texts;   // all but the first button; what holds the texts
    platform::Handle<platform::ScrollView> _scroll;

    // A new member must be listed here as well before Boost.Describe can see it.
    BOOST_DESCRIBE_CLASS(Console, (), (), (),
                         (_visible, _autoWriteFile, _showFrameNumber, _showTime, _showDeltaTime, _visibleButton,
                          _deInit, _autoWrite, _dumpToFile, _clear, _loadAutoLog, _area, _texts, _scroll))
};

}   // namespace engine
