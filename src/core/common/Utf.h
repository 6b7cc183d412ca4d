#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/Fwd.h"

namespace core {

/// The characters of a UTF-8 text. A byte that belongs to none becomes the replacement character U+FFFD.
std::u32string ToCharacters(std::string_view text);
std::string ToUtf8(std::u32string_view characters);

/// UTF-16 as it is stored. Half a surrogate pair, which broken data may hold, survives the way there and back.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view units);

}  // namespace core
