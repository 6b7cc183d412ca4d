#pragma once
#include <any>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "base/Object.h"
#include "engine/Fwd.h"

namespace engine {

namespace detail {
template <class T>
struct PointedTo {};
template <class T>
struct PointedTo<Ref<T>> {
    using Type = T;
};
template <class T>
concept IsRef = requires { typename PointedTo<T>::Type; };
template <class T>
concept IsNumber = std::is_same_v<T, std::int32_t> || (std::is_enum_v<T> && sizeof(T) == sizeof(std::int32_t));
}   // namespace detail

/// A value or object of any type on its way between a caller and a flow: an argument or a result. An object can be
/// taken out as its class or any base of it, everything else only as what it is; an enumeration may also travel as its
/// number.
class Value {
public:
    Value() noexcept = default;
    template <class T>
        requires(!std::is_same_v<std::decay_t<T>, Value>)
    Value(T&& value) {
        using Plain = std::decay_t<T>;
        if constexpr (detail::IsRef<Plain>) _object = std::forward<T>(value);
        else if constexpr (detail::IsNumber<Plain>) _value = static_cast<std::int32_t>(value);
        else if constexpr (std::is_convertible_v<Plain, std::string_view>) _value = std::string(std::forward<T>(value));
        else if constexpr (!std::is_same_v<Plain, std::nullptr_t>) _value = std::forward<T>(value);
    }

    bool IsEmpty() const noexcept { return !_object && !_value.has_value(); }

    /// Whether `As<T>` would succeed. Nothing fits a reference to an object, which then is none.
    template <class T>
    bool Is() const noexcept {
        if constexpr (detail::IsRef<T>) {
            return _object ? dynamic_cast<typename detail::PointedTo<T>::Type*>(_object.Get()) != nullptr
                           : !_value.has_value();
        } else if constexpr (detail::IsNumber<T>) {
            return std::any_cast<std::int32_t>(&_value) != nullptr;
        } else {
            return std::any_cast<T>(&_value) != nullptr;
        }
    }
    template <class T>
    T As() const {
        if (!Is<T>()) CheckType(typeid(T));
        if constexpr (detail::IsRef<T>) {
            return T(dynamic_cast<typename detail::PointedTo<T>::Type*>(_object.Get()));
        } else if constexpr (detail::IsNumber<T>) {
            return static_cast<T>(std::any_cast<std::int32_t>(_value));
        } else {
            return std::any_cast<const T&>(_value);
        }
    }

    /// For messages.
    std::string NameOfType() const;

private:
    const std::type_info& Type() const;
    void CheckType(const std::type_info& expected) const;

    Ref<Object> _object;
    std::any _value;
};

}   // namespace engine
