#include "base/Numbers.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace base {
namespace {

using Int = std::numeric_limits<int>;

/// How far one division and one product can be off.
float RoundingError(float value) { return std::abs(value) * 3e-7f; }

int ToInt(float whole) {
    constexpr float kBeyond = 2147483648.0f;   // the largest int itself is no float
    if (std::isnan(whole)) return 0;
    return whole >= kBeyond ? Int::max() : whole <= -kBeyond ? Int::min() : static_cast<int>(whole);
}

}   // namespace

int Saturate(std::int64_t value) noexcept {
    return static_cast<int>(std::clamp<std::int64_t>(value, Int::min(), Int::max()));
}
int CeilToInt(float value) noexcept { return ToInt(std::ceil(value - RoundingError(value))); }
int FloorToInt(float value) noexcept { return ToInt(std::floor(value + RoundingError(value))); }

}   // namespace base
