#pragma once
// Values as people write them: into settings, on command lines, in fields without a type. A point is a point in every
// country. The templates for enumerations need their description; include this in .cpp files.
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Clock.h"
#include "base/Text.h"

namespace base {

std::string_view Trimmed(std::string_view text) noexcept;
/// Letters beyond ASCII stay as they are.
std::string ToLower(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b) noexcept;

/// "true" or "false" in any case, with blanks around it.
std::optional<bool> ParseFlag(std::string_view text) noexcept;
/// Days ("5"), or hours and minutes with days, seconds, a fraction and a minus if need be: "-1.02:30:15.5".
std::optional<TimeSpan> ParseTimeSpan(std::string_view text);
/// "07/01/2024 10:00:00" and "2024-07-01" in the form that `ParseIso` reads.
std::string ToIso(std::string text);

enum class LetterCase { Exact, Ignored };
namespace detail {
using EnumValues = std::vector<std::pair<std::string_view, std::int64_t>>;
std::optional<std::int64_t> ParseEnum(std::string_view text, const EnumValues& known, LetterCase letterCase);
/// "#1F", "0x1f", "&H1F" or 31; nothing when it is no number or too large for 64 bits.
std::optional<std::int64_t> ParseWhole(std::string_view text) noexcept;
}   // namespace detail

/// A name, several with commas between them, whose values are combined, or a number.
template <class E>
std::optional<E> ParseEnum(std::string_view text, LetterCase letterCase) {
    detail::EnumValues known;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>(
        [&](auto member) { known.emplace_back(member.name, static_cast<std::int64_t>(member.value)); });
    const auto value = detail::ParseEnum(text, known, letterCase);
    return value && std::in_range<std::underlying_type_t<E>>(*value) ? std::optional(static_cast<E>(*value))
                                                                     : std::nullopt;
}

template <class T>
concept SettingValue = std::is_same_v<T, std::string> || std::is_arithmetic_v<T> || std::is_enum_v<T> ||
                       requires(std::string_view text) { T::Parse(text); };

/// The value of a setting. Other types than numbers, flags, texts and enumerations say themselves what they read, as
/// `T::Parse(text)`.
template <SettingValue T>
std::optional<T> ParseSetting(std::string_view text) {
    if constexpr (std::is_same_v<T, std::string>) {
        return std::string(text);
    } else if constexpr (std::is_same_v<T, bool>) {
        return ParseFlag(text);
    } else if constexpr (std::is_enum_v<T>) {
        return ParseEnum<T>(text, LetterCase::Ignored);
    } else if constexpr (std::is_integral_v<T>) {
        const auto value = detail::ParseWhole(text);
        return value && std::in_range<T>(*value) ? std::optional(static_cast<T>(*value)) : std::nullopt;
    } else if constexpr (std::is_floating_point_v<T>) {
        return ParseNumber<T>(Trimmed(text));
    } else {
        return T::Parse(text);
    }
}

}   // namespace base
