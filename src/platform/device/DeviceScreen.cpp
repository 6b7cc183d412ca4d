/*
 * Keeps the size that tools lay themselves out by, and passes the other screen settings on to SDL.
 * The size is stored here and changes through `SetResolution`, which resizes the window and tells
 * the listeners; `CheckResolutionChange` takes the same way when the window has changed by itself.
 * Orientation settings meet in `Turn`, which writes them into one SDL hint. Until one of them is
 * set, that hint is left alone.
 */
#include "platform/device/DeviceScreen.h"

#include <SDL.h>

#include <algorithm>
#include <glm/common.hpp>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace platform {
namespace {

constexpr auto kOrientations = {ScreenOrientation::LandscapeLeft, ScreenOrientation::LandscapeRight,
                                ScreenOrientation::Portrait, ScreenOrientation::PortraitUpsideDown};

/// As the system's setting names them.
std::string_view NameOf(ScreenOrientation orientation) {
    // Indexed by the enum's value, so the order must follow `ScreenOrientation`: `Auto` is 0 and
    // has no name, `Portrait` is 3.
    constexpr std::string_view names[] = {"", "LandscapeLeft", "LandscapeRight", "Portrait", "PortraitUpsideDown"};
    return names[static_cast<int>(orientation)];
}

DeviceScreen::Resolution ResolutionOf(const SDL_DisplayMode& mode) { return {mode.w, mode.h, mode.refresh_rate}; }

}   // namespace

DeviceScreen::DeviceScreen(SDL_Window* window, const IDevice& device)
    : _window(window),
      _device(device),
      _width(device.ScreenSize().x),
      _height(device.ScreenSize().y),
      _turns(kOrientations) {
    SDL_DisplayMode native{};
    // If the display cannot be asked, the native resolution stays 0x0.
    if (SDL_GetDesktopDisplayMode(SDL_GetWindowDisplayIndex(window), &native) == 0) _native = ResolutionOf(native);
}

void DeviceScreen::SetResolution(int newWidth, int newHeight) {
    _width = newWidth;
    _height = newHeight;
    // The window's size is set in points, of which one may be several pixels.
    const glm::ivec2 pixels = glm::max(_device.ScreenSize(), 1);
    glm::ivec2 points{0};
    SDL_GetWindowSize(_window, &points.x, &points.y);
    // If 400 points are 1200 pixels wide, a new width of 600 pixels asks for 600 * 400 / 1200 =
    // 200 points. When `CheckResolutionChange` passes the size the window already has, the same
    // sum gives back its present points.
    SDL_SetWindowSize(_window, newWidth * points.x / pixels.x, newHeight * points.y / pixels.y);
    _resolutionChangedLastFrame = true;
    // Raised last, so listeners that ask for `Width` and `Height` get the new size.
    EventResolutionChange.Raise(newWidth, newHeight);
}

void DeviceScreen::CheckResolutionChange() {
    // The window may not have its new size yet right after `SetResolution`, and comparing now
    // could undo what was asked for. So one call is skipped, also after a change that was found
    // here.
    if (std::exchange(_resolutionChangedLastFrame, false)) return;
    const glm::ivec2 now = _device.ScreenSize();
    if (now != glm::ivec2(_width, _height)) SetResolution(now.x, now.y);
}

DeviceScreen::Rect DeviceScreen::ConvertToScreenRect(const Rect& shares) const noexcept {
    const auto width = static_cast<float>(_width), height = static_cast<float>(_height);
    return {shares.X * width, shares.Y * height, shares.Width * width, shares.Height * height};
}

DeviceScreen::Resolution DeviceScreen::CurrentResolution() const {
    SDL_DisplayMode mode{};
    // On failure `mode` stays zeroed and the answer is 0x0.
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(_window), &mode);
    return ResolutionOf(mode);
}

std::vector<DeviceScreen::Resolution> DeviceScreen::Resolutions() const {
    std::vector<Resolution> all;
    const int display = SDL_GetWindowDisplayIndex(_window);
    SDL_DisplayMode mode{};
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i)
        if (SDL_GetDisplayMode(display, i, &mode) == 0) all.push_back(ResolutionOf(mode));
    return all;
}

ScreenOrientation DeviceScreen::Orientation() const {
    switch (SDL_GetDisplayOrientation(SDL_GetWindowDisplayIndex(_window))) {
        case SDL_ORIENTATION_LANDSCAPE:
            return ScreenOrientation::LandscapeLeft;
        case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
            return ScreenOrientation::LandscapeRight;
        case SDL_ORIENTATION_PORTRAIT:
            return ScreenOrientation::Portrait;
        case SDL_ORIENTATION_PORTRAIT_FLIPPED:
            return ScreenOrientation::PortraitUpsideDown;
        case SDL_ORIENTATION_UNKNOWN:
            break;
    }
    return ScreenOrientation::Auto;
}

void DeviceScreen::SetOrientation(ScreenOrientation orientation) {
    _orientation = orientation;
    Turn();
}

bool DeviceScreen::FullScreen() const { return (SDL_GetWindowFlags(_window) & SDL_WINDOW_FULLSCREEN) != 0; }

void DeviceScreen::SetFullScreen(bool on) {
    // The desktop kind of full screen keeps the display's own mode and fits the window to it.
    if (SDL_SetWindowFullscreen(_window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) != 0)
        throw std::runtime_error(std::string("The window cannot change to or from the whole screen: ") +
                                 SDL_GetError());
}

// SDL knows just on or off, so a timeout of 30 reads back as `kSleepsAsSystem`.
int DeviceScreen::SleepTimeout() const { return SDL_IsScreenSaverEnabled() ? kSleepsAsSystem : kNeverSleeps; }
void DeviceScreen::SetSleepTimeout(int timeout) {
    timeout == kNeverSleeps ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

bool DeviceScreen::Autorotates(ScreenOrientation to) const { return std::ranges::find(_turns, to) != _turns.end(); }

void DeviceScreen::SetAutorotates(ScreenOrientation to, bool on) {
    // Removing it first keeps each orientation in the list at most once, however often it is
    // switched on.
    std::erase(_turns, to);
    if (on) _turns.push_back(to);
    Turn();
}

// Writes the allowed orientations as names with spaces between, such as "LandscapeLeft Portrait ".
// Later steps overrule earlier ones: an empty list is replaced by the way the screen stands now,
// and a fixed orientation replaces either.
void DeviceScreen::Turn() {
    std::string names;
    for (const auto orientation : _turns) names.append(NameOf(orientation)).append(" ");
    // An empty setting would allow everything.
    if (_turns.empty()) names = NameOf(Orientation());
    if (_orientation != ScreenOrientation::Auto) names = NameOf(_orientation);
    SDL_SetHint(SDL_HINT_ORIENTATIONS, names.c_str());
}

}   // namespace platform
