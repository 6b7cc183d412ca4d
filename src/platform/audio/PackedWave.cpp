/*
 * Packs 16-bit stereo into parts of 256 frames that can each be unpacked alone, and moves them to
 * and from bytes. Pack tries several ways to foretell each group of 32 samples and keeps the one
 * with the least squared fault. Unpack repeats the same whole-number steps through Foretell and
 * Corrected, so both sides must stay alike to the bit. A Reader unpacks a part when a frame of it
 * is needed and serves neighbouring frames from there.
 */
#include "platform/audio/PackedWave.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <utility>

#include "platform/assets/Bytes.h"

namespace platform {
namespace {

// How much of the last sample and of the one before it, in 64ths: from noise to a pure tone.
constexpr int kForetold[][2] = {{0, 0}, {60, 0}, {115, -52}, {98, -55}, {122, -60}};
constexpr int kMostShift = 12;

// Adding 32 before the shift rounds to the nearest: in row 1, with 1000 before, (60000 + 32) >> 6
// is 938.
int Foretell(int row, int before, int beforeThat) {
    return (before * kForetold[row][0] + beforeThat * kForetold[row][1] + 32) >> 6;
}
std::int16_t Corrected(int foretold, int difference, int shift) {
    return static_cast<std::int16_t>(std::clamp(foretold + difference * (1 << shift), -32768, 32767));
}

}   // namespace

PackedWave::PackedWave(const Wave& wave)
    : _frames(wave.Frames()),
      _loops(wave.Loops),
      _parts(static_cast<std::size_t>((_frames + kPartFrames - 1) / kPartFrames)) {
    for (int side = 0; side < 2; ++side) {
        std::int16_t samples[kPartFrames] = {};
        for (std::size_t i = 0; i < _parts.size(); ++i) {
            // The last true samples of the part before, still in the array; the first part starts
            // from zeros. Storing them makes a part independent and ends the fault carried along
            // so far.
            const int before = samples[kPartFrames - 1], beforeThat = samples[kPartFrames - 2];
            for (int k = 0; k < kPartFrames; ++k) {
                // Past the end the last frame is repeated: 600 frames take 3 parts, and the rest
                // of the third holds frame 599.
                const int frame = std::min(static_cast<int>(i) * kPartFrames + k, _frames - 1);
                samples[k] = wave.Samples[static_cast<std::size_t>(2 * frame + side)];
            }
            Pack(_parts[i].Sides[side], samples, before, beforeThat);
        }
    }
}

void PackedWave::Pack(Part::Side& side, const std::int16_t* samples, int before, int beforeThat) {
    side.Before[0] = static_cast<std::int16_t>(before);
    side.Before[1] = static_cast<std::int16_t>(beforeThat);
    for (int group = 0; group < kGroups; ++group, samples += kGroup) {
        std::int64_t least = std::numeric_limits<std::int64_t>::max();
        int lastOfBest[2] = {};
        for (int row = 0; row < static_cast<int>(std::size(kForetold)); ++row) {
            // The differences to the true samples tell which shifts are worth trying.
            int widest = 0;
            for (int k = 0, a = before, b = beforeThat; k < kGroup; b = a, a = samples[k++])
                widest = std::max(widest, std::abs(samples[k] - Foretell(row, a, b)));
            // The smallest shift at which the largest step up, 7, reaches the widest difference:
            // for 100 it is 4, since 7 << 3 is 56 and 7 << 4 is 112. Its neighbours are tried too.
            int most = 0;
            while (most < kMostShift && (7 << most) < widest) ++most;
            for (int shift = std::max(most - 1, 0); shift <= std::min(most + 1, kMostShift); ++shift) {
                std::uint8_t differences[kGroup / 2] = {};
                std::int64_t fault = 0;
                int a = before, b = beforeThat;
                for (int k = 0; k < kGroup && fault < least; ++k) {
                    const int foretold = Foretell(row, a, b), half = (1 << shift) >> 1;
                    const int difference = std::clamp((samples[k] - foretold + half) >> shift, -8, 7);
                    differences[k / 2] |= static_cast<std::uint8_t>((difference & 15) << (k % 2 * 4));
                    // Goes on from the sample as it will be unpacked, not from the true one, so
                    // that faults do not pile up unseen.
                    b = std::exchange(a, Corrected(foretold, difference, shift));
                    fault += std::int64_t{a - samples[k]} * (a - samples[k]);
                }
                if (fault >= least) continue;
                least = fault;
                lastOfBest[0] = a, lastOfBest[1] = b;
                side.Ways[group] = static_cast<std::uint8_t>(row << 4 | shift);
                std::ranges::copy(differences, side.Differences[group]);
            }
        }
        before = lastOfBest[0], beforeThat = lastOfBest[1];
    }
}

void PackedWave::Unpack(const Part::Side& side, std::int16_t* samples) {
    int before = side.Before[0], beforeThat = side.Before[1];
    for (int group = 0; group < kGroups; ++group) {
        // The row is capped so that a byte read from outside cannot point past the table.
        const int row = std::min<int>(side.Ways[group] >> 4, std::size(kForetold) - 1), shift = side.Ways[group] & 15;
        for (int k = 0; k < kGroup; ++k, samples += 2) {
            // Turns four bits back into -8 to 7: 13 stands for -3.
            const int bits = side.Differences[group][k / 2] >> (k % 2 * 4) & 15;
            *samples = Corrected(Foretell(row, before, beforeThat), bits < 8 ? bits : bits - 16, shift);
            beforeThat = std::exchange(before, *samples);
        }
    }
}

void PackedWave::Reader::Read(const PackedWave& wave, int frame, std::span<std::int16_t> samples) {
    for (std::size_t i = 0; i < samples.size(); i += 2, ++frame) {
        if (frame >= wave._frames) frame = wave._loops ? frame % wave._frames : wave._frames - 1;
        // Only the number of the part is remembered, not the wave, so a Reader must stay with one
        // wave.
        if (const int part = frame / kPartFrames; part != _part) {
            _part = part;
            for (int side = 0; side < 2; ++side)
                Unpack(wave._parts[static_cast<std::size_t>(part)].Sides[side], _samples.data() + side);
        }
        std::copy_n(&_samples[static_cast<std::size_t>(frame % kPartFrames * 2)], 2, &samples[i]);
    }
}

Wave PackedWave::Unpack() const {
    Wave wave{std::vector<std::int16_t>(static_cast<std::size_t>(_frames) * 2), _loops};
    Reader().Read(*this, 0, wave.Samples);
    return wave;
}

std::string WriteWave(const PackedWave& wave) {
    ByteWriter writer;
    writer.Put(wave._loops);
    writer.Put(std::int32_t{wave._frames});
    writer.Put(wave._parts);
    return std::move(writer.Bytes);
}

PackedWave ReadWave(std::string_view bytes) {
    ByteReader reader(bytes);
    PackedWave wave;
    wave._loops = reader.Take<bool>();
    wave._frames = reader.Take<std::int32_t>();
    wave._parts = reader.TakeMany<PackedWave::Part>();
    // Read divides by _frames and looks up parts by frame, so there must be at least one frame and
    // enough parts to hold them all.
    if (wave._frames < 1 || static_cast<std::size_t>(wave._frames) > wave._parts.size() * PackedWave::kPartFrames)
        throw std::out_of_range("the sound ends too early");
    return wave;
}

}   // namespace platform
