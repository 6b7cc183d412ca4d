/*
 * Fetches its four marker views once, in the constructor, and reuses them for every later call.
 * Showing marks tiles on a view, and hiding clears it.
 */
#include "rules/input/PlayerMarkersPresenter.h"

#include "rules/view/IBattleScene.h"

namespace battle {

PlayerMarkersPresenter::PlayerMarkersPresenter(IBattleScene& scene)
    : _move(scene.AreaMarkerFactory().GetAreaMarker(MarkType::Movement, MarkLayer::Hero)),
      _aim(scene.AreaMarkerFactory().GetAreaMarker(MarkType::ChooseTarget, MarkLayer::Hero)),
      _preview(scene.AreaMarkerFactory().GetAreaMarker(MarkType::ValidDamageArea, MarkLayer::DamageArea)),
      _damage(scene.AreaMarkerFactory().GetAreaMarker(MarkType::Damage, MarkLayer::Hero)) {}

void PlayerMarkersPresenter::ShowUsePreview(const TileMapArea& affectedArea, bool valid) {
    // One view serves both looks, so the type is set on each call; otherwise a valid preview would
    // keep the look of an invalid one before it.
    _preview->SetType(valid ? MarkType::ValidDamageArea : MarkType::InvalidDamageArea);
    _preview->MarkTiles(affectedArea.TilesPositions);
}

void PlayerMarkersPresenter::HideAll() {
    HideMoveArea();
    HideAimArea();
    HideDamage();
    HideUsePreview();
}

}   // namespace battle
