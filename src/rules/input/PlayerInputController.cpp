/*
 * Runs the hero's turn around one gate: gestures from the PlayerInput channels start input modes
 * while it is open and are dropped while it is closed. TryEntryTurn enters a turn, after which
 * walking by taps becomes the mode. A drag of the hero or a gesture on a card replaces it, and
 * AfterAction then returns to walking or ends the turn. EndTurnAsync closes the gate and passes
 * the turn on. Listeners and modes hang on one cancellation source, so Dispose reaches them
 * together.
 */
#include "rules/input/PlayerInputController.h"

#include "rules/abilities/AbilitiesHandler.h"
#include "rules/abilities/PossibleDamageView.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/input/InputsFactory.h"
#include "rules/records/Stun.h"
#include "rules/run/BattleRun.h"
#include "rules/turns/ITutorialController.h"
#include "rules/turns/PlayStep.h"
#include "rules/turns/TurnController.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/IPlayerMarkersPresenter.h"

namespace battle {

// The order of the last three fields matters: _cts hangs on the battle's token, _ct is taken from
// _cts, and _inputs links the token of each mode to _ct.
PlayerInputController::PlayerInputController(PlayerInput& playerInput, InputsFactory& factory,
                                             IPlayerMarkersPresenter& markers, AbilitiesHandler& abilities,
                                             PossibleDamageView& possibleDamage, IBattleScene& battleScene,
                                             IBattleScreen& battleScreen, IBattleUiNavigation& uiNavigation,
                                             HeroPresenter& hero, TurnController& turns, ITutorialController& tutorial,
                                             IBattleProgressReceiver& progress, Frames& frames,
                                             Lazy<ILevelCompleteHandler> levelComplete, Lazy<IAutoBattle> autoBattle,
                                             CancellationToken battle)
    : _playerInput(playerInput),
      _syncToken(playerInput),
      _factory(factory),
      _markers(markers),
      _abilities(abilities),
      _possibleDamage(possibleDamage),
      _battleScene(battleScene),
      _battleScreen(battleScreen),
      _uiNavigation(uiNavigation),
      _hero(hero),
      _heroTurn(turns.HeroTurn()),
      _tutorial(tutorial),
      _progress(progress),
      _frames(frames),
      _levelComplete(levelComplete),
      _autoBattle(autoBattle),
      _cts(battle),
      _ct(_cts.Token()),
      _inputs(_ct) {
    _syncToken.Reset();
    _playerInput.SetInputController(this);
    Listen(_playerInput.ChannelCardClick, &PlayerInputController::CardClickUse);
    Listen(_playerInput.ChannelCardDragBegin, &PlayerInputController::CardBeginDrag);
    Listen(_playerInput.ChannelHeroDragBegin, &PlayerInputController::HeroBeginDrag);
    _startOfTurn =
        _heroTurn.StartOfTurnEvent().Subscribe([this](Turn&) { Forget(TurnStartAsync(), "the hero's turn"); });
}

// Has to run before the object goes, since PlayerInput holds a bare pointer to it. A second call,
// or one made after another controller was attached, returns at once and leaves the successor in
// place.
void PlayerInputController::Dispose() {
    if (_playerInput.InputController() != this) return;
    _syncToken.SetCanInterrupt(false);
    _startOfTurn.Remove();
    _cts.Cancel();
    _markers.HideAll();
    _playerInput.SetInputController(nullptr);
}

// The turn

Task<> PlayerInputController::StartLevelBattle() {
    // Held until the coroutine ends, so also during the tutorial's message, although the input
    // gate opens before that message.
    const ScopedUse gate(_battleScreen.TurnGate().Use());
    _syncToken.SetCanInterrupt(false);
    if (!co_await TryEntryTurn()) co_return;
    SetMoveInput();
    _syncToken.SetCanInterrupt(true);
    co_await TellTurnStart();
}

Task<> PlayerInputController::TurnStartAsync() {
    if (!co_await TryEntryTurn()) co_return;
    SetMoveInput();
    // Taken by EndTurnAsync of the turn before. It is given back only here, so a turn that
    // TryEntryTurn refuses leaves it held.
    if (auto held = std::exchange(_turnUsing, std::nullopt)) held->Dispose();
    _syncToken.SetCanInterrupt(true);
    co_await TellTurnStart();
    if (_autoBattleSource) StartAutoBattle();
}

Task<bool> PlayerInputController::TellTurnStart() {
    return PlayStep([this] { return _tutorial.TurnStartAsync(); }, _ct, "the tutorial at the start of the hero's turn");
}

/// False when there is no turn to play: the hero is stunned, or the battle is over.
Task<bool> PlayerInputController::TryEntryTurn() {
    if (_ct.IsCancelled()) co_return false;
    co_await PlayStep([this] { return _tutorial.BeforeTurnStartAsync(); }, _ct, "the tutorial before the hero's turn");
    co_await PlayStep([this] { return _battleScreen.TurnStartAsync(); }, _ct,
                      "the HUD at the start of the hero's turn");
    const bool skip = co_await _hero.OnTurnEntry(_ct);
    _ct.ThrowIfCancelled();
    if (skip) {
        // OnEndTurn ignores calls while the gate is closed, so a skipped turn could not end
        // without this.
        _syncToken.SetCanInterrupt(true);
        OnEndTurn();
        co_return false;
    }
    _hero.UpdateCards();
    // A skipped turn returns before this point. If the hero misses his first turn, the deck and
    // the first hand are therefore shown in the next one he can play.
    if (!std::exchange(_handDealt, true)) {
        co_await PlayStep([this] { return _battleScreen.ShowDeckAnimationAsync(_ct); }, _ct, "the deck");
        co_await PlayStep([this] { return _battleScreen.TakeHandAsync(_ct); }, _ct, "the first hand");
    }
    co_return true;
}

void PlayerInputController::OnEndTurn() {
    if (_syncToken.CanInterrupt()) Forget(EndTurnAsync(), "the end of the hero's turn");
}

Task<> PlayerInputController::EndTurnAsync() {
    PutCardBack();
    ResetMarker();
    _inputs.Reset();
    // Still held when the turn was skipped on entry; a second use is not taken then.
    if (!_turnUsing) _turnUsing = _battleScreen.TurnGate().Use();
    _syncToken.SetCanInterrupt(false);
    co_await PlayStep(AnnounceEndOfTurn(), _ct, "the end of the hero's turn");
    // When the level is completed here the turn is not passed on, and the gate and _turnUsing stay
    // as they are.
    if (co_await _levelComplete->TryCompleteLevelAsync()) co_return;
    _markers.HideAll();
    co_await PlayStep([this] { return _battleScreen.TurnEndAsync(); }, _ct, "the HUD at the end of the hero's turn");
    co_await PlayStep(_hero.OnTurnEnd(_ct), _ct, "the hero at the end of his turn");
    _heroTurn.EndTurn();
}

Task<> PlayerInputController::AnnounceEndOfTurn() {
    _progress.OnTurnEnd();
    co_await _tutorial.EndTurnAsync();
}

// Gestures

template <class T>
void PlayerInputController::Listen(Bus<T>& gestures, Task<> (PlayerInputController::*play)(T)) {
    // The gate is asked when the gesture arrives, so a gesture made while it is closed is lost,
    // not queued. The action is not awaited: the loop must hear the next gesture, which may
    // replace one that is still aiming.
    const auto begin = [this, play](const T& gesture) {
        if (_syncToken.CanInterrupt()) Forget((this->*play)(gesture), "a gesture of the player");
    };
    Forget(ForEachChange(gestures, begin, _ct), "the player's gestures");
}

void PlayerInputController::SetMoveInput() {
    PutCardBack();
    Forget(ListenForMoves(), "walking by taps");
}

void PlayerInputController::PutCardBack() {
    _currentSlot = nullptr;
    _battleScreen.OnSelectedSlotChange(nullptr);
}

// Keeps walking available: a finished move leads through AfterAction to SetMoveInput and so back
// here with a new mode. A replaced mode leaves PlayMove as cancelled, and this round stops without
// starting another.
Task<> PlayerInputController::ListenForMoves() {
    co_await PlayMove(_factory.ClickMove());
    co_await AfterAction();
}

Task<> PlayerInputController::PlayMove(Ref<IMoveInput> input) {
    ResetMarker();
    const CancellationToken ct = _inputs.SetInput(input);
    co_await PlayOut(input->StartAsync(ct), ct);
}

/// Whatever goes wrong in an action, the player gets his turn back. Only a gesture that another one has replaced ends
/// here as cancelled.
Task<> PlayerInputController::PlayOut(Task<> gesture, CancellationToken ct) {
    if (co_await PlayStep(std::move(gesture), ct, "an action of the hero")) co_return;
    co_await _frames.NextAsync(ct);   // what fails at once would otherwise fail for ever
    // The failed action may have closed the gate and never reached the point where it opens it.
    _syncToken.SetCanInterrupt(true);
}

Task<> PlayerInputController::HeroBeginDrag(TileTouchData) {
    // Asked before anything is cancelled, so a refused drag leaves the current mode and the chosen
    // card alone.
    if (_dragGate->IsUsed()) co_return;
    PutCardBack();
    co_await PlayMove(_factory.DragMove());
    co_await AfterAction();
}

Task<> PlayerInputController::CardBeginDrag(Ref<IHandSlot> slot) {
    // A drag does not count as a choice by tap. Tap a card, drag it, then tap it again: the last
    // tap finds no current slot and aims anew instead of putting the card back.
    _currentSlot = nullptr;
    co_await PlayCard(_factory.DragCard(), slot);
}

Task<> PlayerInputController::CardClickUse(Ref<IHandSlot> slot) {
    // Two taps on slot A: the first stores A and aims, the second finds it equal, and the walking
    // mode cancels the aim. A tap on A and then on B goes on to PlayCard, where B's mode cancels
    // A's.
    if (_currentSlot == slot) co_return SetMoveInput();   // put back
    _currentSlot = slot;
    co_await PlayCard(_factory.ClickCard(), slot);
}

Task<> PlayerInputController::PlayCard(Ref<ICardInput> input, Ref<IHandSlot> slot) {
    _battleScreen.OnSelectedSlotChange(slot.Get());
    ResetMarker();
    const CancellationToken ct = _inputs.SetInput(input);
    co_await PlayOut(input->StartAsync(slot, _abilities.GetAbilityController(*slot), ct), ct);
    // Not reached when another gesture has replaced this one, so the card which that gesture
    // selected stays selected.
    PutCardBack();
    co_await AfterAction();
}

Task<> PlayerInputController::AfterAction() {
    co_await _levelComplete->TryCompleteLevelAsync();
    // The battle may have been cancelled during the check for the level's end; no new mode may
    // start then.
    _ct.ThrowIfCancelled();
    // The action itself may have stunned the hero. The turn can end here only because the mode has
    // opened the gate again.
    if (_hero.HasStatus<StunStatus>()) OnEndTurn();
    else SetMoveInput();
}

void PlayerInputController::ResetMarker() {
    _possibleDamage.HideDamage();
    _battleScreen.UpdatePossibleAp(0);
    _battleScreen.UpdatePossibleHp(0);
    _markers.HideAll();
    _battleScene.PathDrawer().ClearPath();
}

Task<bool> PlayerInputController::TryDropHand() {
    // False also while an action plays or when the hero may not drop his cards; nothing has been
    // changed by then.
    if (!_syncToken.CanInterrupt() || !_hero.CanDropCard()) co_return false;
    const ScopedUse gate(_battleScreen.TurnGate().Use());
    _syncToken.SetCanInterrupt(false);
    _inputs.Reset();   // a drag of another finger would open the gate in between
    ResetMarker();
    PutCardBack();
    co_await PlayStep([this] { return _battleScreen.DropHandAsync(_ct); }, _ct, "dropping the hand");
    // Stands between the two steps of the screen: the old cards leave before the hero's hand
    // changes, and the new ones are taken after it.
    _hero.TryDropHand();
    co_await PlayStep([this] { return _battleScreen.TakeHandAsync(_ct); }, _ct, "taking a new hand");
    SetMoveInput();
    _syncToken.SetCanInterrupt(true);
    _progress.OnDropHand();
    co_return true;
}

// Looking

Task<> PlayerInputController::OnShowDescription(Ref<ITileMapObject> object) {
    return _battleScreen.ShowDescriptionAsync(std::move(object), _ct);
}

bool PlayerInputController::OnShowPopupInfo(IAbilityCard& card) {
    const auto popup = _uiNavigation.ShowCardPopupAsync(card, _ct);
    // Read before the tutorial gets the popup, so the answer does not depend on what the tutorial
    // does with it.
    const bool isOpen = !popup->Closed().IsDone();
    _tutorial.ShowCardPopupInfoAsync(popup);
    return isOpen;
}

// Auto battle

void PlayerInputController::ToggleAutoBattle() {
    if (_autoBattleSource) return TryResetAutoBattle();
    _autoBattleSource.emplace(_ct);
    _autoBattleStateChange.Raise(true);
    // Asked again because a listener of the event may have switched auto battle off.
    if (_autoBattleSource) StartAutoBattle();
}

void PlayerInputController::TryResetAutoBattle() {
    // Emptied before Cancel and Raise, so code that runs inside either of them already finds auto
    // battle off.
    auto source = std::exchange(_autoBattleSource, std::nullopt);
    if (!source) return;
    source->Cancel();
    _autoBattleStateChange.Raise(false);
}

void PlayerInputController::StartAutoBattle() {
    // One at a time. Switched on while the enemies act, it is waiting for this turn already.
    if (_autoBattleTurn && !_autoBattleTurn.IsDone()) return;
    _autoBattleTurn = PlayAutoBattle();
    Forget(_autoBattleTurn, "auto battle");
}

Task<> PlayerInputController::PlayAutoBattle() {
    while (_autoBattleSource) {
        const CancellationToken ct = _autoBattleSource->Token();
        while (!_syncToken.CanInterrupt()) co_await _frames.NextAsync(ct);
        // Gets _ct, not ct: switching off is not a replaced gesture, and the loop must reach the
        // check below. If auto battle was switched off and on during the action, ct is cancelled
        // but a new source exists, so the next round plays the rest of the turn with its token.
        co_await PlayOut(_autoBattle->PlayTurnAsync(ct), _ct);
        if (!ct.IsCancelled()) co_return;
        // Switched off, and maybe on again, while an action played.
    }
}

}   // namespace battle
