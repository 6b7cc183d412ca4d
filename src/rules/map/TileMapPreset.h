#pragma once
// A map drawn tile by tile. Rooms are plain ground of their size, so no battle reads one.
#include <vector>

#include "rules/Enums.h"
#include "rules/map/TilePosition.h"

namespace battle {

struct PositionedType {
    TilePosition Position;
    TileType Type{};
    BOOST_DESCRIBE_CLASS(PositionedType, (), (Position, Type), (), ())
};
struct TileMapPreset {
    int MapWidth = 0, MapLength = 0;   // along X and Z
    std::vector<PositionedType> MapPreset;
    BOOST_DESCRIBE_CLASS(TileMapPreset, (), (MapWidth, MapLength, MapPreset), (), ())
};

}   // namespace battle
