#pragma once
#include <algorithm>
#include <span>
#include <vector>

#include "rules/map/Damage.h"
#include "rules/map/ITileMap.h"
#include "rules/map/ITileMapObject.h"

/// What stands in an area, and hitting it. Tiles off the map are passed over.
namespace battle::TileMapAreaUtils {

/// The objects on the tiles that are a T, each once, in the order of the tiles. The map as it is now: ask again after a
/// wait.
template <class T>
std::vector<Ref<T>> GetAllType(std::span<const TilePosition> tiles, const ITileMap& map) {
    std::vector<Ref<T>> found;
    for (const TilePosition tile : tiles) {
        if (!map.PositionIsValid(tile)) continue;
        T* object = As<T>(map[tile].Object());
        if (object && std::find(found.begin(), found.end(), object) == found.end()) found.emplace_back(object);
    }
    return found;
}
template <class T>
std::vector<Ref<T>> GetAllType(const TileMapArea& area, const ITileMap& map) {
    return GetAllType<T>(area.TilesPositions, map);
}
std::vector<Ref<IDamageable>> GetAllDamageable(const TileMapArea& area, const ITileMap& map);

/// For each tile of the area, the way from it to the centre of what strikes there.
std::vector<GridPoint> GetOffsetTo(const TileMapArea& area, const TileMapRectTransform& damage);

/// Hits everybody on the tiles, friend or foe, all at once; ends when all hits have been played out.
Task<> DamageArea(const ITileMap& map, std::vector<TilePosition> tiles, DamageInfo damage, CancellationToken ct);
Task<> DamageArea(const ITileMap& map, const TileMapArea& area, DamageInfo damage, CancellationToken ct);

/// Whether any tile of the target lies in the shape around `from`. No target is in no area.
bool IsObjectInArea(const ITileMap& map, const TileMapRectTransform& from, const ITileMapObject* target,
                    const IAreaCalculator& calculator);

}   // namespace battle::TileMapAreaUtils
