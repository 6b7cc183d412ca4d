/*
 * Writes and reads sound as 16-bit WAV files, turning samples from -1 to 1 into little-endian
 * integers and back. The writer puts down a header of 44 bytes and the reader skips just as many,
 * so a change to the header concerns both.
 */
#include "Recording.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <stdexcept>

#include "platform/assets/TextLines.h"
#include "platform/audio/Wave.h"

namespace view {

namespace {
constexpr std::uint32_t kChannels = 2, kWidth = 2, kHeader = 44;   // bytes
}

void SaveWav(const Recording& sound, const std::string& path) {
    std::ofstream file(path, std::ios::binary);
    const auto put = [&file](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) file.put(static_cast<char>(value >> (8 * i)));
    };
    constexpr std::uint32_t rate = platform::Wave::kRate;
    const auto size = static_cast<std::uint32_t>(sound.size()) * kWidth;
    file << "RIFF", put(kHeader - 8 + size, 4);
    file << "WAVEfmt ", put(16, 4), put(1, 2), put(kChannels, 2);
    put(rate, 4), put(rate * kChannels * kWidth, 4), put(kChannels * kWidth, 2), put(8 * kWidth, 2);
    file << "data", put(size, 4);
    // Clamping keeps loud samples from wrapping round: 1.5 is written as 32767. For -0.5 the value
    // is -16384, whose low two bytes are 00 C0.
    for (const float sample : sound)
        put(static_cast<std::uint32_t>(std::lround(32767 * std::clamp(sample, -1.0f, 1.0f))), kWidth);
    if (!file.flush()) throw std::runtime_error(fmt::format("{} cannot be written", path));
}

Recording ReadWav(const std::string& path) {
    const std::string bytes = platform::ReadWholeFile(path, path);
    if (bytes.size() < kHeader || !bytes.starts_with("RIFF"))
        throw std::runtime_error(fmt::format("{} is no recording; make one with view fight hear:{}", path, path));
    Recording sound;
    for (std::size_t i = kHeader; i + 1 < bytes.size(); i += kWidth) {
        const auto low = static_cast<std::uint8_t>(bytes[i]), high = static_cast<std::uint8_t>(bytes[i + 1]);
        // The cast to 16 bits brings the sign back: 00 C0 is 49152 as an int, then -16384, and so
        // -0.5.
        sound.push_back(static_cast<float>(static_cast<std::int16_t>(low | high << 8)) / 32768);
    }
    return sound;
}

}   // namespace view
