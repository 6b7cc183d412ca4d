#pragma once
#include <glm/glm.hpp>
#include <vector>

#include "platform/render/Canvas2D.h"
#include "platform/render/SoftCopy.h"
#include "platform/scene/Transform.h"
#include "platform/ui/Atlas.h"
#include "platform/ui/Colour.h"

namespace platform {

class SceneRenderer;

/// Draws flat things in units of the user interface (y up) in a handful of draw calls: shapes are formulas, letters and
/// pictures share two textures, and a mask begins a new call only for what it really cuts.
///
///     painter.Begin(device.Screen(), unitsToPixels);
///     painter.SetPlace(object.Place().ToWorld());
///     painter.Fill(area, 32, {Colour(0xFFC95C), Colour(0xF28A20)});
///     painter.End();
class Painter {
public:
    /// Without a renderer no scenes can be seen behind the pages.
    Painter(const GraphicsDevice& device, Atlas& atlas, SceneRenderer* renderer = nullptr);

    /// The middle of the target is the point {0, 0}.
    void Begin(const RenderTarget& target, float pixelsPerUnit);
    void End();

    /// All areas below are seen from here on in this space.
    void SetPlace(const glm::mat4& toWorld);
    void SetAlpha(float alpha) { _alpha = alpha; }
    float Alpha() const { return _alpha; }
    /// Of all that follows: multiplied with `tint`, and without colours of its own where `grey` is 1.
    void SetTone(const glm::vec3& tint, float grey) { _tint = tint, _grey = grey; }
    /// How many pixels a unit of the present place takes.
    float Scale() const { return _scale; }
    /// A point of the present place on the target, y down.
    glm::vec2 ToPixel(glm::vec2 point) const { return _origin + _right * point.x + _up * point.y; }
    /// Turned by neither rotation nor mirror: letters can stand on whole pixels.
    bool IsUpright() const { return _right.y == 0 && _up.x == 0 && _right.x > 0; }

    /// What follows is drawn only inside, until PopMask. Masks nest; a turned one cuts by the box around it. Of masks
    /// with round corners, the inner two keep their roundness. `soft` is how far from the upper and the lower edge
    /// things begin to fade; of nested masks only the innermost soft one does that.
    void PushMask(const RectArea& area, float radius = 0, glm::vec2 soft = {});
    void PopMask() { _masks.pop_back(); }

    // Shapes
    void Fill(const RectArea& area, float radius, const Ink& ink);
    void Frame(const RectArea& area, float radius, float thickness, const Ink& ink);
    void Door(const RectArea& area, float thickness, const Ink& ink);   // round above; thickness 0: filled
    void Dashes(const RectArea& area, float radius, float thickness, const Ink& ink);
    void Shadow(const RectArea& area, float radius, float softness, const Ink& ink);
    void Light(const RectArea& area, const Ink& ink);   // added to what lies below
    void Shade(const RectArea& area, const Ink& ink);   // covers it, softly
    void Rays(const RectArea& area, int count, float turn, const Ink& ink);
    void Hexagon(const RectArea& area, const Ink& ink);   // stands on a corner
    void Ring(const RectArea& area, float thickness, float share, const Ink& ink);

    struct LetterLook {
        FontFace Face;
        std::uint32_t Glyph;
        float Size;          // of the type, in units
        float Outline = 0;   // a border around the letter, filled with it
    };
    /// `pixelsPerUnit` chooses the letter's picture. Give Scale() for the crispest one; while something grows or
    /// shrinks, keep the number it had at rest, or each step would fill the atlas with pictures of its own.
    /// Two colours flow into each other from the top of the capitals to the baseline.
    void Letter(glm::vec2 pen, float pixelsPerUnit, const LetterLook& look, const Ink& ink);

    // Pictures of the atlas
    struct PictureLook {
        float Radius = 0;     // of the corners; -1: edges that join others without a seam
        float Grey = 0;       // 1 takes the colour out
        float FadeFoot = 0;   // the share of the height that dissolves
    };
    void Icon(const RectArea& area, const glm::vec4& part, const Ink& ink);
    void Picture(const RectArea& area, const Atlas::Picture& picture, const Colour& tint, const PictureLook& look);
    /// A texture of its own, such as what a camera has drawn. Costs a draw call.
    void Picture(const RectArea& area, const Texture& texture, const glm::vec4& part, const Colour& tint,
                 const PictureLook& look);

    /// One of what else is made when a page first needs it.
    void MakeTool() { _canvas.MakeTool(); }

    /// Blurs what has been drawn so far.
    void CopySoftly(SoftCopy& into);

    Atlas& GetAtlas() const { return _atlas; }
    /// For graphics that draw a picture of their own and then lay it in their place.
    SceneRenderer* Renderer() const { return _renderer; }
    int DrawCalls() const { return _canvas.DrawCalls(); }

private:
    void PicturePart(const RectArea& area, const glm::vec4& part, const Colour& tint, const PictureLook& look);
    void Draw(const RectArea& area, glm::vec4 shape, const Ink& ink, const glm::vec4& part = {}, bool snap = false);
    bool ApplyMask(const CanvasQuad& quad);
    glm::vec4 Toned(const Colour& colour, bool ofPicture) const;

    struct Mask {
        CanvasClip Clip;
        glm::vec4 Safe;   // a box that the mask does not touch at all
    };
    const RenderTarget* _target = nullptr;
    Canvas2D _canvas;
    Atlas& _atlas;
    SceneRenderer* _renderer;
    base::Subscription _onGrowing;
    std::vector<Mask> _masks;
    glm::vec4 _current{0};   // the safe box of the clip in force
    bool _isClipped = false;
    glm::vec2 _size{0};
    float _pixelsPerUnit = 1, _scale = 1, _alpha = 1, _grey = 0;
    glm::vec3 _tint{1};
    glm::vec2 _origin{0}, _right{1, 0}, _up{0, -1};
};

}   // namespace platform
