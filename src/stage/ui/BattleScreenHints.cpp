/*
 * Shows and hides what the lessons point at on the HUD's view, which is looked up anew at each
 * call and may be absent. Hints tied to tiles turn grid coordinates into the view's own and
 * subscribe to the resize event to place themselves again, until a matching hide drops the
 * subscription. Some share a mask or an arrow together with its subscription, so one replaces the
 * other. Highlights and hold hints on a card lock the whole hand and free it when they end.
 */
#include "stage/ui/BattleScreenHints.h"

#include "platform/ui/Button.h"
#include "platform/ui/UserInterface.h"
#include "rules/map/TileMap.h"
#include "rules/view/IBattleScene.h"
#include "stage/ui/BattleScreenPresenter.h"

namespace battle {
namespace {

/// The script may steer an arrow that was never shown.
struct NoArrow final : public virtual IDragArrowHandler {
    // Nothing is on show, so there is no condition to keep and nothing to end.
    void EnableOn(std::function<bool()>) override {}
    void Dispose() override {}
};

struct ShownArrow final : public virtual IDragArrowHandler {
    explicit ShownArrow(Ref<DragArrowHandler> handler) : Handler(std::move(handler)) {}
    void EnableOn(std::function<bool()> condition) override { Handler->EnableOn(std::move(condition)); }
    void Dispose() override { Handler->Dispose(); }
    Ref<DragArrowHandler> Handler;
};

void Show(platform::SceneObject& arrow, glm::vec2 place) {
    arrow.Place().SetLocalPosition({place, 0});
    arrow.SetActive(true);
}

}   // namespace

// Null while the HUD is not visible, so callers ask each time and check.
BattleHintsView* BattleScreenHints::View() const {
    BattleScreen* screen = _hud.VisibleView();
    return screen ? screen->Hints.Get() : nullptr;
}
HandSlotView* BattleScreenHints::FirstCard() const {
    const auto* hand = _hud.Hand();
    return hand && !hand->Active().empty() ? hand->Active().front() : nullptr;
}
HandSlotView* BattleScreenHints::Card(CardType type) const {
    return _hud.Hand() ? _hud.Hand()->GetViewByCardType(type) : nullptr;
}

// On the map

glm::vec2 BattleScreenHints::PointOf(float x, float z) const {
    // From the grid to the screen, to the UI's world, to the hints' own space. Whole coordinates
    // are the middles of tiles. The view must be there: callers check it first.
    const glm::vec2 world = _ui.ToWorld(_scene.TileToScreenPoint().FloatTileToScreen({.X = x, .Z = z}));
    return View()->Owner().Place().PointToLocal({world, 0});
}

// Measured as the step between diagonal neighbours, in the nearest row, where tiles look widest.
glm::vec2 BattleScreenHints::TileSize() const { return PointOf(1, 1) - PointOf(0, 0); }

void BattleScreenHints::ShowArenaHighlight() {
    auto* view = View();
    if (!view) return;
    // Uses the same slot as the square area, so hiding the arena ends either.
    _area = _ui.Resized.Subscribe([this] { ShowArenaHighlight(); });
    // Edges lie half a tile beyond the middles: 5 tiles reach from -0.5 to 4.5.
    const float right = static_cast<float>(_tileMap.Width()) - 0.5f, far = static_cast<float>(_tileMap.Length()) - 0.5f;
    // The nearest row is the widest.
    view->AreaMask->ShowMask({PointOf(-0.5f, -0.5f), {PointOf(right, -0.5f).x, PointOf(right, far).y}});
}
void BattleScreenHints::HideArenaHighlight() {
    _area.Remove();
    if (auto* view = View()) view->AreaMask->HideMask();
}

void BattleScreenHints::ShowSquareArea(TilePosition oneTile, TilePosition secondTile) {
    auto* view = View();
    if (!view) return;
    _area = _ui.Resized.Subscribe([=, this] { ShowSquareArea(oneTile, secondTile); });
    const auto x = [](TilePosition tile) { return static_cast<float>(tile.X); };
    const auto z = [](TilePosition tile) { return static_cast<float>(tile.Z); };
    // The distance is absolute, so the two tiles may come in either order.
    const glm::vec2 tile = TileSize(),
                    apart = glm::abs(PointOf(x(oneTile), z(oneTile)) - PointOf(x(secondTile), z(secondTile)));
    const glm::vec2 middle = PointOf((x(oneTile) + x(secondTile)) / 2, (z(oneTile) + z(secondTile)) / 2);
    // Sideways this leaves half a tile of margin: tiles 100 wide with middles 200 apart get 400
    // instead of 300. The upward shift puts the lower edge on the lower tile's rim and leaves a
    // whole spare tile above the upper one.
    const glm::vec2 half = tile + apart / 2.f, up{0, tile.y / 2};   // who stands there is taller than his tile
    view->AreaMask->ShowMask({middle - half + up, middle + half + up});
}

Task<> BattleScreenHints::WaitClickAreaHint() {
    auto* view = View();
    if (!view) co_return;
    // A handle of its own, since the screen may go during the wait; the check afterwards relies on
    // it.
    platform::Handle<platform::Button> button(view->AreaMaskButton.Get());
    button->Owner().SetActive(true);   // otherwise the finger goes through to the tiles
    co_await button->Clicks().NextAsync();
    if (button) button->Owner().SetActive(false);
}

void BattleScreenHints::ShowArcherAimArea(TilePosition center) {
    auto* view = View();
    if (!view) return;
    _aim = _ui.Resized.Subscribe([=, this] { ShowArcherAimArea(center); });
    const glm::vec2 middle = PointOf(static_cast<float>(center.X), static_cast<float>(center.Z));
    // One and a half tiles each way cover 3 by 3: around tile 2, from 0.5 to 3.5.
    view->ArcherAimMask->ShowMask({middle - 1.5f * TileSize(), middle + 1.5f * TileSize()});
}
void BattleScreenHints::HideArcherAimArea() {
    _aim.Remove();
    if (auto* view = View()) view->ArcherAimMask->HideMask();
}

void BattleScreenHints::ShowTileMarker(TilePosition tile) {
    auto* view = View();
    if (!view) return;
    // Half a tile to the right of the middle, on the tile's edge. The card hint uses the same
    // arrow and subscription slot, so hiding the tile marker ends that hint as well.
    Show(*view->RightArrowHint, PointOf(static_cast<float>(tile.X) + 0.5f, static_cast<float>(tile.Z)));
    _marker = _ui.Resized.Subscribe([=, this] { ShowTileMarker(tile); });
}
void BattleScreenHints::HideTileMarker() {
    _marker.Remove();
    if (auto* view = View()) view->RightArrowHint->SetActive(false);
}

void BattleScreenHints::ShowTapHint(TilePosition tile) {
    auto* view = View();
    if (!view) return;
    // At the tile's far left corner, half a tile from its middle both ways.
    Show(*view->TapArrowHint, PointOf(static_cast<float>(tile.X) - 0.5f, static_cast<float>(tile.Z) + 0.5f));
    _tap = _ui.Resized.Subscribe([=, this] { ShowTapHint(tile); });
}
void BattleScreenHints::HideTapHint() {
    _tap.Remove();
    if (auto* view = View()) view->TapArrowHint->SetActive(false);
}

// On the cards

/// Where it lies in the row, also while a finger holds it.
glm::vec2 BattleScreenHints::RightOfFirstCard() const {
    // Needs the view, the hand and a first card, which callers have checked.
    const glm::vec2 place = View()->Owner().Place().PointToLocal({_hud.Hand()->GetSlotPosition(0), 0});
    return place + glm::vec2(FirstCard()->Owner().Rect()->Size().x / 2, 0);
}

void BattleScreenHints::ShowCardUseHint() {
    auto* view = View();
    if (!view || !FirstCard()) return;
    Show(*view->RightArrowHint, RightOfFirstCard());
    _marker = _ui.Resized.Subscribe([this] { ShowCardUseHint(); });
}

Ref<IDragArrowHandler> BattleScreenHints::ShowCardDragHint(TilePosition tile) {
    auto* view = View();
    // The script gets a handler in either case and need not ask whether the arrow is there.
    if (!view || !FirstCard()) return New<NoArrow>();
    _drag = _ui.Resized.Subscribe([=, this] { ShowCardDragHint(tile); });
    return New<ShownArrow>(view->DragArrow->ShowWithHandler(
        RightOfFirstCard(), PointOf(static_cast<float>(tile.X) + 0.5f, static_cast<float>(tile.Z))));
}
void BattleScreenHints::HideCardDragHint() {
    _drag.Remove();
    if (auto* view = View()) view->DragArrow->Hide();
}

/// While a lesson speaks of one card, the others do nothing.
void BattleScreenHints::FreeCards(bool free, bool withBackdrop) {
    if (auto* hand = _hud.Hand()) hand->SetInputEnable(free);
    if (auto* view = View()) view->TutorialBack->SetActive(withBackdrop);
}

void BattleScreenHints::ShowHoldCardHint(CardType type) {
    // The whole hand is locked first, then this one card is allowed to be held.
    FreeCards(false, true);
    if (auto* card = Card(type)) {
        card->CanHolding = true;
        card->ShowHoldHint();
    }
}
void BattleScreenHints::HideHoldCardHint(CardType type) {
    if (auto* card = Card(type)) card->HideHoldHint();
    FreeCards(true, false);
}
void BattleScreenHints::ShowCardHighlight(CardType type, bool withBackdrop) {
    FreeCards(false, withBackdrop);
    if (auto* card = Card(type)) card->ShowHighlight();
}
void BattleScreenHints::HideCardHighlight(CardType type) {
    if (auto* card = Card(type)) card->HideHighlight();
    // The hand is freed and the backdrop goes even when the card is no longer found.
    FreeCards(true, false);
}
void BattleScreenHints::SetSlotHold(bool canBeHeld) {
    if (auto* hand = _hud.Hand()) hand->SetCanHold(canBeHeld);
}

// On the HUD

void BattleScreenHints::ShowEndTurnTutorialMarker() {
    auto* view = View();
    if (!view) return;
    // The lesson asks for this button, so it must answer even if it was switched off before.
    // Hiding the marker leaves it enabled.
    _hud.VisibleView()->EndTurnButton->SetInteractable(true);
    view->EndTurnArrow->SetActive(true);
    view->EndTurnMarker->SetActive(true);
}
void BattleScreenHints::HideEndTurnTutorialMarker() {
    auto* view = View();
    if (!view) return;
    view->EndTurnArrow->SetActive(false);
    view->EndTurnMarker->SetActive(false);
}
void BattleScreenHints::ShowEndTurnMask() {
    // Unlike the masks on the map, this one is passed no rectangle, so it needs no resize
    // subscription here.
    if (auto* view = View()) view->EndTurnArea->ShowUpdateFillerOnly();
}
void BattleScreenHints::HideEndTurnMask() {
    if (auto* view = View()) view->EndTurnArea->HideMask();
}
void BattleScreenHints::ShowApHint() {
    if (auto* view = View()) view->ApArrow->SetActive(true);
}
void BattleScreenHints::HideApHint() {
    if (auto* view = View()) view->ApArrow->SetActive(false);
}
void BattleScreenHints::ShowStatsMask() {
    if (auto* view = View()) view->StatsArea->ShowUpdateFillerOnly();
}
void BattleScreenHints::HideStatsMask() {
    if (auto* view = View()) view->StatsArea->HideMask();
}
void BattleScreenHints::ShowTurnCountMask() {
    auto* view = View();
    if (!view) return;
    // This mask comes with a backdrop, so the two go on and off together.
    view->TurnCountBack->SetActive(true);
    view->TurnCountMask->ShowUpdateFillerOnly();
}
void BattleScreenHints::HideTurnCountMask() {
    auto* view = View();
    if (!view) return;
    view->TurnCountBack->SetActive(false);
    view->TurnCountMask->HideMask();
}

}   // namespace battle
