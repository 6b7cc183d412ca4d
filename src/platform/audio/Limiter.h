#pragma once
#include <cmath>

namespace platform {

/// Bends the few peaks that stand out, so that nothing is cut off hard.
inline float Limited(float value) noexcept {
    constexpr float free = 0.6f, highest = 0.84f;
    const float size = std::abs(value);
    if (size <= free) return value;
    return std::copysign(free + (highest - free) * std::tanh((size - free) / (highest - free)), value);
}

}   // namespace platform
