#include "app/Program.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <system_error>
#include <utility>

#include "app/Modules.h"
#include "base/log/EngineLog.h"
#include "platform/input/Keyboard.h"
#include "platform/input/PointerInput.h"
#include "platform/ui/TextField.h"
#include "platform/ui/UserInterface.h"

namespace app {
namespace {

constexpr float kDotsPerInchOfOne = 160;   // where a pixel is as wide as what fingers count in
constexpr float kFewestDotsPerInch = 96;   // a television has fewer, but a mouse slips there by as many
constexpr std::uint32_t kUnseenFrameMilliseconds = 16;

}   // namespace

const platform::Device::App Program::kApp{"varnhold", "1.0"};

Program::Program(platform::GraphicsDevice& window, Beginning beginning)
    : _window(window),
      _device(*_frames, kApp, _window.Window()),
      _beginning(std::move(beginning)),
      _crashReporter(*_frames, _device, *_beginning.Clock),
      _host(_frames, platform::ContentPaths::Find(), _device.DataFolder() / "preferences", _device.SystemLanguage()),
      _renderer(_window),
      _models(_host.Services->Get<platform::ContentPaths>()),
      _display(_window, _renderer, _models, _host) {
    _host.Services->Instance<base::Clock>(_beginning.Clock);
    _host.Services->Instance(_beginning.Chance);
    _host.Services->Borrow<platform::Device, platform::IDevice>(_device);
    _host.Services->Borrow<engine::CrashReporter>(_crashReporter);
    AddModules(_host);
    if (_beginning.AddMore) _beginning.AddMore(_host);
    _host.Start();
    _host.Pointer().SetDensity(std::max(_device.DotsPerInch(), kFewestDotsPerInch) / kDotsPerInchOfOne);
    FitScreen();
    _onInput = _frames->Input.Subscribe([this] { TakeInput(); });
    _onDraw = _frames->Draw.Subscribe([this] {
        if (IsSeen()) _display.Draw();
    });
    const base::Task<> game = _beginning.Play(_host);
    if (game.Status() == base::TaskStatus::Failed) game.GetResult();   // the starter tells the player
    Forget(game, "the game");
}

bool Program::Run() {
    // What fails before the window is seen goes to the starter, who tells the player.
    _display.OpenInSteps();
    _display.Draw();   // the first time takes long, and the window would stand there black
    SDL_ShowWindow(_window.Window());
    try {
        RunFrames();
    } catch (const std::exception&) {
        base::EngineLog::Exception(std::current_exception(), "a frame");   // the reporter hears it
    }
    return !_crashReporter.HasEndedGame();
}

void Program::RunFrames() {
    using Clock = std::chrono::steady_clock;
    try {
        _speaker.emplace(base::Ref(&_host.Services->Get<platform::Audio>()));   // nothing is heard before it is seen
    } catch (const std::system_error& refused) {   // it needs a thread, and the game goes on without it
        base::EngineLog::Error(fmt::format("No sound: {}", refused.what()));
    }
    bool wasSeen = true;
    for (auto before = Clock::now(); !_device.IsQuitting();) {
        const auto now = Clock::now();
        const bool isSeen = IsSeen();
        if (_speaker && std::exchange(wasSeen, isSeen) != isSeen) _speaker->Pause(!isSeen);
        // Minimised, it waits as on a phone: foes would strike, and a fallen hero's time run out, before nobody.
        RunFrame(isSeen ? std::chrono::duration<float>(now - before).count() : 0);
        if (!isSeen) SDL_Delay(kUnseenFrameMilliseconds);   // no display sets the pace
        before = now;
    }
}

void Program::RunFrame(float seconds) {
    _frames->RunFrame(seconds);
    if (IsSeen()) _window.Present();
}

bool Program::IsSeen() const {
    return !(SDL_GetWindowFlags(_window.Window()) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
}

void Program::TakeInput() {
    auto& typing = _host.Services->Get<platform::TextFocus>();
    auto& keyboard = _host.Services->Get<platform::Keyboard>();
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (_speaker) _speaker->Take(event);
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) FitScreen();
        else if (!typing.Take(event) && !keyboard.Take(event)) _host.Pointer().Take(event, _window.Size());
    }
}

void Program::FitScreen() {
    _window.Resize(_device.ScreenSize());
    const glm::ivec2 size = _window.Size();
    const auto safe = _device.SafeArea();
    _host.Ui().SetScreen(size, static_cast<float>(safe.From.y),
                         static_cast<float>(std::max(size.y - safe.From.y - safe.Size.y, 0)));
}

}   // namespace app
