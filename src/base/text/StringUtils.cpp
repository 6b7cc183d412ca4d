/*
 * Makes random texts, describes objects and places for messages, and checks texts against sets of
 * characters. Drawing and checking work on decoded characters instead of bytes, so that a letter
 * of several bytes counts as one.
 */
#include "base/text/StringUtils.h"

#include <fmt/format.h>

#include <stdexcept>

#include "base/Text.h"
#include "base/ThreadSafeRandom.h"

namespace base {
namespace {

std::u32string CharactersOf(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) characters += TakeCharacter(text);
    return characters;
}

}   // namespace

std::string StringUtils::RandomString(Random& random, int size, std::string_view chars) {
    const std::u32string characters = CharactersOf(chars);
    std::string text;
    // A size of zero or less gives an empty text. `at` throws for an index outside the set instead
    // of reading past it.
    for (int i = 0; i < size; ++i)
        AppendCharacter(text,
                        characters.at(static_cast<std::size_t>(random.Below(static_cast<int>(characters.size())))));
    return text;
}

std::string StringUtils::RandomString(int size, std::string_view chars) {
    ThreadSafeRandom random;
    return RandomString(random, size, chars);
}

std::string StringUtils::ObjectToString(std::string_view text, const void* object) {
    // The address is formatted as an integer, which gives capital digits without a prefix: 255
    // would read "FF".
    return fmt::format("{} ({:X})", text, reinterpret_cast<std::uintptr_t>(object));
}

std::string StringUtils::WrapStackTrace(std::string_view stackTrace) {
    return fmt::format(
        "\n------------------StackTrace------------------\n{}\n----------------End StackTrace----------------\n",
        stackTrace);
}

bool StringUtils::IsAllowedAllSymbols(std::string_view text, std::string_view allowedSymbols, std::string_view chars,
                                      bool allowSpaceLeft, bool allowSpaceRight) {
    if (text.empty()) throw std::invalid_argument("text is null or empty");
    // `front` and `back` need at least one character, hence the check above. Blanks inside the
    // text are judged by the sets alone.
    if (text.front() == ' ' && !allowSpaceLeft) return false;
    if (text.back() == ' ' && !allowSpaceRight) return false;
    const std::u32string allowed = CharactersOf(chars) + CharactersOf(allowedSymbols);
    return CharactersOf(text).find_first_not_of(allowed) == std::u32string::npos;
}

}   // namespace base
