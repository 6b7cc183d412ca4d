/*
 * Answers the game's questions about the machine through SDL and, where SDL has no answer, through
 * POSIX calls. The system is asked anew at each question, so nothing here has to be refreshed.
 * Events take another path: SDL calls `Watch` as it queues them, and `Hear` raises the matching
 * event on the main thread or sets the quitting flag. Where the system fails, a fallback value or
 * a warning in the log takes the place of an error, except for the data folder.
 */
#include "platform/device/Device.h"

#include <SDL.h>
#include <fmt/format.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <pwd.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <stdexcept>

#include "base/log/EngineLog.h"

namespace platform {

Device::Device(FrameLoop& frames, App app, SDL_Window* window)
    : _frames(frames), _app(std::move(app)), _window(window) {
    // Phones stop the program right after these events, before it asks for the next ones: so they are heard at once.
    SDL_AddEventWatch(Watch, this);
}

Device::~Device() {
    // SDL finds the watch by function and pointer together, so both must be the same as in the
    // constructor. After this no new event comes in, and the flag below turns away what still
    // waits in the frame loop.
    SDL_DelEventWatch(Watch, this);
    *_alive = false;
}

int Device::Watch(void* self, SDL_Event* event) {
    static_cast<Device*>(self)->Hear(*event);
    // SDL ignores what a watch returns: the event stays in the queue either way.
    return 0;
}

void Device::Hear(const SDL_Event& event) {
    // SDL runs a watch on whichever thread queued the event. On the main thread the listeners
    // finish before SDL gets control back; from another thread the event waits for the frame loop.
    // `what` is a member of this object, so the task holds its own share of `_alive` and looks at
    // it before touching `what`.
    const auto raise = [this](const Event<>& what) {
        if (_frames.OnMainThread()) what.Raise();
        else
            _frames.Post([alive = _alive, &what] {
                if (*alive) what.Raise();
            });
    };
    switch (event.type) {
        case SDL_APP_TERMINATING:
        case SDL_APP_WILLENTERBACKGROUND:
            return raise(Suspending);
        case SDL_APP_DIDENTERFOREGROUND:
            return raise(Resumed);
        case SDL_APP_LOWMEMORY:
            return raise(LowMemory);
        case SDL_QUIT:
            _quitting = true;
    }
}

glm::ivec2 Device::ScreenSize() const {
    glm::ivec2 size{0};
    if (_window) SDL_GetWindowSizeInPixels(_window, &size.x, &size.y);
    return size;
}

float Device::DotsPerInch() const {
    float dots = 0;
    // Without a window the first display is asked.
    const int display = _window ? SDL_GetWindowDisplayIndex(_window) : 0;
    if (SDL_GetDisplayDPI(display, &dots, nullptr, nullptr) == 0 && dots > 0) return dots;
    return 96;   // what desktops assume that do not know it
}

IDevice::Area Device::SafeArea() const {
    const glm::ivec2 size = ScreenSize();
    if (!_window || !(SDL_GetWindowFlags(_window) & SDL_WINDOW_FULLSCREEN)) return {{0, 0}, size};
    // The system's bars, measured in points on the whole display, turned into the window's pixels.
    SDL_Rect whole, usable;
    const int display = SDL_GetWindowDisplayIndex(_window);
    if (SDL_GetDisplayBounds(display, &whole) != 0 || SDL_GetDisplayUsableBounds(display, &usable) != 0 ||
        whole.w <= 0 || whole.h <= 0)
        return {{0, 0}, size};
    // Multiplying before dividing keeps whole numbers exact: with a display of 400x800 points and
    // a window of 1200x2400 pixels, a bar of 40 points becomes 40 * 2400 / 800 = 120 pixels.
    const auto pixels = [&](int x, int y) { return glm::ivec2(x * size.x / whole.w, y * size.y / whole.h); };
    // Both rectangles lie on the desktop that all displays share, where a second display may begin
    // at x = 1920; the subtraction makes the corner relative to its own display.
    return {pixels(usable.x - whole.x, usable.y - whole.y), pixels(usable.w, usable.h)};
}

std::string Device::SystemLanguage() const {
    SDL_Locale* preferred = SDL_GetPreferredLocales();
    // The list is sorted by preference, so its first entry counts. It must be copied before the
    // list is freed.
    const std::string code = preferred && preferred->language ? preferred->language : "";
    SDL_free(preferred);
    return code;
}

std::string Device::Model() const {
    std::string name;
    // If the file is missing or its first line is empty, `name` stays empty and the next lines
    // build something like "Linux x86_64".
    std::getline(std::ifstream("/sys/devices/virtual/dmi/id/product_name"), name);
    utsname system{};
    if (name.empty() && uname(&system) == 0) name = fmt::format("{} {}", SDL_GetPlatform(), system.machine);
    return name;
}

std::filesystem::path Device::DataFolder() const {
#if defined(__linux__) && !defined(__ANDROID__)
    // SDL takes an empty variable for a folder, and knows no way without HOME.
    const auto variable = [](const char* name) -> std::string_view {
        const char* value = std::getenv(name);
        return value ? value : "";
    };
    // With "/data" in the variable and "game" as the id this gives "/data/game". The path is just
    // put together here, while `SDL_GetPrefPath` below also creates the folder.
    if (const auto data = variable("XDG_DATA_HOME"); !data.empty()) return std::filesystem::path(data) / _app.Id;
    // The user database is asked just when HOME is missing or empty.
    const passwd* user = variable("HOME").empty() ? getpwuid(getuid()) : nullptr;
    const std::filesystem::path home = user ? std::string_view(user->pw_dir) : variable("HOME");
    return home / ".local" / "share" / _app.Id;
#else
    char* folder = SDL_GetPrefPath("", _app.Id.c_str());
    if (!folder)
        throw std::runtime_error(
            fmt::format("There is no place to save the game ({}): allow this program to write there", SDL_GetError()));
    std::filesystem::path path = folder;
    SDL_free(folder);
    return path;
#endif
}

bool Device::IsNetworkReachable() const {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return true;   // it cannot be known, so trying is better than refusing
    bool reachable = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next) {
        const bool leadsOut = (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
        const int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
        reachable |= leadsOut && (family == AF_INET || family == AF_INET6);
    }
    freeifaddrs(all);
    return reachable;
}

void Device::OpenAddress(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0)
        EngineLog::Warning(fmt::format("{} cannot be opened: {}", address, SDL_GetError()));
}

std::string Device::Clipboard() const {
    char* text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Device::SetClipboard(const std::string& text) {
    if (SDL_SetClipboardText(text.c_str()) != 0)
        EngineLog::Warning(fmt::format("Nothing can be copied here: {}", SDL_GetError()));
}

}   // namespace platform
