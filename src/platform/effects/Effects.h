#pragma once
#include <map>
#include <span>

#include "platform/animation/FigurePlayer.h"

namespace platform {

/// Shapes that the effects' shader draws by formula, under the numbers it knows them by, and what is no such shape.
enum class EffectShape : std::uint8_t {
    Glow,
    Spark,
    Splinter,
    Glint,
    Star,
    Lump,
    Flame,
    Plus,
    Flake,
    Chevron,
    Ring,
    Ribbon,
    Bolt,
    Whirl,
    Pane,
    Scorch,
    Rays,
    Shaft,
    Piece,   // solid, lit like a figure: a figure of art/pieces
    Light,   // lights what is around
    Tint,    // colours the figure on which the effect plays
};

/// One line of an effect: particles that follow one rule. Pairs are first and last, or least and most. Seconds, tiles,
/// degrees. content/effects/battle.fx shows the words for all this.
struct EffectLayer {
    EffectShape Shape = EffectShape::Glow;
    int Piece = -1;   // index into Effects::Pieces
    float Start = 0, Life = .3f;
    int Count = 1;
    float Stagger = 0;   // from particle to particle

    glm::vec2 Size{.1f};
    float Tall = 1;   // height over width
    glm::vec3 From{0};
    float Around = 0;   // the circle about From on which they begin
    float Near = 0;     // pulled towards the camera, so that no body hides them
    bool Floor = false;

    glm::vec2 Speed{0}, Rise{0};   // Rise: the angle above the floor
    float Fan = 360;               // how wide they spread about the blow's direction
    float Drag = 0, Fall = 0, Spin = 0, Turn = 0, Stretch = 0;
    bool Stuck = false;   // a piece that trembles where it hit, along the blow
    glm::vec2 Orbit{0};   // turns a second, and what part of a turn lies between two particles (0: even)
    glm::vec2 Arc{0};     // of a ribbon: from and to
    float Tilt = 0, Width = .12f;

    std::vector<glm::vec3> Colours;   // passed through during its life; as written, not linear
    std::optional<glm::vec3> Core;
    float Alpha = 1;
    float Out = .4f;     // the share of its life in which it goes
    float Power = 0;     // of a light
    bool Dark = false;   // smoke and shadow: drawn before all that shines
};

struct Effect {
    float Length = 1;
    bool Loops = false;   // layers that last as long as the effect then never end
    std::vector<EffectLayer> Layers;
};

struct Effects {
    std::map<std::string, Effect, std::less<>> ByName;
    std::vector<std::string> Pieces;   // names of figures
};

/// Reads effects/NAME.fx. Faults are ContentErrors.
Effects ReadEffects(const ContentPaths& paths, std::string_view name);
Effects ReadEffects(std::string shown, std::string text);

/// A corner of an effect's quad as the effects' shader reads it; six make a quad.
struct EffectVertex {
    glm::vec3 Place;
    glm::vec2 Corner;   // -1 to 1
    float Shape;
    glm::vec4 Colour;   // linear
    glm::vec3 Core;
    float Number;   // what it means is up to the shape
};
static_assert(sizeof(EffectVertex) == 14 * sizeof(float));

/// What all effects of a frame add to the picture. Filled anew each frame; it keeps its memory.
struct EffectPicture {
    struct Solid {
        int Piece;
        glm::mat4 Place;
    };
    struct PointLight {
        glm::vec3 Place, Colour;
        float Reach;
    };
    std::vector<EffectVertex> Smoke, Bright;   // drawn in this order
    std::vector<Solid> Solids;
    std::vector<PointLight> Lights;

    void Clear() noexcept;
};

/// Where the picture is seen from; quads turn towards it.
struct EffectView {
    glm::vec3 Eye, Right, Up;
    static EffectView Of(const glm::mat4& worldToCamera);
};

struct EffectPlace {
    glm::vec3 At{0};
    float Turn = 0;           // the blow's direction: degrees about y, 0 towards +z
    std::uint32_t Seed = 1;   // gives each playing its own sparks
};

/// Adds one moment of an effect. A particle's place follows from its number and the time alone, so an effect can start
/// anywhere, skip and stop without a trace.
void AddEffect(const Effect& effect, const EffectPlace& place, float seconds, const EffectView& view,
               EffectPicture& picture);

/// The colour an effect lends to its figure at that time (linear; alpha: how much).
glm::vec4 TintOf(const Effect& effect, float seconds) noexcept;

/// A ribbon along a weapon's way (FigurePlayer::TraceWeapon). Colours are linear.
void AddRibbon(std::span<const EdgePoint> edge, const glm::vec4& colour, glm::vec3 core, EffectPicture& picture);

/// What a colour of content/ is in linear light.
inline glm::vec3 Linear(glm::vec3 written) noexcept {
    return written * written * (written * .305f + .682f) + written * .0125f;
}

}   // namespace platform
