#include "base/Random.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>

namespace base {

Random::Random()
    // Some systems have no random device and repeat its numbers, so the time has its say too.
    : Random(std::random_device{}() ^
             static_cast<std::uint32_t>(std::chrono::steady_clock::now().time_since_epoch().count())) {}

int Random::Below(int count) {
    if (count <= 0) throw std::invalid_argument("Random: cannot choose among " + std::to_string(count) + " things");
    // Numbers of the last, incomplete round are drawn again; else the first few results would be likelier.
    const auto range = static_cast<std::uint32_t>(count);
    const std::uint32_t rejected = (0u - range) % range;
    for (;;) {
        const std::uint32_t drawn = Draw();
        if (drawn >= rejected) return static_cast<int>(drawn % range);
    }
}

float Random::Unit() {
    constexpr std::uint32_t steps = (1u << 24) - 1;   // as many as a float tells apart
    return static_cast<float>(Draw() >> 8) / static_cast<float>(steps);
}

int Random::Range(int first, int end) {
    if (first == end) return first;
    const auto width = std::int64_t{end} - first;
    if (width < 0 || width > std::numeric_limits<int>::max())
        throw std::invalid_argument("Random: no range from " + std::to_string(first) + " to " + std::to_string(end));
    return first + Below(static_cast<int>(width));
}

float Random::Range(float lowest, float highest) {
    const float value = lowest + (highest - lowest) * Unit();
    return lowest <= highest ? std::clamp(value, lowest, highest) : std::clamp(value, highest, lowest);
}

Random::Point Random::InUnitCircle() {
    for (;;) {
        const float x = Range(-1.0f, 1.0f);
        const float y = Range(-1.0f, 1.0f);
        if (x * x + y * y <= 1) return {x, y};
    }
}

}   // namespace base
