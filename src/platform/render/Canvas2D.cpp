/*
 * Gathers quads in layers, one shader program to a layer, and draws a layer with a single
 * instanced call. Draw only sorts quads in; Flush sends them, at End and before textures or clip
 * change, because these hold for all quads that wait. Begin must come first: it sets the target,
 * the size from which covered fields are reckoned, and the white stand-by textures.
 */
#include "platform/render/Canvas2D.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "platform/window/GraphicsDevice.h"

namespace platform {

namespace {
// Batch numbers the inputs from 0 in this order, so the places in the vertex shader depend on it.
constexpr Batch::Input kInputs[] = {{2, offsetof(CanvasQuad, Centre)}, {2, offsetof(CanvasQuad, Right)},
                                    {2, offsetof(CanvasQuad, Down)},   {2, offsetof(CanvasQuad, Half)},
                                    {4, offsetof(CanvasQuad, Shape)},  {4, offsetof(CanvasQuad, Top)},
                                    {4, offsetof(CanvasQuad, Bottom)}, {4, offsetof(CanvasQuad, Part)}};
constexpr std::uint32_t kWhitePixel = 0xFFFFFFFF;
}   // namespace

Canvas2D::Canvas2D(const GraphicsDevice& device)
    : _device(device),
      _batch(Batch::Record::Quad, sizeof(CanvasQuad), kInputs),
      _white({1, 1}, TextureFormat::Rgba, &kWhitePixel) {}

Canvas2D::~Canvas2D() = default;

void Canvas2D::Begin(const RenderTarget& target) {
    _size = target.Size();
    _drawCalls = 0;
    _clipped = false;
    _pictures = _letters = &_white;
    _layerCount = 0;
    _target = &target;
}

void Canvas2D::End() {
    Flush();
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
}

void Canvas2D::Use(const Texture& pictures, const Texture& letters) {
    // Textures are kept and compared by address. An empty one is replaced by the single white
    // pixel.
    const Texture* const first = pictures ? &pictures : &_white;
    const Texture* const second = letters ? &letters : &_white;
    if (first == _pictures && second == _letters) return;
    Flush();
    _pictures = first;
    _letters = second;
}

void Canvas2D::Clip(const CanvasClip& clip) {
    // Setting the same clip again costs nothing: the waiting quads stay together.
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

Canvas2D::Fields Canvas2D::FieldsOf(const CanvasQuad& quad) const {
    // Half the upright box around the turned quad, and a pixel more on each side. Right {50, 0}
    // and Down {0, 20} reach 51 and 21 pixels.
    const glm::vec2 reach = glm::abs(quad.Right) + glm::abs(quad.Down) + 1.f;
    const glm::vec2 scale = glm::vec2(kColumns, kRows) / glm::vec2(_size);
    const glm::ivec2 last(kColumns - 1, kRows - 1);
    const glm::ivec2 low = glm::clamp(glm::ivec2((quad.Centre - reach) * scale), glm::ivec2(0), last);
    // What lies outside the target is counted to the fields at its edge. High is never below low,
    // which keeps both shifts below within 0 to 63.
    const glm::ivec2 high = glm::clamp(glm::ivec2((quad.Centre + reach) * scale), low, last);
    // Sets the bits from low.x to high.x. For 2 to 4 the left mask drops bits 0 and 1, the right
    // one (shifted by 59) keeps 0 to 4, and 2, 3 and 4 remain.
    return {(~0ull << low.x) & (~0ull >> (last.x - high.x)), low.y, high.y};
}

/// The highest layer of that program that nothing covers there, or a new one on top.
Canvas2D::Layer& Canvas2D::LayerFor(Group group, const Fields& fields) {
    // Searches from the top. A layer of the same program takes the quad even where it is covered,
    // since quads within a layer are drawn in their order. Another program's layer on these fields
    // ends the search: further down, the quad would end up beneath what it should cover.
    for (std::size_t i = _layerCount; i-- > 0;) {
        Layer& layer = _layers[i];
        if (layer.Program == group) return layer;
        bool isCovered = false;
        for (int row = fields.Top; row <= fields.Bottom; row++)
            isCovered |= (layer.Covered[std::size_t(row)] & fields.Columns) != 0;
        if (isCovered) break;
    }
    if (_layerCount == _layers.size()) _layers.emplace_back();
    Layer& layer = _layers[_layerCount++];
    layer.Program = group;
    layer.Quads.clear();
    layer.Covered.fill(0);
    return layer;
}

void Canvas2D::Draw(const CanvasQuad& quad) {
    const int kind = int(quad.Shape.x);
    const Group group = kind <= 2 ? kBoxes : kind == 3 ? kLetters : kind == 4 ? kPictures : kShapes;
    const Fields fields = FieldsOf(quad);
    Layer& layer = LayerFor(group, fields);
    layer.Quads.push_back(quad);
    for (int row = fields.Top; row <= fields.Bottom; row++) layer.Covered[std::size_t(row)] |= fields.Columns;
}

const Program& Canvas2D::ProgramFor(int group, bool isRound) {
    Program& program = _programs[group][isRound];
    const std::string_view defines[] = {kPrograms[group], kRound};
    if (!program) program = _device.LoadProgram("canvas", "canvas", std::span(defines).first(isRound ? 2 : 1));
    return program;
}

void Canvas2D::MakeTool() {
    // i / 2 is the group and i % 2 the round variant, so 3 means letters with round clips. One
    // call makes at most one program.
    for (int i = 0; i < 2 * kGroups - 1; i++)   // the last one is rarely seen: other shapes that a round edge cuts
        if (!_programs[i / 2][i % 2]) return void(ProgramFor(i / 2, i % 2 == 1));
}

void Canvas2D::Flush() {
    if (_layerCount == 0) return;
    // Pictures for this frame may have been made since Begin, on other targets.
    _target->Bind();
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_SCISSOR_TEST);
    glEnable(GL_BLEND);
    // Colours must leave the shader premultiplied by their alpha.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    if (_clipped) {
        const glm::vec4 box = _clip.Rectangle;
        const int left = int(std::floor(box.x)), right = int(std::ceil(box.z));
        const int top = int(std::floor(box.y)), bottom = int(std::ceil(box.w));
        glEnable(GL_SCISSOR_TEST);
        // OpenGL counts rows from below: a clip that ends at y 300 on a target 1000 high starts at
        // 700. Edges are rounded outwards so that pixels only partly inside are kept, and an
        // inverted clip becomes empty, because negative sizes are refused.
        glScissor(left, _size.y - bottom, std::max(0, right - left), std::max(0, bottom - top));
    }
    // The scissor alone handles a plain rectangle; only round corners or soft edges need the other
    // programs.
    const bool isRound = _clipped && (_clip.Radii != glm::vec2(0) || _clip.Soft != glm::vec4(0));

    for (std::size_t i = 0; i < _layerCount; i++) {
        const Program& program = ProgramFor(_layers[i].Program, isRound);
        program.Use();
        program.Set("uSize", glm::vec2(_size));
        program.Set("uPictures", *_pictures);
        program.Set("uLetters", *_letters);
        program.Set("uRound", _clip.Round[0]);
        program.Set("uRoundInner", _clip.Round[1]);
        program.Set("uRoundRadii", _clip.Radii);
        program.Set("uSoft", _clip.Soft);
        _batch.Draw(_layers[i].Quads);
        _drawCalls++;
    }
    _layerCount = 0;
}

}   // namespace platform
