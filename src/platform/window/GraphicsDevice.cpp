#include "platform/window/GraphicsDevice.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>
#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "base/log/EngineLog.h"

namespace platform {

#ifndef NDEBUG
/// The driver names the call and what is wrong with it, and does so inside the call.
static void ReportFaults() {
    if (!epoxy_has_gl_extension("GL_KHR_debug")) return;
    const GLDEBUGPROC hear = [](GLenum source, GLenum type, GLuint, GLenum, GLsizei, const GLchar* message,
                                const void*) {
        if (source == GL_DEBUG_SOURCE_API && type == GL_DEBUG_TYPE_ERROR)
            base::EngineLog::Error(std::string(kGlFault) + message);
    };
    glDebugMessageCallbackKHR(hear, nullptr);
    glEnable(GL_DEBUG_OUTPUT);
    glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS);
}
#endif

/// What is as large as a page's picture goes back to the system with its page. By itself the library keeps all that was
/// ever taken. Smaller things come and go in each frame, and must not.
static void ReturnLargeMemory() {
#ifdef __GLIBC__
    mallopt(M_MMAP_THRESHOLD, 2 << 20);
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
#endif
}

void GraphicsDevice::ReturnFreeMemory() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}

/// Many drivers map a file of their cache into memory, and where the disk has no room for it, the first shader ends the
/// program. Without the cache it only starts more slowly.
static void SpareFullDisk() {
    constexpr std::uintmax_t kRoomForCache = 16 << 20;
    const char *own = std::getenv("MESA_SHADER_CACHE_DIR"), *all = std::getenv("XDG_CACHE_HOME"),
               *home = std::getenv("HOME");
    std::filesystem::path folder = own ? own : all ? all : std::string(home ? home : "") + "/.cache";
    std::error_code unknown;   // then there seems to be room
    while (!std::filesystem::exists(folder, unknown) && folder.has_relative_path()) folder = folder.parent_path();
    if (std::filesystem::space(folder, unknown).available < kRoomForCache)
        SDL_setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);
}

/// In the middle of what panels leave of the desktop, and smaller where that is less: not every window manager sees to
/// it. It gives up height first, down to 9:16, as small print is lost with the width.
static SDL_Rect FitDesktop(glm::ivec2 size) {
    SDL_Rect room;
    // Some window managers name an empty area, or one beside the display.
    const bool isKnown = SDL_GetDisplayUsableBounds(0, &room) == 0 && !SDL_RectEmpty(&room);
    if (!isKnown && (SDL_GetDisplayBounds(0, &room) != 0 || SDL_RectEmpty(&room)))
        return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y};
    constexpr float kTitle = 0.92f;   // what a title bar leaves
    const glm::vec2 wish = size;
    const float height = std::min(wish.y, kTitle * float(room.h));
    const float width = std::min({wish.x, float(room.w), std::max(height * 9 / 16, height * wish.x / wish.y)});
    size = glm::max(glm::ivec2(width, std::min(height, width * wish.y / wish.x)), 1);
    return {room.x + (room.w - size.x) / 2, room.y + (room.h - size.y) / 2, size.x, size.y};
}

/// Its library ends a program whose request an X display refuses, and with a broken driver that happens while the
/// window opens. Then nobody would learn why there is none, and the other way to the driver would not be tried.
static void OutliveRefusals() {
    using Handler = int (*)(void* display, void* error);
    void* library = SDL_LoadObject("libX11.so.6");   // stays, as the handler does
    void* found = library ? SDL_LoadFunction(library, "XSetErrorHandler") : nullptr;
    if (!found) return;
    reinterpret_cast<Handler (*)(Handler)>(found)([](void*, void*) {
        base::EngineLog::Warning("The display refused a request.");
        return 0;
    });
}

GraphicsDevice::GraphicsDevice(const Options& options)
    : _offscreen(options.Offscreen), _shaderFolder(options.ShaderFolder) {
    ReturnLargeMemory();
    SpareFullDisk();
    if (_offscreen) {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        // The library would turn Ctrl+C into an event, which ends no test and no tool.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    }
    const auto noDisplay = [](const std::string& reason) {
        return std::runtime_error("There is no display to open a window on (" + reason +
                                  "): start the game in a desktop session, or set DISPLAY or WAYLAND_DISPLAY.");
    };
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw noDisplay(SDL_GetError());
    const std::string driver = SDL_GetCurrentVideoDriver();
    if (driver == "offscreen" || driver == "dummy") {
        // Without a display the library falls back to these by itself, and the player would wait for a window for ever.
        if (!SDL_GetHint(SDL_HINT_VIDEODRIVER)) throw noDisplay("none was found");
        _offscreen = true;
    }
    if (driver == "x11") OutliveRefusals();
    std::string failure = Open(options);
    if (!failure.empty() && driver == "x11") {
        // There are two ways to the driver of such a display, and some have only the other one. The library chooses
        // when it begins.
        SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
            OutliveRefusals();   // its end has put back the handler that ends programs
            const std::string second = Open(options);
            // Either may name what the player can do, but nobody reads the same advice twice.
            const auto advice = [](const std::string& text) { return text.substr(0, text.find(" (")); };
            failure = second.empty() || advice(second) == advice(failure) ? second : failure + " " + second;
        }
    }
    if (!failure.empty()) throw std::runtime_error(failure);
    if (!_offscreen && SDL_GL_SetSwapInterval(-1) != 0) SDL_GL_SetSwapInterval(1);

#ifndef NDEBUG
    ReportFaults();
#endif
    FitScreen(options.Size);
}

/// What went wrong; empty if nothing did.
std::string GraphicsDevice::Open(const Options& options) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
#ifndef NDEBUG
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_FLAGS, SDL_GL_CONTEXT_DEBUG_FLAG);
#endif
    // Taken once more than it is given back: the driver stays loaded, so that the next device starts at once.
    SDL_GL_LoadLibrary(nullptr);
    const Uint32 flags =
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (_offscreen ? 0 : SDL_WINDOW_HIDDEN);
    const SDL_Rect place = _offscreen ? SDL_Rect{0, 0, options.Size.x, options.Size.y} : FitDesktop(options.Size);
    _window = SDL_CreateWindow(options.Title.c_str(), place.x, place.y, place.w, place.h, flags);
    if (!_window) return fmt::format("The window cannot be opened ({}).", SDL_GetError());
    constexpr glm::ivec2 kLeast(180, 320);   // in a mere slit nobody plays, and pages would be drawn too large for it
    if (!_offscreen) SDL_SetWindowMinimumSize(_window, kLeast.x, kLeast.y);
    _context = SDL_GL_CreateContext(_window);
    if (_context) return {};
    const std::string reason = SDL_GetError();
    SDL_DestroyWindow(_window);
    return fmt::format("The graphics driver offers no OpenGL ES 3.0, which the game needs: update or install it ({}).",
                       reason);
}

GraphicsDevice::~GraphicsDevice() {
    _screen = {};
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
}

void GraphicsDevice::FitScreen(glm::ivec2 size) {
    if (_offscreen) {
        _screen = RenderTarget(glm::max(size, glm::ivec2(1)), TextureFormat::Rgba);
        return;
    }
    SDL_GL_GetDrawableSize(_window, &size.x, &size.y);
    _screen = RenderTarget::Window(glm::max(size, glm::ivec2(1)));   // a minimised window has none
}

void GraphicsDevice::Resize(glm::ivec2 size) {
    if (!_offscreen || size != Size()) FitScreen(size);
}

void GraphicsDevice::Present() {
    if (std::exchange(_hasCompiled, false)) glReleaseShaderCompiler();   // it holds megabytes
    if (_offscreen) glFinish();
    else SDL_GL_SwapWindow(_window);
}

void GraphicsDevice::TakeToThisThread() {
    if (SDL_GL_MakeCurrent(_window, _context) != 0)
        throw std::runtime_error(std::string("The graphics device is in use by another thread: ") + SDL_GetError());
}
void GraphicsDevice::LeaveThisThread() {
    SDL_GL_MakeCurrent(_window, nullptr);
    SDL_TLSCleanup();   // the library notices the end of its own threads only
}

Program GraphicsDevice::LoadProgram(const std::string& vertex, const std::string& fragment,
                                    std::span<const std::string_view> defines) const {
    _hasCompiled = true;
    return Program(_shaderFolder, vertex, fragment, defines);
}

Bitmap ReadPixels(const RenderTarget& target) {
    target.Bind();
    Bitmap image{target.Size().x, target.Size().y, {}};
    const std::size_t row = std::size_t(image.Width) * 4;
    image.Pixels.resize(row * std::size_t(image.Height));
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, image.Width, image.Height, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixels.data());
    // The card keeps the lowest row first.
    for (int y = 0; y < image.Height / 2; y++) {
        const auto upper = image.Pixels.begin() + std::ptrdiff_t(row) * y;
        std::swap_ranges(upper, upper + std::ptrdiff_t(row), image.Pixels.end() - std::ptrdiff_t(row) * (y + 1));
    }
    return image;
}

}   // namespace platform
