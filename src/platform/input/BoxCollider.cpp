/*
 * Finds what the pointer touches: the camera turns a pixel into a ray, each enabled box is asked
 * where the ray enters it, and the nearest point wins. Boxes enter and leave the surface's list as
 * they are enabled and disabled.
 */
#include "platform/input/BoxCollider.h"

#include <algorithm>
#include <limits>

#include "platform/scene/SceneObject.h"

namespace platform {

PointerHit SceneSurface::HitTest(glm::vec2 pixel) const {
    if (!_camera) return {};
    const SceneRay ray = _camera->Through(pixel);
    PointerHit nearest;
    for (const BoxCollider* box : _boxes) {
        const auto point = box->Hit(ray);
        // At equal distances the box that was enabled first stays.
        if (!point || (nearest && glm::distance(*point, ray.From) >= glm::distance(nearest.Point, ray.From))) continue;
        nearest = {&box->Owner(), *point};
    }
    return nearest;
}

void BoxCollider::OnEnable() { _surface->_boxes.push_back(this); }
void BoxCollider::OnDisable() { std::erase(_surface->_boxes, this); }

std::optional<glm::vec3> BoxCollider::Hit(const SceneRay& ray) const {
    const glm::mat4& toWorld = Owner().Place().ToWorld();
    // An object scaled to nothing along an axis has no inverse.
    if (glm::determinant(glm::mat3(toWorld)) == 0) return std::nullopt;
    const glm::mat4 toLocal = glm::inverse(toWorld);
    const glm::vec3 from = glm::vec3(toLocal * glm::vec4(ray.From, 1)) - _centre;
    // Not normalized, so `enter` measures the same along the ray in the world.
    const glm::vec3 way = glm::vec3(toLocal * glm::vec4(ray.Direction, 0));

    // The ray is inside the box while it is between all three pairs of sides.
    float enter = -std::numeric_limits<float>::max(), leave = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 3; ++axis) {
        const float half = std::abs(_size[axis]) / 2;
        if (way[axis] == 0) {
            if (std::abs(from[axis]) > half) return std::nullopt;
            continue;
        }
        // From 5 with way -1 and half .5 these are 5.5 and 4.5: the ray enters at 4.5.
        const float one = (-half - from[axis]) / way[axis], other = (half - from[axis]) / way[axis];
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    // Below 0 the ray begins inside, or the box lies behind it.
    if (enter > leave || enter < 0) return std::nullopt;
    return ray.From + ray.Direction * enter;
}

}   // namespace platform
