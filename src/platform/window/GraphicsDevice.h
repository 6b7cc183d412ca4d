#pragma once
#include <glm/glm.hpp>
#include <string>

#include "platform/render/Bitmap.h"
#include "platform/render/Gl.h"

struct SDL_Window;

namespace platform {

/// The window (or, without a display, a picture in memory) and the graphics card behind it. The window is hidden until
/// somebody has something to show in it. One device exists at a time, and everything in Gl.h needs it. Debug builds log
/// each call that the card refuses, and the tests fail with it.
class GraphicsDevice {
public:
    struct Options {
        std::string Title = "Game";
        glm::ivec2 Size{540, 1170};
        /// Draws into memory, no display needed: for tests, tools and pictures.
        bool Offscreen = false;
        std::string ShaderFolder = "content/shaders";
    };
    /// Throws one sentence that says what to do when there is no display or no OpenGL ES 3.0.
    explicit GraphicsDevice(const Options& options);
    ~GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;
    GraphicsDevice& operator=(const GraphicsDevice&) = delete;

    /// What people see. Its size is in pixels and follows the window.
    const RenderTarget& Screen() const { return _screen; }
    glm::ivec2 Size() const { return _screen.Size(); }
    /// Offscreen: a new size. In a window: call it when the window's size has changed; the argument is not needed.
    void Resize(glm::ivec2 size = {});
    /// Shows what was drawn; in a window it waits for the display's next picture.
    void Present();

    /// A device belongs to one thread at a time. Leave it on the old one before you take it on the new one.
    void TakeToThisThread();
    void LeaveThisThread();

    /// What many small things have left free goes back to the system. It takes a millisecond or two: call it after
    /// large work, not in each frame.
    static void ReturnFreeMemory();

    Program LoadProgram(const std::string& vertex, const std::string& fragment,
                        std::span<const std::string_view> defines = {}) const;
    const std::string& ShaderFolder() const { return _shaderFolder; }

    bool Offscreen() const { return _offscreen; }
    SDL_Window* Window() const { return _window; }

private:
    std::string Open(const Options& options);
    void FitScreen(glm::ivec2 size);

    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    bool _offscreen;
    mutable bool _hasCompiled = false;   // since the last picture
    std::string _shaderFolder;
    RenderTarget _screen;
};

/// What a target holds now. Slow: for tools and tests.
Bitmap ReadPixels(const RenderTarget& target);

}   // namespace platform
