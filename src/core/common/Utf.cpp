/*
 * Converts between UTF-8, UTF-16 and single characters. Both readers of UTF-8 go through
 * ReadCharacter, and both writers through Append, so they share one treatment of broken input.
 */
#include "core/common/Utf.h"

namespace core {
namespace {

constexpr char32_t kReplacement = 0xFFFD;

/// Reads one character and moves `at` behind it, or behind the one byte that does not fit.
char32_t ReadCharacter(std::string_view text, std::size_t& at) {
    const auto lead = static_cast<unsigned char>(text[at++]);
    if (lead < 0x80) return lead;
    // Counts the bytes that must follow. C0 and C1 could only start overlong forms, and F5 upwards
    // would exceed 10FFFF, so they get 0 like a stray continuation byte.
    const int more = lead >= 0xF0 && lead < 0xF5 ? 3 : lead >= 0xE0 && lead < 0xF0 ? 2 : lead >= 0xC2 && lead < 0xE0 ? 1 : 0;
    if (more == 0 || text.size() - at < static_cast<std::size_t>(more)) return kReplacement;
    // Keeps the payload bits of the lead. E2 82 AC has more = 2: the lead leaves 2, then 82 makes
    // it 0x82 and AC makes it 0x20AC.
    char32_t character = lead & (0x3Fu >> more);
    for (int i = 0; i < more; ++i) {
        const auto next = static_cast<unsigned char>(text[at + static_cast<std::size_t>(i)]);
        // `at` has passed the lead alone, so the next read starts at the byte that did not fit.
        if ((next & 0xC0) != 0x80) return kReplacement;
        character = character << 6 | (next & 0x3F);
    }
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    // Rejects overlong forms, such as three bytes for a value below 0x800. Surrogate halves pass
    // on purpose, for the way back to UTF-16.
    if (character < smallest[more] || character > 0x10FFFF) return kReplacement;
    at += static_cast<std::size_t>(more);
    return character;
}

void Append(std::string& text, char32_t character) {
    const auto put = [&text](char32_t byte) { text += static_cast<char>(byte); };
    if (character < 0x80) {
        put(character);
    } else if (character < 0x800) {
        put(0xC0 | character >> 6);
        put(0x80 | (character & 0x3F));
    } else if (character < 0x10000) {
        put(0xE0 | character >> 12);
        put(0x80 | (character >> 6 & 0x3F));
        put(0x80 | (character & 0x3F));
    } else {
        put(0xF0 | character >> 18);
        put(0x80 | (character >> 12 & 0x3F));
        put(0x80 | (character >> 6 & 0x3F));
        put(0x80 | (character & 0x3F));
    }
}

}  // namespace

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    for (std::size_t at = 0; at < text.size();) characters += ReadCharacter(text, at);
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters) Append(text, character);
    return text;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    for (std::size_t at = 0; at < text.size();) {
        const char32_t character = ReadCharacter(text, at);
        if (character < 0x10000) {
            units += static_cast<char16_t>(character);
        } else {
            // U+1F600 leaves 0xF600 after the subtraction, which gives D83D and DE00.
            units += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
            units += static_cast<char16_t>(0xDC00 + ((character - 0x10000) & 0x3FF));
        }
    }
    return units;
}

std::string ToUtf8(std::u16string_view units) {
    const auto isHigh = [](char16_t unit) { return unit >= 0xD800 && unit < 0xDC00; };
    const auto isLow = [](char16_t unit) { return unit >= 0xDC00 && unit < 0xE000; };
    std::string text;
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t character = units[i];
        // `++i` consumes the low half together with the high one. A half without its partner is
        // written alone, as three bytes.
        if (isHigh(units[i]) && i + 1 < units.size() && isLow(units[i + 1]))
            character = 0x10000 + ((character - 0xD800) << 10) + (units[++i] - 0xDC00u);
        Append(text, character);
    }
    return text;
}

}  // namespace core
