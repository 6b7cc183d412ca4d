#pragma once
#include <cstdint>
#include <glm/glm.hpp>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

struct Colour;
using ColourNames = std::map<std::string, Colour, std::less<>>;

/// A colour as templates and texts write it: "#RRGGBB", "#RRGGBBAA" or one of the names of the palette ("saffron",
/// "yellow", ...). Alpha is not multiplied into it.
struct Colour : glm::vec4 {
    constexpr Colour() : glm::vec4(1, 1, 1, 1) {}
    constexpr Colour(glm::vec4 value) : glm::vec4(value) {}
    /// 0xRRGGBB
    constexpr explicit Colour(std::uint32_t hex, float alpha = 1)
        : glm::vec4(float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, alpha) {}

    static std::optional<Colour> Parse(std::string_view text);
    std::string ToHex() const;   // "FFC95CFF", for the tags of texts
    /// The names, from content/ui/styles.json. There is one palette for the program: a colour is a plain value that
    /// knows no services. The StyleSheet sets it before anything with colours can be read.
    static void SetPalette(ColourNames names);
};

/// One colour, or two blended from top to bottom.
struct Ink {
    Colour Top, Bottom;
    constexpr Ink() = default;
    constexpr Ink(Colour colour) : Top(colour), Bottom(colour) {}
    constexpr Ink(Colour top, Colour bottom) : Top(top), Bottom(bottom) {}
};

}   // namespace platform
