#include "platform/render/SceneFrame.h"

#include <algorithm>

namespace platform {

void MarkTiles(std::vector<TileMark>& marks, MarkKind kind, std::span<const glm::ivec2> tiles) {
    constexpr glm::ivec2 kAround[8] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
    for (const glm::ivec2 tile : tiles) {
        int neighbours = 0;
        for (int i = 0; i < 8; i++)
            if (std::find(tiles.begin(), tiles.end(), tile + kAround[i]) != tiles.end()) neighbours |= 1 << i;
        marks.push_back({glm::vec2(tile), kind, neighbours});
    }
}

void MarkPath(std::vector<TileMark>& marks, std::span<const glm::ivec2> tiles) {
    const auto side = [](glm::ivec2 step) {
        return step.x > 0 ? 1 : step.x < 0 ? 2 : step.y > 0 ? 4 : step.y < 0 ? 8 : 0;
    };
    for (std::size_t i = 0; i < tiles.size(); i++) {
        int neighbours = 0;
        if (i > 0) neighbours |= side(tiles[i - 1] - tiles[i]);
        if (i + 1 < tiles.size()) neighbours |= side(tiles[i + 1] - tiles[i]);
        marks.push_back({glm::vec2(tiles[i]), MarkKind::Path, neighbours});
    }
    if (!tiles.empty()) marks.push_back({glm::vec2(tiles.back()), MarkKind::PathEnd});
}

EffectQuad EffectQuad::Around(const glm::vec3& centre, const glm::vec3& right, const glm::vec3& up, EffectShape shape,
                              const glm::vec4& colour, const glm::vec3& core, float number) {
    return {{centre - right - up, centre + right - up, centre - right + up, centre + right + up},
            {-1, 1},
            float(shape),
            number,
            colour,
            glm::vec4(core, 1)};
}

void SceneFrame::Clear() {
    Still.clear();
    Figures.clear();
    Pieces.clear();
    Marks.clear();
    Glows.clear();
    Smoke.clear();
    Shine.clear();
    Lights.clear();
}

}   // namespace platform
