#pragma once
#include <functional>

#include "base/Container.h"
#include "rules/flow/TutorialController.h"

namespace battle {

class IBattleScreenHints;

/// The second battle: action points and what a card tells about itself; then new cards at the start of later turns, and
/// how to deal with an archer.
class CardTutorialController final : public DefaultTutorialController {
public:
    CardTutorialController(Lazy<HeroPresenter> hero, IBattleUiNavigation& uiNavigation, IBattleScreen& battleScreen,
                           IBattleScreenHints& hints, ITileMap& tileMap, ITutorialFlags& tutorialFlags,
                           ITutorialEvents& events, Lazy<PlayerInputController> inputController, TutorialConfig config,
                           CancellationToken ct);

    std::optional<std::vector<CardType>> StartHand() override;
    std::optional<std::vector<CardKey>> StartDeck() override;
    Task<> FirstPlayerTurnStartAsync() override;

private:
    Task<> CardTutorStepAsync();
    Task<> AddArcherTutorOnAim();
    Task<> TurnStartProcessing(Step<Unit>::Question turn);
    Task<> AddSlot(CardType type);
    Task<> ArcherAimTutorStep(TilePosition target);
    Task<> GrenadeTutorStep();
    bool ShowArcherArea();

    Lazy<HeroPresenter> _hero;
    IBattleScreen& _battleScreen;
    IBattleScreenHints& _hints;
    ITileMap& _tileMap;
    Lazy<PlayerInputController> _inputController;
    CancellationToken _ct;
    std::vector<std::function<Task<>()>> _turnStartTasks;   // played before the next hero turn begins
};

}   // namespace battle
