#pragma once
#include "platform/figures/MeshBuilder.h"

// What rooms are built of besides ordinary parts. Each is painted with the mesh's paint.
namespace platform {

/// Floor around the origin: slabs, flags, planks or plates. Each tile has a fixed lot between 0 and 1, and only those
/// within `share` are laid, so that several kinds can mix.
void AddFloor(MeshBuilder& mesh, PartKind kind, glm::ivec2 tiles, float cut, glm::vec2 share, float tone);

/// A wall of uneven blocks along x, its face at z = 0.
void AddMasonry(MeshBuilder& mesh, glm::vec3 size, float course, float block, float tone);

/// Bare rock along x: facets about `facet` wide that stand out by up to `rough`.
void AddCliff(MeshBuilder& mesh, glm::vec2 size, float rough, float facet, float tone);

}   // namespace platform
