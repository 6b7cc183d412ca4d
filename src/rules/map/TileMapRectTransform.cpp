/*
 * Works out which tiles a rectangle covers from its centre and size, shifts the centre for an
 * anchored side and compares rectangles. Both the anchor and the tile range build on the extend,
 * the distance from the centre to the centre of the outermost tile.
 */
#include "rules/map/TileMapRectTransform.h"

#include <fmt/format.h>

#include <cmath>
#include <ostream>

namespace battle {

int RoundHalfToEven(float value) noexcept {
    // Floor keeps the rest between 0 and 1 below zero too: -2.5 gives -3 and 0.5, and as -3 is odd
    // the result is -2.
    const float below = std::floor(value);
    const float rest = value - below;
    const int whole = static_cast<int>(below);
    if (rest != 0.5f) return rest > 0.5f ? whole + 1 : whole;
    return whole % 2 == 0 ? whole : whole + 1;
}

TileMapRectTransform::TileMapRectTransform(GridPoint floatPosition, GridSize size,
                                           TileMapObjectAnchorPosition anchor) noexcept
    : Valid(true), Size(size), FloatPosition(floatPosition) {
    // With size 3 the extend is 1, so a Left anchor at X 2 puts the centre at X 3 and a Right
    // anchor at X 1.
    const GridPoint extend = GetTilesExtend();
    switch (anchor) {
        case TileMapObjectAnchorPosition::Top:
        case TileMapObjectAnchorPosition::Bottom:
            FloatPosition.Z += extend.Z;
            break;   // both sides, on purpose
        case TileMapObjectAnchorPosition::Left:
            FloatPosition.X += extend.X;
            break;
        case TileMapObjectAnchorPosition::Right:
            FloatPosition.X -= extend.X;
            break;
        default:
            break;
    }
}

TilePosition TileMapRectTransform::ToTile() const noexcept {
    return {.Z = RoundHalfToEven(FloatPosition.Z), .X = RoundHalfToEven(FloatPosition.X)};
}

TileRange TileMapRectTransform::Tiles() const noexcept {
    // Size 2 at 2.5 covers 2 to 3. Size 0 has the extend -0.5, so at 3 the range runs from 3 to 2
    // and is empty.
    const GridPoint extend = GetTilesExtend();
    // The first tile is cut toward zero, so a rectangle that lies across tiles covers as many as its size says.
    return {{.Z = static_cast<int>(FloatPosition.Z - extend.Z), .X = static_cast<int>(FloatPosition.X - extend.X)},
            {.Z = static_cast<int>(std::floor(FloatPosition.Z + extend.Z)),
             .X = static_cast<int>(std::floor(FloatPosition.X + extend.X))}};
}

bool TileMapRectTransform::operator==(const TileMapRectTransform& other) const noexcept {
    const GridPoint apart = FloatPosition - other.FloatPosition;
    // The distance is squared, so the centres may lie up to about 0.00001 apart.
    return Size == other.Size && apart.X * apart.X + apart.Z * apart.Z < 1e-10f;
}

std::string TileMapRectTransform::ToString() const {
    return fmt::format("Float Position: ({:.2f}, {:.2f}) Size: ({}, {})", FloatPosition.X, FloatPosition.Z, Size.X,
                       Size.Z);
}

std::ostream& operator<<(std::ostream& out, const TileMapRectTransform& rectangle) {
    return out << rectangle.ToString();
}

}   // namespace battle
