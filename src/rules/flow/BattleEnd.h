#pragma once
// How a battle finds its end. Whoever acts asks `ILevelCompleteHandler`; the mode's rule decides; `IBattleCompleter`
// ends it.
#include <optional>

#include "rules/LevelEnd.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/run/BattleRun.h"

namespace battle {

class IBattleUiNavigation;

/// Stops the fight: no side acts any more, and the player cannot either. Harmless when repeated.
class BattleDisabler final : public virtual Object {
public:
    BattleDisabler(TurnController& turns, EnemyLifecycleController& enemies, IObstaclesLifecycleController& obstacles,
                   PlayerInputController& playerInput, IBattleScreen& battleScreen)
        : _turns(turns),
          _enemies(enemies),
          _obstacles(obstacles),
          _playerInput(playerInput),
          _battleScreen(battleScreen) {}
    void DisableBattle();

private:
    TurnController& _turns;
    EnemyLifecycleController& _enemies;
    IObstaclesLifecycleController& _obstacles;
    PlayerInputController& _playerInput;
    IBattleScreen& _battleScreen;
    bool _disabled = false;
};

/// Offers the dead hero his resurrection.
class ResurrectJob final : public virtual Object {
public:
    ResurrectJob(IBattleUiNavigation& uiNavigation, IBattleObserver& battleObserver, HeroPresenter& hero)
        : _uiNavigation(uiNavigation), _battleObserver(battleObserver), _hero(hero) {}
    /// True when he lives again. Who asks while an offer is open shares its answer.
    Task<bool> ResurrectAsync();

private:
    Task<bool> Offer();

    IBattleUiNavigation& _uiNavigation;
    IBattleObserver& _battleObserver;
    HeroPresenter& _hero;
    std::optional<CompletionSource<bool>> _openOffer;
};

class BattleCompleteHandler final : public virtual ILevelCompleteHandler {
public:
    BattleCompleteHandler(HeroPresenter& hero, EnemyLifecycleController& enemies, ILevelRule& levelRule,
                          IBattleCompleter& battleCompleter, IBattleObserver& battleObserver,
                          BattleDisabler& battleDisabler, ResurrectJob& resurrectJob)
        : _hero(hero),
          _enemies(enemies),
          _levelRule(levelRule),
          _battleCompleter(battleCompleter),
          _battleObserver(battleObserver),
          _battleDisabler(battleDisabler),
          _resurrectJob(resurrectJob) {}
    Task<bool> TryCompleteLevelAsync() override;

private:
    HeroPresenter& _hero;
    EnemyLifecycleController& _enemies;
    ILevelRule& _levelRule;
    IBattleCompleter& _battleCompleter;
    IBattleObserver& _battleObserver;
    BattleDisabler& _battleDisabler;
    ResurrectJob& _resurrectJob;
};

/// Dungeons: one side has to die.
class DefaultLevelRule : public virtual ILevelRule {
public:
    DefaultLevelRule(IBattleCompleter& battleCompleter, HeroPresenter& hero)
        : _battleCompleter(battleCompleter), _hero(hero) {}
    Task<> AllEnemyDead() override;
    void HeroDead() override { Lose(); }
    bool TryComplete() override { return false; }

protected:
    void Lose();

private:
    IBattleCompleter& _battleCompleter;
    HeroPresenter& _hero;
};

class ITurnLimit : public virtual Object {
public:
    virtual int TurnsLeft() const = 0;
};

/// The endless mode: also lost when no turns are left.
class EndlessLevelRule final : public DefaultLevelRule {
public:
    EndlessLevelRule(IBattleCompleter& battleCompleter, HeroPresenter& hero, const ITurnLimit& turnLimit)
        : DefaultLevelRule(battleCompleter, hero), _turnLimit(turnLimit) {}
    bool TryComplete() override;

private:
    const ITurnLimit& _turnLimit;
};

class HeroObserver final : public virtual IHeroObserver {
public:
    HeroObserver(ITutorialController& tutorial, ILevelCompleteHandler& completeHandler, HeroPresenter& hero)
        : _tutorial(tutorial), _completeHandler(completeHandler), _hero(hero) {}
    Task<> HeroDeath() override;
    Task<> HeroDamage() override;

private:
    Task<> Review();

    ITutorialController& _tutorial;
    ILevelCompleteHandler& _completeHandler;
    HeroPresenter& _hero;
};

}   // namespace battle
