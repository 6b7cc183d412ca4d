#pragma once
#include <cstdint>

namespace base {

/// Into the range of int. Sums that a maximal hit can overflow are made in 64 bits and come through here.
int Saturate(std::int64_t value) noexcept;

/// Whole numbers of single-precision products such as `share * value`. What arithmetic made of a whole number counts as
/// that number: 0.6 of 25 comes out as 15.000001 and is 15, rounded up or down. The largest hit stays the largest hit.
int CeilToInt(float value) noexcept;
int FloorToInt(float value) noexcept;

/// `percent` runs from 0 to 100.
inline int CeilPercent(int value, float percent) noexcept {
    return CeilToInt(percent / 100 * static_cast<float>(value));
}
inline int FloorPercent(int value, float percent) noexcept {
    return FloorToInt(percent / 100 * static_cast<float>(value));
}

}   // namespace base
