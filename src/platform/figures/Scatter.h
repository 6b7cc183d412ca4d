#pragma once
#include <cstdint>

namespace platform {

/// Numbers that look random and are the same each time: the same stones at every build, the same sparks at every
/// replay.
class Scatter {
public:
    /// `warmUp` numbers are dropped first: neighbouring seeds begin alike.
    explicit constexpr Scatter(std::uint32_t seed, int warmUp = 0) noexcept : _state(seed ? seed : 1) {
        while (warmUp-- > 0) Whole();
    }

    constexpr std::uint32_t Whole() noexcept {
        _state ^= _state << 13;
        _state ^= _state >> 17;
        _state ^= _state << 5;
        return _state;
    }
    constexpr float Share() noexcept { return static_cast<float>(Whole() & 0xffffff) / 16777216.f; }   // 0 to below 1
    constexpr float Between(float least, float most) noexcept { return least + (most - least) * Share(); }
    constexpr float Around0(float most) noexcept { return Between(-most, most); }

private:
    std::uint32_t _state;
};

}   // namespace platform
