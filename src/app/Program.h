#pragma once
#include <functional>
#include <optional>

#include "app/Display.h"
#include "base/Clock.h"
#include "base/Random.h"
#include "base/threads/FramesScope.h"
#include "engine/Host.h"
#include "engine/diagnostics/CrashReporter.h"
#include "platform/audio/Speaker.h"
#include "platform/device/Device.h"
#include "platform/render/ModelStore.h"
#include "platform/render/SceneRenderer.h"
#include "platform/window/GraphicsDevice.h"

namespace app {

/// What the program plays, and by which clock and chance.
struct Beginning {
    /// Starts when all services stand, and goes on until the program ends.
    std::function<base::Task<>(engine::Host&)> Play;
    /// Adds what the game's own modules do not have.
    std::function<void(engine::Host&)> AddMore = {};
    base::Ref<base::Clock> Clock = base::New<base::SystemClock>();
    base::Ref<base::Random> Chance = base::New<base::Random>();   // with a seed, all draws come again
};

/// The game on this machine, from the window to the sound.
class Program {
public:
    static const platform::Device::App kApp;

    /// The window must outlive it, and may show another program afterwards.
    Program(platform::GraphicsDevice& window, Beginning beginning);

    /// Until the player closes it or the game asks to quit. False: a failure ended it, and the log says which.
    bool Run();
    /// `seconds` after the frame before. Nothing is drawn while the window is hidden or minimised.
    void RunFrame(float seconds);

    engine::Host& Host() noexcept { return _host; }
    platform::IDevice& Device() noexcept { return _device; }
    const platform::GraphicsDevice& Window() const noexcept { return _window; }

private:
    void RunFrames();
    bool IsSeen() const;
    void TakeInput();
    void FitScreen();

    platform::GraphicsDevice& _window;
    // What was made first goes last: the frames delete what is left.
    std::shared_ptr<base::FrameLoop> _frames = std::make_shared<base::FrameLoop>();
    base::FramesScope _context{*_frames};
    platform::Device _device;
    Beginning _beginning;
    engine::CrashReporter _crashReporter;
    engine::Host _host;
    platform::SceneRenderer _renderer;
    platform::ModelStore _models;
    Display _display;
    std::optional<platform::Speaker> _speaker;   // while it runs
    base::Subscription _onInput, _onDraw;
};

}   // namespace app
