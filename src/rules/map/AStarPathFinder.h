#pragma once
#include <limits>
#include <vector>

#include "rules/map/Path.h"

namespace battle {

class TileMap;

/// Finds ways over a map. One look around from a place answers for all goals at once, since every step costs the same:
/// the places are visited in the order of their distance, whatever the name says. Keeps its memory from search to
/// search.
class AStarPathFinder {
public:
    explicit AStarPathFinder(const TileMap& tileMap) noexcept : _tileMap(tileMap) {}

    /// Looks around from a rectangle, which does not block itself.
    void Explore(const TileMapRectTransform& from, int maxSteps = std::numeric_limits<int>::max());

    /// The way from the explored place. To what cannot be reached, the way to the reached place with the centre closest
    /// to it; of several the one found first, which has the fewest steps.
    Path GetPath(const TileMapRectTransform& to) const;

    /// The reached places, nearest first. The start itself appears again when a walk can come back to it.
    template <class Visit>
    void VisitReached(Visit visit) const {
        for (std::size_t i = 1; i < _nodes.size(); ++i) visit(Place(_nodes[i]));
    }

private:
    struct Node {
        int X, Z;     // steps from the start along each axis
        int Parent;   // index of the node it was reached from
        int Steps;
    };
    TileMapRectTransform Place(const Node& node) const noexcept {
        return {_from.FloatPosition + GridPoint{static_cast<float>(node.X), static_cast<float>(node.Z)}, _from.Size};
    }
    /// The index of the node at that place, or -1. The start's own is that of a walk back to it.
    int NodeAt(int x, int z) const noexcept;
    int Cell(int x, int z) const noexcept;

    const TileMap& _tileMap;
    TileMapRectTransform _from;
    TilePosition _origin;       // lowest tile of the start
    GridSize _size;             // of the map
    std::vector<Node> _nodes;   // in the order in which they were found; the start is the first
    std::vector<int> _nodeAt;   // for each lowest tile, the node there or -1
};

}   // namespace battle
