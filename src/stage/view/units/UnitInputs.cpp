/*
 * Turns pointer events on a unit's box into touches of map tiles and passes them to the player
 * input. TouchAt asks the stage for the tile, so Initialize must run before the first event. Hero
 * and enemy differ in which presses they report and which drags they accept.
 */
#include "stage/view/units/UnitInputs.h"

#include "rules/input/IPlayerInput.h"
#include "rules/map/ITileMapObject.h"

namespace battle {

TileTouchData UnitInput::TouchAt(glm::vec2 pixel) const {
    return _stage->Parts.TileToScreenPoint.ScreenPointToTile(pixel);
}

ITile* UnitInput::TileBelow() const { return _stage->Parts.TileToScreenPoint.WorldToTile(Owner().Place().Position()); }

void UnitInput::OnPointerClick(const platform::PointerEvent& event) {
    if (const auto touch = TouchOf(event); touch.Tile) Input().OnTileClick(touch);
}

// Passed on even without a tile, so that a drag can leave the map.
void UnitInput::OnDrag(const platform::PointerEvent& event) { Input().OnHeroDrag(TouchOf(event)); }
void UnitInput::OnDragEnd(const platform::PointerEvent& event) { Input().OnHeroDragEnd(TouchOf(event)); }

void HeroViewInput::OnPointerDown(const platform::PointerEvent& event) {
    // A press that means the tile he stands on is not reported, but one on the tile seen behind
    // him is.
    if (const auto touch = TouchOf(event); touch.Tile && touch.Seen() != TileBelow()) Input().OnTilePointerDown(touch);
}
void HeroViewInput::OnPointerUp(const platform::PointerEvent& event) { Input().OnTilePointerUp(TouchOf(event)); }

bool HeroViewInput::OnDragBegin(const platform::PointerEvent& event) {
    TileTouchData touch = TouchOf(event);
    if (!touch.Tile) touch.Tile = TileBelow();   // in the last row his head is seen before the wall
    if (touch.Tile) Input().OnHeroDragBegin(touch);
    return true;
}

void EnemyViewInput::OnPointerDown(const platform::PointerEvent& event) {
    if (const auto touch = TouchOf(event); touch.Tile) Input().OnTilePointerDown(touch);
}
void EnemyViewInput::OnPointerUp(const platform::PointerEvent& event) { Input().OnTilePointerUp(TouchOf(event)); }

bool EnemyViewInput::OnDragBegin(const platform::PointerEvent& event) {
    // Judged by where the finger went down, as it may have moved on before the drag is noticed.
    // Unless a hero stands on that tile, the drag is refused.
    const TileTouchData press = TouchAt(event.PressPosition);
    if (!press.Tile || !press.Tile->Object() || press.Tile->Object()->Faction() != Faction::Hero) return false;
    Input().OnHeroDragBegin(press);
    return true;
}

}   // namespace battle
