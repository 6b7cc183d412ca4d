/*
 * Collects the square cells of a picture that moving boxes and their shadows may touch. Begin has
 * to run first: it keeps the camera's address, so the camera must outlive the calls of Add, and it
 * empties the grid and the result. Add sweeps a box away from the light in short moves, and Take
 * projects each position onto the grid, where a flag per cell keeps overlapping positions from
 * listing it twice.
 */
#include "platform/render/ShadowCells.h"

#include <algorithm>
#include <cmath>

namespace platform {

namespace {
// Each bit of the number picks one axis: 5, binary 101, gives high x, low y and high z.
glm::vec3 CornerOf(const glm::vec3& low, const glm::vec3& high, int number) {
    return {number & 1 ? high.x : low.x, number & 2 ? high.y : low.y, number & 4 ? high.z : low.z};
}
}   // namespace

void ShadowCells::Begin(const Camera& camera, const glm::vec3& towardsLight) {
    _camera = &camera;
    _away = -towardsLight;
    // Rounded up, so that a partly filled cell at the edge counts: 100 pixels give (100 + 31) / 32
    // = 4 cells.
    _count = (camera.Size + kSide - 1) / kSide;
    _taken.assign(std::size_t(_count.x) * std::size_t(_count.y), 0);
    _found.clear();
}

void ShadowCells::Add(const glm::vec3& ownLow, const glm::vec3& ownHigh, const glm::mat4& place, float loose) {
    glm::vec3 low(1e9f), high(-1e9f);
    for (int i = 0; i < 8; i++) {
        const glm::vec3 corner = place * glm::vec4(CornerOf(ownLow, ownHigh, i), 1);
        low = glm::min(low, corner);
        high = glm::max(high, corner);
    }
    // The shadow is the thing's box, moved away from the light until all of it lies below the floor.
    constexpr float kFloor = -.1f, kFarthest = 6, kStep = .6f;
    const glm::vec3 middle = (low + high) * .5f, half = (high - low) * .5f + loose;
    // How far the top must travel to reach the floor: with the top at 1.5 and _away.y at -.5 it is
    // 1.6 / .5 = 3.2. Level or rising directions would never arrive, or divide by almost nothing,
    // so they get the limit.
    const float way = _away.y < -.05f ? std::min((middle.y + half.y - kFloor) / -_away.y, kFarthest) : kFarthest;
    const int steps = std::max(1, int(std::ceil(way / kStep)));
    for (int i = 0; i <= steps; i++) {
        const glm::vec3 at = middle + _away * (way * float(i) / float(steps));
        // A position that has sunk still covers the slab between kFloor and 0, where the shadow
        // lies.
        Take({at.x - half.x, std::max(at.y - half.y, kFloor), at.z - half.z},
             {at.x + half.x, std::max(at.y + half.y, 0.f), at.z + half.z});
    }
}

void ShadowCells::Take(const glm::vec3& low, const glm::vec3& high) {
    glm::vec2 from(1e9f), to(-1e9f);
    for (int i = 0; i < 8; i++) {
        const glm::vec2 pixel = _camera->ToPixel(CornerOf(low, high, i));
        from = glm::min(from, pixel);
        to = glm::max(to, pixel);
    }
    // Floor keeps pixel -5 in cell -1, where a plain cast would give 0. A box outside the picture
    // thus ends with last below first, and the loops do nothing.
    const glm::ivec2 first = glm::max(glm::ivec2(glm::floor(from / float(kSide))), 0);
    const glm::ivec2 last = glm::min(glm::ivec2(glm::floor(to / float(kSide))), _count - 1);
    // May be fractional: at 100 pixels it is 3.125, so the top row starts at 2.125 cells, which is
    // 68 pixels from below.
    const float height = float(_camera->Size.y) / kSide;   // pixels count from above, cells from below
    for (int y = first.y; y <= last.y; y++)
        for (int x = first.x; x <= last.x; x++) {
            char& taken = _taken[std::size_t(y) * std::size_t(_count.x) + std::size_t(x)];
            if (!taken) _found.push_back({x, height - 1 - float(y)});
            taken = 1;
        }
}

}   // namespace platform
