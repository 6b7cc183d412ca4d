/*
 * Decides whether a battle is over and carries out its end. After a death or an action
 * TryCompleteLevelAsync is asked; it lets ResurrectJob settle the hero's fate first, then looks at
 * the enemies, and last asks the mode's rule. When a side has lost, the fight is disabled before
 * the rule reports the result to the battle completer.
 */
#include "rules/flow/BattleEnd.h"

#include "base/log/EngineLog.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/input/PlayerInputController.h"
#include "rules/turns/ITutorialController.h"
#include "rules/turns/PlayStep.h"
#include "rules/turns/TurnController.h"
#include "rules/view/IBattleScreen.h"

namespace battle {

namespace {

/// A run that cannot save or report must not stop the fight.
template <std::invocable Report>
void TellRun(Report report) {
    try {
        report();
    } catch (const std::exception&) {
        EngineLog::Error(std::current_exception(), "telling the run of the hero's death");
    }
}

}   // namespace

void BattleDisabler::DisableBattle() {
    // The flag is set before the steps below, so a call that comes back here from one of them does
    // nothing.
    if (std::exchange(_disabled, true)) return;
    _turns.OnGameEnded();
    static_cast<void>(_battleScreen.TurnGate().Use());   // for good
    _playerInput.Dispose();
    _enemies.TryStopTurnActions();
    _obstacles.TryStopTurnActions();
}

Task<bool> ResurrectJob::ResurrectAsync() {
    if (_openOffer) co_return co_await _openOffer->GetTask();
    // Copies of a source share one state, so the answer given through a copy below reaches those
    // who wait on the one in _openOffer.
    const CompletionSource<bool> answer;
    _openOffer = answer;
    const bool revived = co_await Offer();
    // Cleared before the answer goes out: a waiter that resumes at once and asks again has to get
    // a new offer, not this finished one.
    _openOffer.reset();
    CompletionSource<bool>(answer).TrySetResult(revived);
    co_return revived;
}

Task<bool> ResurrectJob::Offer() {
    ResurrectionAnswer answer;
    try {
        answer = co_await _uiNavigation.OfferResurrectionAsync();
    } catch (const OperationCancelled&) {
        // Closed from outside. That is a refusal: without an answer the battle would never end.
    } catch (const std::exception&) {
        EngineLog::Error(std::current_exception(), "the offer of a resurrection");
    }
    if (!answer.Success) {
        _hero.CancelResurrect();
        co_return false;
    }
    TellRun([&] { _battleObserver.Resurrect(answer.ForHard); });
    // Started here but awaited only after the save, so that the progress is stored without waiting
    // for him to stand up.
    const Task<> rising = _hero.Resurrect();
    TellRun([&] { _battleObserver.SaveProgress(); });   // his health is full already
    co_await rising;
    // The new offer runs inside the one still open, so all who share it wait for the last answer.
    if (_hero.IsDead()) co_return co_await Offer();   // killed again before he stood
    co_return true;
}

Task<bool> BattleCompleteHandler::TryCompleteLevelAsync() {
    bool lost = false;
    if (_hero.IsDead() && !_battleCompleter.IsEnding()) {
        TellRun([&] { _battleObserver.SaveProgress(); });
        lost = !co_await _resurrectJob.ResurrectAsync();
    }
    // Asked again because the battle may have been ended elsewhere while the offer was open.
    if (_battleCompleter.IsEnding()) co_return true;

    // Checked before the enemies: if both sides are dead and he is not revived, the battle is
    // lost. Once revived, he can still win below.
    if (lost) {
        _battleDisabler.DisableBattle();
        _levelRule.HeroDead();
        co_return true;
    }
    if (_enemies.EnemiesAreDead()) {
        _battleDisabler.DisableBattle();
        co_await _levelRule.AllEnemyDead();
        co_return true;
    }
    co_return _levelRule.TryComplete();
}

Task<> DefaultLevelRule::AllEnemyDead() {
    // A hero who is not dying wins without a wait. If he is, the outcome of his resurrection
    // decides between win and loss.
    const bool lives = !_hero.IsDying() || co_await _hero.ResurrectTask();
    co_await _battleCompleter.LevelComplete(lives ? LevelResult::Win : LevelResult::Lose, false);
}

// The ending runs on by itself, since HeroDead and TryComplete are plain calls that cannot wait
// for it.
void DefaultLevelRule::Lose() { Forget(_battleCompleter.LevelComplete(LevelResult::Lose, false), "a lost battle"); }

bool EndlessLevelRule::TryComplete() {
    // The handler asks this after its look at the enemies, so killing the last one with 0 turns
    // left is still a win.
    if (_turnLimit.TurnsLeft() > 0) return false;
    Lose();
    return true;
}

Task<> HeroObserver::Review() {
    if (co_await _tutorial.TryReviewDeath()) co_await _hero.Resurrect();
}

Task<> HeroObserver::HeroDeath() {
    // The tutorial comes first because it may raise the hero; the handler then finds him alive and
    // makes no offer.
    co_await PlayStep(Review(), {}, "the tutorial at the hero's death");
    co_await _completeHandler.TryCompleteLevelAsync();
}

Task<> HeroObserver::HeroDamage() { co_await _tutorial.TryReviewDamage(); }

}   // namespace battle
