#pragma once
#include <glm/glm.hpp>

namespace platform {

/// From where a scene is seen. Pixels count from the upper left corner of the picture, y down.
struct Camera {
    glm::mat4 View{1}, Projection{1};
    glm::vec3 Eye{0};
    glm::ivec2 Size{1};   // of the picture, in pixels
    /// The whole picture, moved by so many pixels: a blow nudges it. Cheap, because what stands still is not drawn
    /// again.
    glm::ivec2 Nudge{0};
    /// How much further than a blow the picture may be moved: a map scrolls. Takes memory, but no time.
    glm::ivec2 Spare{0};

    glm::vec2 ToPixel(const glm::vec3& place) const;
    struct Ray {
        glm::vec3 From, Direction;
    };
    Ray Through(glm::vec2 pixel) const;
    /// How many pixels one tile is wide at a place.
    float TileWidth(const glm::vec3& place) const;
};

/// Looks at `at` from `pitch` degrees above the horizon and `turn` degrees to the right; `width` tiles lie across the
/// picture there. `shift` moves the picture up by parts of half its height.
Camera LookAt(glm::ivec2 size, const glm::vec3& at, float pitch, float width, float distance, float shift = 0,
              float turn = 0);

/// The board of a battle. Its width fills the screen, or a column of 9:16 in the middle of a wider one, and it is moved
/// up to leave room for the cards: more so on short screens.
Camera BattleCamera(glm::ivec2 size);

}   // namespace platform
