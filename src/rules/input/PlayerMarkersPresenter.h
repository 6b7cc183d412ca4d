/*
 * Translates what the player's input wants to show into marks on tiles. Moving, aiming, the
 * preview of a card and damage each have a view of their own, so hiding one leaves the others on
 * the map.
 */
#pragma once
#include "rules/view/IMarkers.h"
#include "rules/view/IPlayerMarkersPresenter.h"

namespace battle {

class PlayerMarkersPresenter final : public virtual IPlayerMarkersPresenter {
public:
    explicit PlayerMarkersPresenter(IBattleScene& scene);

    void ShowMoveArea(std::span<const TilePosition> tiles) override { _move->MarkTiles(tiles); }
    void HideMoveArea() override { _move->Clear(); }
    void ShowAimArea(const TileMapArea& area) override { _aim->MarkTiles(area.TilesPositions); }
    void HideAimArea() override { _aim->Clear(); }
    void ShowUsePreview(const TileMapArea& affectedArea, bool valid) override;
    void HideUsePreview() override { _preview->Clear(); }
    void ShowDamage(const TileMapArea& area) override { ShowDamage(area.TilesPositions); }
    // For callers that have bare positions and no area; the overload for an area ends here too.
    void ShowDamage(std::span<const TilePosition> positions) { _damage->MarkTiles(positions); }
    void HideDamage() override { _damage->Clear(); }
    void HideAll() override;

private:
    Ref<IAreaMarkerView> _move, _aim, _preview, _damage;
};

}   // namespace battle
