#pragma once
#include <string>

#include "platform/ui/Graphic.h"
#include "platform/ui/TextLayout.h"

namespace platform {

BOOST_DESCRIBE_ENUM(FontFace, Title, Text, Strong)

/// What a single line of a story may have of its own.
struct TextLook {
    float Size = 32;
    Colour Ink;
    TextAlign Align = TextAlign::Middle;
};

/// Words in a rectangle, with the tags of RichText.
class Text final : public Graphic, public ILayout {
public:
    explicit Text(UserInterface& ui) : Graphic(ui) { _takesPointer = false; }

    const std::string& GetText() const noexcept { return _text; }
    void SetText(std::string text);
    /// Shows tags as they stand: for what players have typed.
    void SetLiteral(bool literal);
    const Colour& GetColour() const noexcept { return _colour; }
    void SetColour(const Colour& colour) noexcept { _colour = colour; }
    TextLook Look() const noexcept { return {_size, _colour, _align}; }
    void SetLook(const TextLook& look) noexcept { _size = look.Size, _colour = look.Ink, _align = look.Align; }

    /// Without tags and sprites; spaces count.
    int CharacterCount();
    /// Shows only the first ones, without moving any; below 0 means all.
    void SetVisibleCharacters(int count) noexcept { _visibleCharacters = count; }
    /// Where a character ends, in the rectangle's own space. The last one's is the end of the text.
    float RightOf(int character);
    float LeftEdge();   // where the first one begins
    /// The size that the letters have found, in units.
    float TypeSize();
    /// What the text needs if its room is that wide (0: endless).
    glm::vec2 SizeWithin(float width);
    /// The id of the link at a place on the screen, or an empty text.
    std::string_view LinkAt(glm::vec2 pixel);

    bool Arrange() override;
    void Draw(Painter& painter, const Colour& label) override;

protected:
    void OnCreate() override { Arrange(); }
    void OnRestored() override;

private:
    const TextLayout& Layout();
    TextForm Form() const;

    std::string _text;
    FontFace _font = FontFace::Text;
    float _size = 32, _leastSize = 26, _lineSpacing = 1.34f;
    TextAlign _align = TextAlign::Middle;
    TextStand _stand = TextStand::Middle;
    TextRoom _room = TextRoom::Shrink;
    Colour _colour = kLabelColour;
    Colour _lowColour = kLabelColour;   // large words may flow into another one towards their foot
    float _outline = 0;                 // in units
    Colour _outlineColour{0x0B1026, 0.9f};
    float _shadow = 0;   // how far it falls, in units
    Colour _shadowColour{0x04060F, 0.6f};
    bool _literal = false;
    bool _fitWidth = false, _fitHeight = false;   // its rectangle follows the words
    float _mostWidth = 0;                         // as far as this, if it is given; then `room` decides
    int _visibleCharacters = -1;

    TextLayout _layout;
    bool _isStale = true;   // the words have changed
    TextForm _laidForm;
    glm::vec2 _laidRoom{-1};
    RestingScale _scale;
    std::vector<int> _sprites;   // their numbers in the atlas

    BOOST_DESCRIBE_CLASS(Text, (Graphic), (), (),
                         (_text, _font, _size, _leastSize, _lineSpacing, _align, _stand, _room, _colour, _lowColour,
                          _outline, _outlineColour, _shadow, _shadowColour, _literal, _fitWidth, _fitHeight, _mostWidth,
                          _visibleCharacters))
};

}   // namespace platform
