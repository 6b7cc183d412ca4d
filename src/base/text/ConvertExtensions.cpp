/*
 * Converts bytes to Base64 or hexadecimal text and back; no call leaves state behind. One Base64
 * alphabet serves both directions, since a digit's place in it is its value. The decoders build
 * their result locally, so bad input never yields a part of it.
 */
#include "base/text/ConvertExtensions.h"

#include <stdexcept>

#include "base/log/Logger.h"

namespace base {
namespace {

constexpr std::string_view kBase64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

int HexDigit(char digit) {
    if (digit >= '0' && digit <= '9') return digit - '0';
    if (digit >= 'a' && digit <= 'f') return digit - 'a' + 10;
    if (digit >= 'A' && digit <= 'F') return digit - 'A' + 10;
    return -1;
}

}   // namespace

Bytes ToBytesFromBase64(std::string_view text) {
    // Only the padding at the end is left out of the loop, so an '=' elsewhere, or a third one, is
    // looked up in the alphabet and refused.
    const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    if (text.size() % 4 != 0)
        throw std::invalid_argument("Base64: the length must be a multiple of 4; the text is cut short");
    Bytes bytes;
    bytes.reserve(text.size() / 4 * 3);
    std::uint32_t group = 0;
    for (std::size_t i = 0; i < text.size() - padding; ++i) {
        const std::size_t digit = kBase64.find(text[i]);
        if (digit == std::string_view::npos)
            throw std::invalid_argument("Base64: a character at " + std::to_string(i) + " is not of its alphabet");
        // Bits of earlier digits stay above the new ones, and the cast to eight bits drops them.
        // In "TWFu", 'T' is 19 and 'W' is 22, so the group is 1238, and 1238 >> 4 gives 77, the
        // first byte.
        group = group << 6 | static_cast<std::uint32_t>(digit);
        // Each digit after the first of four completes one byte.
        if (i % 4 != 0) bytes.push_back(static_cast<std::uint8_t>(group >> (6 - 2 * (i % 4))));
    }
    return bytes;
}

std::string ToBase64String(const Bytes& bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::size_t count = std::min<std::size_t>(3, bytes.size() - i);
        std::uint32_t group = std::uint32_t{bytes[i]} << 16;
        if (count > 1) group |= std::uint32_t{bytes[i + 1]} << 8;
        if (count > 2) group |= bytes[i + 2];
        // `count` bytes fill `count` + 1 digits. The single byte 77 gives the digits 19 and 16,
        // then two marks: "TQ==".
        for (std::size_t digit = 0; digit < 4; ++digit)
            text += digit <= count ? kBase64[group >> (18 - 6 * digit) & 63] : '=';
    }
    return text;
}

std::optional<Bytes> ToBytesFromHex(std::string_view text) {
    Bytes bytes;
    for (std::size_t i = 0; i < text.size(); i += 2) {
        // A missing second digit counts as a bad one, so an odd length is refused; an empty text
        // gives empty bytes.
        const int high = HexDigit(text[i]), low = i + 1 < text.size() ? HexDigit(text[i + 1]) : -1;
        if (high < 0 || low < 0) {
            Logger::LogAssert("Wrong format of HEX string '" + std::string(text) + "'");
            return std::nullopt;
        }
        bytes.push_back(static_cast<std::uint8_t>(high * 16 + low));
    }
    return bytes;
}

std::string ToHexString(const Bytes& bytes) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    for (const std::uint8_t byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

}   // namespace base
