#include "base/Text.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <numeric>
#include <utility>

namespace base {

char32_t TakeCharacter(std::string_view& text) noexcept {
    constexpr char32_t broken = 0xFFFD;
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(0);
    const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    char32_t character = length == 1 ? first : first & (0x7F >> length);
    bool whole = length != 0 && length <= text.size();
    for (std::size_t i = 1; whole && i < length; ++i) {
        whole = byte(i) >> 6 == 2;
        character = character << 6 | (byte(i) & 0x3F);
    }
    // A character has one spelling only, and half of a 16-bit pair is none.
    constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    if (!whole || character < smallest[length] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) {
        text.remove_prefix(1);
        return broken;
    }
    text.remove_prefix(length);
    return character;
}

void AppendCharacter(std::string& text, char32_t character) {
    const auto add = [&](char32_t bits) { text += static_cast<char>(bits); };
    if (character < 0x80) {
        add(character);
        return;
    }
    if (character < 0x800) {
        add(0xC0 | character >> 6);
    } else {
        if (character < 0x10000) {
            add(0xE0 | character >> 12);
        } else {
            add(0xF0 | character >> 18);
            add(0x80 | (character >> 12 & 0x3F));
        }
        add(0x80 | (character >> 6 & 0x3F));
    }
    add(0x80 | (character & 0x3F));
}

std::size_t CharacterCount(std::string_view text) noexcept {
    std::size_t count = 0;
    for (; !text.empty(); ++count) TakeCharacter(text);
    return count;
}

std::size_t Utf16Count(std::string_view text) noexcept {
    std::size_t count = 0;
    while (!text.empty()) count += TakeCharacter(text) >= 0x10000 ? 2 : 1;
    return count;
}

std::string NumberText(std::int64_t value) { return fmt::format("{}", value); }
std::string NumberText(float value) { return fmt::format("{}", value); }
std::string NumberText(double value) { return fmt::format("{}", value); }

namespace {

/// How many letters have to be changed, added or dropped.
std::size_t Distance(std::string_view a, std::string_view b) {
    std::vector<std::size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), std::size_t{0});
    for (std::size_t i = 0; i < a.size(); ++i) {
        std::size_t diagonal = std::exchange(row[0], i + 1);
        for (std::size_t j = 0; j < b.size(); ++j) {
            const std::size_t changed = diagonal + (std::tolower(a[i]) != std::tolower(b[j]));
            diagonal = row[j + 1];
            row[j + 1] = std::min({changed, row[j] + 1, row[j + 1] + 1});
        }
    }
    return row.back();
}

}   // namespace

std::string Suggest(std::string_view wrong, const std::vector<std::string_view>& known) {
    const auto distance = [&](std::string_view name) { return Distance(wrong, name); };
    const auto best =
        std::min_element(known.begin(), known.end(), [&](auto a, auto b) { return distance(a) < distance(b); });
    if (best != known.end() && distance(*best) <= 1 + wrong.size() / 4)
        return fmt::format("; do you mean \"{}\"?", *best);
    if (known.empty() || known.size() > 24) return {};
    return fmt::format("; there are: {}", fmt::join(known, ", "));
}

}   // namespace base
