#pragma once
#include <optional>

#include "app/Display.h"
#include "engine/Host.h"
#include "engine/diagnostics/CrashReporter.h"
#include "platform/audio/Audio.h"
#include "platform/device/Device.h"
#include "platform/render/ModelStore.h"
#include "platform/render/SceneRenderer.h"
#include "platform/window/GraphicsDevice.h"

namespace app {

/// The game on this machine, from the window to the sound.
class Program {
public:
    explicit Program(const platform::GraphicsDevice::Options& window);

    /// Until the player closes it or the game asks to quit.
    void Run();
    /// `seconds` after the frame before. Nothing is drawn while the window is hidden or minimised.
    void RunFrame(float seconds);

    engine::Host& Host() noexcept { return _host; }
    platform::IDevice& Device() noexcept { return _device; }
    const platform::GraphicsDevice& Window() const noexcept { return _window; }

private:
    bool IsSeen() const;
    void TakeInput();
    void FitScreen();

    // What was made first goes last: the frames delete what is left, which may hold pictures of the window's card.
    platform::GraphicsDevice _window;
    std::shared_ptr<base::FrameLoop> _frames = std::make_shared<base::FrameLoop>();
    platform::Device _device;
    base::SystemClock _clock;
    engine::CrashReporter _crashReporter;
    engine::Host _host;
    platform::SceneRenderer _renderer;
    platform::ModelStore _models;
    Display _display;
    platform::Speaker _speaker;
    base::Subscription _onInput, _onDraw;
};

}   // namespace app
