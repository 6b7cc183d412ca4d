#pragma once
#include <glm/glm.hpp>
#include <string>
#include <vector>

#include "platform/figures/MeshBuilder.h"

namespace platform {

/// The ground of a map: hills and lakes, and a road that leads from place to place. It is level around those.
/// What a figure's text says under `land`.
class Land {
public:
    /// One line under `land`. Places are the figure's joints.
    void Read(TextLines& line, const FigureSource& source);

    float HeightAt(glm::vec2 place) const;

    /// The ground, in the mesh's paint and the covers' materials.
    void AddGround(MeshBuilder& mesh, const FigureSource& source, glm::vec2 size, float facet) const;
    /// A ribbon on the road: so many times as wide as it, and so high above the ground.
    void AddRoad(MeshBuilder& mesh, float width, float above) const;
    /// Where the copies of a part stand that grows wild or lies along the road.
    std::vector<glm::mat4> PlacesOf(const FigurePart& part, Scatter& random) const;

private:
    struct Way {
        float Half = 0;                // its width
        std::vector<glm::vec2> Line;   // kSteps for each point that was named
    };
    struct Spot {
        glm::vec2 At, Half;
        float Height = 0;
    };
    enum class By { Patch, Steep, High };
    struct Cover {
        std::string Material;
        By What;
        float From, To;
    };

    void ReadWay(TextLines& line, const FigureSource& source, Way& way, bool levels);
    bool IsWild(glm::vec2 place, float density) const;

    glm::vec3 _relief{0, 1, 0};      // height of the hills, how close they lie, the lowest ground
    glm::vec4 _sides{0, 90, 1, 0};   // the valley's middle, half its width, the slope's width and height
    std::vector<Spot> _hills, _lakes, _yards;
    std::vector<Way> _rivers;
    Way _road;
    std::vector<Cover> _covers;
};

}   // namespace platform
