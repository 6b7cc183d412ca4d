#pragma once
#include <array>
#include <cstdint>
#include <glm/glm.hpp>
#include <string_view>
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
    glm::vec4 Round[2]{};   // up to two boxes with round corners inside each other, besides the rectangle
    glm::vec2 Radii{0};     // of their corners; 0: that box is not used
    glm::vec4 Soft{0};      // y where things begin to appear, are all there, begin to fade, are gone; all 0: hard edges
    bool operator==(const CanvasClip&) const = default;
};

/// Flat drawing over the finished 3D picture, or into a texture. What lies above stays above, but quads that do not
/// touch may change their order, so that a whole screen takes a handful of draw calls. A change of texture or clip
/// begins new ones. No memory is allocated once the largest frame has been seen.
///
///     canvas.Begin(device.Screen());
///     canvas.Use(pictures, letters);
///     canvas.Draw({.Centre = {100, 80}, .Right = {50, 0}, .Down = {0, 20}, .Half = {50, 20}, .Shape = {0, 12, 0, 0}});
///     canvas.End();
class Canvas2D {
public:
    explicit Canvas2D(const GraphicsDevice& device);
    ~Canvas2D();

    /// Draws on what the target already holds. It must live until End.
    void Begin(const RenderTarget& target);
    void End();

    /// The two textures at hand: coloured pictures (premultiplied alpha) and a single channel of letters and icons.
    /// Either may be empty. They must outlive the frame.
    void Use(const Texture& pictures, const Texture& letters);

    /// Clips do not nest: the caller gives the intersection.
    void Clip(const CanvasClip& clip);
    void Clip(glm::vec4 rectangle) { Clip(CanvasClip{rectangle}); }
    void NoClip();

    void Draw(const CanvasQuad& quad);

    /// The next program that is missing, if any. Each takes some milliseconds, which no page should wait for.
    void MakeTool();

    int DrawCalls() const { return _drawCalls; }   // since Begin

    // The words that make its programs out of canvas.frag: each group alone, and with round clips
    static constexpr std::string_view kPrograms[] = {"BOXES", "LETTERS", "PICTURES", "SHAPES"};
    static constexpr std::string_view kRound = "ROUND";

private:
    /// Programs for kinds of shapes that cost alike; see canvas.frag.
    enum Group { kBoxes, kLetters, kPictures, kShapes, kGroups };
    /// The target in 64 x 128 fields: a bit for each that something covers.
    static constexpr int kColumns = 64, kRows = 128;
    struct Fields {
        std::uint64_t Columns = 0;
        int Top = 0, Bottom = 0;   // rows
    };
    struct Layer {
        Group Program = kBoxes;
        std::vector<CanvasQuad> Quads;
        std::array<std::uint64_t, kRows> Covered{};
    };

    Fields FieldsOf(const CanvasQuad& quad) const;
    Layer& LayerFor(Group group, const Fields& fields);
    const Program& ProgramFor(int group, bool isRound);
    void Flush();

    const GraphicsDevice& _device;
    const RenderTarget* _target = nullptr;
    Program _programs[kGroups][2];   // without and with round clips; made when first needed
    Batch _batch;
    std::vector<Layer> _layers;    // from below
    std::size_t _layerCount = 0;   // those in use; the others keep their memory
    const Texture *_pictures = nullptr, *_letters = nullptr;
    Texture _white;
    CanvasClip _clip;
    bool _clipped = false;
    glm::ivec2 _size{0};
    int _drawCalls = 0;
};

}   // namespace platform
