#pragma once
// Text is UTF-8 everywhere. Nothing here asks for the machine's language or its way to write numbers.
#include <charconv>
#include <cmath>
#include <concepts>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

namespace base {

/// Takes the first character off `text`, which must not be empty. A byte that belongs to no character gives U+FFFD.
char32_t TakeCharacter(std::string_view& text) noexcept;
void AppendCharacter(std::string& text, char32_t character);

/// The length that people see.
std::size_t CharacterCount(std::string_view text) noexcept;
/// The length in a format that counts 16-bit units, where rare characters take two.
std::size_t Utf16Count(std::string_view text) noexcept;

/// The number that the whole text is; empty when it is none or does not fit the type.
template <class T>
    requires std::integral<T> || std::floating_point<T>
std::optional<T> ParseNumber(std::string_view text) noexcept {
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    if constexpr (std::floating_point<T>) {
        if (!std::isfinite(value)) return std::nullopt;   // "nan" is a word
    }
    return value;
}

/// The shortest text that reads back as the same number: 5, 0.1, 1e+20.
std::string NumberText(std::int64_t value);
std::string NumberText(float value);
std::string NumberText(double value);
inline std::string NumberText(int value) { return NumberText(std::int64_t{value}); }

/// `; do you mean "Image"?` if one of the known names is close, else `; there are: ...`, or nothing when there are too
/// many.
std::string Suggest(std::string_view wrong, const std::vector<std::string_view>& known);

}   // namespace base
