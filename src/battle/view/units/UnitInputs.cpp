/*
 * Turns pointer events on a unit into tile touches and publishes them on the player's input. The
 * handlers ask TouchOf which tile lies under the pointer. Clicks, presses and drag begins go out
 * only with a tile, while releases, drag moves and drag ends are published even when the tile is
 * null.
 */
#include "battle/view/units/UnitInputs.h"

#include "battle/input/IPlayerInput.h"

namespace battle {

TileTouchData UnitInput::TouchOf(const platform::PointerEvent& event) const {
    return Map().ScreenPointToTile(event.Position);
}

ITile* UnitInput::OwnTile() const { return Map().WorldToTile(Owner().Place().Position()); }

void UnitInput::OnPointerClick(const platform::PointerEvent& event) {
    if (const auto touch = TouchOf(event); touch.Tile) Input().TileClick.Publish(touch);
}

void HeroViewInput::OnPointerDown(const platform::PointerEvent& event) {
    if (const auto touch = TouchOf(event); touch.Tile && touch.Tile != OwnTile())
        Input().TilePointerDown.Publish(touch);
}
void HeroViewInput::OnPointerUp(const platform::PointerEvent& event) { Input().TilePointerUp.Publish(TouchOf(event)); }

bool HeroViewInput::OnDragBegin(const platform::PointerEvent& event) {
    if (const auto touch = TouchOf(event); touch.Tile) Input().HeroDragBegin.Publish(touch);
    return true;
}
void HeroViewInput::OnDrag(const platform::PointerEvent& event) { Input().HeroDrag.Publish(TouchOf(event)); }
void HeroViewInput::OnDragEnd(const platform::PointerEvent& event) { Input().HeroDragEnd.Publish(TouchOf(event)); }

TileTouchData EnemyViewInput::TouchOf(const platform::PointerEvent& event) const {
    const TileTouchData floor = UnitInput::TouchOf(event);
    // Two null tiles also count as equal, so a finger that stays beyond the map still reaches the
    // enemy's own tile below.
    if (floor.Tile != Map().ScreenPointToTile(event.PressPosition).Tile) return floor;   // the finger has left him
    ITile* own = OwnTile();
    // If he stands on A but the finger hits B behind him, A is reported; a floor tile holding the
    // same object is kept.
    if (!own || (floor.Tile && floor.Tile->Object() == own->Object())) return floor;
    return {own, own->Position().ToPoint()};
}

void EnemyViewInput::OnPointerDown(const platform::PointerEvent& event) {
    if (const auto touch = TouchOf(event); touch.Tile) Input().TilePointerDown.Publish(touch);
}
void EnemyViewInput::OnPointerUp(const platform::PointerEvent& event) { Input().TilePointerUp.Publish(TouchOf(event)); }

}   // namespace battle
