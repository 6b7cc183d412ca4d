#pragma once
#include <limits>
#include <optional>
#include <utility>

#include "platform/assets/ContentPaths.h"
#include "platform/assets/TextLines.h"
#include "platform/render/Camera.h"
#include "platform/ui/Colour.h"
#include "platform/ui/TextLayout.h"

namespace platform {

/// A picture of a scene as content/scenes tells it: a place, who stands there, the light and the camera. A page, a
/// panel and a comic show one; content/scenes/README.md explains the words.
struct ScenePicture {
    struct Actor {
        std::string Role;   // by which the program reaches it; most have none
        std::string Figure, Clip,
            Lines;            // Lines: of a clip, for this picture alone, at the same lines as in their file
        std::string Joint;    // of the last figure that stands free, if it is held by that
        bool Hangs = false;   // from the joint, upright, whatever the hand does
        bool Still = false;
        bool Absent = false;   // until the program gives its role a size or a figure
        glm::vec3 At{0}, Turn{0}, Drift{0};
        float Size = 1, From = 0, Lift = 1;
        glm::vec4 Tint{0};
        TextPlace Where;
    };
    struct Effect {
        std::string Name;
        glm::vec3 At{0};
        float Turn = 0, From = 0, Until = std::numeric_limits<float>::max();
        std::uint32_t Seed = 1;
        TextPlace Where;
    };
    struct Subtitle {
        std::string Key;
        float From, Seconds;
        float FontSize = -1;   // 0 or less, and none of the others: as the page has it
        std::optional<platform::Colour> Colour;
        std::optional<TextAlign> Alignment;
    };

    std::string Name, Place;
    float Seconds = 0;   // how long a comic shows it
    glm::vec3 Look{0, 1, 0};
    float Pitch = 8, Turn = 0, Width = 3.2f, Far = 7;
    /// Behind a page: Width is that of its column of 9:16, beside which wider screens show more. Its bars cover Head
    /// and Foot, in units of the user interface; between them fit Tall tiles.
    bool IsPage = false;
    float Head = 0, Foot = 0, Tall = 0;
    float Dark = .45f;   // how dark the foot becomes, for words and buttons
    float Rises = -1;    // what is looked at lies so many units above the foot, however tall the picture is; < 0: no
    /// The widest shape of a picture across which Width tiles are seen. A wider one shows more at its sides, and as
    /// much from top to bottom. 0: Width tiles on every shape.
    glm::vec2 Viewport{0};
    float Grows = 1;
    glm::vec2 Stays{.5f};   // the point that does not move while it grows, in parts of the picture
    std::vector<std::pair<std::string, std::vector<float>>> Lights;
    std::vector<Actor> Actors;
    std::vector<Effect> Effects;
    std::vector<Subtitle> Subtitles;

    /// `unit`: how many pixels a unit of the user interface has.
    Camera CameraFor(glm::ivec2 size, float unit) const;
    /// For a small picture of what a phone of 1080 x 2340 shows, and of as much beside it as `size` has room for.
    Camera SketchCamera(glm::ivec2 size) const;
};

/// All pictures of scenes/FILE.scene, in their order. Faults are ContentErrors.
std::vector<ScenePicture> ReadScenes(const ContentPaths& paths, std::string_view file);
/// One of them, by file and name: "World1/3". "Pages/Won Mage" has him as its `hero`.
ScenePicture ReadScene(const ContentPaths& paths, std::string_view name);

}   // namespace platform
