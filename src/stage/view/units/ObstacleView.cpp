/*
 * Puts an obstacle on the map by its look and marks the tiles it threatens. Initialize must come
 * first, because size, entry effects and marks all read _look, which is null until then.
 */
#include "stage/view/units/ObstacleView.h"

#include "looks/UnitLooks.h"
#include "rules/map/Direction.h"
#include "stage/view/scene/AreaMarkers.h"

namespace battle {

void ObstacleView::Initialize(UnitStage& stage, const ObstacleLook& look, DirectionType direction) {
    Enter(stage);
    _look = &look;
    _direction = direction;
    _figure->SetFigure(look.Figure);
    Owner().Place().LookAlong(DirectionExtensions::ToWorldStep(direction));
    // After LookAlong, so that the chance turn is not overwritten by the given direction.
    if (look.MaxRotation > 0) TurnAtRandom({-look.MaxRotation, look.MaxRotation});
    if (look.RandomRotation90) TurnToRandomSide();
}

GridSize ObstacleView::Size() const { return _look->Size; }

Task<> ObstacleView::PlayEntryEffectAsync(CancellationToken ct) {
    Sounds().PlaySound(_look->EntrySound, ct);
    for (const std::string& id : _look->EntryEffectIds) {
        // One after another: each effect ends before the next begins, and the sound plays over
        // them.
        co_await PlayOnce(PlayEffectAsync(id, ct));
    }
}

void ObstacleView::Dispose() {
    // Cleaning goes by the look's own mark types, so this has to run while _look still names the
    // look that set them.
    TryHideDelayDamage();
    TryHideDamageArea();
}

void ObstacleView::ShowDelayDamage(std::span<const TilePosition> tiles) {
    Stage().ObstacleMarkers->MarkTiles(*this, tiles, _look->AimMark);
}
void ObstacleView::TryHideDelayDamage() { Stage().ObstacleMarkers->CleanTiles(*this, _look->AimMark); }
void ObstacleView::ShowDamageArea(const TileMapArea& area) {
    Stage().ObstacleMarkers->MarkTiles(*this, area.TilesPositions, _look->DamageMark);
}
void ObstacleView::TryHideDamageArea() { Stage().ObstacleMarkers->CleanTiles(*this, _look->DamageMark); }

}   // namespace battle
