/*
 * Finds what stands on an area's tiles, hits it and tests whether a target lies inside. Both
 * damage calls end in the one for plain tiles, which collects its targets once, so a unit that
 * covers several tiles takes one hit.
 */
#include "rules/map/TileMapAreaUtils.h"

#include "base/tasks/Combine.h"

namespace battle {

std::vector<Ref<IDamageable>> TileMapAreaUtils::GetAllDamageable(const TileMapArea& area, const ITileMap& map) {
    return GetAllType<IDamageable>(area, map);
}

std::vector<GridPoint> TileMapAreaUtils::GetOffsetTo(const TileMapArea& area, const TileMapRectTransform& damage) {
    std::vector<GridPoint> offsets;
    // A strike centred on (X 3, Z 2) gives the tile (X 1, Z 2) the offset (X 2, Z 0).
    for (const TilePosition tile : area.TilesPositions) offsets.push_back(damage.FloatPosition - tile.ToVector2());
    return offsets;
}

Task<> TileMapAreaUtils::DamageArea(const ITileMap& map, std::vector<TilePosition> tiles, DamageInfo damage,
                                    CancellationToken ct) {
    std::vector<Task<>> hits;
    for (const auto& unit : GetAllType<IDamageable>(tiles, map)) hits.push_back(unit->InflictDamage(damage, ct));
    // Without targets the caller gets a finished task to await.
    return hits.empty() ? Task<>::Done() : WhenAll(std::move(hits));
}

Task<> TileMapAreaUtils::DamageArea(const ITileMap& map, const TileMapArea& area, DamageInfo damage,
                                    CancellationToken ct) {
    return DamageArea(map, area.TilesPositions, std::move(damage), std::move(ct));
}

bool TileMapAreaUtils::IsObjectInArea(const ITileMap& map, const TileMapRectTransform& from,
                                      const ITileMapObject* target, const IAreaCalculator& calculator) {
    // The null test must come first, since the target's rectangle is read next.
    return target && map.IsAreaContainTileOfObject(target->Transform(), calculator.GetArea(map, from, true));
}

}   // namespace battle
