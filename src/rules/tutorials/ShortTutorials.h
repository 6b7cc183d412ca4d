#pragma once
// Tutorials that explain one thing at the beginning of a battle.
#include "base/Container.h"
#include "base/tasks/Frames.h"
#include "rules/flow/TutorialController.h"

namespace battle {

class IBattleScreenHints;
class ITurnLimit;

/// The two cards that hit from a distance. For a deck that holds both and the basic attack.
class DistantAttackTutorialController final : public DefaultTutorialController {
public:
    DistantAttackTutorialController(IBattleUiNavigation& uiNavigation, IBattleScreen& battleScreen,
                                    IBattleScreenHints& hints, ITileMap& tileMap, ITutorialFlags& tutorialFlags,
                                    ITutorialEvents& events, Lazy<PlayerInputController> inputController,
                                    TutorialConfig config, CancellationToken ct);
    std::optional<std::vector<CardType>> StartHand() override;
    Task<> FirstPlayerTurnStartAsync() override;

private:
    Task<> StartTutorialAsync();

    IBattleScreen& _battleScreen;
    IBattleScreenHints& _hints;
    Lazy<PlayerInputController> _inputController;
    CancellationToken _ct;
};

/// A tap on an enemy tells about it. For a battle with a skeleton priest.
class EnemyInfoTutorialController final : public TutorialController {
public:
    EnemyInfoTutorialController(IBattleUiNavigation& uiNavigation, ITutorialFlags& tutorialFlags,
                                IBattleScreen& battleScreen, IBattleScreenHints& hints, ITileMap& tileMap,
                                Lazy<PlayerInputController> inputController, CancellationToken ct);
    Task<> FirstPlayerTurnStartAsync() override;

private:
    Task<> StartTutorial();
    Ref<ITileMapObject> FindPriest() const;

    IBattleUiNavigation& _uiNavigation;
    ITutorialFlags& _tutorialFlags;
    IBattleScreen& _battleScreen;
    IBattleScreenHints& _hints;
    ITileMap& _tileMap;
    Lazy<PlayerInputController> _inputController;
    CancellationToken _ct;
};

/// The first endless battle cannot be lost: a hero who dies or runs out of turns is rescued.
class EndlessBattleTutorialController final : public TutorialController {
public:
    EndlessBattleTutorialController(IBattleUiNavigation& uiNavigation, ITutorialFlags& tutorialFlags,
                                    Lazy<HeroPresenter> hero, ITileMap& tileMap, Lazy<EnemyLifecycleController> enemies,
                                    IBattleScreenHints& hints, const ITurnLimit& turnLimit,
                                    Lazy<PlayerInputController> inputController, IBattleSounds& sounds, Frames& frames,
                                    CancellationToken ct);
    Task<> FirstPlayerTurnStartAsync() override;
    Task<> EndTurnAsync() override;
    Task<bool> TryReviewDeath() override;

private:
    IBattleUiNavigation& _uiNavigation;
    ITutorialFlags& _tutorialFlags;
    Lazy<HeroPresenter> _hero;
    ITileMap& _tileMap;
    Lazy<EnemyLifecycleController> _enemies;
    IBattleScreenHints& _hints;
    const ITurnLimit& _turnLimit;
    Lazy<PlayerInputController> _inputController;
    IBattleSounds& _sounds;
    Frames& _frames;
    CancellationToken _ct;
};

/// A word about ghouls before the turn begins, once for each player.
class GhoulTutorialController final : public DefaultTutorialController {
public:
    GhoulTutorialController(IBattleUiNavigation& uiNavigation, IBattleScreen& battleScreen, ITileMap& tileMap,
                            ITutorialFlags& tutorialFlags, ITutorialEvents& events, TutorialConfig config,
                            CancellationToken ct);
    Task<> BeforeTurnStartAsync() override;

private:
    ITutorialFlags& _tutorialFlags;
    CancellationToken _ct;
};

/// Gives the hero a stun card and says what it is for.
class StunCardTutorialController final : public TutorialController {
public:
    StunCardTutorialController(Lazy<HeroPresenter> hero, IBattleUiNavigation& uiNavigation, IBattleScreenHints& hints,
                               CancellationToken ct);
    Task<> BeforeTurnStartAsync() override;
    Task<> FirstPlayerTurnStartAsync() override;

private:
    Task<> StartTutorialAsync();

    Lazy<HeroPresenter> _hero;
    IBattleUiNavigation& _uiNavigation;
    IBattleScreenHints& _hints;
    CancellationToken _ct;
    bool _cardGiven = false;
};

}   // namespace battle
