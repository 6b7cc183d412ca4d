#pragma once
#include <functional>
#include <span>
#include <vector>

#include "platform/figures/FigureSource.h"
#include "platform/figures/Scatter.h"

namespace platform {

/// A corner while a mesh is being made, in full precision.
struct MeshVertex {
    glm::vec3 Place, Normal, Colour;
    float Glow = 0, Gloss = 0, Grain = 0;
    float Shade = 1;   // baked ambient light
    int Joint = 0;
};

/// Makes the flat-shaded triangles of figures out of a few kinds of bodies. Each body is placed by the matrix that
/// stands (see `Placing`), painted with `Paint`, and gets its gradient from foot to top and its bevels' brightness
/// here.
class MeshBuilder {
public:
    std::vector<MeshVertex> Vertices;   // three for each triangle
    Material Paint;
    int Joint = 0;
    Scatter Random{12345};

    /// While it lives, everything is placed by `by` within what was placed before.
    class Placing {
    public:
        Placing(MeshBuilder& mesh, const glm::mat4& by) : _mesh(mesh), _before(mesh._place) {
            mesh.PlaceBy(_before * by);
        }
        ~Placing() { _mesh.PlaceBy(_before); }
        Placing(const Placing&) = delete;
        Placing& operator=(const Placing&) = delete;

    private:
        MeshBuilder& _mesh;
        glm::mat4 _before;
    };
    const glm::mat4& Place() const noexcept { return _place; }

    /// Centred.
    void Box(glm::vec3 size, float bevel);
    /// Standing on y = 0, each size is width and depth; `lean` shifts the top.
    void Block(glm::vec2 below, glm::vec2 above, float height, float bevel, glm::vec2 lean = glm::vec2(0));
    /// Turned about y; the profile is radius and height, from the bottom up. Less than 360 degrees leaves it open.
    void Round(std::span<const glm::vec2> profile, int sides, float from = 0, float arc = 360);
    /// An outline in the xy plane, extruded along z.
    void Plate(std::vector<glm::vec2> outline, float depth, float bevel);
    /// Rings along a path, x y z and radius each.
    void Tube(std::span<const glm::vec4> rings, int sides, glm::vec2 oval = glm::vec2(1));
    /// A double-sided sheet over `at`(0..1, 0..1).
    void Sheet(glm::ivec2 grid, const std::function<glm::vec3(float, float)>& at, float thick);
    /// A flat stone, its outline seen from above (y to the back). The top is cut small, so that baked shade has
    /// something to hold on to.
    void Slab(std::vector<glm::vec2> outline, float top, float height, float bevel);
    /// A triangle and nothing more: it takes no part in any gradient.
    void Triangle(glm::vec3 a, glm::vec3 b, glm::vec3 c);

private:
    class Body;   // what gets one gradient
    void PlaceBy(const glm::mat4& place);
    void Quad(glm::vec3 a, glm::vec3 b, glm::vec3 c, glm::vec3 d);
    void TriangleFrom(glm::vec3 inside, glm::vec3 a, glm::vec3 b, glm::vec3 c);
    void QuadFrom(glm::vec3 inside, glm::vec3 a, glm::vec3 b, glm::vec3 c, glm::vec3 d);
    void Hexahedron(const std::array<glm::vec3, 8>& corners, float bevel);

    glm::mat4 _place{1};
    bool _mirrored = false;
    float _brightness = 1;
};

/// Positive for outlines that run against the clock.
float SignedArea(std::span<const glm::vec2> outline) noexcept;

}   // namespace platform
