#include "platform/render/Canvas2D.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "platform/window/GraphicsDevice.h"

namespace platform {

namespace {
constexpr Batch::Input kInputs[] = {{2, offsetof(CanvasQuad, Centre)}, {2, offsetof(CanvasQuad, Right)},
                                    {2, offsetof(CanvasQuad, Down)},   {2, offsetof(CanvasQuad, Half)},
                                    {4, offsetof(CanvasQuad, Shape)},  {4, offsetof(CanvasQuad, Top)},
                                    {4, offsetof(CanvasQuad, Bottom)}, {4, offsetof(CanvasQuad, Part)}};
constexpr std::uint32_t kWhitePixel = 0xFFFFFFFF;
}   // namespace

Canvas2D::Canvas2D(const GraphicsDevice& device)
    : _program(device.LoadProgram("canvas", "canvas")),
      _batch(Batch::Record::Quad, sizeof(CanvasQuad), kInputs),
      _white({1, 1}, TextureFormat::Rgba, &kWhitePixel) {}

Canvas2D::~Canvas2D() = default;

void Canvas2D::Begin(const RenderTarget& target) {
    _size = target.Size();
    _drawCalls = 0;
    _clipped = false;
    _pictures = _letters = &_white;
    _quads.clear();
    target.Bind();
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_SCISSOR_TEST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Canvas2D::End() {
    Flush();
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
}

void Canvas2D::Use(const Texture& pictures, const Texture& letters) {
    const Texture* const first = pictures ? &pictures : &_white;
    const Texture* const second = letters ? &letters : &_white;
    if (first == _pictures && second == _letters) return;
    Flush();
    _pictures = first;
    _letters = second;
}

void Canvas2D::Clip(glm::vec4 rectangle, float radius) {
    if (_clipped && rectangle == _clip && radius == _clipRadius) return;
    Flush();
    _clipped = true;
    _clip = rectangle;
    _clipRadius = radius;
}

void Canvas2D::NoClip() {
    if (!_clipped) return;
    Flush();
    _clipped = false;
}

void Canvas2D::Flush() {
    if (_quads.empty()) return;
    _program.Use();
    _program.Set("uSize", glm::vec2(_size));
    _program.Set("uPictures", *_pictures);
    _program.Set("uLetters", *_letters);
    if (_clipped) {
        const int left = int(std::floor(_clip.x)), right = int(std::ceil(_clip.z));
        const int top = int(std::floor(_clip.y)), bottom = int(std::ceil(_clip.w));
        glEnable(GL_SCISSOR_TEST);
        glScissor(left, _size.y - bottom, std::max(0, right - left), std::max(0, bottom - top));
    } else {
        glDisable(GL_SCISSOR_TEST);
    }
    _program.Set("uClip", _clip);
    _program.Set("uClipRadius", _clipped ? _clipRadius : 0.f);

    _batch.Draw(_quads);
    _quads.clear();
    _drawCalls++;
}

}   // namespace platform
