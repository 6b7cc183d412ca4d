#pragma once
#include <cstdint>
#include <vector>

namespace platform {

/// A finished sound: two channels, left and right in turn.
struct Wave {
    static constexpr int kRate = 32000;   // frames per second; nothing of ours sounds above 16 kHz

    std::vector<std::int16_t> Samples;
    bool Loops = false;   // its end joins its beginning

    int Frames() const noexcept { return static_cast<int>(Samples.size() / 2); }
    float Seconds() const noexcept { return static_cast<float>(Frames()) / kRate; }
};

}   // namespace platform
