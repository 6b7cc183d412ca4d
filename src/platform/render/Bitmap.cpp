#include "platform/render/Bitmap.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>
#include <stdexcept>

namespace platform {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Surface Over(const Bitmap& image) {
    return {SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(image.Pixels.data()), image.Width,
                                               image.Height, 32, image.Width * 4, SDL_PIXELFORMAT_RGBA32),
            &SDL_FreeSurface};
}

}   // namespace

Bitmap Resized(const Bitmap& image, glm::ivec2 size) {
    if (size.x == image.Width && size.y == image.Height) return image;
    Bitmap result{size.x, size.y, std::vector<std::uint8_t>(std::size_t(size.x) * std::size_t(size.y) * 4)};
    const float stepX = float(image.Width) / float(size.x), stepY = float(image.Height) / float(size.y);
    std::uint8_t* to = result.Pixels.data();
    for (int y = 0; y < size.y; y++)
        for (int x = 0; x < size.x; x++, to += 4) {
            // The mean of what the new pixel covers, by area.
            const float left = float(x) * stepX, top = float(y) * stepY;
            const float right = left + std::max(stepX, 1.f), bottom = top + std::max(stepY, 1.f);
            float sum[4] = {}, weight = 0;
            for (int j = int(top); j < std::min(int(std::ceil(bottom)), image.Height); j++)
                for (int i = int(left); i < std::min(int(std::ceil(right)), image.Width); i++) {
                    const float part = (std::min(right, float(i + 1)) - std::max(left, float(i))) *
                                       (std::min(bottom, float(j + 1)) - std::max(top, float(j)));
                    for (int k = 0; k < 4; k++) sum[k] += part * float(image.At(i, j)[k]);
                    weight += part;
                }
            for (int k = 0; k < 4; k++) to[k] = std::uint8_t(std::lround(sum[k] / weight));
        }
    return result;
}

std::string ToPng(const Bitmap& image) {
    std::string bytes(image.Pixels.size() + image.Pixels.size() / 100 + 4096, '\0');   // more than PNG ever needs
    SDL_RWops* memory = SDL_RWFromMem(bytes.data(), int(bytes.size()));
    const bool written = IMG_SavePNG_RW(Over(image).get(), memory, 0) == 0;
    bytes.resize(std::size_t(std::max<Sint64>(0, SDL_RWtell(memory))));
    SDL_RWclose(memory);
    if (!written) throw std::runtime_error(std::string("a picture cannot be packed: ") + SDL_GetError());
    return bytes;
}

Bitmap FromPng(std::string_view bytes) {
    const Surface packed(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1), &SDL_FreeSurface);
    const Surface surface(packed ? SDL_ConvertSurfaceFormat(packed.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr,
                          &SDL_FreeSurface);
    if (!surface) throw std::runtime_error(std::string("a picture cannot be unpacked: ") + SDL_GetError());
    Bitmap image{surface->w, surface->h,
                 std::vector<std::uint8_t>(std::size_t(surface->w) * std::size_t(surface->h) * 4)};
    const std::size_t row = std::size_t(surface->w) * 4;
    for (std::size_t y = 0; y < std::size_t(surface->h); y++)
        std::memcpy(&image.Pixels[y * row],
                    static_cast<std::uint8_t*>(surface->pixels) + y * std::size_t(surface->pitch), row);
    return image;
}

void SavePng(const Bitmap& image, const std::string& path) {
    const Surface surface = Over(image);
    if (!surface || IMG_SavePNG(surface.get(), path.c_str()) != 0)
        throw std::runtime_error(path + ": the picture cannot be written: " + SDL_GetError());
}

}   // namespace platform
