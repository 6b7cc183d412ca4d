#pragma once
#include <array>
#include <glm/glm.hpp>
#include <optional>
#include <span>
#include <vector>

namespace platform {

struct ShadeTriangle {
    std::array<glm::vec3, 3> Corners;
    glm::vec3 Normal;
    bool Casts = true;   // it takes light from others
};

struct ShadeSettings {
    float Reach;   // how far a neighbour is felt
    int Rays;      // for each corner
    float Strength = 1;
    std::optional<float> Floor;   // a wide floor at this height
};

/// How much of the open sky each corner sees: 1 in the open, 0 in a crack; three numbers for each triangle. Casts rays
/// on all processors.
std::vector<float> BakeShade(std::span<const ShadeTriangle> triangles, const ShadeSettings& settings);

}   // namespace platform
