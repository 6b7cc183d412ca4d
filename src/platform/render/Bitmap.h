#pragma once
#include <cstdint>
#include <glm/glm.hpp>
#include <string>
#include <vector>

namespace platform {

/// A picture in memory: four bytes a pixel (red, green, blue, alpha), the top row first.
struct Bitmap {
    int Width = 0, Height = 0;
    std::vector<std::uint8_t> Pixels;

    const std::uint8_t* At(int x, int y) const { return &Pixels[(std::size_t(y) * Width + x) * 4]; }
};

/// The same picture in another size, smoothly.
Bitmap Resized(const Bitmap& image, glm::ivec2 size);

/// Throws a sentence that names the file when it cannot be written.
void SavePng(const Bitmap& image, const std::string& path);

}   // namespace platform
