#pragma once
#include "rules/map/ITile.h"
#include "rules/map/TileMapRectTransform.h"

namespace battle {

/// A touch on the map. `Tile` is none when the finger is over no tile.
struct TileTouchData {
    ITile* Tile = nullptr;
    GridPoint FloatPosition;   // to half a tile

    /// The tile as a point.
    TileMapRectTransform ToRectTransform() const { return TileMapRectTransform(Tile->Position()); }
};

}   // namespace battle
