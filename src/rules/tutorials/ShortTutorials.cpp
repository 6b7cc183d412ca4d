/*
 * Holds several small tutorials, each a controller that overrides hooks of the turn flow to show
 * messages and hints. Some launch their script detached from FirstPlayerTurnStartAsync, so the
 * turn can begin while the script runs; others are awaited inside the hook and hold the flow until
 * their message is closed. Flags in ITutorialFlags record a finished lesson and are set after its
 * last wait, so a battle that ends midway leaves them unset. The endless battle also steps in at
 * the end of a turn and at a death, where it rescues the hero by killing all enemies.
 */
#include "rules/tutorials/ShortTutorials.h"

#include <numbers>

#include <glm/gtc/quaternion.hpp>

#include "base/tasks/Combine.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/abilities/CardDeckService.h"
#include "rules/abilities/CardHandService.h"
#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IEnemyModel.h"
#include "rules/flow/BattleEnd.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/input/PlayerInputController.h"
#include "rules/map/ITileMap.h"
#include "rules/tutorials/TutorialScript.h"
#include "rules/view/IBattleScreen.h"

namespace battle {

// Distant attack

DistantAttackTutorialController::DistantAttackTutorialController(IBattleUiNavigation& uiNavigation,
                                                                 IBattleScreen& battleScreen, IBattleScreenHints& hints,
                                                                 ITileMap& tileMap, ITutorialFlags& tutorialFlags,
                                                                 ITutorialEvents& events,
                                                                 Lazy<PlayerInputController> inputController,
                                                                 TutorialConfig config, CancellationToken ct)
    : DefaultTutorialController(uiNavigation, battleScreen, tileMap, tutorialFlags, events, config, ct),
      _battleScreen(battleScreen),
      _hints(hints),
      _inputController(inputController),
      _ct(std::move(ct)) {}

// Includes both cards that the script highlights later, so those hints have something in the hand
// to point at.
std::optional<std::vector<CardType>> DistantAttackTutorialController::StartHand() {
    return {{CardType::Grenade, CardType::StrongAttack, CardType::BasicAttack, CardType::BasicAttack}};
}

Task<> DistantAttackTutorialController::FirstPlayerTurnStartAsync() {
    Forget(StartTutorialAsync(), "the tutorial of distant attacks");
    return Task<>::Done();
}

Task<> DistantAttackTutorialController::StartTutorialAsync() {
    // Both gates are held for the whole script, so the player can neither play a card nor end the
    // turn until the last message is closed.
    const ScopedUse hand(_battleScreen.HandGate().Use());
    const ScopedUse turnButtons(_battleScreen.TurnGate().Use());
    _inputController->TryResetAutoBattle();
    {
        const Hint arena(_hints, &IBattleScreenHints::ShowArenaHighlight, &IBattleScreenHints::HideArenaHighlight);
        co_await UINavigation.ShowTutorialMessage("DistantAttack", _ct)->Closed();
    }
    _inputController->TryResetAutoBattle();   // its buttons are closed, but not `ToggleAutoBattle`
    // One list serves both loops, so exactly the cards that were highlighted are cleared again.
    constexpr CardType cards[] = {CardType::StrongAttack, CardType::Grenade};
    for (const CardType card : cards) _hints.ShowCardHighlight(card, true);
    co_await UINavigation.ShowTutorialMessage("DistantAttackCards", _ct)->Closed();
    for (const CardType card : cards) _hints.HideCardHighlight(card);
}

// Enemy info

EnemyInfoTutorialController::EnemyInfoTutorialController(IBattleUiNavigation& uiNavigation,
                                                         ITutorialFlags& tutorialFlags, IBattleScreen& battleScreen,
                                                         IBattleScreenHints& hints, ITileMap& tileMap,
                                                         Lazy<PlayerInputController> inputController,
                                                         CancellationToken ct)
    : _uiNavigation(uiNavigation),
      _tutorialFlags(tutorialFlags),
      _battleScreen(battleScreen),
      _hints(hints),
      _tileMap(tileMap),
      _inputController(inputController),
      _ct(std::move(ct)) {}

Task<> EnemyInfoTutorialController::FirstPlayerTurnStartAsync() {
    Forget(StartTutorial(), "the tutorial of enemy descriptions");
    return Task<>::Done();
}

Task<> EnemyInfoTutorialController::StartTutorial() {
    const ScopedUse hand(_battleScreen.HandGate().Use());
    const ScopedUse turnButtons(_battleScreen.TurnGate().Use());
    // Together with the two gates this refuses moves until the script ends, which also keeps the
    // hero in place while the description is open.
    const Answering moves(
        CanMove, [](const auto& question) { question.SetResult(false); }, _ct);
    _inputController->TryResetAutoBattle();
    // Throws when the level has no priest. The error ends this detached script and does not pass
    // through FirstPlayerTurnStartAsync.
    const Ref<ITileMapObject> priest = FindPriest();
    {
        const TilePosition tile = priest->Transform().ToTile();
        // The same tile is given for both corners, so the marked area is the priest's tile alone.
        const Hint area(_hints, &IBattleScreenHints::ShowSquareArea, &IBattleScreenHints::HideSquareArea, tile, tile);
        const auto message = _uiNavigation.ShowTutorialMessage("EnemyInfoTap", _ct);
        {
            // The tap belongs to the tutorial, which opens the description itself.
            const ScopedUse noDescription(_battleScreen.DescriptionGate().Use());
            co_await _hints.WaitClickAreaHint().WaitAsync(_ct);
        }
        message->Close();
    }
    // Started before the message and awaited after it, so the description is on its way when the
    // message that explains it appears. The script then ends only when both are finished.
    const Task<> description = _battleScreen.ShowDescriptionAsync(priest, _ct);
    co_await _uiNavigation.ShowTutorialMessage("EnemyInfoPopup", _ct)->Closed();
    co_await description;
    _tutorialFlags.Set(TutorialFlag::EnemyInfoTutorialPassed);
}

Ref<ITileMapObject> EnemyInfoTutorialController::FindPriest() const {
    // Objects that are not an EnemyController give a null cast and are passed over; the first
    // priest found is returned, even if there are several.
    for (const auto& object : _tileMap.GetAllObjects(Faction::Villain)) {
        const auto* enemy = As<EnemyController>(object.Get());
        if (enemy && enemy->Model().Type() == EnemyType::SkeletonPriest) return object;
    }
    throw std::runtime_error("The tutorial of enemy descriptions needs a SkeletonPriest in its level");
}

// Endless battle

EndlessBattleTutorialController::EndlessBattleTutorialController(
    IBattleUiNavigation& uiNavigation, ITutorialFlags& tutorialFlags, Lazy<HeroPresenter> hero, ITileMap& tileMap,
    Lazy<EnemyLifecycleController> enemies, IBattleScreenHints& hints, const ITurnLimit& turnLimit,
    Lazy<PlayerInputController> inputController, IBattleSounds& sounds, Frames& frames, CancellationToken ct)
    : _uiNavigation(uiNavigation),
      _tutorialFlags(tutorialFlags),
      _hero(hero),
      _tileMap(tileMap),
      _enemies(enemies),
      _hints(hints),
      _turnLimit(turnLimit),
      _inputController(inputController),
      _sounds(sounds),
      _frames(frames),
      _ct(std::move(ct)) {}

Task<> EndlessBattleTutorialController::FirstPlayerTurnStartAsync() {
    // Awaited rather than detached, so the hook finishes only when the message is closed. Once the
    // flag is set, the hook returns at once and leaves auto battle as it is.
    if (_tutorialFlags.IsSet(TutorialFlag::EndlessDungeonBattleMessageShown)) co_return;
    _inputController->TryResetAutoBattle();
    {
        const Hint turns(_hints, &IBattleScreenHints::ShowTurnCountMask, &IBattleScreenHints::HideTurnCountMask);
        co_await _uiNavigation.ShowTutorialMessage("EndlessDungeonBattle", _ct)->Closed();
    }
    _tutorialFlags.Set(TutorialFlag::EndlessDungeonBattleMessageShown);
}

Task<> EndlessBattleTutorialController::EndTurnAsync() {
    co_await TutorialController::EndTurnAsync();
    // The limit is read after the base class has finished its end of turn. With one turn left
    // nothing happens; at zero the same rescue runs as for a death.
    if (_turnLimit.TurnsLeft() <= 0) co_await TryReviewDeath();
}

/// Wrath falls on the last row, and all enemies die.
Task<bool> EndlessBattleTutorialController::TryReviewDeath() {
    co_await _uiNavigation.ShowTutorialMessage("EndlessDungeonDeath", _ct)->Closed();
    _sounds.PlaySound("event:/Combat/Abilities/titan", _ct);   // once for the whole row; its fist lands with the blow
    // Minus 90 degrees about the X axis turns the Z direction (0, 0, 1) into (0, 1, 0), so an
    // effect that points along Z points up.
    const auto upwards = glm::angleAxis(-std::numbers::pi_v<float> / 2, WorldPoint(1, 0, 0));
    std::vector<Task<>> shows;
    // Covers each tile of the row with the highest Z. On a map 5 wide and 8 long, that is X = 0 to
    // 4 at Z = 7, five effects in all.
    for (int x = 0; x < _tileMap.Width(); ++x) {
        const TilePosition tile{.Z = _tileMap.Length() - 1, .X = x};
        const auto wrath = _hero->HeroView().SpawnEffectAsync("titans_wrath_damage",
                                                              ITileMap::GetObjectPosition({1, 1}, tile), upwards, _ct);
        shows.push_back(PlayOnce(wrath));
    }
    // The effects are already playing, and the pause lets them run for a while before the enemies
    // die.
    co_await _frames.DelayAsync(1.5f, _ct);
    // The last blast of a bomb beside him would wait until he has risen, and he rises after this.
    const bool wasImmortal = std::exchange(_hero->Immortality, true);
    // Joins the deaths to the effects, so the single wait below covers both and immortality lasts
    // until all of them are done.
    shows.push_back(_enemies->KillAll(_ct, false));
    co_await WhenAll(std::move(shows));
    // Puts back the earlier value instead of plain false, so a hero who was immortal before the
    // rescue stays so.
    _hero->Immortality = wasImmortal;
    // A rescue that runs to its end reports true. EndTurnAsync ignores the result.
    co_return true;
}

// Ghouls

GhoulTutorialController::GhoulTutorialController(IBattleUiNavigation& uiNavigation, IBattleScreen& battleScreen,
                                                 ITileMap& tileMap, ITutorialFlags& tutorialFlags,
                                                 ITutorialEvents& events, TutorialConfig config, CancellationToken ct)
    : DefaultTutorialController(uiNavigation, battleScreen, tileMap, tutorialFlags, events, config, ct),
      _tutorialFlags(tutorialFlags),
      _ct(std::move(ct)) {}

Task<> GhoulTutorialController::BeforeTurnStartAsync() {
    // The base class does its preparations first. The notice is awaited after them, so this hook
    // does not finish until the player has closed it.
    co_await DefaultTutorialController::BeforeTurnStartAsync();
    if (_tutorialFlags.IsSet(TutorialFlag::GhoulBattleMessageShown)) co_return;
    co_await UINavigation.ShowTutorialMessage("GhoulNotification", _ct)->Closed();
    _tutorialFlags.Set(TutorialFlag::GhoulBattleMessageShown);
}

// Stun card

StunCardTutorialController::StunCardTutorialController(Lazy<HeroPresenter> hero, IBattleUiNavigation& uiNavigation,
                                                       IBattleScreenHints& hints, CancellationToken ct)
    : _hero(hero), _uiNavigation(uiNavigation), _hints(hints), _ct(std::move(ct)) {}

Task<> StunCardTutorialController::BeforeTurnStartAsync() {
    // The hook can run for many turns, but the exchange gives false only on the first call, so the
    // card is handed out once for this controller.
    if (!std::exchange(_cardGiven, true)) {
        // The deck receives the card before the hand is told to take one of that type.
        _hero->CardDeckService().AddCard({CardType::Stun, 1});
        _hero->CardHandService().DropAndTakeCard(CardType::Stun);
    }
    // Passes on the base class's task without being a coroutine itself, so the card is already in
    // place when the base preparations start.
    return TutorialController::BeforeTurnStartAsync();
}

Task<> StunCardTutorialController::FirstPlayerTurnStartAsync() {
    Forget(StartTutorialAsync(), "the tutorial of the stun card");
    return Task<>::Done();
}

Task<> StunCardTutorialController::StartTutorialAsync() {
    co_await _uiNavigation.ShowTutorialMessage("Berserkers", _ct)->Closed();
    // Switched on only after the first message has closed, so the highlight belongs to the message
    // about using the card.
    _hints.ShowCardHighlight(CardType::Stun, true);
    co_await _uiNavigation.ShowTutorialMessage("UseCardStun", _ct)->Closed();
    _hints.HideCardHighlight(CardType::Stun);
}

}   // namespace battle
