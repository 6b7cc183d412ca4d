/*
 * Turns written colours into values and back. Text with a leading # is read as hexadecimal digits,
 * and other text is looked up in the one palette, so a name parses only after SetPalette has
 * filled it.
 */
#include "platform/ui/Colour.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include <fmt/format.h>

namespace platform {

static ColourNames& Palette() {
    static ColourNames names;
    return names;
}

void Colour::SetPalette(ColourNames names) { Palette() = std::move(names); }

std::optional<Colour> Colour::Parse(std::string_view text) {
    if (text.empty()) return std::nullopt;
    if (text[0] != '#') {
        const auto named = Palette().find(text);
        return named == Palette().end() ? std::nullopt : std::optional(named->second);
    }
    text.remove_prefix(1);
    std::uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    // from_chars stops at a wrong character without an error, so "12345G" is refused only by
    // comparing the end.
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    if (text.size() == 6) return Colour(value);
    // "#FF000080" gives red with an alpha of 128/255.
    if (text.size() == 8) return Colour(value >> 8, float(value & 255) / 255);
    return std::nullopt;
}

std::string Colour::ToHex() const {
    const auto part = [](float share) { return static_cast<int>(std::lround(std::clamp(share, 0.f, 1.f) * 255)); };
    return fmt::format("{:02X}{:02X}{:02X}{:02X}", part(r), part(g), part(b), part(a));
}

}   // namespace platform
