#include "platform/ui/Colour.h"

#include <charconv>

namespace platform {

namespace {
struct Named {
    std::string_view Name;
    std::uint32_t Hex;
};
// The palette first, then the plain names that texts use, tuned to stand beside it.
constexpr Named kNames[] = {{"cream", 0xFFF3DC},  {"mute", 0xA9B5DC},    {"pale", 0xDDE4FF},  {"dark", 0x2A1330},
                            {"ink", 0x0B1026},    {"saffron", 0xFFC95C}, {"mint", 0x5FE0C0},  {"coral", 0xFF7A68},
                            {"violet", 0xC59BFF}, {"white", 0xFFFFFF},   {"black", 0x000000}, {"yellow", 0xFFC95C},
                            {"orange", 0xF6982A}, {"red", 0xFF5A46},     {"green", 0x5FE0C0}, {"blue", 0x7FB2FF},
                            {"purple", 0xA77BFF}, {"grey", 0xA9B5DC}};
}   // namespace

std::optional<Colour> Colour::Parse(std::string_view text) {
    if (text.empty()) return std::nullopt;
    if (text[0] != '#') {
        for (const Named& named : kNames)
            if (named.Name == text) return Colour(named.Hex);
        return std::nullopt;
    }
    text.remove_prefix(1);
    std::uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    if (text.size() == 6) return Colour(value);
    if (text.size() == 8) return Colour(value >> 8, float(value & 255) / 255);
    return std::nullopt;
}

}   // namespace platform
