/*
 * Searches the map breadth first, with no estimate of the distance left, and reads paths out of
 * the result. Explore stores the reached nodes as offsets from the start, and GetPath uses them
 * until the next Explore, so Explore has to come first.
 */
#include "rules/map/AStarPathFinder.h"

#include <cmath>

#include "rules/map/TileMap.h"

namespace battle {

// With a map of X 5 and Z 4 and the origin at X 2, Z 1, the offset (1, -1) is tile X 3, Z 0 and
// gives 3 * 4 + 0 = 12. Off the map gives -1.
int AStarPathFinder::Cell(int x, int z) const noexcept {
    const int tileX = _origin.X + x, tileZ = _origin.Z + z;
    if (tileX < 0 || tileZ < 0 || tileX >= _size.X || tileZ >= _size.Z) return -1;
    return tileX * _size.Z + tileZ;
}

int AStarPathFinder::NodeAt(int x, int z) const noexcept {
    const int cell = Cell(x, z);
    return cell < 0 ? -1 : _nodeAt[static_cast<std::size_t>(cell)];
}

void AStarPathFinder::Explore(const TileMapRectTransform& from, int maxSteps) {
    _from = from;
    _size = _tileMap.Size();
    const GridPoint lowest = from.FloatPosition - from.GetTilesExtend();
    _origin = {.Z = static_cast<int>(std::floor(lowest.Z)), .X = static_cast<int>(std::floor(lowest.X))};
    _nodeAt.assign(static_cast<std::size_t>(_size.X * _size.Z), -1);
    _nodes.clear();
    _nodes.push_back({.X = 0, .Z = 0, .Parent = 0, .Steps = 0});

    for (std::size_t i = 0; i < _nodes.size(); ++i) {
        const Node current = _nodes[i];
        // Nodes are queued in order of Steps, so the rest have as many or more. They stay as
        // possible ends but are not extended.
        if (current.Steps >= maxSteps) break;
        for (const TilePosition step : kNeighbours) {
            const Node next{current.X + step.X, current.Z + step.Z, static_cast<int>(i), current.Steps + 1};
            const int cell = Cell(next.X, next.Z);
            if (cell < 0 || _nodeAt[static_cast<std::size_t>(cell)] >= 0) continue;
            if (!_tileMap.IsValidAndFreeWithObjectIgnore(Place(next), from)) continue;
            _nodeAt[static_cast<std::size_t>(cell)] = static_cast<int>(_nodes.size());
            _nodes.push_back(next);
        }
    }
}

Path AStarPathFinder::GetPath(const TileMapRectTransform& to) const {
    if (to == _from) return Path({}, true);

    const GridPoint apart = to.FloatPosition - _from.FloatPosition;
    int end = NodeAt(RoundHalfToEven(apart.X), RoundHalfToEven(apart.Z));
    // Rounding may find a node beside the target, so the exact place is compared as well.
    const bool achieved = end > 0 && Place(_nodes[static_cast<std::size_t>(end)]) == to;
    if (!achieved) {
        end = 0;
        float least = std::numeric_limits<float>::max();
        for (std::size_t i = 0; i < _nodes.size(); ++i) {
            const float distance = std::abs(apart.X - static_cast<float>(_nodes[i].X)) +
                                   std::abs(apart.Z - static_cast<float>(_nodes[i].Z));
            // Ties keep the earlier node, which has no more steps. For a target at (3, 0), offsets
            // (2, 0) and (3, 1) are both 1 away, and (2, 0) wins.
            if (distance < least) {
                least = distance;
                end = static_cast<int>(i);
            }
        }
    }

    const Node* node = &_nodes[static_cast<std::size_t>(end)];
    // Filled from the back along the parents, without the start: three steps give three points.
    std::vector<TileMapRectTransform> points(static_cast<std::size_t>(node->Steps));
    for (auto point = points.rbegin(); point != points.rend(); ++point) {
        *point = Place(*node);
        node = &_nodes[static_cast<std::size_t>(node->Parent)];
    }
    return Path(std::move(points), achieved);
}

}   // namespace battle
