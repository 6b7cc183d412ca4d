#include "stage/view/units/UnitInputs.h"

#include "rules/input/IPlayerInput.h"

namespace battle {

TileTouchData UnitInput::TouchOf(const platform::PointerEvent& event) const {
    return _stage->Parts.TileToScreenPoint.ScreenPointToTile(event.Position);
}

ITile* UnitInput::TileBelow() const { return _stage->Parts.TileToScreenPoint.WorldToTile(Owner().Place().Position()); }

void UnitInput::OnPointerClick(const platform::PointerEvent& event) {
    if (const auto touch = TouchOf(event); touch.Tile) Input().TileClick.Publish(touch);
}

void HeroViewInput::OnPointerDown(const platform::PointerEvent& event) {
    if (const auto touch = TouchOf(event); touch.Tile && touch.Tile != TileBelow())
        Input().TilePointerDown.Publish(touch);
}
void HeroViewInput::OnPointerUp(const platform::PointerEvent& event) { Input().TilePointerUp.Publish(TouchOf(event)); }

bool HeroViewInput::OnDragBegin(const platform::PointerEvent& event) {
    TileTouchData touch = TouchOf(event);
    if (!touch.Tile) touch.Tile = TileBelow();   // in the last row his head is seen before the wall
    if (touch.Tile) Input().HeroDragBegin.Publish(touch);
    return true;
}
void HeroViewInput::OnDrag(const platform::PointerEvent& event) { Input().HeroDrag.Publish(TouchOf(event)); }
void HeroViewInput::OnDragEnd(const platform::PointerEvent& event) { Input().HeroDragEnd.Publish(TouchOf(event)); }

void EnemyViewInput::OnPointerDown(const platform::PointerEvent& event) {
    if (const auto touch = TouchOf(event); touch.Tile) Input().TilePointerDown.Publish(touch);
}
void EnemyViewInput::OnPointerUp(const platform::PointerEvent& event) { Input().TilePointerUp.Publish(TouchOf(event)); }

}   // namespace battle
