#pragma once
#include <glm/glm.hpp>
#include <vector>

#include "platform/render/Gl.h"

namespace platform {

class GraphicsDevice;

/// One flat thing on the screen. What it looks like is decided by canvas.frag from `Shape`: the kinds are listed there,
/// and a new one is a few lines in that file.
struct CanvasQuad {
    glm::vec2 Centre{0};   // pixels, y down
    glm::vec2 Right{0},
        Down{0};          // from the centre to the right and the lower edge, in pixels: turn and scale lie here
    glm::vec2 Half{0};    // half the size in the units in which Shape gives radii and widths
    glm::vec4 Shape{0};   // kind, then three numbers of its own
    glm::vec4 Top{1}, Bottom{1};   // colours (not premultiplied), blended over the height
    glm::vec4 Part{0, 0, 1, 1};    // of the texture: left, top, right, bottom
};

/// Only what lies inside is drawn. Pixels: left, top, right, bottom.
struct CanvasClip {
    glm::vec4 Rectangle{0};
    glm::vec4 Round[2]{};    // up to two boxes with round corners inside each other, besides the rectangle
    glm::vec2 Radii{0};      // of their corners; 0: that box is not used
    bool operator==(const CanvasClip&) const = default;
};

/// Flat drawing over the finished 3D picture, or into a texture. Quads are gathered and drawn in the order given; only
/// a change of texture or clip begins a new draw call. No memory is allocated once the largest frame has been seen.
///
///     canvas.Begin(device.Screen());
///     canvas.Use(pictures, letters);
///     canvas.Draw({.Centre = {100, 80}, .Right = {50, 0}, .Down = {0, 20}, .Half = {50, 20}, .Shape = {0, 12, 0, 0}});
///     canvas.End();
class Canvas2D {
public:
    explicit Canvas2D(const GraphicsDevice& device);
    ~Canvas2D();

    /// Draws on what the target already holds.
    void Begin(const RenderTarget& target);
    void End();

    /// The two textures at hand: coloured pictures (premultiplied alpha) and a single channel of letters and icons.
    /// Either may be empty. They must outlive the frame.
    void Use(const Texture& pictures, const Texture& letters);

    /// Clips do not nest: the caller gives the intersection.
    void Clip(const CanvasClip& clip);
    void Clip(glm::vec4 rectangle, float radius = 0) { Clip({rectangle, {rectangle, {}}, {radius, 0}}); }
    void NoClip();

    void Draw(const CanvasQuad& quad) { _quads.push_back(quad); }

    int DrawCalls() const { return _drawCalls; }   // since Begin

private:
    void Flush();

    Program _program;
    QuadBatch _batch;
    std::vector<CanvasQuad> _quads;
    const Texture *_pictures = nullptr, *_letters = nullptr;
    Texture _white;
    CanvasClip _clip;
    bool _clipped = false;
    glm::ivec2 _size{0};
    int _drawCalls = 0;
};

}   // namespace platform
