/*
 * Turns lists of tiles into marks with a bit for each neighbour, and empties a frame for its next
 * use.
 */
#include "platform/render/SceneFrame.h"

#include <algorithm>

namespace platform {

void MarkTiles(std::vector<TileMark>& marks, MarkKind kind, std::span<const glm::ivec2> tiles) {
    // Step i sets bit i of Neighbours: of the tiles (0, 0) and (1, 0) the first gets 1, the second
    // 2.
    constexpr glm::ivec2 kAround[8] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
    for (const glm::ivec2 tile : tiles) {
        int neighbours = 0;
        for (int i = 0; i < 8; i++)
            if (std::find(tiles.begin(), tiles.end(), tile + kAround[i]) != tiles.end()) neighbours |= 1 << i;
        marks.push_back({glm::vec2(tile), kind, neighbours});
    }
}

void MarkPath(std::vector<TileMark>& marks, std::span<const glm::ivec2> tiles) {
    if (!tiles.empty()) marks.push_back({glm::vec2(tiles.back()), MarkKind::PathEnd});   // under the ribbon
    // The same bits for the four straight sides. In the path (0, 0), (1, 0), (1, 1) the middle
    // tile gets 2 | 4 = 6; equal tiles give 0.
    const auto side = [](glm::ivec2 step) {
        return step.x > 0 ? 1 : step.x < 0 ? 2 : step.y > 0 ? 4 : step.y < 0 ? 8 : 0;
    };
    for (std::size_t i = 0; i < tiles.size(); i++) {
        int neighbours = 0;
        if (i > 0) neighbours |= side(tiles[i - 1] - tiles[i]);
        if (i + 1 < tiles.size()) neighbours |= side(tiles[i + 1] - tiles[i]);
        marks.push_back({glm::vec2(tiles[i]), MarkKind::Path, neighbours});
    }
}

// Light, Time, StillFollows and Pieces keep their values.
void SceneFrame::Clear() {
    Still.clear();
    Figures.clear();
    Marks.clear();
    Glows.clear();
    Effects.Clear();
    Spot = {};
}

}   // namespace platform
