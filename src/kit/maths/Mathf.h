#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

namespace base {

/// Single-precision helpers, and sets of 16 flags whose bits count from 1.
class Mathf {
public:
    static constexpr float PI = 3.1415927f;
    static constexpr float Deg2Rad = 0.017453292f;
    static constexpr float Rad2Deg = 57.29578f;
    static constexpr float Epsilon = 1e-6f;

    /// The minimum is tested first, also when the maximum is smaller, where `std::clamp` would be undefined.
    template <class T>
    static constexpr T Clamp(T value, std::type_identity_t<T> min, std::type_identity_t<T> max) {
        return value < min ? min : value > max ? max : value;
    }
    static constexpr float Clamp01(float value) { return value < 0 ? 0 : value < 1 ? value : 1; }

    /// The tolerance grows with the larger of the two above 1.
    static bool IsNear(float f1, float f2) {
        return std::abs(f1 - f2) < std::max(Epsilon, Epsilon * std::max(std::abs(f1), std::abs(f2)));
    }
    static bool IsNearZero(float f) { return std::abs(f) < Epsilon; }
    static bool IsNearOne(float f) { return std::abs(f - 1) < Epsilon; }

    /// The second when the two are equal or one is not a number.
    template <class T>
    static constexpr T Min(T a, std::type_identity_t<T> b) {
        return a < b ? a : b;
    }
    template <class T>
    static constexpr T Max(T a, std::type_identity_t<T> b) {
        return a > b ? a : b;
    }

    static constexpr std::uint16_t SetBit(std::uint16_t number, int bitNumber) {
        return static_cast<std::uint16_t>(number | Bit(bitNumber));
    }
    static constexpr std::uint16_t ResetBit(std::uint16_t number, int bitNumber) {
        return static_cast<std::uint16_t>(number & ~Bit(bitNumber));
    }
    static constexpr std::uint16_t ChangeBit(std::uint16_t number, int bitNumber, bool set) {
        return set ? SetBit(number, bitNumber) : ResetBit(number, bitNumber);
    }
    static constexpr bool HasBit(std::uint16_t number, int bitNumber) { return (number & Bit(bitNumber)) != 0; }

private:
    // Numbers beyond 16 wrap at 32, as a shift of the processor does, and then fall off the 16 bits.
    static constexpr std::uint32_t Bit(int bitNumber) {
        return std::uint32_t{1} << ((static_cast<std::uint32_t>(bitNumber) - 1) & 31);
    }
};

}   // namespace base
