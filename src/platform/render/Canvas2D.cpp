#include "platform/render/Canvas2D.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "platform/window/GraphicsDevice.h"

namespace platform {

namespace {
constexpr QuadBatch::Input kInputs[] = {{2, offsetof(CanvasQuad, Centre)}, {2, offsetof(CanvasQuad, Right)},
                                        {2, offsetof(CanvasQuad, Down)},   {2, offsetof(CanvasQuad, Half)},
                                        {4, offsetof(CanvasQuad, Shape)},  {4, offsetof(CanvasQuad, Top)},
                                        {4, offsetof(CanvasQuad, Bottom)}, {4, offsetof(CanvasQuad, Part)}};
constexpr std::uint32_t kWhitePixel = 0xFFFFFFFF;
}   // namespace

Canvas2D::Canvas2D(const GraphicsDevice& device)
    : _program(device.LoadProgram("canvas", "canvas")),
      _batch(sizeof(CanvasQuad), kInputs),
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

void Canvas2D::Clip(const CanvasClip& clip) {
    if (_clipped && clip == _clip) return;
    Flush();
    _clipped = true;
    _clip = clip;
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
        const glm::vec4 box = _clip.Rectangle;
        const int left = int(std::floor(box.x)), right = int(std::ceil(box.z));
        const int top = int(std::floor(box.y)), bottom = int(std::ceil(box.w));
        glEnable(GL_SCISSOR_TEST);
        glScissor(left, _size.y - bottom, std::max(0, right - left), std::max(0, bottom - top));
    } else {
        glDisable(GL_SCISSOR_TEST);
    }
    _program.Set("uRound", _clip.Round[0]);
    _program.Set("uRoundInner", _clip.Round[1]);
    _program.Set("uRoundRadii", _clipped ? _clip.Radii : glm::vec2(0));

    _batch.Draw(_quads);
    _quads.clear();
    _drawCalls++;
}

}   // namespace platform
