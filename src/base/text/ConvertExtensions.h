#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace base {

using Bytes = std::vector<std::uint8_t>;

/// Standard Base64 with padding; anything else raises `std::invalid_argument`.
Bytes ToBytesFromBase64(std::string_view text);
std::string ToBase64String(const Bytes& bytes);

/// Two digits for each byte, in either case. Nothing, and an assertion in the log, when the text is no such thing.
std::optional<Bytes> ToBytesFromHex(std::string_view text);
std::string ToHexString(const Bytes& bytes);

inline Bytes ToBytesFromUTF8(std::string_view text) { return Bytes(text.begin(), text.end()); }
inline std::string ToUTF8String(const Bytes& bytes) { return std::string(bytes.begin(), bytes.end()); }

}   // namespace base
