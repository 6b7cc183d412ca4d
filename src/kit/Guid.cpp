/*
 * Reads and writes the text form of a `Guid`, two hexadecimal digits a byte with hyphens at four
 * fixed places.
 */
#include "kit/Guid.h"

#include <charconv>

namespace base {

constexpr std::size_t kLength = 36;
static bool IsHyphen(std::size_t at) { return at == 8 || at == 13 || at == 18 || at == 23; }

std::optional<Guid> Guid::Parse(std::string_view text) noexcept {
    if (text.size() != kLength) return std::nullopt;
    Guid guid;
    std::size_t at = 0;
    for (std::uint8_t& byte : guid.Bytes) {
        // The index moves past the hyphen only here, so `at` then stands on the first digit of the
        // byte.
        if (IsHyphen(at) && text[at++] != '-') return std::nullopt;
        const char* end = text.data() + at + 2;
        // Both characters must be used up: "f-" stops after one and is refused.
        if (std::from_chars(text.data() + at, end, byte, 16).ptr != end) return std::nullopt;
        at += 2;
    }
    return guid;
}

std::string Guid::ToText() const {
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    for (const std::uint8_t byte : Bytes) {
        // The length so far is the place of the next character, so `Parse` and this share one rule
        // for hyphens.
        if (IsHyphen(text.size())) text += '-';
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

}   // namespace base
