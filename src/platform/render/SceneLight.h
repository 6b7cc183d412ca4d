#pragma once
#include <glm/glm.hpp>
#include <vector>

#include "platform/render/SceneFrame.h"

namespace platform {

struct Figure;

/// The light, the fog and the air of a scene. Amounts of light are linear; x right, y up, z towards the viewer.
struct SceneLight {
    glm::vec3 KeyDirection{-.62f, 1, .34f}, Key{1.95f, 1.40f, .86f};   // towards the light that casts the shadows
    glm::vec3 Sky{.15f, .24f, .49f}, Ground{.09f, .09f, .19f};
    glm::vec3 Rim{.36f, .58f, 1};
    glm::vec3 FogNear{.0075f, .014f, .034f}, FogDeep{.022f, .042f, .095f};
    glm::vec4 FogReach{0, .2f, 5, 5.2f};   // middle (x, z), where it begins, how wide it is
    float FogDown = .75f;                  // how fast it thickens below the floor
    glm::vec2 FogAbove{1.9f, 4.4f};        // where it begins above the floor and where all is dark
    glm::vec4 Pool{0, .1f, 2, 5.7f};       // of the key light: middle, full up to, faint from
    glm::vec3 ShadowMiddle{0, 0, -.3f};
    float ShadowReach = 6.6f;         // half the width that can hold shadows
    glm::vec3 Above{-1}, Below{-1};   // the ground behind everything, from top to foot; negative: the fog's colour
    float Vignette = .42f, Bloom = 1;

    /// Of the room and of what burns or shines in it. The last place of kMostLamps is kept for the newest effect.
    std::vector<PointLight> Lamps;
    std::vector<Glow> Glows;

    /// Specks in the air, spread over a box; snow falls, dust drifts.
    struct Air {
        int Count = 0;
        glm::vec3 Low{-4.2f, .3f, -4.4f}, High{4.2f, 2.2f, 5};
        glm::vec2 Size{.012f, .030f};
        glm::vec3 Colour{1};
        bool Falls = false;
    } Dust;
};

/// The battle's light with what the room's `light` lines change. Throws a sentence that names room and line.
SceneLight LightOfRoom(const Figure& room);
/// The same for a still scene behind a screen: no fog but its own, the ground in its colour.
SceneLight LightOfScene(const Figure& scene);
/// The light of small pictures: cards, wares, portraits.
SceneLight LightOfPicture(const Figure& model);

/// How much a lamp or a flame gives now; between 1 - kUnrest and 1 + kUnrest. Cold light, of crystals and spells, is
/// steady.
float Flicker(float seconds, std::size_t lamp, const glm::vec3& colour);
inline constexpr float kUnrest = .16f;

/// The glows and the specks in the air, as they are at this time.
void AddGlows(const SceneLight& light, float seconds, std::vector<Glow>& glows);

}   // namespace platform
