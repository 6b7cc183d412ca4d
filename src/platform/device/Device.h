/*
 * Declares the SDL implementation of `IDevice`. It lives between two sides: SDL, which may report
 * events on any thread, and the frame loop, which brings them to the main thread.
 */
#pragma once
#include <atomic>
#include <memory>

#include "base/Tasks.h"
#include "platform/device/IDevice.h"

struct SDL_Window;
union SDL_Event;

namespace platform {

/// The machine this program runs on.
class Device final : public IDevice {
public:
    struct App {
        std::string Id, Version;
    };
    /// Without a window there is no screen: its size is 0.
    Device(FrameLoop& frames, App app, SDL_Window* window);
    ~Device() override;

    glm::ivec2 ScreenSize() const override;
    float DotsPerInch() const override;
    Area SafeArea() const override;
    std::string SystemLanguage() const override;
    std::string Model() const override;
    std::string AppId() const override { return _app.Id; }
    std::string AppVersion() const override { return _app.Version; }
    std::filesystem::path DataFolder() const override;
    bool IsNetworkReachable() const override;
    void OpenAddress(const std::string& address) override;
    std::string Clipboard() const override;
    void SetClipboard(const std::string& text) override;
    // Just sets the flag that SDL_QUIT sets too; whoever runs the frames has to ask `IsQuitting`.
    // Nothing in this class takes it back.
    void Quit() override { _quitting = true; }
    bool IsQuitting() const override { return _quitting; }

private:
    void Hear(const SDL_Event& event);
    static int Watch(void* self, SDL_Event* event);

    // Kept by reference, so the loop must outlive this object.
    FrameLoop& _frames;
    App _app;
    // Not owned: the destructor leaves the window open. May be null.
    SDL_Window* _window;
    // Atomic because `Hear` may set it on another thread than the one that reads it.
    std::atomic<bool> _quitting = false;
    std::shared_ptr<bool> _alive = std::make_shared<bool>(true);   // for what other threads have posted
};

}   // namespace platform
