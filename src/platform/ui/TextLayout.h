#pragma once
#include <boost/describe/enum.hpp>
#include <glm/glm.hpp>
#include <string_view>
#include <vector>

#include "platform/ui/Fonts.h"
#include "platform/ui/RichText.h"

namespace platform {

BOOST_DEFINE_ENUM_CLASS(TextAlign, Left, Middle, Right)
BOOST_DEFINE_ENUM_CLASS(TextStand, Top, Middle, Bottom)
/// What happens to words that find no room.
///   Shrink    letters get smaller down to the least size, then words go to further lines: labels
///   Wrap      words go to further lines, and letters get smaller if those are too many: sentences
///   Overflow  they stand beyond the edge: figures in a tight place
BOOST_DEFINE_ENUM_CLASS(TextRoom, Shrink, Wrap, Overflow)

struct TextForm {
    FontFace Face = FontFace::Text;
    float Size = 32, LeastSize = 26;
    float LineSpacing = 1.34f;   // from line to line, in type sizes
    TextAlign Align = TextAlign::Left;
    TextStand Stand = TextStand::Middle;
    TextRoom Room = TextRoom::Shrink;
    bool operator==(const TextForm&) const = default;
};

/// A text broken into lines and placed in a rectangle. Shaping happens when the text changes, breaking when its room
/// does; drawing only reads. Points count from the rectangle's upper left corner, y down.
class TextLayout {
public:
    void SetText(Fonts& fonts, std::string_view text, FontFace face, bool literal);
    void Arrange(const TextForm& form, glm::vec2 room);

    struct Letter {
        std::uint32_t Glyph;
        FontFace Face;
        std::uint16_t Style;
        int Character;   // into Source().Characters
        float Size;      // of the type
        glm::vec2 Pen;   // on the baseline
        float Advance;
    };
    const std::vector<Letter>& Letters() const { return _letters; }
    const RichText& Source() const { return _source; }
    glm::vec2 Size() const { return _size; }   // of what is written, lines in full height
    float TypeSize() const { return _typeSize; }
    int LineCount() const { return int(_lines.size()); }
    /// How wide the text would be in a single line at this type size.
    float WidthAt(float typeSize) const { return _widest * typeSize; }

    /// Where the character (counted without tags) ends; the last one is the end of the text.
    float RightOf(int character) const;
    float LeftEdge() const { return _leftEdge; }   // of the first line
    /// Into Source().Links, or -1.
    int LinkAt(glm::vec2 point) const;

private:
    struct Line {
        std::size_t Begin, End;
        float Width;
    };
    bool Break(float room, bool holdsPrepositions = false);
    bool BreakInto(const TextForm& form, float width);

    RichText _source;
    std::vector<ShapedGlyph> _glyphs;   // in the order of reading, in shares of the type size
    std::vector<char32_t> _codes;
    std::vector<Line> _lines;
    std::vector<Letter> _letters;
    FontFace _face = FontFace::Text;
    float _widest = 0, _typeSize = 0, _lineHeight = 0, _leftEdge = 0;
    glm::vec2 _size{0};
};

}   // namespace platform
