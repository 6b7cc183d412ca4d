#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace base {

/// An identity of 16 bytes. As text it is "0f8fad5b-d9cb-469f-a165-70867728950e".
struct Guid {
    std::array<std::uint8_t, 16> Bytes{};   // as the text has them

    static std::optional<Guid> Parse(std::string_view text) noexcept;
    std::string ToText() const;
    bool operator==(const Guid&) const = default;
};

}   // namespace base
