#include "platform/render/Bitmap.h"

#include <SDL2/SDL_image.h>

#include <memory>
#include <stdexcept>

namespace platform {

void SavePng(const Bitmap& image, const std::string& path) {
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface{
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(image.Pixels.data()), image.Width, image.Height,
                                           32, image.Width * 4, SDL_PIXELFORMAT_RGBA32),
        &SDL_FreeSurface};
    if (!surface || IMG_SavePNG(surface.get(), path.c_str()) != 0)
        throw std::runtime_error(path + ": the picture cannot be written: " + SDL_GetError());
}

}   // namespace platform
