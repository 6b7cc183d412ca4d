#include "Recording.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <stdexcept>

#include "platform/audio/Wave.h"

namespace view {

void SaveWav(const Recording& sound, const std::string& path) {
    std::ofstream file(path, std::ios::binary);
    const auto put = [&file](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) file.put(static_cast<char>(value >> (8 * i)));
    };
    constexpr std::uint32_t rate = platform::Wave::kRate, channels = 2, width = 2;
    const auto size = static_cast<std::uint32_t>(sound.size()) * width;
    file << "RIFF", put(36 + size, 4);
    file << "WAVEfmt ", put(16, 4), put(1, 2), put(channels, 2);
    put(rate, 4), put(rate * channels * width, 4), put(channels * width, 2), put(8 * width, 2);
    file << "data", put(size, 4);
    for (const float sample : sound)
        put(static_cast<std::uint32_t>(std::lround(32767 * std::clamp(sample, -1.0f, 1.0f))), width);
    if (!file.flush()) throw std::runtime_error(fmt::format("{} cannot be written", path));
}

}   // namespace view
