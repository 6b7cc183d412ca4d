/*
 * Draws pictures from the atlas and the blurred ground of popups. An Image looks up its sprite in
 * the first Draw and keeps the atlas number until SetSprite or OnRestored sets it back to -1.
 * Icons are then drawn square in a single colour, other pictures are fitted and tinted. A Backdrop
 * keeps one copy of the screen and takes it anew after the window was resized or the interface
 * reports Uncovered.
 */
#include "platform/ui/Image.h"

#include <utility>

#include "platform/ui/Painter.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"

namespace platform {

namespace {

/// The largest area of that shape inside, or the smallest around.
RectArea Shaped(const RectArea& area, glm::vec2 shape, bool around) {
    // For an area of 200 x 100 and a square shape of 50, the shares are 4 and 2: inside gives 100
    // x 100, around gives 200 x 200.
    const glm::vec2 size = area.Size(), shares = size / shape;
    const glm::vec2 half = shape * (around ? std::max(shares.x, shares.y) : std::min(shares.x, shares.y)) * 0.5f;
    return {area.Middle() - half, area.Middle() + half};
}

}   // namespace

void Image::SetSprite(std::string sprite) {
    if (_sprite == sprite) return;
    _sprite = std::move(sprite);
    _number = -1;
    _shownPixels = {};
}

void Image::OnRestored() { _number = -1; }

void Image::Draw(Painter& painter, const Colour& label) {
    if (_sprite.empty()) return;
    Atlas& atlas = painter.GetAtlas();
    if (_number < 0) {
        const StyleSheet::Sprite* sprite = _ui.Styles().FindSprite(_sprite);
        _number = atlas.NumberOf(sprite ? sprite->Picture : _sprite);
        _hasOwnColour = sprite && sprite->HasColour;
        if (_hasOwnColour) _ownColour = sprite->Own;
    }
    RectArea area = Area();
    const glm::vec2 size = area.Size();
    if (size.x <= 0 || size.y <= 0) return;
    const float scale = _scale.Take(painter.Scale());
    const auto pixelsOf = [&](glm::vec2 units) {
        return glm::max(glm::ivec2(glm::round(units * scale)), glm::ivec2(1));
    };
    // A negative alpha, as in kLabelColour, means that no colour was set. An alpha of 0 is a given
    // colour.
    const bool isGiven = _colour.a >= 0;

    if (atlas.IsIcon(_number)) {
        const glm::ivec2 pixels = pixelsOf(glm::vec2(std::min(size.x, size.y)));
        const Atlas::Picture& icon = atlas.FindPicture(_number, pixels);
        if (!icon.Exists) return;
        // Goes back from whole pixels to units, so that the icon is drawn in the size it was made
        // for: 20.4 pixels become 20 and are not stretched.
        const glm::vec2 half = glm::vec2(pixels) / scale * 0.5f;
        const Colour colour = isGiven ? _colour : _hasOwnColour ? _ownColour : label;
        painter.Icon({area.Middle() - half, area.Middle() + half}, icon.Part, colour);
        return;
    }

    const Colour tint = isGiven ? _colour : Colour(0xFFFFFF);
    const glm::vec2 own = atlas.OwnSize(_number);
    const RectArea whole =
        _fit == PictureFit::Stretch || own.x <= 0 ? area : Shaped(area, own, _fit == PictureFit::Cover);
    const glm::ivec2 pixels = pixelsOf(whole.Size());
    Atlas::Picture picture = atlas.FindPicture(_number, pixels);
    // Only sizes that existed are remembered, so the fallback asks for one that was there before.
    if (picture.Exists) _shownPixels = pixels;
    else if (_shownPixels.x > 0) picture = atlas.FindPicture(_number, _shownPixels);   // until the sharp one is made
    else picture = atlas.FindOtherSize(_number, pixels);
    if (!picture.Exists) return;
    if (_fit != PictureFit::Cover) area = whole;
    // The part of the texture that lies under the area.
    const glm::vec2 span = whole.Size(), texture(picture.Part.z - picture.Part.x, picture.Part.w - picture.Part.y);
    // Units count upwards and the texture downwards, so heights are measured from the upper edge.
    // A picture of 200 x 200 covering 200 x 100 shows its texture from 0.25 to 0.75 of the height.
    picture.Part = glm::vec4(picture.Part.x + (area.Min.x - whole.Min.x) / span.x * texture.x,
                             picture.Part.y + (whole.Max.y - area.Max.y) / span.y * texture.y,
                             picture.Part.x + (area.Max.x - whole.Min.x) / span.x * texture.x,
                             picture.Part.y + (whole.Max.y - area.Min.y) / span.y * texture.y);
    painter.Picture(area, picture, tint, {_radius, _grey, _fadeFoot});
}

void Backdrop::OnEnable() {
    _onResize = _ui.Resized.Subscribe([this] {
        _copy.Drop();
        _isEarly = true;
    });
    _onUncovered = _ui.Uncovered.Subscribe([this] { _copy.Drop(); });
    Graphic::OnEnable();
}

void Backdrop::OnDisable() {
    _onResize.Remove();
    _onUncovered.Remove();
    _copy.Drop();
    Graphic::OnDisable();
}

// After a resize there is no copy, so the first frame takes one without reaching the exchange, and
// _isEarly stays set. The second frame takes another and clears it. Until then CoversScreen is
// false, so that what lies behind is still drawn for that second copy.
void Backdrop::Draw(Painter& painter, const Colour&) {
    // Drivers may cut the first frame to the old size.
    if (!_copy || std::exchange(_isEarly, false)) painter.CopySoftly(_copy);
    painter.Picture(Area(), _copy.Picture(), RenderTarget::kWhole, _colour, {-1, 0, 0});
}

}   // namespace platform
