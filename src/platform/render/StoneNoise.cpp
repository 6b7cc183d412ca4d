/*
 * Builds a 256 by 256 grey texture by adding up grids of random values, each smoothly interpolated
 * between its points, and then averages the picture down to one pixel for the mipmaps. The seed is
 * fixed, so each call makes the same stone.
 */
#include "platform/render/StoneNoise.h"

#include <algorithm>
#include <random>
#include <vector>

namespace platform {

Texture MakeStoneNoise() {
    // Five layers, each finer and fainter.
    constexpr int kSize = 256;
    std::vector<float> sum(kSize * kSize, 0.f), lattice;
    std::minstd_rand random(77);
    float strength = .5f;
    // The grids have 8, 16, 32, 64 and 128 cells a side, with strengths of about .5, .31, .19, .12
    // and .07.
    for (int cells = 8; cells <= 128; cells *= 2, strength *= .62f) {
        lattice.resize(std::size_t(cells) * cells);
        for (float& value : lattice) value = float(random() % 65536) / 65536;
        // The neighbour past the last column or row is the first one again. This makes opposite
        // edges meet when the texture repeats.
        const auto at = [&](int x, int y) { return lattice[std::size_t(y % cells) * cells + x % cells]; };
        for (int y = 0; y < kSize; y++)
            for (int x = 0; x < kSize; x++) {
                const float u = float(x) * cells / kSize, v = float(y) * cells / kSize;
                const int i = int(u), j = int(v);
                // Smoothstep is flat at both ends, so no creases show along the lines of the grid.
                const float a = glm::smoothstep(0.f, 1.f, u - i), b = glm::smoothstep(0.f, 1.f, v - j);
                sum[std::size_t(y) * kSize + x] +=
                    strength *
                    (glm::mix(glm::mix(at(i, j), at(i + 1, j), a), glm::mix(at(i, j + 1), at(i + 1, j + 1), a), b) -
                     .5f);
            }
    }
    std::vector<std::uint8_t> bytes;
    // The strengths add up to about 1.2, so a sum can reach .6 either way and 128 + .6 * 230 = 266
    // would overflow a byte without the clamp.
    for (const float value : sum) bytes.push_back(std::uint8_t(std::clamp(128 + value * 230, 0.f, 255.f)));
    Texture noise({kSize, kSize}, TextureFormat::Grey, bytes.data(), TextureEdge::Repeat);
    // The driver could make the smaller ones, too, but one without a card stands still for it: it compiles a program.
    for (int level = 1, size = kSize / 2; size > 0; level++, size /= 2) {
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++) {
                const std::uint8_t* four = &bytes[std::size_t(y * 2) * size * 2 + x * 2];
                // Halving in place works because the write position never passes the four pixels
                // being read, here or later. The 2 rounds to the nearest.
                bytes[std::size_t(y) * size + x] =
                    std::uint8_t((four[0] + four[1] + four[size * 2] + four[size * 2 + 1] + 2) / 4);
            }
        noise.AddMipmap(level, bytes.data());
    }
    return noise;
}

}   // namespace platform
