/*
 * Turns sounds into figures and pictures: each word is read as interleaved stereo floats, measured
 * in a printed line, then painted into its own band of one pixel buffer. Loudness comes from
 * energies in tenths of a second after two filters. The picture comes from a Fourier transform
 * around each column, with the waveform below it. When the bands are filled, the buffer becomes a
 * texture that covers the device's screen.
 */
#include <fmt/format.h>

#include <complex>
#include <numbers>

#include "Kinds.h"
#include "Recording.h"
#include "platform/audio/SoundTable.h"
#include "platform/render/Canvas2D.h"

namespace view {

namespace {

constexpr float kRate = platform::Wave::kRate;
constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// A name that ends in ".wav" is read as a file at that path; another must have its source under
// content, which is checked first so that the message names the missing file. Samples of 16 bits
// are divided by 32768, so they lie from -1 to just below 1.
Recording Listen(const std::string& name) {
    if (name.ends_with(".wav")) return ReadWav(name);
    const platform::ContentPaths paths = platform::ContentPaths::Find();
    if (!std::filesystem::exists(paths.Content / platform::WaveSource(name)))
        throw std::invalid_argument(fmt::format("There is no content/{}", platform::WaveSource(name)));
    Recording sound;
    for (const std::int16_t sample : platform::LoadWave(paths, name).Unpack().Samples)
        sound.push_back(static_cast<float>(sample) / 32768);
    return sound;
}

// Takes energy, not amplitude, hence 10 and not 20 before the logarithm. The small addend keeps
// silence at -120 dB instead of minus infinity.
float Decibels(double energy) { return static_cast<float>(10 * std::log10(energy + 1e-12)); }

// ---- numbers ----

struct Biquad {
    // The factors are already divided by the leading feedback factor, which is therefore taken as
    // 1. First and Second carry the past from sample to sample, so one Biquad serves one channel,
    // fed in order.
    double B0, B1, B2, A1, A2, First = 0, Second = 0;
    double Next(double in) {
        const double out = B0 * in + First;
        First = B1 * in - A1 * out + Second;
        Second = B2 * in - A2 * out;
        return out;
    }
};

/// The energy of each tenth of a second as ears weigh it: ITU-R BS.1770, its two filters made for our rate.
std::vector<double> HeardTenths(const Recording& sound) {
    // The tangents fit each corner frequency to the sample rate, and dividing by n and m brings
    // the leading feedback factor to 1, as Biquad::Next expects. The second filter's 1, -2, 1 stay
    // undivided, as in the standard.
    const auto filters = [] {
        const double k = std::tan(std::numbers::pi * 1681.97 / kRate), over = 1.58486, band = 1.25872, q = 0.70718;
        const double n = 1 + k / q + k * k;
        const double l = std::tan(std::numbers::pi * 38.1355 / kRate), p = 0.50033, m = 1 + l / p + l * l;
        return std::array{Biquad{(over + band * k / q + k * k) / n, 2 * (k * k - over) / n,
                                 (over - band * k / q + k * k) / n, 2 * (k * k - 1) / n, (1 - k / q + k * k) / n},
                          Biquad{1, -2, 1, 2 * (l * l - 1) / m, (1 - l / p + l * l) / m}};
    };
    // Left and right alternate in the recording, so each side needs filters with a memory of its
    // own; i % 2 picks them.
    std::array sides{filters(), filters()};
    // Counts floats of both sides: at 48000 frames a second a tenth would be 4800 frames, or 9600
    // floats.
    constexpr std::size_t tenth = platform::Wave::kRate / 10 * 2;
    // The extra place takes the unfinished last tenth, and keeps the result from being empty for
    // an empty sound.
    std::vector<double> energies(sound.size() / tenth + 1);
    for (std::size_t i = 0; i < sound.size(); ++i) {
        auto& [shelf, rumble] = sides[i % 2];
        const double heard = rumble.Next(shelf.Next(sound[i]));
        // Divided by frames, not floats, so the mean energies of the two sides add up as the
        // standard wants.
        energies[i / tenth] += heard * heard / (tenth / 2);
    }
    return energies;
}

// Loudness is judged over moments of 0.4 s that start every 0.1 s, each the mean of four tenths.
// `loudest` keeps the greatest of them, and `sum` averages those that are loud enough to count.
void Measure(const std::string& name, const Recording& sound) {
    const std::vector<double> tenths = HeardTenths(sound);
    constexpr float offset = -0.691f;   // of that standard
    double loudest = 0, sum = 0;
    int count = 0;
    for (std::size_t i = 0; i < tenths.size(); ++i) {
        double moment = 0;
        // Near the end fewer than four tenths remain but the divisor stays 4, so a short sound is
        // measured as if silence followed it.
        for (std::size_t j = i; j < std::min(i + 4, tenths.size()); ++j) moment += tenths[j] / 4;
        loudest = std::max(loudest, moment);
        // Quiet moments are left out, so pauses do not pull the average down.
        if (Decibels(moment) > -50) sum += moment, ++count;
    }
    float peak = 0;
    for (const float sample : sound) peak = std::max(peak, std::abs(sample));
    // The first sample above half the peak marks where the sound is really heard. In pure silence
    // nothing exceeds 0, and the search ends at the full length.
    const auto speaks = std::ranges::find_if(sound, [&](float sample) { return std::abs(sample) > peak / 2; });
    fmt::print("{:16} {:6.2f} s  loudest {:5.1f} LUFS  whole {:5.1f}  peak {:5.1f} dB  speaks after {:4.0f} ms\n", name,
               static_cast<float>(sound.size()) / 2 / kRate, Decibels(loudest) + offset,
               Decibels(count ? sum / count : 0) + offset, Decibels(peak * peak),
               static_cast<float>(speaks - sound.begin()) / 2 / kRate * 1000);
}

// ---- pictures ----

/// In place; the size is a power of two.
void Transform(std::vector<std::complex<float>>& values) {
    // First the values are put in the order of their bit-reversed indices, then ever longer blocks
    // are joined from their halves. A size that is no power of two would break both steps.
    const std::size_t size = values.size();
    for (std::size_t i = 1, j = 0; i < size; ++i) {
        std::size_t bit = size / 2;
        // Adds 1 to j from its highest bit downwards, so j stays the mirror of i. For size 8, j
        // runs 4, 2, 6, 1, 5, 3, 7.
        for (; j & bit; bit /= 2) j ^= bit;
        j ^= bit;
        // Each pair is met twice; the comparison swaps it once, or the second swap would undo the
        // first.
        if (i < j) std::swap(values[i], values[j]);
    }
    for (std::size_t length = 2; length <= size; length *= 2) {
        const auto turn = std::polar(1.0f, -kTurn / static_cast<float>(length));
        for (std::size_t begin = 0; begin < size; begin += length) {
            std::complex<float> phase = 1;
            for (std::size_t i = begin; i < begin + length / 2; ++i, phase *= turn) {
                const auto a = values[i], b = values[i + length / 2] * phase;
                values[i] = a + b;
                values[i + length / 2] = a - b;
            }
        }
    }
}

using Paint = std::function<void(int x, int y, glm::vec3 colour)>;

/// Pitches from 50 Hz below to 16 kHz above, with lines at 100, 1000 and 10000; a line to the right every tenth of a
/// second, or every ten in a long one. Below them the sound's swing.
void DrawSound(const Recording& sound, glm::ivec2 size, const Paint& paint) {
    const int swing = size.y / 5, pitches = size.y - swing;
    const int frames = static_cast<int>(sound.size() / 2);
    // A longer window tells close pitches apart but blurs time, so it is kept for sounds over four
    // seconds.
    const std::size_t window = frames > 4 * kRate ? 4096 : 1024;
    const float mark = (frames > 20 * kRate ? 10 : frames > 4 * kRate ? 1 : 0.1f) * kRate;
    // The mean of both sides, and silence outside the sound, so that a window may reach past
    // either end.
    const auto at = [&](int frame) {
        return frame < 0 || frame >= frames ? 0
                                            : (sound[std::size_t(2 * frame)] + sound[std::size_t(2 * frame + 1)]) / 2;
    };
    constexpr float lowest = 50, highest = 16000;
    // Rows are spaced by ratio, not by difference: the top row is 16000 Hz, and halfway down lies
    // the square root of 50 * 16000, about 894 Hz.
    const auto pitchAt = [&](int y) { return highest * std::pow(lowest / highest, float(y) / float(pitches)); };

    std::vector<std::complex<float>> values(window);
    for (int x = 0; x < size.x; ++x) {
        // Multiplied in 64 bits, as frames times columns can exceed an int in a long recording.
        const auto frameAt = [&](int column) { return static_cast<int>(std::int64_t{frames} * column / size.x); };
        // With fewer frames than columns neighbours would start at the same frame; each column
        // still gets at least one.
        const int from = frameAt(x), to = std::max(frameAt(x + 1), from + 1);
        const bool isMarked = std::floor(float(from) / mark) != std::floor(float(to) / mark);
        for (std::size_t i = 0; i < window; ++i) {
            // The bell fades the window to nothing at its ends; a hard cut would smear each tone
            // over all pitches.
            const float bell = 0.5f - 0.5f * std::cos(kTurn * float(i) / float(window));
            values[i] = bell * at(from + static_cast<int>(i) - static_cast<int>(window / 2));
        }
        Transform(values);
        for (int y = 0; y < pitches; ++y) {
            const float pitch = pitchAt(y);
            // At 48000 frames a second and a window of 1024, 1000 Hz falls on value 21. A full
            // sine under the bell reaches window / 4, so the division brings it to 1, or 0 dB.
            const auto value = values[static_cast<std::size_t>(pitch / kRate * float(window))] / (float(window) / 4);
            // Maps -90 dB to 0 and -10 dB to 1; -50 dB gives 0.5.
            const float heat = std::clamp((Decibels(std::norm(value)) + 90) / 80, 0.0f, 1.0f);
            glm::vec3 colour =
                glm::clamp(glm::vec3(2.2f * heat - 0.2f, 2 * heat - 0.8f, 0.8f * std::sin(3.1f * heat)), 0.0f, 1.0f);
            // A line falls where the power of ten changes between this row and the next.
            const bool isLine = std::floor(std::log10(pitch)) != std::floor(std::log10(pitchAt(y + 1)));
            if (isMarked || isLine) colour += 0.2f;
            paint(x, y, colour);
        }
        float least = 0, most = 0;
        for (int frame = from; frame < to; ++frame)
            least = std::min(least, at(frame)), most = std::max(most, at(frame));
        for (int y = 0; y < swing; ++y) {
            const float height = 1 - 2 * (float(y) + 0.5f) / float(swing), half = 1 / float(swing);
            const bool isSwing = height + half > least && height - half < most;
            paint(x, pitches + y, isSwing ? glm::vec3(1, 0.7f, 0.25f) : glm::vec3(0.04f, 0.04f, 0.08f));
        }
    }
}

}   // namespace

/// For whoever cannot listen: numbers, and pictures below one another.
void Sound(const Desk& desk) {
    // Called for its exception alone: without words the division below would be by zero.
    desk.Word(0, "a sound");
    const glm::ivec2 screen = desk.Device.Size();
    const int height = screen.y / static_cast<int>(desk.Words.size());
    // Starts white and opaque. The four rows left free under each sound stay white and part the
    // pictures, and alpha is not written again.
    std::vector<std::uint8_t> pixels(std::size_t(screen.x) * std::size_t(screen.y) * 4, 255);
    int top = 0;
    for (const std::string& name : desk.Words) {
        const Recording sound = Listen(name);
        Measure(name, sound);
        DrawSound(sound, {screen.x, height - 4}, [&](int x, int y, glm::vec3 colour) {
            std::uint8_t* pixel = &pixels[(std::size_t(top + y) * std::size_t(screen.x) + std::size_t(x)) * 4];
            for (int i = 0; i < 3; ++i) pixel[i] = static_cast<std::uint8_t>(255 * std::clamp(colour[i], 0.0f, 1.0f));
        });
        top += height;
    }
    const platform::Texture texture(screen, platform::TextureFormat::Rgba, pixels.data());
    const glm::vec2 half = glm::vec2(screen) * .5f;
    platform::Canvas2D canvas(desk.Device);
    canvas.Begin(desk.Device.Screen());
    canvas.Use(texture, {});
    canvas.Draw({.Centre = half, .Right = {half.x, 0}, .Down = {0, half.y}, .Half = half, .Shape = {4, -1, 0, 0}});
    canvas.End();
}

}   // namespace view
