#pragma once
#include <string_view>
#include <type_traits>

namespace base {

/// The name of a type as it is written in the code, for messages: "battle::HeroPresenter".
template <class T>
constexpr std::string_view TypeName() noexcept {
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    constexpr auto begin = text.find("T = ") + 4;
    return text.substr(begin, text.rfind(']') - begin);
}

/// "HeroPresenter": what content calls the class.
constexpr std::string_view WithoutNamespace(std::string_view typeName) noexcept {
    return typeName.substr(typeName.rfind(':') + 1);
}

/// Tells types apart without run-time type information.
using TypeKey = const void*;

namespace detail {
template <class T>
inline constexpr char kTypeKey = 0;
}
template <class T>
constexpr TypeKey KeyOf() noexcept {
    return &detail::kTypeKey<std::remove_cv_t<T>>;
}

}   // namespace base
