/*
 * Converts between world places and pixels through Projection * View, and builds cameras from an
 * angle, a distance and a width in tiles. ToPixel and Through are inverse to each other, so both
 * reckon with Nudge.
 */
#include "platform/render/Camera.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

namespace platform {

glm::vec2 Camera::ToPixel(const glm::vec3& place) const {
    const glm::vec4 p = Projection * View * glm::vec4(place, 1);
    return glm::vec2(p.x / p.w * .5f + .5f, .5f - p.y / p.w * .5f) * glm::vec2(Size) + glm::vec2(Nudge);
}

Camera::Ray Camera::Through(glm::vec2 pixel) const {
    const glm::vec2 p = (pixel - glm::vec2(Nudge)) / glm::vec2(Size);
    // Takes the pixel to a point on the far plane (depth 1) and back into the world, where the
    // division by w undoes the perspective.
    const glm::vec4 far = glm::inverse(Projection * View) * glm::vec4(p.x * 2 - 1, 1 - p.y * 2, 1, 1);
    return {Eye, glm::normalize(glm::vec3(far) / far.w - Eye)};
}

float Camera::TileWidth(const glm::vec3& place) const {
    // The first row of the view matrix is the camera's right in the world, so the tile is measured
    // across the picture even when the camera is turned.
    const glm::vec3 right(View[0][0], View[1][0], View[2][0]);
    return glm::distance(ToPixel(place - right * .5f), ToPixel(place + right * .5f));
}

Camera LookAt(glm::ivec2 size, const glm::vec3& at, float pitch, float width, float distance, float shift, float turn) {
    const float up = glm::radians(pitch), side = glm::radians(turn), aspect = float(size.x) / float(size.y);
    const glm::vec3 away(std::sin(side) * std::cos(up), std::sin(up), std::cos(side) * std::cos(up));
    Camera camera;
    camera.Size = size;
    camera.Eye = at + away * distance;
    camera.View = glm::lookAt(camera.Eye, at, glm::vec3(0, 1, 0));
    // Nothing stands nearer than a fifth of the way, and the depth is spent on what is there.
    camera.Projection =
        glm::perspective(2 * std::atan(width / 2 / distance / aspect), aspect, distance * .2f, distance * 3.f);
    // This column is multiplied by the view's z, and w is -z, so after the division y has grown by
    // exactly `shift` at any depth.
    camera.Projection[2][1] -= shift;
    return camera;
}

Camera BattleCamera(glm::ivec2 size) {
    constexpr float kPitch = 55, kDistance = 20, kTilesAcross = 8.94f;
    constexpr glm::vec3 kMiddle{0, 0, -.1f};
    const float aspect = float(size.x) / float(size.y), column = std::min(aspect, 9.f / 16);
    // 0 on a tall screen (1080 x 2340), 1 on 9:16, where the cards take a larger part of the height.
    const float shortness = std::clamp((2340 - 1080 / column) / 420, 0.f, 1.f);
    // On 9:16 the column is .5625 and shortness 1, so 8.94 * 1.05 = 9.39 tiles lie across. On 16:9
    // aspect / column is 3.16: the picture shows 29.7 tiles, and its middle column still 9.39.
    const float width = kTilesAcross * (1 + .05f * shortness) * aspect / column;
    return LookAt(size, kMiddle, kPitch, width, kDistance, .11f + .135f * shortness);
}

}   // namespace platform
