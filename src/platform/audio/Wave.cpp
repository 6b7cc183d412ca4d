/*
 * Turns a Wave into the bytes of a RIFF file and back. Numbers are put together byte by byte,
 * lowest first, so the result does not depend on the machine. The writer puts its chunks down in a
 * fixed order, while the reader walks over whatever chunks it meets and passes over unknown ones.
 * Failures are raised as runtime errors that begin with the file.
 */
#include "platform/audio/Wave.h"

#include <algorithm>
#include <cstring>
#include <fstream>
#include <stdexcept>
#include <string>

#include "base/Lines.h"

namespace platform {
namespace {

using std::uint32_t;
// The sampler chunk holds nine numbers of four bytes, 36, and one loop of six, 24. WriteWave must
// put down exactly as many.
constexpr uint32_t kFormatBytes = 16, kLoopBytes = 36 + 24;

void Add(std::string& bytes, std::initializer_list<uint32_t> numbers) {
    for (const uint32_t number : numbers) {
        for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(number >> shift);
    }
}

uint32_t NumberAt(std::string_view bytes, std::size_t at) {
    uint32_t number = 0;
    for (std::size_t i = 0; i < 4; ++i) number |= uint32_t{static_cast<unsigned char>(bytes[at + i])} << (8 * i);
    return number;
}

}   // namespace

void WriteWave(const Wave& wave, const std::filesystem::path& file) {
    const auto size = static_cast<uint32_t>(wave.Samples.size() * 2);
    const uint32_t loops = wave.Loops ? kLoopBytes + 8 : 0;
    std::string bytes = "RIFF";
    // Counts all that follows this number: 100 frames without a loop are 400 bytes, so 4 + 8 + 16
    // + 0 + 8 + 400 = 436.
    Add(bytes, {4 + 8 + kFormatBytes + loops + 8 + size});
    bytes += "WAVEfmt ";
    Add(bytes, {kFormatBytes, 1 | 2 << 16, Wave::kRate, Wave::kRate * 4, 4 | 16 << 16});
    if (wave.Loops) {
        bytes += "smpl";
        Add(bytes, {kLoopBytes, 0, 0, 1'000'000'000 / Wave::kRate, 60, 0, 0, 0, 1, 0});
        // A loop names its last frame, not the one behind it.
        Add(bytes, {0, 0, 0, static_cast<uint32_t>(wave.Frames() - 1), 0, 0});
    }
    bytes += "data";
    Add(bytes, {size});
    for (const std::int16_t sample : wave.Samples) {
        bytes += static_cast<char>(sample);
        bytes += static_cast<char>(sample >> 8);
    }
    std::ofstream out(file, std::ios::binary);
    if (!out.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush())
        throw std::runtime_error(file.string() + ": the sound cannot be written");
}

Wave ReadWave(const std::filesystem::path& file) {
    const std::string text = base::ReadFile(file.string());
    const std::string_view bytes = text;
    const auto fail = [&](const char* what) { throw std::runtime_error(file.string() + ": " + what); };
    if (bytes.size() < 12 || bytes.substr(0, 4) != "RIFF" || bytes.substr(8, 4) != "WAVE") fail("expected a WAV file");

    Wave wave;
    bool formatFits = false;
    for (std::size_t at = 12; at + 8 <= bytes.size();) {
        const std::string_view kind = bytes.substr(at, 4);
        // A size that reaches beyond the end is cut to what is there, so that a shortened file
        // still gives the sound it has.
        const std::size_t size = std::min<std::size_t>(NumberAt(bytes, at + 4), bytes.size() - at - 8);
        const std::string_view content = bytes.substr(at + 8, size);
        if (kind == "fmt " && size >= kFormatBytes) {
            formatFits = NumberAt(content, 0) == (1 | 2 << 16) && NumberAt(content, 4) == Wave::kRate;
        } else if (kind == "smpl") {
            wave.Loops = size >= kLoopBytes;
        } else if (kind == "data") {
            // Whole frames of four bytes count: 10 bytes give 4 samples, and the last 2 bytes are
            // dropped.
            wave.Samples.resize(size / 4 * 2);
            for (std::size_t i = 0; i < wave.Samples.size(); ++i) {
                wave.Samples[i] = static_cast<std::int16_t>(static_cast<unsigned char>(content[2 * i]) |
                                                            static_cast<unsigned char>(content[2 * i + 1]) << 8);
            }
        }
        // Chunks begin at even places: behind one of 5 bytes lies a filler byte, so the step is 8
        // + 5 + 1 = 14.
        at += 8 + size + (size & 1);
    }
    if (!formatFits) fail("expected two channels of 16 bits at 32000 Hz");
    if (wave.Samples.empty()) fail("there is no sound in it");
    return wave;
}

}   // namespace platform
