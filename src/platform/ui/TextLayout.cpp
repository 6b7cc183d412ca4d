#include "platform/ui/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>

namespace platform {

namespace {
constexpr float kSpriteWidth = 1.08f;   // of the type size
constexpr std::uint32_t kNoGlyph = 0;
/// Belong to the next word.
constexpr std::u32string_view kPrepositions[] = {U"во", U"до", U"за", U"из", U"ко", U"на",
                                                 U"не", U"ни", U"об", U"от", U"по", U"со"};
bool IsSpace(char32_t code) { return code == U' ' || code == U'\t'; }
/// After these a line may end.
bool IsBreak(char32_t code) { return IsSpace(code) || code == U'-' || code == 0x2014 || code == 0x200B; }
}   // namespace

void TextLayout::SetText(Fonts& fonts, std::string_view text, FontFace face, bool literal) {
    _source = RichText::Parse(text, literal);
    _face = face;
    _glyphs.clear();
    const auto& characters = _source.Characters;
    const auto faceOf = [&](const RichText::Character& character) {
        return face == FontFace::Text && _source.Styles[character.Style].Strong ? FontFace::Strong : face;
    };
    for (std::size_t begin = 0; begin < characters.size();) {
        const RichText::Character& first = characters[begin];
        if (first.Code == U'\n' || _source.Styles[first.Style].Sprite >= 0) {
            _glyphs.push_back({kNoGlyph, int(begin), face, 0, 0, first.Code == U'\n' ? 0 : kSpriteWidth});
            begin++;
            continue;
        }
        _codes.clear();
        std::size_t end = begin;
        for (; end < characters.size(); end++) {
            const RichText::Character& next = characters[end];
            const RichText::Style& style = _source.Styles[next.Style];
            if (next.Code == U'\n' || style.Sprite >= 0 || faceOf(next) != faceOf(first)) break;
            _codes.push_back(next.Code);
        }
        fonts.Shape(_codes, int(begin), faceOf(first), _glyphs);
        begin = end;
    }
    for (ShapedGlyph& glyph : _glyphs) {
        const float size = _source.Styles[characters[std::size_t(glyph.Character)].Style].Size;
        glyph.Advance *= size, glyph.X *= size, glyph.Y *= size;
    }
    Break(0);
    _widest = 0;
    for (const Line& line : _lines) _widest = std::max(_widest, line.Width);
}

/// `room` is in type sizes; 0 breaks only where the text says so. Answers whether a word had to be cut.
bool TextLayout::Break(float room, bool holdsPrepositions) {
    _lines.clear();
    bool cutsWord = false;
    const auto codeOf = [this](std::size_t i) { return _source.Characters[std::size_t(_glyphs[i].Character)].Code; };
    // Nobody wants to read "who-" and "ever" on two lines, nor a minus without its number.
    const auto joinsLongWords = [&](std::size_t hyphen) {
        constexpr std::size_t kLong = 4;
        if (hyphen < kLong || hyphen + kLong >= _glyphs.size()) return false;
        for (std::size_t i = 1; i <= kLong; i++) {
            for (const char32_t code : {codeOf(hyphen - i), codeOf(hyphen + i)})
                if (IsBreak(code) || code == U'\n') return false;
        }
        return true;
    };
    // Nor a line that ends with "в" or "a", or begins with a dash. Where there is no other way, it may.
    const auto isPoorEnd = [&](std::size_t space) {
        if (space + 1 < _glyphs.size() && codeOf(space + 1) == 0x2014) return true;
        std::u32string word;
        for (std::size_t i = space; i > 0 && word.size() < 3 && !IsBreak(codeOf(i - 1)); i--)
            word.insert(0, 1, codeOf(i - 1));
        return word.size() == 1 || (holdsPrepositions && std::ranges::count(kPrepositions, word) > 0);
    };
    std::size_t begin = 0, lastBreak = 0;
    float width = 0, seen = 0;   // up to the last letter that is no space
    float widthAtBreak = 0, seenAtBreak = 0;
    for (std::size_t i = 0; i < _glyphs.size(); i++) {
        const char32_t code = codeOf(i);
        if (code == U'\n') {
            _lines.push_back({begin, i, seen});
            begin = lastBreak = i + 1;
            width = seen = 0;
            continue;
        }
        width += _glyphs[i].Advance;
        if (!IsSpace(code)) {
            if (room > 0 && width > room + 0.001f && i > begin) {
                if (lastBreak > begin) {
                    _lines.push_back({begin, lastBreak, seenAtBreak});
                    begin = lastBreak;
                    width -= widthAtBreak;
                } else {   // a word longer than the line
                    _lines.push_back({begin, i, seen});
                    begin = i;
                    width = _glyphs[i].Advance;
                    cutsWord = true;
                }
                lastBreak = begin;
            }
            seen = width;
        }
        if (IsBreak(code) && (code != U'-' || joinsLongWords(i)) && (lastBreak == begin || !isPoorEnd(i)))
            lastBreak = i + 1, widthAtBreak = width, seenAtBreak = seen;
    }
    _lines.push_back({begin, _glyphs.size(), seen});
    return cutsWord;
}

/// True if a word is longer than the line and had to be cut.
bool TextLayout::BreakInto(const TextForm& form, float width) {
    if (form.Room == TextRoom::Overflow || _widest * _typeSize <= width + 0.5f) return Break(0);
    const float room = std::max(width / _typeSize, 0.01f);
    const bool cutsWord = Break(room);
    const std::size_t count = _lines.size();
    bool holdsPrepositions = true;   // unless that takes another line
    if (Break(room, holdsPrepositions) != cutsWord || _lines.size() > count) Break(room, holdsPrepositions = false);
    if (form.Align != TextAlign::Middle || count > 5 || cutsWord) return cutsWord;
    // Lines of like length look better than a full one over a single word.
    float low = room / 2, high = room;
    for (int i = 0; i < 6; i++) {
        const float half = (low + high) / 2;
        const bool tooNarrow = Break(half, holdsPrepositions) || _lines.size() > count;
        (tooNarrow ? low : high) = half;
    }
    return Break(high, holdsPrepositions);
}

void TextLayout::Arrange(const TextForm& form, glm::vec2 room) {
    _typeSize = form.Size;
    const bool fits = _widest * form.Size <= room.x + 0.5f;
    if (form.Room == TextRoom::Shrink && !fits)
        _typeSize = std::max(std::min(form.LeastSize, form.Size), std::floor(room.x / _widest));
    bool cutsWord = BreakInto(form, room.x);
    // Letters a little below the least size are easier to read than a long word without its end.
    constexpr float kLeastForLongWord = 0.8f;
    while (form.Room == TextRoom::Shrink && cutsWord && _typeSize - 1 >= form.LeastSize * kLeastForLongWord) {
        _typeSize--;
        cutsWord = BreakInto(form, room.x);
    }
    // A sentence with a line too many: letters as small as they may be often save it.
    const auto isTooHigh = [&] { return float(_lines.size()) * _typeSize * form.LineSpacing > room.y + 0.5f; };
    while (form.Room == TextRoom::Wrap && room.y > 0 && _typeSize > form.LeastSize && isTooHigh()) {
        _typeSize = std::max(form.LeastSize, _typeSize - 1);
        BreakInto(form, room.x);
    }

    _lineHeight = _typeSize * form.LineSpacing;
    _size = {0, _lineHeight * float(_lines.size())};
    for (const Line& line : _lines) _size.x = std::max(_size.x, line.Width * _typeSize);
    const float free = room.y - _size.y;
    float top = form.Stand == TextStand::Top ? 0 : form.Stand == TextStand::Middle ? free / 2 : free;

    _letters.clear();
    _leftEdge = 0;
    for (const Line& line : _lines) {
        const float beside = room.x - line.Width * _typeSize;
        float x = form.Align == TextAlign::Left ? 0 : form.Align == TextAlign::Middle ? beside / 2 : beside;
        if (&line == &_lines.front()) _leftEdge = x;
        const float baseline = top + (_lineHeight + Fonts::CapitalHeight(_face) * _typeSize) / 2;
        for (std::size_t i = line.Begin; i < line.End; i++) {
            const ShapedGlyph& glyph = _glyphs[i];
            const std::uint16_t style = _source.Characters[std::size_t(glyph.Character)].Style;
            _letters.push_back({glyph.Glyph,
                                glyph.Face,
                                style,
                                glyph.Character,
                                _typeSize * _source.Styles[style].Size,
                                {x + glyph.X * _typeSize, baseline - glyph.Y * _typeSize},
                                glyph.Advance * _typeSize});
            x += glyph.Advance * _typeSize;
        }
        top += _lineHeight;
    }
}

float TextLayout::RightOf(int character) const {
    float right = _leftEdge;
    for (const Letter& letter : _letters) {
        if (_source.Characters[std::size_t(letter.Character)].Number > character) break;
        right = letter.Pen.x + letter.Advance;
    }
    return right;
}

int TextLayout::LinkAt(glm::vec2 point) const {
    for (const Letter& letter : _letters) {
        const int link = _source.Styles[letter.Style].Link;
        // The whole height of the line counts, for a finger is broad.
        const float middle = letter.Pen.y - Fonts::CapitalHeight(letter.Face) * letter.Size / 2;
        if (link >= 0 && point.x >= letter.Pen.x && point.x < letter.Pen.x + letter.Advance &&
            std::abs(point.y - middle) <= _lineHeight / 2)
            return link;
    }
    return -1;
}

}   // namespace platform
