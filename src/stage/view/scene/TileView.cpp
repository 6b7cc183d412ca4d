/*
 * Links one tile of the model to the touches on its object. Pointer events go on to the observer
 * as bare pixels, so the observer decides which tile is meant; without an observer they are
 * dropped.
 */
#include "stage/view/scene/TileView.h"

#include "platform/scene/SceneObject.h"
#include "rules/map/ITile.h"

namespace battle {

void TileView::Initialize(ITile& tile, IObserverTileClick& observer, bool isLast) {
    _model = &tile;
    _wall->SetActive(isLast);
    // Held weakly, so a tile doesn't keep its observer alive.
    _observer = WeakRef<IObserverTileClick>(&observer);
}

// Needs Initialize first, since _model is null until then.
TilePosition TileView::TilePosition() const { return _model->Position(); }
WorldPoint TileView::WorldPosition() const { return Owner().Place().Position(); }

void TileView::OnPointerDown(const platform::PointerEvent& event) {
    if (auto* observer = _observer.Get()) observer->OnPointerDown(event.Position);
}
void TileView::OnPointerUp(const platform::PointerEvent& event) {
    if (auto* observer = _observer.Get()) observer->OnPointerUp(event.Position);
}
void TileView::OnPointerClick(const platform::PointerEvent& event) {
    if (auto* observer = _observer.Get()) observer->OnClick(event.Position);
}
void TileView::OnDrag(const platform::PointerEvent& event) {
    if (auto* observer = _observer.Get()) observer->OnDrag(event.Position);
}

}   // namespace battle
