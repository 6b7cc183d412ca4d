#pragma once
#include <optional>
#include <string_view>

namespace platform {

/// The way to a key.
enum class Ease {
    Soft,   // slow at both ends
    In,     // slow at first
    Out,    // slow at the end
    Line,
    Over,   // overshoots a little and comes back
    Flow,   // passes through the keys without stopping; needs the neighbouring keys, see Track
    Step,   // stays, then jumps
};

/// From 0 to 1 as `share` does, but not evenly. Flow alone is as Soft.
float Eased(Ease ease, float share) noexcept;

/// By its name in content/, in small letters.
std::optional<Ease> EaseNamed(std::string_view name) noexcept;

}   // namespace platform
