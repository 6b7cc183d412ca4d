#pragma once
#include <span>
#include <vector>

#include <glm/vec3.hpp>

#include "rules/Disposable.h"
#include "rules/Enums.h"
#include "rules/map/TileMapArea.h"

namespace battle {

/// Tiles to be marked.
struct MapMarksInfo {
    std::vector<TilePosition> AffectedPositions;
    battle::MarkType MarkType{};
    battle::MarkLayer MarkLayer{};
};

/// One layer of coloured tiles.
class IAreaMarkerView : public virtual IDisposable {
public:
    virtual void MarkTiles(std::span<const TilePosition> tiles) = 0;   // exactly these
    virtual void Clear() = 0;
    virtual void SetType(MarkType type) = 0;   // clears
};

class IAreaMarkerFactory : public virtual Object {
public:
    virtual Ref<IAreaMarkerView> GetAreaMarker(MarkType type, MarkLayer layer) = 0;
};

/// Danger tiles of one enemy or hazard. Tiles that another one also marks stay shown when this one clears its own.
class IDamageAreaMarker : public virtual Object {
public:
    virtual void ShowDelayDamage(std::span<const TilePosition> tiles) = 0;   // will be hit later
    virtual void TryHideDelayDamage() = 0;
    virtual void ShowDamageArea(const TileMapArea& area) = 0;   // is being hit
    virtual void TryHideDamageArea() = 0;
};

class IEnemyDamageMarker : public virtual IDamageAreaMarker {
public:
    virtual void ShowFireballDelayDamage(const TileMapArea& area) = 0;
    virtual void HideFireballDelayDamage() = 0;
};

/// The previewed walk.
class IPathDrawer : public virtual Object {
public:
    /// Replaces what is shown by the way towards `end`, cut to what `steps` points reach.
    virtual void DrawPath(const TileMapRectTransform& start, TilePosition end, int steps) = 0;
    virtual void ClearPath() = 0;
    /// The finish mark alone; grows with `progress` from 0 to 1 while a finger is held.
    virtual void DrawFinish(WorldPoint position, float progress) = 0;
    virtual void ClearFinish() = 0;
};

}   // namespace battle
