#pragma once
#include "rules/map/ITile.h"
#include "rules/map/TileMapRectTransform.h"

namespace battle {

/// A touch on the map. `Tile` is none when the finger is over no tile.
struct TileTouchData {
    ITile* Tile = nullptr;
    GridPoint FloatPosition;   // to half a tile
    /// Of the foe whose figure is seen there, from foot to head, the tile nearest to the finger; or none.
    ITile* Body = nullptr;

    /// Who points at a foe means him, not the floor that he hides.
    ITile* Seen() const noexcept { return Body ? Body : Tile; }

    /// The tile as a point.
    TileMapRectTransform ToRectTransform() const { return TileMapRectTransform(Tile->Position()); }
};

}   // namespace battle
