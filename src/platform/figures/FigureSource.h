#pragma once
#include <glm/glm.hpp>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/assets/TextLines.h"
#include "platform/figures/Figure.h"

namespace platform {

/// How a part's faces look. Colours are written as one sees them (not linear).
struct Material {
    glm::vec3 Colour{1};
    float Glow = 0, Gloss = .1f;
    float Foot = .75f, Top = 1.08f;   // brightness at the part's foot and top
    float Vary = .02f;                // uneven brightness from facet to facet
    float Grain = .6f;                // how much the stone's noise shows
    float Edge = 1.14f;               // brightness of bevels
};

enum class PartKind {
    Box,
    Block,
    Round,
    Plate,
    Tube,
    Cloth,
    Place,
    Slabs,
    Flags,
    Planks,
    Plates,
    Masonry,
    Cliff,
    Ground,
    Road
};

/// One line of a figure: a shape, its sizes, and the options that stand behind them.
struct FigurePart {
    PartKind Kind;
    std::string Material;   // or, for Place, the name of a shape or of another figure
    std::string Tag;        // `as TAG`: forms can leave it out
    TextPlace Where;
    std::vector<float> Sizes;

    glm::vec3 At{0}, Turn{0}, Scale{1};
    float Bevel = .01f;
    float Thick = .02f, Fold = 0, Bow = 0, Ragged = 0;   // cloth
    glm::vec2 Fork{0};   // how far the hem is cut up in the middle; its share at the top
    glm::ivec2 Grid{6, 3};
    glm::vec2 Lean{0}, Arc{0, 360}, Oval{1};
    bool Flat = false;   // a round's face, not its edge, to the front

    int Copies = 1;
    float RingStart = 0, RingStep = 0;   // degrees around the joint's upright axis
    glm::vec3 RowStep{0};
    glm::vec3 Spread{0};     // scattered by up to this
    float Wild = -1;         // scattered on the land, where that is free: 0 everywhere, 1 nowhere
    glm::vec3 Along{0};      // the land's road: from its point, to its point, tiles between two
    bool Both = false;       // and a mirrored twin
    float Tone = 0;          // uneven brightness from copy to copy
    glm::vec2 Share{0, 1};   // of the tiles, by lot
    bool Fades = false;
    glm::vec3 Fade[3];   // colours at the foot, half way up and at the tip
};

class Land;

/// What a figure's text says, with all that it uses taken in.
struct FigureSource {
    std::string Name;
    std::map<std::string, Material, std::less<>> Materials;
    std::vector<Joint> Joints;
    /// By joint, in the order of the file. A name without its side ("arm") stands for both, the right one mirrored.
    std::vector<std::pair<std::string, std::vector<FigurePart>>> On;
    std::map<std::string, std::vector<FigurePart>, std::less<>> Shapes;
    std::map<std::string, std::map<std::string, JointPose>, std::less<>> Poses;
    std::vector<std::pair<std::string, std::vector<float>>> Lights;
    std::shared_ptr<Land> Ground;   // none: no land
    float Tiles = 1, Stand = 1;

    int JointIndex(std::string_view name) const noexcept;   // -1: no such joint
};

}   // namespace platform
