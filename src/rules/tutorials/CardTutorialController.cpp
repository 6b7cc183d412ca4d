/*
 * Runs a card tutorial as detached coroutines that FirstPlayerTurnStartAsync launches: an
 * introduction to action points and the card popup, a wait for an archer's aim, and a subscription
 * to turn starts. They meet in _turnStartTasks, where lessons for later turns are queued by the
 * launch itself, by the aim listener and by ArcherAimTutorStep. At a turn start
 * TurnStartProcessing takes the whole queue, plays it in order with the player's input held back,
 * and then lets the turn go on.
 */
#include "rules/tutorials/CardTutorialController.h"

#include "rules/CardType.h"
#include "rules/abilities/CardDeckService.h"
#include "rules/abilities/CardHandService.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/input/PlayerInputController.h"
#include "rules/map/ITileMap.h"
#include "rules/tutorials/TutorialScript.h"
#include "rules/view/IBattleScreen.h"

namespace battle {

CardTutorialController::CardTutorialController(Lazy<HeroPresenter> hero, IBattleUiNavigation& uiNavigation,
                                               IBattleScreen& battleScreen, IBattleScreenHints& hints,
                                               ITileMap& tileMap, ITutorialFlags& tutorialFlags,
                                               ITutorialEvents& events, Lazy<PlayerInputController> inputController,
                                               TutorialConfig config, CancellationToken ct)
    : DefaultTutorialController(uiNavigation, battleScreen, tileMap, tutorialFlags, events, config, ct),
      _hero(hero),
      _battleScreen(battleScreen),
      _hints(hints),
      _tileMap(tileMap),
      _inputController(inputController),
      _ct(std::move(ct)) {}

std::optional<std::vector<CardType>> CardTutorialController::StartHand() {
    return {{CardType::BasicAttack, CardType::Exile}};
}

std::optional<std::vector<CardKey>> CardTutorialController::StartDeck() {
    std::vector deck(4, CardKey{CardType::BasicAttack, 1});
    // Resizing only appends, so the four basic attacks stay and two Exile cards follow, six in
    // total.
    deck.resize(6, CardKey{CardType::Exile, 1});
    return deck;
}

Task<> CardTutorialController::FirstPlayerTurnStartAsync() {
    _inputController->TryResetAutoBattle();
    Forget(CardTutorStepAsync(), "the tutorial of the cards");
    Forget(AddArcherTutorOnAim(), "the tutorial of the archer");
    // Queued before the subscription below, so the first turn start that it handles already finds
    // this lesson.
    _turnStartTasks.push_back([this] { return AddSlot(CardType::StrongAttack); });
    const auto onTurn = [this](const auto& turn) { Forget(TurnStartProcessing(turn), "the tutorial before a turn"); };
    Forget(TurnStart.Subscribe(onTurn, _ct), "the tutorial of the turns");
    return Task<>::Done();
}

Task<> CardTutorialController::CardTutorStepAsync() {
    using Hints = IBattleScreenHints;
    {
        const Hint points(_hints, &Hints::ShowApHint, &Hints::HideApHint);
        const Hint stats(_hints, &Hints::ShowStatsMask, &Hints::HideStatsMask);
        co_await UINavigation.ShowTutorialMessage("CardTutorialEntry", _ct)->Closed();
        co_await UINavigation.ShowTutorialMessage("AboutAp", _ct)->Closed();
    }
    _hints.ShowHoldCardHint(CardType::BasicAttack);
    const auto hold = UINavigation.ShowTutorialMessage("HoldCardForInfo", _ct);
    // Waits until the player opens a card's popup. Its close button is then disabled, because the
    // next two messages point at parts of the popup and need it open.
    const auto popup = co_await CardPopup.Consume(_ct);
    popup->DisableCloseButton();
    hold->Close();
    _hints.HideHoldCardHint(CardType::BasicAttack);
    {
        const Hint cost(*popup, &IBattleCardInfoPopup::ShowApHint, &IBattleCardInfoPopup::HideApHint);
        co_await UINavigation.ShowTutorialMessage("AboutCardAp", _ct)->Closed();
    }
    {
        const Hint damage(*popup, &IBattleCardInfoPopup::ShowDamageHint, &IBattleCardInfoPopup::HideDamageHint);
        co_await UINavigation.ShowTutorialMessage("AboutCardDamage", _ct)->Closed();
        popup->EnableCloseButton();
    }
    popup->HideSelf();
    co_await UINavigation.ShowTutorialMessage("DestroyAllEnemyInRoom", _ct)->Closed();
}

Task<> CardTutorialController::AddArcherTutorOnAim() {
    // Consumed once, so a single aim leads to the archer lesson. The tile is copied into the
    // queued function, which outlives this coroutine.
    const TilePosition target = co_await ArcherAim.Consume(_ct);
    _turnStartTasks.push_back([this, target] { return ArcherAimTutorStep(target); });
}

/// The turn begins in any case, also when a step fails.
Task<> CardTutorialController::TurnStartProcessing(Step<Unit>::Question turn) {
    const ScopedUse turnButtons(_battleScreen.TurnGate().Use());
    const ScopedUse hand(_battleScreen.HandGate().Use());
    const Answering moves(
        CanMove, [](const auto& question) { question.SetResult(false); }, _ct);
    // The destructor completes the turn on a normal exit and on an exception alike. Being declared
    // after the gates and the move answers, it is destroyed before them, so the turn is completed
    // while they are still held.
    struct Go {
        const Step<Unit>::Question& Turn;
        ~Go() { Turn.Complete(); }
    } const go{turn};
    // Looping over the member itself would break when ArcherAimTutorStep pushes into it during the
    // loop. If an archer aims before the next turn start, that start plays the StrongAttack slot
    // and then the aim lesson, and the following one plays the grenade lesson.
    const auto steps = std::exchange(_turnStartTasks, {});   // what they add is for the turn after this one
    for (const auto& step : steps) co_await step();
}

Task<> CardTutorialController::AddSlot(CardType type) {
    // The deck gets two copies first, then the hand gets a slot for the card. The step ends when
    // the screen has taken the card, so later hints can point at it.
    for (int i = 0; i < 2; ++i) _hero->CardDeckService().AddCard({type, 1});
    co_await _battleScreen.TakeNewCardAsync(Ref(&_hero->CardHandService().AddSlot(type)), _ct);
}

Task<> CardTutorialController::ArcherAimTutorStep(TilePosition target) {
    const Hint area(_hints, &IBattleScreenHints::ShowArcherAimArea, &IBattleScreenHints::HideArcherAimArea, target);
    co_await UINavigation.ShowTutorialMessage("ArcherAimAreaNeedMove", _ct)->Closed();
    _turnStartTasks.push_back([this] { return GrenadeTutorStep(); });
}

Task<> CardTutorialController::GrenadeTutorStep() {
    co_await AddSlot(CardType::Grenade);
    // Remembers whether an area was shown, so that it is hidden below only in that case.
    const bool archers = ShowArcherArea();
    _hints.ShowCardHighlight(CardType::Grenade, false);
    co_await UINavigation.ShowTutorialMessage("Grenade", _ct)->Closed();
    _hints.HideCardHighlight(CardType::Grenade);
    if (archers) _hints.HideSquareArea();
}

bool CardTutorialController::ShowArcherArea() {
    std::vector<TilePosition> archers;
    for (const auto& enemy : _tileMap.GetAllObjects(Faction::Villain)) {
        if (enemy->CombatType() == CombatType::Range) archers.push_back(enemy->Transform().ToTile());
    }
    if (archers.empty()) return false;
    // The area is given by two tiles. A lone archer supplies both, which marks just its own tile;
    // with three or more archers, those after the second are left out.
    _hints.ShowSquareArea(archers.front(), archers.size() > 1 ? archers[1] : archers.front());
    return true;
}

}   // namespace battle
