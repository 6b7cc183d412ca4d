/*
 * Text helpers that count and compare whole characters by decoding UTF-8 to char32_t first, so a
 * letter of several bytes is never split.
 */
#include "core/common/StringUtils.h"

#include <fmt/format.h>

#include <stdexcept>

#include "core/common/RandomUtils.h"
#include "core/common/Utf.h"

namespace core {

std::string StringUtils::RandomString(int size, std::string_view chars) {
    const std::u32string characters = ToCharacters(chars);
    std::u32string text;
    // A size of zero or less gives an empty text; the result may have more bytes than `size`.
    for (int i = 0; i < size; ++i) text += RandomUtils::GetRandomElement(characters);
    return ToUtf8(text);
}

std::string StringUtils::ObjectToString(std::string_view text, const void* object) {
    return fmt::format("{} ({:X})", text, reinterpret_cast<std::uintptr_t>(object));
}

std::string StringUtils::WrapStackTrace(std::string_view stackTrace) {
    return fmt::format(
        "\n------------------StackTrace------------------\n{}\n----------------End StackTrace----------------\n", stackTrace);
}

bool StringUtils::IsAllowedAllSymbols(std::string_view text, std::string_view allowedSymbols, std::string_view chars,
                                      bool allowSpaceLeft, bool allowSpaceRight) {
    // This must come first, since front() and back() are undefined on an empty text.
    if (text.empty()) throw std::invalid_argument("text is null or empty");
    if (text.front() == ' ' && !allowSpaceLeft) return false;
    if (text.back() == ' ' && !allowSpaceRight) return false;
    const std::u32string allowed = ToCharacters(chars) + ToCharacters(allowedSymbols);
    // Spaces are tested here too: a permitted edge space still fails unless one of the two sets
    // contains a space.
    return ToCharacters(text).find_first_not_of(allowed) == std::u32string::npos;
}

}  // namespace core
