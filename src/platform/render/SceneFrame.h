#pragma once
#include <boost/describe/enum.hpp>
#include <glm/glm.hpp>
#include <span>
#include <vector>

#include "platform/effects/Effects.h"
#include "platform/figures/Figure.h"

namespace platform {

class FigureMesh;
struct SceneLight;

/// One figure where it stands now. Colours are amounts of light (linear).
struct DrawnFigure {
    const FigureMesh* Mesh = nullptr;
    glm::mat4 Place{1};
    const JointMatrices* Joints =
        nullptr;          // kept by the caller until the frame is drawn; none: all joints at the origin
    glm::vec4 Flash{0};   // covers the figure's own colours by `a`
    float Lift = 1;       // of its light; units get kUnitLift, so that they stand out from the room
    bool CastsShadow = true;
    bool Outlined = false;   // a cream line around it: the touched figure
    bool IsFlat = false;     // lies on the floor: tile marks are seen on it
    /// The soft dark spot under the feet: radius in tiles (0: none), strength, and the height of the floor.
    float FootRadius = 0, FootStrength = .62f, Floor = 0;
    /// Burns away from the top: what lies above `DissolveAt` (tiles over the floor) is gone. The edge glows in the
    /// colour of Flash if that has one, otherwise like embers.
    bool Dissolving = false;
    float DissolveAt = 0, DissolveNoise = .3f, DissolveEdge = .12f;
};
inline constexpr float kUnitLift = 1.28f;

/// What lies on the tiles. The pattern tells the kinds apart without their colours.
enum class MarkKind {
    Reachable,      // mint: thin fill, a dot in each tile
    CanAim,         // saffron border: a card may be aimed here
    Aimed,          // saffron, filled: what a valid aim would hit
    AimMiddle,      // a cross in the aimed tile
    BadAim,         // dark: an aim that will not do
    BadAimMiddle,   // and what strikes it out
    Threatened,     // coral stripes: foes and hazards aim here
    Struck,         // coral, filled: being hit now
    Path,           // a cream ribbon
    PathEnd,        // and the ring at its end
    HeroRing,
    FoeRing,
    FriendRing   // under units
};
BOOST_DESCRIBE_ENUM(MarkKind, Reachable, CanAim, Aimed, AimMiddle, BadAim, BadAimMiddle, Threatened, Struck, Path,
                    PathEnd, HeroRing, FoeRing, FriendRing)

struct TileMark {
    glm::vec2 Centre;   // x and z
    MarkKind Kind;
    /// Neighbours that belong to it, one bit each: +x, -x, +z, -z, then the corners +x+z, +x-z, -x+z, -x-z.
    int Neighbours = 0;
    float Size = 1;   // in tiles
};
/// One more bit: something lies on this tile, a trap say, which must not vanish under the mint of a safe way.
inline constexpr int kMarkIsCovered = 1 << 8;

/// Marks a region: one border around all of it, none between its tiles.
void MarkTiles(std::vector<TileMark>& marks, MarkKind kind, std::span<const glm::ivec2> tiles);
/// A ribbon from the middle of the first tile to a ring in the last one.
void MarkPath(std::vector<TileMark>& marks, std::span<const glm::ivec2> tiles);

/// Light and dust that face the viewer.
enum class GlowKind { Soft, Shaft, Speck };
struct Glow {
    glm::vec3 Place;
    glm::vec2 Size;     // half of it, in tiles
    glm::vec4 Colour;   // added to the picture by `a`
    GlowKind Kind = GlowKind::Soft;
    float Turn = 0;   // radians
};

using PointLight = EffectPicture::PointLight;
inline constexpr std::size_t kMostLamps = 8;   // that light one scene; scene.glsl has room for as many

/// Everything that one picture of a scene shows. Keep one and clear it for each frame: its lists keep their memory.
struct SceneFrame {
    const SceneLight* Light = nullptr;   // must be there
    float Time = 0;                      // seconds, for flames and dust

    /// What does not move: the room and its blocks. It is drawn once and kept until something in this list changes,
    /// which costs as much as ten frames: what changes every turn belongs to Figures. It neither flashes nor dissolves.
    std::vector<DrawnFigure> Still;
    bool StillFollows = false;   // its old picture may be seen until the new one is made, strip by strip
    std::vector<DrawnFigure> Figures;
    std::vector<TileMark> Marks;
    std::vector<Glow> Glows;

    /// Of the lights only the newest (the last) counts besides the room's own lamps.
    EffectPicture Effects;
    /// All light but that around one place goes out by `Darkness`, from 0 to 1.
    struct LightSpot {
        glm::vec3 Place{0};
        float Reach = 1;   // tiles
        float Darkness = 0;
    };
    LightSpot Spot;
    std::span<const FigureMesh> Pieces;   // what EffectPicture::Solid::Piece counts: the figures of Effects::Pieces

    void Clear();
};

}   // namespace platform
