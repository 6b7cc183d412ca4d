#pragma once
#include <string_view>

namespace base {

/// The name of a type as it is written in the code, for messages: "battle::HeroPresenter".
template <class T>
constexpr std::string_view TypeName() noexcept {
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    constexpr auto begin = text.find("T = ") + 4;
    return text.substr(begin, text.rfind(']') - begin);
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
