/*
 * Lays out tagged words in a rectangle and draws them with shadow, outline and inline sprites.
 * Layout() is the cache behind measuring, link search and drawing: the setters only change fields,
 * and the next call works out what has to be redone. Arrange can fit the rectangle to the words,
 * which changes the room and so makes the following Layout() arrange again. Draw looks up the
 * sprites' atlas numbers when it first needs them.
 */
#include "platform/ui/Text.h"

#include <algorithm>
#include <cmath>

#include "platform/ui/Painter.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"

namespace platform {

void Text::SetText(std::string text) {
    if (_text == text) return;
    _text = std::move(text);
    _isStale = true;
}

void Text::SetLiteral(bool literal) {
    // Or-ed in, so that setting the same value again does not wipe out a mark left by SetText.
    _isStale |= _literal != literal;
    _literal = literal;
}

void Text::OnRestored() { _isStale = true; }

TextForm Text::Form() const {
    // What grows with its lines has no need of smaller letters.
    const float leastSize = _fitHeight && _room == TextRoom::Wrap ? _size : _leastSize;
    return {_font, _size, leastSize, _lineSpacing, _align, _stand, _room};
}

const TextLayout& Text::Layout() {
    const TextForm form = Form();
    const glm::vec2 room = Owner().Rect()->Size();
    if (!_isStale && form == _laidForm && room == _laidRoom) return _layout;
    // Only new words or another font face need the text to be set again; a new size, alignment or
    // room just arranges it anew. Clearing the sprite numbers makes Draw look them up again.
    if (_isStale || form.Face != _laidForm.Face) {
        _layout.SetText(_ui.GetFonts(), _text, _font, _literal);
        _sprites.clear();
    }
    _layout.Arrange(form, room);
    _isStale = false;
    _laidForm = form;
    _laidRoom = room;
    return _layout;
}

int Text::CharacterCount() { return Layout().Source().Count; }
float Text::RightOf(int character) { return Area().Min.x + Layout().RightOf(character); }
float Text::LeftEdge() { return Area().Min.x + Layout().LeftEdge(); }
float Text::TypeSize() { return Layout().TypeSize(); }

glm::vec2 Text::SizeWithin(float width) {
    Layout();
    // Measures on a copy, so the cached layout still matches the form and room noted for it. The
    // call before brings the words up to date first.
    TextLayout measured = _layout;
    TextForm form = Form();
    form.Room = width > 0 ? form.Room : TextRoom::Overflow;
    measured.Arrange(form, {width, 0});
    return measured.Size();
}

std::string_view Text::LinkAt(glm::vec2 pixel) {
    const RectArea area = Area();
    const glm::vec2 point = Owner().Place().PointToLocal({_ui.ToWorld(pixel), 0});
    // The layout counts from the upper left corner with y downwards, while the rectangle's y
    // points up.
    const int link = Layout().LinkAt({point.x - area.Min.x, area.Max.y - point.y});
    // The view points into the layout, so use it before the words change.
    return link < 0 ? std::string_view() : _layout.Source().Links[std::size_t(link)];
}

bool Text::Arrange() {
    if (!_fitWidth && !_fitHeight) return false;
    RectTransform& rect = *Owner().Rect();
    glm::vec2 size = rect.Size();
    const TextLayout& layout = Layout();
    // Half a unit more, or rounding would break the line that was just measured.
    if (_fitWidth) size.x = std::ceil(layout.WidthAt(_size)) + 1;
    if (_fitWidth && _mostWidth > 0) size.x = std::min(size.x, _mostWidth);
    if (_fitHeight) size.y = std::ceil(layout.Size().y);
    if (size == rect.Size()) return false;
    rect.SetSize(size);
    return true;
}

void Text::Draw(Painter& painter, const Colour& label) {
    const TextLayout& layout = Layout();
    const RichText& source = layout.Source();
    const RectArea area = Area();
    const glm::vec2 corner(area.Min.x, area.Max.y);
    const float scale = _scale.Take(painter.Scale());
    // An alpha below zero means that the text has no colour of its own and takes the label colour
    // of the panel's face.
    const Colour base = _colour.a >= 0 ? _colour : label;
    const bool all = _visibleCharacters < 0 || _visibleCharacters >= source.Count;

    Atlas& atlas = painter.GetAtlas();
    // Different counts mean that Layout() has cleared the numbers. A name that the style sheet
    // does not know is taken as the picture's own name.
    if (_sprites.size() != source.Sprites.size())
        for (const std::string& name : source.Sprites) {
            const StyleSheet::Sprite* sprite = _ui.Styles().FindSprite(name);
            _sprites.push_back(atlas.NumberOf(sprite ? sprite->Picture : name));
        }

    const auto drawSprite = [&](const TextLayout::Letter& letter, const RichText::Style& style, const Colour& colour) {
        const float side = letter.Size * 1.02f;
        const glm::vec2 middle =
            corner + glm::vec2(letter.Pen.x + letter.Advance / 2, -letter.Pen.y + letter.Size * 0.35f);
        // Rounded to whole pixels and turned back into units below, so the picture covers just the
        // pixels it was asked for: 40.8 units at a scale of 1.5 are 61 pixels, drawn 40.67 units
        // wide.
        const glm::ivec2 pixels(std::max(1, int(std::lround(side * scale))));
        const Atlas::Picture& picture = atlas.FindPicture(_sprites[std::size_t(style.Sprite)], pixels);
        if (!picture.Exists) return;
        const glm::vec2 half = glm::vec2(pixels) / scale * 0.5f;
        const RectArea place{middle - half, middle + half};
        // A full picture keeps its own colours and takes only the text's alpha; an icon is tinted.
        if (!picture.IsIcon) return painter.Picture(place, picture, Colour(0xFFFFFF, colour.a), {});
        // On a bright button pictures are as dark as the words.
        const StyleSheet::Sprite* known = _ui.Styles().FindSprite(source.Sprites[std::size_t(style.Sprite)]);
        const bool isDark = colour.r + colour.g + colour.b < 1;
        // The sprite's own colour yields to a dark text colour and to an ink set by a tag. An ink
        // of 0.2, 0.2, 0.3 sums to 0.7 and counts as dark.
        const Colour own = known && known->HasColour && !isDark && !style.Ink ? known->Own : colour;
        painter.Icon(place, picture.Part, Colour(glm::vec4(glm::vec3(own), colour.a)));
    };

    enum Pass { kShadow, kOutline, kLetters };
    // Each pass covers the whole text before the next begins, so no shadow or outline falls on a
    // neighbouring letter.
    for (const Pass pass : {kShadow, kOutline, kLetters}) {
        if ((pass == kShadow && _shadow <= 0) || (pass == kOutline && _outline <= 0)) continue;
        for (const TextLayout::Letter& letter : layout.Letters()) {
            const RichText::Character& character = source.Characters[std::size_t(letter.Character)];
            // The layout was made for the whole text, so hiding the rest moves nothing. Leaving
            // the loop relies on the letters standing in reading order.
            if (!all && character.Number >= _visibleCharacters) break;
            const RichText::Style& style = source.Styles[letter.Style];
            Colour colour = style.Ink.value_or(base);
            // Lets words with an ink of their own fade with the text: 0.5 within 0.5 gives 0.25.
            if (style.Ink) colour.a *= base.a;
            if (style.Sprite >= 0) {
                // Sprites have neither shadow nor outline, so the earlier passes skip them.
                if (pass == kLetters) drawSprite(letter, style, colour);
                continue;
            }
            const glm::vec2 pen = corner + glm::vec2(letter.Pen.x, -letter.Pen.y);
            // The shadow gets the outline's width too, so it is as broad as the outlined letter
            // that casts it.
            const Painter::LetterLook look{letter.Face, letter.Glyph, letter.Size, pass == kLetters ? 0 : _outline};
            if (pass == kShadow) painter.Letter(pen - glm::vec2(0, _shadow), scale, look, _shadowColour);
            if (pass == kOutline) painter.Letter(pen, scale, look, _outlineColour);
            if (pass == kLetters) {
                const bool isTwo = _lowColour.a >= 0 && !style.Ink;
                // The lower colour takes over the upper one's alpha, so both ends fade alike.
                const Colour low = isTwo ? Colour(glm::vec4(glm::vec3(_lowColour), colour.a)) : colour;
                painter.Letter(pen, scale, look, {colour, low});
            }
        }
    }
}

}   // namespace platform
