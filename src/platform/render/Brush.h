#pragma once
#include <array>
#include <glm/glm.hpp>

#include "platform/figures/Figure.h"
#include "platform/render/Gl.h"

namespace platform {

struct DrawnFigure;

/// Where joints are in the world, as the shaders want it: three rows of a matrix for each.
class JointRows {
public:
    void Add(const glm::mat4& place);
    int Count() const { return _count; }
    std::span<const glm::vec4> Rows() const { return std::span(_rows).first(std::size_t(_count) * 3); }

private:
    std::array<glm::vec4, 3 * kMostJoints> _rows;
    int _count = 0;
};

/// What all passes over a picture draw with. It counts what they do.
class Brush {
public:
    struct Work {
        int DrawCalls = 0, Triangles = 0;
        bool StillDrawn = false;   // what stands still was new or had changed
    };
    Work Done;

    /// Puts the figure where it stands now, for a program that draws its mesh next.
    void LayJoints(const Program& program, const DrawnFigure& figure);
    /// With the program in use, which makes the corners itself: all of the picture, or the part that is its uniform
    /// `uPart`.
    void DrawFull();
    void DrawPart();
    /// Draws one picture with a program into another target. `step`: how far apart it reads.
    void Blit(const Program& program, const Texture& from, const RenderTarget& to, glm::vec2 step);

private:
    GlName<GlKind::VertexArray> _noVertices = decltype(_noVertices)::Make();
};

}   // namespace platform
