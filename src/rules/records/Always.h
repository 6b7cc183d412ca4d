#pragma once
#include <type_traits>

#include "base/JsonFwd.h"

namespace battle {

/// A property that has this value in every record of its kind. Saves name it, and reading one changes nothing.
template <auto Value>
struct Always {
    constexpr operator decltype(Value)() const noexcept { return Value; }
};

}   // namespace battle

template <auto Value>
struct base::JsonForm<battle::Always<Value>> {
    static void Read(JsonReader&, const auto& /*node*/, battle::Always<Value>&) {}
    static auto Write(battle::Always<Value>) {
        if constexpr (std::is_enum_v<decltype(Value)>) return static_cast<int>(Value);
        else return Value;
    }
};
