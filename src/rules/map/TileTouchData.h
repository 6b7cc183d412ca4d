#pragma once
#include "rules/map/ITile.h"
#include "rules/map/TileMapRectTransform.h"

namespace battle {

/// A touch on the map. `Tile` is none when the finger is over no tile.
struct TileTouchData {
    ITile* Tile = nullptr;
    GridPoint FloatPosition;   // to half a tile
    /// Of the foe whose figure is seen there, from foot to head, the tile nearest to the finger; or none. Walks don't
    /// ask for it, as figures hide the floor behind them. Cards do.
    ITile* Body = nullptr;

    /// The tile as a point.
    TileMapRectTransform ToRectTransform() const { return TileMapRectTransform(Tile->Position()); }
};

}   // namespace battle
