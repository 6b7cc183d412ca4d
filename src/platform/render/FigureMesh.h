#pragma once
#include "platform/figures/Figure.h"
#include "platform/render/Gl.h"

namespace platform {

/// A figure on the graphics card.
class FigureMesh {
public:
    explicit FigureMesh(const Figure& figure);
    /// Triangles without joints, such as the chips of an explosion; all of them cast shadows.
    explicit FigureMesh(std::span<const FigureVertex> triangles);

    /// No other mesh ever has it, even at the same address.
    std::uint32_t Number() const { return _number; }
    int Joints() const { return _joints; }
    int Triangles() const { return _all / 3; }
    glm::vec3 Low() const { return _low; }   // bounds at rest
    glm::vec3 High() const { return _high; }

    void Draw(int copies = 1) const;
    /// For shaders that ask only for place and joint: a third of the work.
    void DrawShape() const;
    /// The same without what lies flat on the floor, for shadows.
    void DrawStanding(int copies = 1) const;

private:
    static inline std::uint32_t _lastNumber = 0;
    void Upload(std::span<const FigureVertex> triangles, std::size_t standing);

    std::uint32_t _number = ++_lastNumber;
    Buffer _vertices, _order;
    GlName<GlKind::VertexArray> _layout;
    int _all = 0, _standing = 0, _joints = 1;
    bool _wide = false;   // the order needs 32 bits
    glm::vec3 _low{0}, _high{0};
};

}   // namespace platform
