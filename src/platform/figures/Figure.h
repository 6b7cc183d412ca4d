#pragma once
#include <array>
#include <cstdint>
#include <glm/glm.hpp>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// One corner of a flat-shaded triangle, as it is stored and as the graphics card reads it.
struct FigureVertex {
    float Place[3];
    std::int8_t Normal[3], Grain;
    std::uint8_t Colour[3], Glow;
    std::uint8_t Joint, Gloss, Shade, Unused = 0;   // Shade: baked ambient light, 255 in the open
};
static_assert(sizeof(FigureVertex) == 24);

struct Joint {
    std::string Name;
    int Parent = -1;               // always earlier in the list
    glm::vec3 Place{0}, Turn{0};   // at rest: degrees, turned about y, then x, then z
    /// Bounds of its own triangles, in its space: of a moving figure only, see AnimationLibrary. High below low: it has
    /// none.
    glm::vec3 Low{1e9f}, High{-1e9f};
};

/// What a pose or a clip adds to one joint's rest.
struct JointPose {
    glm::vec3 Turn{0}, Shift{0};
};

inline constexpr int kMostJoints = 28;   // surface.vert and shape.vert hold three rows for each

/// A body of rigid parts: a unit, a hazard, a thing, a room. Built from text in content/figures, rooms and art when the
/// program is built, and loaded as one block; see FigureLibrary.
struct Figure {
    std::string Name;
    std::vector<FigureVertex> Vertices;   // triangles, each part in the space of its joint
    std::uint32_t Standing = 0;   // the first so many vertices; a room's floor lies behind them and casts no shadow
    std::vector<Joint> Joints;
    std::map<std::string, std::map<std::string, JointPose>, std::less<>> Poses;
    std::vector<std::pair<std::string, std::vector<float>>> Lights;   // a room's `light` lines, in their order
    float Tiles = 1;                                                  // footprint
    float Stand = 1;                                                  // scale on the board
    glm::vec3 Low{0}, High{0};                                        // bounds at rest

    int JointIndex(std::string_view name) const noexcept;   // -1: no such joint
};

/// The matrices of all joints, ready for a shader.
using JointMatrices = std::array<glm::mat4, kMostJoints>;

}   // namespace platform
