/*
 * Checks and shortens nicknames written in UTF-8, counting characters rather than bytes. IsValid
 * tests the length first and then looks for forbidden words in a lower-case copy; Cut keeps the
 * beginning of a name.
 */
#include "meta/player/Nickname.h"

#include <algorithm>

namespace meta::NicknameUtils {
namespace {

// A UTF-8 byte of the form 10xxxxxx continues a character; any other counts as a beginning.
bool BeginsCharacter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) != 0x80; }

/// Latin and Cyrillic letters; nothing else is written in the two alphabets of the game.
std::string ToLower(std::string_view text) {
    std::string lower;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto byte = static_cast<unsigned char>(text[i]);
        const auto next = i + 1 < text.size() ? static_cast<unsigned char>(text[i + 1]) : 0;
        // The lower-case letters are split between two first bytes: А, D0 90, becomes D0 B0, but
        // Р, D0 A0, becomes D1 80.
        if (byte == 0xD0 && next >= 0x90 && next <= 0xAF) {   // А to Я
            lower += static_cast<char>(next < 0xA0 ? 0xD0 : 0xD1);
            lower += static_cast<char>(next < 0xA0 ? next + 0x20 : next - 0x20);
            ++i;
        } else if (byte == 0xD0 && next == 0x81) {   // Ё
            lower += "\xD1\x91";
            ++i;
        } else {
            lower += byte >= 'A' && byte <= 'Z' ? static_cast<char>(byte + 0x20) : text[i];
        }
    }
    return lower;
}

}   // namespace

bool IsValid(std::string_view nickname, const BadWords& badWords) {
    const auto characters = std::ranges::count_if(nickname, BeginsCharacter);
    if (characters < kLeast || characters > kMost) return false;
    const std::string lower = ToLower(nickname);
    // A word is found even inside a longer one. An empty entry in the list would refuse every
    // name.
    return std::ranges::none_of(badWords.Words,
                                [&](const auto& word) { return lower.find(word) != std::string::npos; });
}

std::string Cut(std::string_view nickname) {
    int characters = 0;
    // Stops at the first byte of the twelfth character, so none is split; a shorter name is copied
    // whole.
    const auto end =
        std::ranges::find_if(nickname, [&](char byte) { return BeginsCharacter(byte) && ++characters > kMostGiven; });
    return std::string(nickname.begin(), end);
}

}   // namespace meta::NicknameUtils
