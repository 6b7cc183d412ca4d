#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/audio/Wave.h"

namespace platform {

/// A sound as it is kept in memory and on disk, in little more than a quarter of its size. Each sample is foretold from
/// the two before it, and only four bits tell how it differs. What that adds swells and fades with the sound: 25
/// decibels below it where it is noise, and nearly 50 in music.
class PackedWave {
    static constexpr int kPartFrames = 256;   // that can be unpacked without those before them

public:
    PackedWave() = default;
    explicit PackedWave(const Wave& wave);

    int Frames() const noexcept { return _frames; }
    float Seconds() const noexcept { return static_cast<float>(_frames) / Wave::kRate; }
    bool Loops() const noexcept { return _loops; }
    Wave Unpack() const;

    /// Goes through a sound in any steps. Neighbouring frames are cheap.
    class Reader {
    public:
        /// Fills `samples`, left and right in turn, from that frame on. Beyond the end, a sound that loops begins again
        /// and any other stays at its last frame.
        void Read(const PackedWave& wave, int frame, std::span<std::int16_t> samples);

    private:
        std::array<std::int16_t, 2 * kPartFrames> _samples;
        int _part = -1;
    };

private:
    static constexpr int kGroup = 32;   // samples that share one way to foretell them
    static constexpr int kGroups = kPartFrames / kGroup;
    struct Part {
        struct Side {
            std::int16_t Before[2];
            std::uint8_t Ways[kGroups];   // the row of kForetold, and how far the differences are shifted
            std::uint8_t Differences[kGroups][kGroup / 2];
        };
        Side Sides[2];
    };
    static void Pack(Part::Side& side, const std::int16_t* samples, int before, int beforeThat);
    static void Unpack(const Part::Side& side, std::int16_t* samples);

    friend std::string WriteWave(const PackedWave& wave);
    friend PackedWave ReadWave(std::string_view bytes);
    int _frames = 0;
    bool _loops = false;
    std::vector<Part> _parts;
};

std::string WriteWave(const PackedWave& wave);
/// Throws std::out_of_range if there is less than a whole one.
PackedWave ReadWave(std::string_view bytes);

}   // namespace platform
