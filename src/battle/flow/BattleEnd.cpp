/*
 * Decides when a battle is over and shuts it down. A death reaches HeroObserver, which lets the
 * tutorial react and then asks BattleCompleteHandler; that one offers a resurrection, disables the
 * battle if it is lost or won, and leaves the result to the level rule. The rule passes it to the
 * battle completer.
 */
#include "battle/flow/BattleEnd.h"

#include "base/EngineLog.h"
#include "battle/enemies/IEnemyController.h"
#include "battle/flow/ITurn.h"
#include "battle/flow/ITutorialController.h"
#include "battle/input/IPlayerInput.h"
#include "battle/ui/IBattleScreen.h"

namespace battle {

namespace {

/// A run that cannot save must not stop the fight.
void SaveProgress(IBattleObserver& run) {
    try {
        run.SaveProgress();
    } catch (const std::exception&) {
        EngineLog::Exception(std::current_exception(), "saving the progress of a battle");
    }
}

}   // namespace

void BattleDisabler::DisableBattle() {
    // A second call does nothing, so the gate is taken once.
    if (std::exchange(_disabled, true)) return;
    _turns.OnGameEnded();
    _battleScreen.TurnGate().Use();   // for good
    _playerInput.Dispose();
    _enemies.TryStopTurnActions();
    _obstacles.TryStopTurnActions();
}

Task<bool> ResurrectJob::ResurrectAsync() {
    // Whoever asks while an offer is open waits for that same answer, so the player sees one
    // offer.
    if (_openOffer) co_return co_await _openOffer->GetTask();
    const CompletionSource<bool> answer;
    _openOffer = answer;
    const bool revived = co_await Offer();
    // Cleared before the waiters wake: one that asks again at once must start a new offer, not
    // join the answered one.
    _openOffer.reset();
    CompletionSource<bool>(answer).TrySetResult(revived);
    co_return revived;
}

Task<bool> ResurrectJob::Offer() {
    ResurrectionAnswer answer;
    try {
        answer = co_await _uiNavigation.OfferResurrectionAsync();
    } catch (const std::exception&) {   // without an answer the battle would never end
        EngineLog::Exception(std::current_exception(), "the offer of a resurrection");
    }
    if (!answer.Success) {
        _hero.CancelResurrect();
        co_return false;
    }
    _battleObserver.Resurrect(answer.ForHard);
    // Started but not awaited yet, so that the save comes before the end of the rise.
    const Task<> rising = _hero.Resurrect();
    SaveProgress(_battleObserver);   // his health is full already
    co_await rising;
    if (_hero.IsDead()) co_return co_await Offer();   // killed again before he stood
    co_return true;
}

Task<bool> BattleCompleteHandler::TryCompleteLevelAsync() {
    bool lost = false;
    if (_hero.IsDead() && !_battleCompleter.IsEnding()) {
        SaveProgress(_battleObserver);
        lost = !co_await _resurrectJob.ResurrectAsync();
    }
    // Asked again because the battle may have begun to end while the offer was open.
    if (_battleCompleter.IsEnding()) co_return true;

    // A lost hero counts before dead enemies: if both fell, HeroDead decides.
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
    // If the hero is dying as the last enemy falls, the result waits for his resurrection: true
    // gives a win, false a loss.
    const bool lives = !_hero.IsDying() || co_await _hero.ResurrectTask();
    co_await _battleCompleter.LevelComplete(lives ? LevelResult::Win : LevelResult::Lose, false);
}

void DefaultLevelRule::Lose() { Forget(_battleCompleter.LevelComplete(LevelResult::Lose, false), "a lost battle"); }

bool EndlessLevelRule::TryComplete() {
    // With 1 turn left the battle goes on; at 0 it is lost.
    if (_turnLimit.TurnsLeft() > 0) return false;
    Lose();
    return true;
}

Task<> HeroObserver::HeroDeath() {
    if (co_await _tutorial.TryReviewDeath()) co_await _hero.Resurrect();
    co_await _completeHandler.TryCompleteLevelAsync();
}

Task<> HeroObserver::HeroDamage() { co_await _tutorial.TryReviewDamage(); }

}   // namespace battle
