#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/ui/Colour.h"

namespace platform {

/// What a text says once its tags are taken out:
///
///     <color=yellow>  <color=#RRGGBB>  <color=#RRGGBBAA>  </color>
///     <sprite name="soft_icon">      a small picture in the line; the quotes may be missing
///     <link=terms>  </link>          words that can be touched
///     <b>  </b>                      stronger letters
///     <size=70%>  </size>            smaller or larger ones
///
/// Tags nest. Whatever is none of these stays as it stands, so that "a < b" needs no care.
struct RichText {
    struct Style {
        std::optional<Colour> Ink;   // none: the text's own
        float Size = 1;              // share of the text's own
        bool Strong = false;
        int Link = -1;     // into Links
        int Sprite = -1;   // into Sprites: stands in place of a letter
    };
    struct Character {
        char32_t Code = 0;
        std::uint16_t Style = 0;
        int Number = 0;   // how many characters people have read before it; a sprite is none
    };
    std::vector<Character> Characters;
    std::vector<Style> Styles;
    std::vector<std::string> Links, Sprites;
    int Count = 0;   // characters without sprites

    /// `literal` takes every tag as it stands: for what players have typed.
    static RichText Parse(std::string_view text, bool literal = false);
};

}   // namespace platform
