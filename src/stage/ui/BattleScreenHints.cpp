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
    const glm::vec2 world = _ui.ToWorld(_scene.TileToScreenPoint().FloatTileToScreen({.X = x, .Z = z}));
    return View()->Owner().Place().PointToLocal({world, 0});
}

/// The far tiles are smaller, so all four corners count.
platform::RectArea BattleScreenHints::AreaOf(TilePosition from, TilePosition to, float margin) const {
    const float left = static_cast<float>(std::min(from.X, to.X)) - 0.5f - margin,
                right = static_cast<float>(std::max(from.X, to.X)) + 0.5f + margin,
                near = static_cast<float>(std::min(from.Z, to.Z)) - 0.5f - margin,
                far = static_cast<float>(std::max(from.Z, to.Z)) + 0.5f + margin;
    platform::RectArea area{PointOf(left, near), PointOf(left, near)};
    for (const glm::vec2 corner : {PointOf(right, near), PointOf(left, far), PointOf(right, far)}) {
        area.Min = glm::min(area.Min, corner);
        area.Max = glm::max(area.Max, corner);
    }
    return area;
}

void BattleScreenHints::ShowArenaHighlight() {
    auto* view = View();
    if (!view) return;
    auto area = AreaOf({}, {.Z = _tileMap.Length() - 1, .X = _tileMap.Width() - 1}, 0);
    area.Max.y += area.Size().y * 0.15f;   // who stands in the last row is taller than his tile
    view->AreaMask->ShowMask(area);
}
void BattleScreenHints::HideArenaHighlight() {
    if (auto* view = View()) view->AreaMask->HideMask();
}

void BattleScreenHints::ShowSquareArea(TilePosition oneTile, TilePosition secondTile) {
    auto* view = View();
    if (!view) return;
    auto area = AreaOf(oneTile, secondTile, 0.3f);
    area.Max.y += area.Size().y * 0.8f;   // who stands there is taller than his tile, and has his health above him
    view->AreaMask->ShowMask(area);
}

Task<> BattleScreenHints::WaitClickAreaHint() {
    auto* view = View();
    if (!view) co_return;
    platform::Handle<platform::Button> button(view->AreaMaskButton.Get());
    button->Owner().SetActive(true);   // otherwise the finger goes through to the tiles
    co_await button->Clicks().NextAsync();
    if (button) button->Owner().SetActive(false);
}

void BattleScreenHints::ShowArcherAimArea(TilePosition center) {
    if (auto* view = View()) view->ArcherAimMask->ShowMask(AreaOf(center, center, 1));
}
void BattleScreenHints::HideArcherAimArea() {
    if (auto* view = View()) view->ArcherAimMask->HideMask();
}

void BattleScreenHints::ShowTileMarker(TilePosition tile) {
    if (auto* view = View())
        Show(*view->RightArrowHint, PointOf(static_cast<float>(tile.X) + 0.5f, static_cast<float>(tile.Z)));
}
void BattleScreenHints::HideTileMarker() {
    if (auto* view = View()) view->RightArrowHint->SetActive(false);
}

void BattleScreenHints::ShowTapHit(TilePosition tile) {
    if (auto* view = View()) Show(*view->TapArrowHint, PointOf(static_cast<float>(tile.X), static_cast<float>(tile.Z)));
}
void BattleScreenHints::HideTapHit() {
    if (auto* view = View()) view->TapArrowHint->SetActive(false);
}

// On the cards

void BattleScreenHints::ShowCardUseHit() {
    auto* view = View();
    const auto* card = FirstCard();
    if (!view || !card) return;
    const auto area = card->Owner().Rect()->Area();
    const auto edge = card->Owner().Place().PointToWorld({area.Max.x, area.Middle().y, 0});
    Show(*view->RightArrowHint, view->Owner().Place().PointToLocal(edge));
}

Ref<IDragArrowHandler> BattleScreenHints::ShowCardDragHit(TilePosition tile) {
    auto* view = View();
    const auto* card = FirstCard();
    if (!view || !card) return New<NoArrow>();
    const auto middle = card->Owner().Place().PointToWorld({card->Owner().Rect()->Area().Middle(), 0});
    const glm::vec2 start = view->Owner().Place().PointToLocal(middle);
    return New<ShownArrow>(
        view->DragArrow->ShowWithHandler(start, PointOf(static_cast<float>(tile.X), static_cast<float>(tile.Z))));
}
void BattleScreenHints::HideCardDragHit() {
    if (auto* view = View()) view->DragArrow->Hide();
}

/// While a lesson speaks of one card, the others do nothing.
void BattleScreenHints::FreeCards(bool free, bool withBackdrop) {
    if (auto* hand = _hud.Hand()) hand->SetInputEnable(free);
    if (auto* view = View()) view->TutorialBack->SetActive(withBackdrop);
}

void BattleScreenHints::ShowHoldCardHint(CardType type) {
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
    FreeCards(true, false);
}
void BattleScreenHints::SetSlotHold(bool canBeHeld) {
    if (auto* hand = _hud.Hand()) hand->SetCanHold(canBeHeld);
}

// On the HUD

void BattleScreenHints::PointAt(const platform::SceneObject& part) {
    const auto area = part.Rect()->Area();
    const auto top = part.Place().PointToWorld({area.Middle().x, area.Max.y, 0});
    Show(*View()->HudArrow, View()->Owner().Place().PointToLocal(top));
}

void BattleScreenHints::ShowEndTurnTutorialMarker() {
    if (!View()) return;
    auto& button = *_hud.VisibleView()->EndTurnButton;
    button.SetInteractable(true);
    PointAt(button.Owner());
}
void BattleScreenHints::HideEndTurnTutorialMarker() {
    if (auto* view = View()) view->HudArrow->SetActive(false);
}
void BattleScreenHints::ShowEndTurnMask() {
    if (auto* view = View()) view->EndTurnArea->ShowUpdateFillerOnly();
}
void BattleScreenHints::HideEndTurnMask() {
    if (auto* view = View()) view->EndTurnArea->HideMask();
}
void BattleScreenHints::ShowApHint() {
    if (View()) PointAt(_hud.VisibleView()->PointsPlace());
}
void BattleScreenHints::ShowStatsMask() {
    if (auto* view = View()) view->StatsArea->ShowUpdateFillerOnly();
}
void BattleScreenHints::HideStatsMask() {
    if (auto* view = View()) view->StatsArea->HideMask();
}
void BattleScreenHints::ShowTurnCountMask() {
    if (auto* view = View()) view->TurnCountMask->ShowUpdateFillerOnly();
}
void BattleScreenHints::HideTurnCountMask() {
    if (auto* view = View()) view->TurnCountMask->HideMask();
}

}   // namespace battle
