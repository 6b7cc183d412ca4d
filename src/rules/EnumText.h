#pragma once
// Names of enumerations as text, for tables, effect ids and messages. Not light: include it in .cpp files.
#include <boost/describe/enum_from_string.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <charconv>
#include <string>
#include <string_view>
#include <type_traits>

namespace battle {

/// The member's name, or its number when it has none.
template <class E>
std::string EnumText(E value) {
    const char* name = boost::describe::enum_to_string(value, nullptr);
    return name ? name : std::to_string(static_cast<std::underlying_type_t<E>>(value));
}

/// Takes the exact name or a number, like the tables do. False leaves `value` alone.
template <class E>
bool TryParseEnum(std::string_view text, E& value) {
    if (boost::describe::enum_from_string(std::string(text).c_str(), value)) return true;
    std::underlying_type_t<E> number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size()) return false;
    value = static_cast<E>(number);
    return true;
}

}   // namespace battle
