#pragma once
#include "looks/DragArrowController.h"
#include "looks/ImageAreaMask.h"
#include "platform/scene/Handle.h"
#include "rules/map/TilePosition.h"
#include "rules/view/IBattleScreen.h"

namespace platform {
class Button;
class UserInterface;
}   // namespace platform

namespace battle {

class BattleScreen;
class BattleScreenPresenter;
class HandSlotView;

/// The lessons' arrows and masks as the HUD's template has them.
class BattleHintsView final : public platform::Component {
public:
    platform::Handle<ImageAreaMask> AreaMask, ArcherAimMask;
    platform::Handle<ImageAreaMask> StatsArea, EndTurnArea, HealthAreaMask, TurnCountMask;   // each around its part
    platform::Handle<platform::Button> AreaMaskButton;   // fills the clear part of the first
    platform::Handle<platform::SceneObject> RightArrowHint, TapArrowHint, TutorialBack;
    platform::Handle<platform::SceneObject> HealthArrow, ApArrow, EndTurnArrow, EndTurnMarker, TurnCountBack;
    platform::Handle<DragArrowController> DragArrow;
    BOOST_DESCRIBE_CLASS(BattleHintsView, (),
                         (AreaMask, ArcherAimMask, StatsArea, EndTurnArea, HealthAreaMask, TurnCountMask,
                          AreaMaskButton, RightArrowHint, TapArrowHint, TutorialBack, HealthArrow, ApArrow,
                          EndTurnArrow, EndTurnMarker, TurnCountBack, DragArrow),
                         (), ())
};

/// Points at tiles, cards and parts of the HUD. What is asked for while something covers the HUD is not shown.
class BattleScreenHints final : public virtual IBattleScreenHints {
public:
    BattleScreenHints(BattleScreenPresenter& hud, IBattleScene& scene, ITileMap& tileMap, platform::UserInterface& ui)
        : _hud(hud), _scene(scene), _tileMap(tileMap), _ui(ui) {}

    void ShowArenaHighlight() override;
    void HideArenaHighlight() override;
    void ShowSquareArea(TilePosition oneTile, TilePosition secondTile) override;
    void HideSquareArea() override { HideArenaHighlight(); }
    Task<> WaitClickAreaHint() override;
    void ShowArcherAimArea(TilePosition center) override;
    void HideArcherAimArea() override;

    void ShowCardUseHint() override;
    void HideCardUseHint() override { HideTileMarker(); }
    void ShowTileMarker(TilePosition tile) override;
    void HideTileMarker() override;
    void ShowTapHint(TilePosition tile) override;
    void HideTapHint() override;
    Ref<IDragArrowHandler> ShowCardDragHint(TilePosition tile) override;
    void HideCardDragHint() override;

    void ShowEndTurnTutorialMarker() override;
    void HideEndTurnTutorialMarker() override;
    void ShowEndTurnMask() override;
    void HideEndTurnMask() override;
    void ShowApHint() override;
    void HideApHint() override;
    void ShowStatsMask() override;
    void HideStatsMask() override;
    void ShowTurnCountMask() override;
    void HideTurnCountMask() override;

    void ShowHoldCardHint(CardType type) override;
    void HideHoldCardHint(CardType type) override;
    void ShowCardHighlight(CardType type, bool withBackdrop) override;
    void HideCardHighlight(CardType type) override;
    void SetSlotHold(bool canBeHeld) override;

private:
    BattleHintsView* View() const;   // or none
    HandSlotView* FirstCard() const;
    HandSlotView* Card(CardType type) const;
    glm::vec2 RightOfFirstCard() const;
    /// From a point of the map (whole numbers are the tiles' middles) to the hints' own space.
    glm::vec2 PointOf(float x, float z) const;
    glm::vec2 TileSize() const;   // of the nearest one
    void FreeCards(bool free, bool withBackdrop);

    BattleScreenPresenter& _hud;
    IBattleScene& _scene;
    ITileMap& _tileMap;
    platform::UserInterface& _ui;
    /// Each shows its hint anew in a window of another size: the map and the cards are elsewhere then.
    Subscription _area, _aim, _marker, _tap, _drag;
};

}   // namespace battle
