/*
 * Scripts a battle as a chain of coroutine steps: the player walks to one fixed tile, strikes
 * another with a card, then ends the turn. FirstPlayerTurnStartAsync launches the chain without
 * waiting for it, and a step shows its message and hints, then waits on a channel such as MoveEnd,
 * CardUseEnd or TurnEnd. What the player may do meanwhile is governed by scoped gates and
 * Answering objects, which are given back when their scope ends or is cancelled. _moveTarget links
 * MoveStep to the move answers, and _blow links the check of a card's use in AttackStep to
 * GuideGesture, which runs detached beside it.
 */
#include "rules/tutorials/BasicTutorialController.h"

#include "base/tasks/Combine.h"
#include "rules/CardType.h"
#include "rules/flow/LevelInteractor.h"
#include "rules/input/PlayerInputController.h"
#include "rules/tutorials/TutorialScript.h"
#include "rules/view/IBattleScene.h"
#include "rules/view/IBattleScreen.h"

namespace battle {

namespace {

// The level of this battle is built around these tiles.
constexpr TilePosition kMoveTarget{.Z = 2, .X = 3};
// One tile beyond kMoveTarget along Z with the same X, so the hero who has walked to Z = 2 strikes
// at Z = 3.
constexpr TilePosition kAttackTarget{.Z = 3, .X = 3};

}   // namespace

BasicTutorialController::BasicTutorialController(IBattleUiNavigation& uiNavigation, IBattleScreen& battleScreen,
                                                 IBattleScreenHints& hints, IBattleScene& battleScene,
                                                 ITileMap& tileMap, ITutorialFlags& tutorialFlags,
                                                 ITutorialEvents& events, Lazy<PlayerInputController> inputController,
                                                 TutorialConfig config, CancellationToken ct)
    : DefaultTutorialController(uiNavigation, battleScreen, tileMap, tutorialFlags, events, config, ct),
      _battleScreen(battleScreen),
      _hints(hints),
      _battleScene(battleScene),
      _inputController(inputController),
      _ct(std::move(ct)) {}

// Fills the hand with copies of one card, so whichever card the player picks suits the attack
// step.
std::optional<std::vector<CardType>> BasicTutorialController::StartHand() {
    return std::vector(LevelInteractor::BattleTutorialCardHandCapacity, CardType::BasicAttack);
}
std::optional<std::vector<CardKey>> BasicTutorialController::StartDeck() {
    return std::vector(4, CardKey{CardType::BasicAttack, 1});
}

Task<> BasicTutorialController::FirstPlayerTurnStartAsync() {
    // The script waits for the move and the end of this very turn, so awaiting it here would hold
    // up the turn start that it depends on.
    Forget(StartTutorialAsync(), "the basic tutorial");
    return Task<>::Done();
}

Task<> BasicTutorialController::StartTutorialAsync() {
    _inputController->TryResetAutoBattle();
    const ScopedUse turnButtons(_battleScreen.TurnGate().Use());
    {
        // An empty _moveTarget equals no tile, so moves are refused except while MoveStep has it
        // filled. Then Z = 2, X = 3 is answered with true and Z = 3, X = 3 with false.
        const Answering moves(
            CanMove, [this](const auto& question) { question.SetResult(question.Value == _moveTarget); }, _ct);
        {
            const ScopedUse hand(_battleScreen.HandGate().Use());
            co_await UINavigation.ShowTutorialMessage("EntryMessage", _ct)->Closed();
            {
                const Hint arena(_hints, &IBattleScreenHints::ShowArenaHighlight,
                                 &IBattleScreenHints::HideArenaHighlight);
                co_await UINavigation.ShowTutorialMessage("DestroyAllEnemy", _ct)->Closed();
            }
            co_await MoveStep();
            ShowAttackHints();
        }
        _hints.SetSlotHold(false);   // the gate had made the cards holdable again
        co_await AttackStep();
        co_await EndTurnStep();
    }
    // EndTurnStep has used and released the hand gate as well, so holding has to be switched off a
    // second time. The answers to moves ended with the block above.
    _hints.SetSlotHold(false);
    co_await TurnStart.Consume(_ct);
    co_await UINavigation.ShowTutorialMessage("ClearLevel", _ct)->Closed();
}

Task<> BasicTutorialController::MoveStep() {
    _moveTarget = kMoveTarget;
    const auto message = UINavigation.ShowTutorialMessage("MoveBasic", _ct);
    const Hint tile(_battleScene, &IBattleScene::ShowTileMarker, &IBattleScene::HideTileMarker, kMoveTarget);
    const Hint arrow(_hints, &IBattleScreenHints::ShowTileMarker, &IBattleScreenHints::HideTileMarker, kMoveTarget);
    co_await MoveEnd.Consume(_ct);
    message->Close();
    // Refuses every tile again, which keeps the hero beside the enemy through the attack and
    // end-turn steps.
    _moveTarget.reset();
}

Task<> BasicTutorialController::AttackStep() {
    // A use without a mass center counts as a miss. The casts drop the fraction, so a center at
    // 3.4 still matches tile 3, while 2.9 becomes 2 and is refused.
    const auto hitsTarget = [this](const auto& question) {
        const auto center = question.Value.MassCenter();
        const bool hits =
            center && static_cast<int>(center->X) == kAttackTarget.X && static_cast<int>(center->Z) == kAttackTarget.Z;
        // Published before the answer, because SetResult may let the use run on at once, and
        // GuideGesture should hear of the hit first.
        if (hits) _blow.Publish({});
        question.SetResult(hits);
    };
    const auto onClick = [this](const Gesture& click) {
        Forget(GuideGesture(click, CardClickEnd, "AttackClick", &BasicTutorialController::ShowTapHint,
                            &BasicTutorialController::HideTapHint),
               "the tutorial of a tapped card");
    };
    const auto onDrag = [this](const Gesture& drag) {
        Forget(GuideGesture(drag, CardDragEnd, "AttackDrag", &BasicTutorialController::ShowDragArrow,
                            &BasicTutorialController::HideDragArrow),
               "the tutorial of a dragged card");
    };
    const Answering uses(CanUseCard, hitsTarget, _ct);
    const Answering clicks(CardClick, onClick, _ct);
    const Answering drags(CardDrag, onDrag, _ct);
    // An end that yields false means no card was spent: the loop waits again, and the three
    // answers above stay in force for the next try.
    while (!co_await CardUseEnd.Consume(_ct)) {}
}

/// Shows where the card goes until it strikes; when the card comes back, the player is told again to take it.
Task<> BasicTutorialController::GuideGesture(Gesture begin, Step<bool>& end, const char* messageId, Switch show,
                                             Switch hide) {
    HideAttackHints();
    bool used = false;
    {
        const Hint tile(_battleScene, &IBattleScene::ShowTileMarker, &IBattleScene::HideTileMarker, kAttackTarget);
        const Hint target(*this, show, hide);
        const Task<bool> ended = end.Consume(_ct);   // listens before the gesture goes on, which may end at once
        begin.Complete();
        const auto message = UINavigation.ShowTutorialMessage(messageId, _ct);
        // Whichever comes first decides. Alternative 1 is the published blow and counts as used;
        // alternative 0 carries the gesture's own result, where false means that the card came
        // back.
        auto first = co_await FirstOf(ended, _blow.NextAsync(_ct));
        used = first.Is<1>() || first.Get<0>();
        message->Close();
    }
    // Stands outside the block so that the tile marker and the gesture's hint are gone before the
    // general prompt returns.
    if (!used) ShowAttackHints();
}

Task<> BasicTutorialController::EndTurnStep() {
    const ScopedUse hand(_battleScreen.HandGate().Use());
    const auto message = UINavigation.ShowTutorialMessage("EndOfTurn", _ct);
    const Hint marker(_hints, &IBattleScreenHints::ShowEndTurnTutorialMarker,
                      &IBattleScreenHints::HideEndTurnTutorialMarker);
    const Hint mask(_hints, &IBattleScreenHints::ShowEndTurnMask, &IBattleScreenHints::HideEndTurnMask);
    co_await TurnEnd.Consume(_ct);
    message->Close();
}

void BasicTutorialController::ShowAttackHints() {
    HideAttackHints();
    _attackMessage = UINavigation.ShowTutorialMessage("AttackBasic", _ct);
    _hints.ShowCardUseHint();
}

void BasicTutorialController::ShowTapHint() { _hints.ShowTapHint(kAttackTarget); }
void BasicTutorialController::HideTapHint() { _hints.HideTapHint(); }

void BasicTutorialController::ShowDragArrow() {
    _dragArrow = _hints.ShowCardDragHint(kAttackTarget);
    // Once the card has left the hand, the arrow stays where it is to go.
    _dragArrow->EnableOn([this] { return !_battleScreen.CurrentCardInDeck(); });
}
void BasicTutorialController::HideDragArrow() {
    _hints.HideCardDragHint();
    // Relies on ShowDragArrow having run, since the handler is used without a null check; the Hint
    // in GuideGesture pairs the two calls.
    std::exchange(_dragArrow, nullptr)->Dispose();
}

void BasicTutorialController::HideAttackHints() {
    // Emptying the member makes a second call do nothing. ShowAttackHints and GuideGesture can
    // therefore call this without knowing whether the prompt is up.
    if (const auto message = std::exchange(_attackMessage, nullptr)) {
        message->Close();
        _hints.HideCardUseHint();
    }
}

}   // namespace battle
