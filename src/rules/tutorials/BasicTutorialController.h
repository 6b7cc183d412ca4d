#pragma once
#include "base/Container.h"
#include "rules/flow/TutorialController.h"

namespace battle {

class IBattleScreenHints;
class IDragArrowHandler;
class ITutorialMessage;

/// The first battle: walk to the marked tile, hit the marked enemy with the basic attack, end the turn.
class BasicTutorialController final : public DefaultTutorialController {
public:
    BasicTutorialController(IBattleUiNavigation& uiNavigation, IBattleScreen& battleScreen, IBattleScreenHints& hints,
                            IBattleScene& battleScene, ITileMap& tileMap, ITutorialFlags& tutorialFlags,
                            ITutorialEvents& events, Lazy<PlayerInputController> inputController, TutorialConfig config,
                            CancellationToken ct);

    std::optional<std::vector<CardType>> StartHand() override;
    std::optional<std::vector<CardKey>> StartDeck() override;
    Task<> FirstPlayerTurnStartAsync() override;

private:
    using Gesture = Step<Unit>::Question;
    using Switch = void (BasicTutorialController::*)();

    Task<> StartTutorialAsync();
    Task<> MoveStep();
    Task<> AttackStep();
    Task<> EndTurnStep();
    Task<> GuideGesture(Gesture begin, Step<bool>& end, const char* messageId, Switch show, Switch hide);
    void ShowAttackHints();
    void HideAttackHints();
    void ShowTapHint();
    void HideTapHint();
    void ShowDragArrow();
    void HideDragArrow();

    IBattleScreen& _battleScreen;
    IBattleScreenHints& _hints;
    IBattleScene& _battleScene;
    Lazy<PlayerInputController> _inputController;
    CancellationToken _ct;
    std::optional<TilePosition> _moveTarget;   // the only tile that the hero may walk to
    Bus<Unit> _blow;                           // the card has been let go where it should
    Ref<ITutorialMessage> _attackMessage;
    Ref<IDragArrowHandler> _dragArrow;   // while a card is dragged
};

}   // namespace battle
