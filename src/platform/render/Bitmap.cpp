/*
 * Scales RGBA pictures of four bytes per pixel and writes them as PNG. CoversOf works out, for one
 * axis at a time, which old pixels go into each new one and with what weight; Resized applies the
 * weights of both axes in two passes, with float values in between.
 */
#include "platform/render/Bitmap.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

namespace platform {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// The surface borrows the picture's memory, so the picture must outlive it; freeing the surface
// leaves the pixels alone.
Surface Over(const Bitmap& image) {
    return {SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(image.Pixels.data()), image.Width,
                                               image.Height, 32, image.Width * 4, SDL_PIXELFORMAT_RGBA32),
            &SDL_FreeSurface};
}

/// Which of the old pixels of a row or column a new one covers, and how much of it each of them is.
struct Cover {
    int First;
    std::vector<float> Parts;
};
// From 5 to 2 pixels the step is 2.5: the first new pixel takes 0 to 2 with .4, .4 and .2, the
// second takes 2 to 4 with .2, .4 and .4.
std::vector<Cover> CoversOf(int from, int to) {
    std::vector<Cover> covers;
    const float step = float(from) / float(to);
    for (int at = 0; at < to; at++) {
        // When enlarging, the step is below 1; a span of at least one pixel then blends
        // neighbours.
        const float low = float(at) * step, high = low + std::max(step, 1.f);
        Cover& cover = covers.emplace_back(Cover{int(low), {}});
        float all = 0;
        for (int i = cover.First; i < std::min(int(std::ceil(high)), from); i++)
            all += cover.Parts.emplace_back(std::min(high, float(i + 1)) - std::max(low, float(i)));
        // A span cut off at the far edge would otherwise sum to less than 1 and darken it.
        for (float& part : cover.Parts) part /= all;
    }
    return covers;
}

}   // namespace

/// Each new pixel is the mean of what it covers. First along the rows, then along the columns: pages wait for it.
Bitmap Resized(const Bitmap& image, glm::ivec2 size) {
    if (size.x == image.Width && size.y == image.Height) return image;
    const std::vector<Cover> across = CoversOf(image.Width, size.x), down = CoversOf(image.Height, size.y);
    const auto width = std::size_t(size.x);
    std::vector<glm::vec4> rows(width * std::size_t(image.Height)), sum(width);
    glm::vec4* row = rows.data();
    for (int y = 0; y < image.Height; y++)
        for (const Cover& cover : across) {
            const std::uint8_t* from = image.At(cover.First, y);
            glm::vec4 mean(0);
            for (const float part : cover.Parts) {
                mean += part * glm::vec4(from[0], from[1], from[2], from[3]);
                from += 4;
            }
            *row++ = mean;
        }
    Bitmap result{size.x, size.y, std::vector<std::uint8_t>(width * std::size_t(size.y) * 4)};
    std::uint8_t* to = result.Pixels.data();
    for (const Cover& cover : down) {
        // The cast below cuts off fractions: 99.6 becomes 100.1 and then 100.
        std::ranges::fill(sum, glm::vec4(.5f));   // so that they are rounded
        const glm::vec4* from = &rows[std::size_t(cover.First) * width];
        // The pointer runs on through whole rows, so each part meets the next row.
        for (const float part : cover.Parts)
            for (glm::vec4& pixel : sum) pixel += part * *from++;
        for (const glm::vec4& pixel : sum)
            for (int i = 0; i < 4; i++) *to++ = std::uint8_t(pixel[i]);
    }
    return result;
}

void SavePng(const Bitmap& image, const std::string& path) {
    const Surface surface = Over(image);
    if (!surface || IMG_SavePNG(surface.get(), path.c_str()) != 0)
        throw std::runtime_error(path + ": the picture cannot be written: " + SDL_GetError());
}

}   // namespace platform
