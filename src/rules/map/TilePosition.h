#pragma once
#include <cmath>
#include <cstddef>
#include <functional>
#include <iosfwd>
#include <string>

#include <boost/describe/class.hpp>

#include "rules/Fwd.h"

namespace battle {

/// A point between the tiles: the centre of the tile (Z 2, X 3) is (X 3, Z 2). Rectangles of even size lie on halves.
struct GridPoint {
    float X = 0, Z = 0;

    GridPoint operator+(GridPoint other) const noexcept { return {X + other.X, Z + other.Z}; }
    GridPoint operator-(GridPoint other) const noexcept { return {X - other.X, Z - other.Z}; }
    GridPoint operator*(float factor) const noexcept { return {X * factor, Z * factor}; }
    bool operator==(const GridPoint&) const noexcept = default;

    BOOST_DESCRIBE_CLASS(GridPoint, (), (X, Z), (), ())
};

/// Tiles along X (the map's width) and along Z (its length).
struct GridSize {
    int X = 0, Z = 0;
    bool operator==(const GridSize&) const noexcept = default;

    BOOST_DESCRIBE_CLASS(GridSize, (), (X, Z), (), ())
};

/// One tile, or a step between two. Name the fields where you write one, `{.Z = 2, .X = 3}`: Z comes first.
struct TilePosition {
    int Z = 0, X = 0;

    static const TilePosition ZeroPosition, Up, Down, Right, Left, One;

    TilePosition operator+(TilePosition other) const noexcept { return {Z + other.Z, X + other.X}; }
    TilePosition operator-(TilePosition other) const noexcept { return {Z - other.Z, X - other.X}; }
    TilePosition operator*(int factor) const noexcept { return {Z * factor, X * factor}; }
    bool operator==(const TilePosition&) const noexcept = default;

    /// The sign of each component: the step that leads there, diagonals included.
    TilePosition Normalized() const noexcept { return {(Z > 0) - (Z < 0), (X > 0) - (X < 0)}; }
    float Magnitude() const noexcept { return std::sqrt(static_cast<float>(X * X + Z * Z)); }
    GridPoint ToVector2() const noexcept { return {static_cast<float>(X), static_cast<float>(Z)}; }
    WorldPoint ToVector3() const noexcept;   // at height 0, as `ToGrid3D`
    glm::ivec3 ToGrid3D() const noexcept;
    std::string ToString() const;   // "X: 3, Z: 5"

    BOOST_DESCRIBE_CLASS(TilePosition, (), (Z, X), (), ())
};

inline constexpr TilePosition TilePosition::ZeroPosition{.Z = 0, .X = 0};
inline constexpr TilePosition TilePosition::Up{.Z = 1, .X = 0};
inline constexpr TilePosition TilePosition::Down{.Z = -1, .X = 0};
inline constexpr TilePosition TilePosition::Right{.Z = 0, .X = 1};
inline constexpr TilePosition TilePosition::Left{.Z = 0, .X = -1};
inline constexpr TilePosition TilePosition::One{.Z = 1, .X = 1};

/// The steps to the four neighbours, in the order in which searches take them and shapes grow.
inline constexpr TilePosition kNeighbours[] = {TilePosition::Up, TilePosition::Down, TilePosition::Right,
                                               TilePosition::Left};

std::ostream& operator<<(std::ostream& out, TilePosition tile);

}   // namespace battle

template <>
struct std::hash<battle::TilePosition> {
    std::size_t operator()(battle::TilePosition tile) const noexcept {
        return static_cast<std::size_t>(tile.Z) * 65599u + static_cast<std::size_t>(tile.X);
    }
};
