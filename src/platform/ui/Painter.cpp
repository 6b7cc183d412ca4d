/*
 * Turns shapes, letters and pictures given in interface units into quads for the canvas. Begin
 * sets the target and resets masks, alpha, tone and place, so it must come before any drawing.
 * SetPlace reduces a world matrix to two pixel axes and an origin, from which ToPixel, Draw and
 * Letter work. Both Draw and Letter colour their quad through Toned, drop it if it is invisible,
 * and let ApplyMask discard it or choose the clip before the canvas gets it.
 */
#include "platform/ui/Painter.h"

#include <algorithm>
#include <cmath>

namespace platform {

namespace {

// The kinds of canvas.frag.
enum Kind { kBox, kFrame, kShadow, kLetter, kPicture, kLight, kHexagon, kRays, kRing, kDoor, kDashes };

// Rounding cannot exceed half the shorter side: 32 on an area of 40 by 100 becomes 20.
float Fitting(float radius, glm::vec2 size) { return std::min(radius, std::min(size.x, size.y) / 2); }

// Boxes are left, top, right, bottom in pixels, y down. Touching edges still count as inside.
bool Holds(const glm::vec4& outer, const glm::vec4& inner) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.z <= outer.z && inner.w <= outer.w;
}

}   // namespace

Painter::Painter(const GraphicsDevice& device, Atlas& atlas, SceneRenderer* renderer)
    : _canvas(device),
      _atlas(atlas),
      _renderer(renderer),
      _onGrowing(atlas.Growing.Subscribe([this] { _canvas.End(); })) {}

void Painter::Begin(const RenderTarget& target, float pixelsPerUnit) {
    // Kept for CopySoftly, so the target must live as long as drawing goes on.
    _target = &target;
    _size = target.Size();
    _pixelsPerUnit = pixelsPerUnit;
    _masks.clear();
    _isClipped = false;
    _alpha = 1;
    SetTone(glm::vec3(1), 0);
    _atlas.BeginFrame();
    _canvas.Begin(target);
    _canvas.Use(_atlas.Pictures(), _atlas.Letters());
    // Needs _size and _pixelsPerUnit from above.
    SetPlace(glm::mat4(1));
}

void Painter::End() { _canvas.End(); }

void Painter::SetPlace(const glm::mat4& toWorld) {
    // Turned about x or y, a flat thing is seen shortened: a card that is being turned over.
    _right = glm::vec2(toWorld[0].x, -toWorld[0].y) * _pixelsPerUnit;
    _up = glm::vec2(toWorld[1].x, -toWorld[1].y) * _pixelsPerUnit;
    // World y points up and pixel y down, hence the minus. On a target of 1080 by 1920 with 2
    // pixels per unit, a place at (10, 20) has its origin at (560, 920).
    _origin = _size * 0.5f + glm::vec2(toWorld[3].x, -toWorld[3].y) * _pixelsPerUnit;
    // The longer axis counts, so a card turned about y keeps its scale while its width shrinks.
    _scale = std::max(glm::length(_right), glm::length(_up));
}

void Painter::PushMask(const RectArea& area, float radius, glm::vec2 soft) {
    // All four corners are needed, since in a turned place any of them may be the outermost.
    const glm::vec2 corners[] = {ToPixel(area.Min), ToPixel(area.Max), ToPixel({area.Min.x, area.Max.y}),
                                 ToPixel({area.Max.x, area.Min.y})};
    glm::vec2 low = corners[0], high = corners[0];
    for (const glm::vec2& corner : corners) low = glm::min(low, corner), high = glm::max(high, corner);
    const glm::vec4 box(low, high);

    Mask mask{{box}, box};
    if (radius > 0) {
        const float pixels = Fitting(radius, area.Size()) * _scale;
        mask.Clip.Round[0] = box;
        mask.Clip.Radii.x = pixels;
        // On the diagonal a round corner cuts in by 1 - 1/√2, about 0.293 of the radius along each
        // axis. For 20 pixels that is 5.9, and 6 are kept clear.
        const float corner = pixels * 0.3f;   // inside by this much, a box does not reach the roundness
        mask.Safe += glm::vec4(corner, corner, -corner, -corner);
    }
    if (soft != glm::vec2(0)) {
        const glm::vec2 pixels = soft * _scale;
        // Four heights from top to bottom: the upper edge, the end of its fade, the start of the
        // lower fade, and the lower edge. The safe box loses both fading strips.
        mask.Clip.Soft = {box.y, box.y + pixels.x, box.w - pixels.y, box.w};
        mask.Safe += glm::vec4(0, pixels.x, 0, -pixels.y);
    }
    if (!_masks.empty()) {
        const Mask& above = _masks.back();
        if (soft == glm::vec2(0)) mask.Clip.Soft = above.Clip.Soft;
        // The overlap of two boxes: the greater of the low corners and the lesser of the high
        // ones.
        const auto cut = [](glm::vec4 a, glm::vec4 b) {
            return glm::vec4(glm::max(glm::vec2(a), glm::vec2(b)), glm::min(glm::vec2(a.z, a.w), glm::vec2(b.z, b.w)));
        };
        mask.Clip.Rectangle = cut(mask.Clip.Rectangle, above.Clip.Rectangle);
        mask.Safe = cut(mask.Safe, above.Safe);
        // Slot 0 holds the innermost round mask. A new one pushes the previous into slot 1, while
        // a square mask takes over both slots. Of nested radii 30, 20 and 10, the slots keep 10
        // and 20; the outermost still cuts by its rectangle.
        const int next = radius > 0 ? 1 : 0;
        mask.Clip.Round[next] = above.Clip.Round[0];
        mask.Clip.Radii[next] = above.Clip.Radii[0];
        if (next == 0) mask.Clip.Round[1] = above.Clip.Round[1], mask.Clip.Radii[1] = above.Clip.Radii[1];
    }
    _masks.push_back(mask);
}

bool Painter::ApplyMask(const CanvasQuad& quad) {
    // Half the size of the upright box around a quad that may be turned, plus a pixel of margin.
    // Axes of (3, 4) and (-4, 3) reach 8 pixels each way.
    const glm::vec2 reach = glm::abs(quad.Right) + glm::abs(quad.Down) + 1.f;
    const glm::vec4 box(quad.Centre - reach, quad.Centre + reach);
    // Tested besides the mask, whose rectangle may extend past the target.
    const glm::vec4 screen(0, 0, _size);
    const glm::vec4 seen = _masks.empty() ? screen : _masks.back().Clip.Rectangle;
    if (box.z <= seen.x || box.w <= seen.y || box.x >= seen.z || box.y >= seen.w || box.z <= 0 || box.w <= 0 ||
        box.x >= _size.x || box.y >= _size.y)
        return false;

    // A quad wholly within the safe box looks the same with or without the mask, so it needs no
    // clip.
    const bool isCut = !_masks.empty() && !Holds(_masks.back().Safe, box);
    if (isCut) {
        _canvas.Clip(_masks.back().Clip);
        _current = _masks.back().Safe;
        _isClipped = true;
    } else if (_isClipped && !Holds(_current, box)) {
        // A clip in force stays for quads inside its own safe box, which it cannot alter, and is
        // lifted once a quad reaches beyond. This saves switching back and forth.
        _canvas.NoClip();
        _isClipped = false;
    }
    return true;
}

glm::vec4 Painter::Toned(const Colour& colour, bool ofPicture) const {
    // Pictures skip the grey here because PicturePart passes it on in the shape; doing both would
    // grey them twice. The tint applies to both.
    glm::vec3 shown(colour);
    // As canvas.frag does it with pictures.
    if (_grey > 0 && !ofPicture)
        shown =
            glm::mix(shown, glm::dot(shown, glm::vec3(0.30f, 0.59f, 0.11f)) * glm::vec3(0.86f, 0.93f, 1.12f), _grey);
    return {shown * _tint, colour.a};
}

void Painter::Draw(const RectArea& area, glm::vec4 shape, const Ink& ink, const glm::vec4& part, bool snap) {
    const glm::vec2 half = area.Size() * 0.5f;
    if (half.x <= 0 || half.y <= 0) return;
    CanvasQuad quad{.Centre = ToPixel(area.Middle()),
                    .Right = _right * half.x,
                    .Down = -_up * half.y,
                    .Half = half,
                    .Shape = shape,
                    .Top = Toned(ink.Top, int(shape.x) == kPicture),
                    .Bottom = Toned(ink.Bottom, int(shape.x) == kPicture),
                    .Part = part};
    quad.Top.a *= _alpha;
    quad.Bottom.a *= _alpha;
    // The two colours may differ in alpha, so the quad is dropped only if neither shows.
    if (quad.Top.a <= 0 && quad.Bottom.a <= 0) return;
    if (snap && IsUpright()) {
        // Moves the upper left corner to a whole pixel without changing the size: a corner at 10.4
        // shifts everything by -0.4.
        const glm::vec2 corner = quad.Centre - quad.Right - quad.Down;
        quad.Centre += glm::round(corner) - corner;
    }
    if (!ApplyMask(quad)) return;
    _canvas.Draw(quad);
}

void Painter::Fill(const RectArea& area, float radius, const Ink& ink) {
    // The shape carries the kind first and then its measures in units, as canvas.frag expects
    // them; kinds and order must match there.
    Draw(area, {kBox, Fitting(radius, area.Size()), 0, 0}, ink);
}
void Painter::Frame(const RectArea& area, float radius, float thickness, const Ink& ink) {
    Draw(area, {kFrame, Fitting(radius, area.Size()), thickness, 0}, ink);
}
void Painter::Door(const RectArea& area, float thickness, const Ink& ink) {
    const float width = area.Size().x;
    // Fitting the whole width yields half the shorter side: a door of 100 by 160 gets a radius of
    // 50.
    Draw(area, {kDoor, Fitting(width, area.Size()), width * 0.14f, thickness}, ink);
}
void Painter::Dashes(const RectArea& area, float radius, float thickness, const Ink& ink) {
    Draw(area, {kDashes, Fitting(radius, area.Size()), thickness, 0}, ink);
}
void Painter::Shadow(const RectArea& area, float radius, float softness, const Ink& ink) {
    // The quad grows by the softness on each side to make room for the blur, while the radius
    // still follows the original area.
    Draw({area.Min - softness, area.Max + softness}, {kShadow, Fitting(radius, area.Size()), softness, 0}, ink);
}
void Painter::Light(const RectArea& area, const Ink& ink) { Draw(area, {kLight, 0, 0, 0}, ink); }
void Painter::Shade(const RectArea& area, const Ink& ink) { Draw(area, {kLight, 1, 0, 0}, ink); }
void Painter::Rays(const RectArea& area, int count, float turn, const Ink& ink) {
    Draw(area, {kRays, float(count), turn, 0}, ink);
}
void Painter::Hexagon(const RectArea& area, const Ink& ink) {
    Draw(area, {kHexagon, area.Size().x * 0.07f, 0, 0}, ink);
}
void Painter::Ring(const RectArea& area, float thickness, float share, const Ink& ink) {
    Draw(area, {kRing, thickness, share, 0}, ink);
}

void Painter::Letter(glm::vec2 pen, float pixelsPerUnit, const LetterLook& look, const Ink& ink) {
    const float pixels = look.Size * pixelsPerUnit, outline = look.Outline * pixelsPerUnit;
    // A card that is being turned over is narrower than high, and so are its letters.
    const auto isAtRest = [&](float length) { return std::abs(length - pixelsPerUnit) < 0.001f * pixelsPerUnit; };
    // Whole pixels make sense only if the letter is upright and shown at the very scale its
    // picture is made for.
    const bool exact = IsUpright() && isAtRest(_right.x) && isAtRest(-_up.y);
    glm::vec2 at = ToPixel(pen);
    float shift = 0;
    if (exact) {
        // Small type keeps its rhythm only if letters can begin between two pixels; large type is sharper on whole
        // ones.
        const float steps = pixels < 40 ? 4 : 1;
        // Rounds to quarter pixels for small type: 10.3 becomes 10.25, which is pixel 10 and a
        // shift of 0.25. Large type would get 10 and no shift.
        const float x = std::floor(at.x * steps + 0.5f) / steps;
        at = {std::floor(x), std::round(at.y)};
        shift = x - at.x;
    }
    const Atlas::Letter& letter = _atlas.FindLetter(look.Face, look.Glyph, pixels, shift, outline);
    if (letter.Size.x == 0) return;

    // The letter's picture is measured in pixels at pixelsPerUnit. If that is 2 and the place has
    // grown to 3, each of its pixels covers 1.5.
    const glm::vec2 right = exact ? glm::vec2(1, 0) : _right / pixelsPerUnit;
    const glm::vec2 down = exact ? glm::vec2(0, 1) : -_up / pixelsPerUnit;
    const glm::vec2 half = letter.Size * 0.5f, middle = letter.Offset + half;
    CanvasQuad quad{.Centre = at + right * middle.x + down * middle.y,
                    .Right = right * half.x,
                    .Down = down * half.y,
                    .Half = half,
                    .Shape = {kLetter, 0, 0, 0},
                    .Top = Toned(ink.Top, false),
                    .Bottom = Toned(ink.Bottom, false),
                    .Part = letter.Part};
    if (ink.Top != ink.Bottom) {   // a letter with a tail or an accent stands beyond the two lines
        // Heights are counted from the baseline, down being positive, so the capitals' top is
        // negative. With a top of -28, a height of -14 gives the colour halfway, and a tail at 8
        // is clamped to the bottom colour.
        const float top = -pixels * Fonts::CapitalHeight(look.Face);
        const auto at = [&](float y) { return glm::mix(quad.Top, quad.Bottom, std::clamp(1 - y / top, 0.f, 1.f)); };
        // Both are worked out before either is stored, since the lambda reads quad.Top and
        // quad.Bottom.
        const glm::vec4 upper = at(letter.Offset.y), lower = at(letter.Offset.y + letter.Size.y);
        quad.Top = upper, quad.Bottom = lower;
    }
    quad.Top.a *= _alpha;
    quad.Bottom.a *= _alpha;
    if ((quad.Top.a > 0 || quad.Bottom.a > 0) && ApplyMask(quad)) _canvas.Draw(quad);
}

void Painter::Icon(const RectArea& area, const glm::vec4& part, const Ink& ink) {
    Draw(area, {kLetter, 0, 0, 0}, ink, part, true);
}
void Painter::Picture(const RectArea& area, const Atlas::Picture& picture, const Colour& tint,
                      const PictureLook& look) {
    if (picture.Alone) Picture(area, *picture.Alone, picture.Part, tint, look);
    else PicturePart(area, picture.Part, tint, look);
}
void Painter::PicturePart(const RectArea& area, const glm::vec4& part, const Colour& tint, const PictureLook& look) {
    const float radius = look.Radius < 0 ? -1 : Fitting(look.Radius, area.Size());
    // The stronger of the picture's grey and the tone's counts, not their sum.
    Draw(area, {kPicture, radius, std::max(look.Grey, _grey), look.FadeFoot}, tint, part);
}
void Painter::Picture(const RectArea& area, const Texture& texture, const glm::vec4& part, const Colour& tint,
                      const PictureLook& look) {
    // Switched back afterwards, because other drawing relies on the atlas textures being in use.
    _canvas.Use(texture, _atlas.Letters());
    PicturePart(area, part, tint, look);
    _canvas.Use(_atlas.Pictures(), _atlas.Letters());
}

// Ending the canvas first brings the collected quads onto the target, or the copy would lack them.
void Painter::CopySoftly(SoftCopy& into) {
    _canvas.End();   // it goes on with the next quad
    into.Take(*_target);
}

}   // namespace platform
