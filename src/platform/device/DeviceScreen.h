#pragma once
#include <glm/vec2.hpp>
#include <string>
#include <vector>

#include "platform/device/IDevice.h"

struct SDL_Window;

namespace platform {

enum class ScreenOrientation { Auto, LandscapeLeft, LandscapeRight, Portrait, PortraitUpsideDown };

/// The screen that a window stands on: its settings, and a size for tools that lay themselves out. That size changes by
/// `SetResolution` alone; who calls `CheckResolutionChange` once a frame lets it follow a turned phone, too.
class DeviceScreen final : public virtual Object {
public:
    struct Resolution {
        int Width = 0, Height = 0, RefreshRate = 0;
        std::string ToString() const { return std::to_string(Width) + "x" + std::to_string(Height); }
        bool operator==(const Resolution&) const = default;
    };
    struct Rect {
        float X = 0, Y = 0, Width = 0, Height = 0;
        bool operator==(const Rect&) const = default;
    };

    DeviceScreen(SDL_Window* window, const IDevice& device);

    Event<int, int> EventResolutionChange;   // width and height
    int Width() const noexcept { return _width; }
    int Height() const noexcept { return _height; }
    // Of the display itself
    int OrigWidth() const noexcept { return _native.Width; }
    int OrigHeight() const noexcept { return _native.Height; }
    std::string OrigResolution() const { return _native.ToString(); }   // "1080x2340"
    void SetResolution(int newWidth, int newHeight);
    bool ResolutionChangedLastFrame() const noexcept { return _resolutionChangedLastFrame; }
    void CheckResolutionChange();   // does nothing once after `SetResolution`
    /// From shares of the screen to pixels.
    Rect ConvertToScreenRect(const Rect& shares) const noexcept;

    // As the system says now
    Resolution CurrentResolution() const;
    std::vector<Resolution> Resolutions() const;
    float Dpi() const { return _device.DotsPerInch(); }
    IDevice::Area SafeArea() const { return _device.SafeArea(); }
    ScreenOrientation Orientation() const;   // `Auto` if it cannot be known
    /// Holds the screen that way; `Auto` lets it turn again. Phones ask for this and the next when the window changes.
    void SetOrientation(ScreenOrientation orientation);
    bool FullScreen() const;
    void SetFullScreen(bool on);
    /// When the screen goes dark that nobody touches: `kNeverSleeps`; any other number leaves it to the system.
    int SleepTimeout() const;
    void SetSleepTimeout(int timeout);
    static constexpr int kNeverSleeps = -1, kSleepsAsSystem = -2;

    // Whether the screen may turn that way by itself. If it may not turn at all it stays as it is.
    bool AutorotateToLandscapeLeft() const { return Autorotates(ScreenOrientation::LandscapeLeft); }
    bool AutorotateToLandscapeRight() const { return Autorotates(ScreenOrientation::LandscapeRight); }
    bool AutorotateToPortrait() const { return Autorotates(ScreenOrientation::Portrait); }
    bool AutorotateToPortraitUpsideDown() const { return Autorotates(ScreenOrientation::PortraitUpsideDown); }
    void SetAutorotateToLandscapeLeft(bool on) { SetAutorotates(ScreenOrientation::LandscapeLeft, on); }
    void SetAutorotateToLandscapeRight(bool on) { SetAutorotates(ScreenOrientation::LandscapeRight, on); }
    void SetAutorotateToPortrait(bool on) { SetAutorotates(ScreenOrientation::Portrait, on); }
    void SetAutorotateToPortraitUpsideDown(bool on) { SetAutorotates(ScreenOrientation::PortraitUpsideDown, on); }

private:
    bool Autorotates(ScreenOrientation to) const;
    void SetAutorotates(ScreenOrientation to, bool on);
    void Turn();

    SDL_Window* _window;
    const IDevice& _device;
    int _width, _height;
    Resolution _native;
    bool _resolutionChangedLastFrame = false;
    ScreenOrientation _orientation = ScreenOrientation::Auto;   // as it was set
    std::vector<ScreenOrientation> _turns;                      // where it may turn by itself
};

}   // namespace platform
