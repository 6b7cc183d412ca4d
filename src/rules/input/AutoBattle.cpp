#include "rules/input/AutoBattle.h"

#include <algorithm>

#include "base/log/EngineLog.h"
#include "rules/CardType.h"
#include "rules/LevelEnd.h"
#include "rules/abilities/AbilitiesHandler.h"
#include "rules/abilities/AbilityController.h"
#include "rules/abilities/CardHandService.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/input/PlayerInputController.h"
#include "rules/map/AbilityAreas.h"
#include "rules/map/Health.h"
#include "rules/map/ITileMap.h"
#include "rules/records/Stun.h"
#include "rules/run/BattleRun.h"
#include "rules/turns/PlayStep.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/IHeroView.h"
#include "rules/view/IPlayerMarkersPresenter.h"

namespace battle {

namespace {

/// Mines hurt nobody whom they are aimed at, and he stuns nobody who resists it.
bool IsWeapon(const Ref<IHandSlot>& slot) {
    const IAbilityCard* card = slot->AbilityCard();
    return card && card->Damage() > 0 && card->Type() != CardType::Mine && card->Type() != CardType::Stun;
}

}   // namespace

/// A blink over a part of a walk.
struct AutoBattle::Shortcut {
    Ref<IHandSlot> Slot;
    TileMapArea Area;
    std::ptrdiff_t First, Last;   // the steps that it saves
};

AutoBattle::AutoBattle(Ref<AutoBattlePlanner> planner, HeroPresenter& hero, ITileMap& tileMap,
                       AbilitiesHandler& abilitiesHandler, PlayerInput& playerInput, IBattleScreen& battleScreen,
                       IPlayerMarkersPresenter& markersPresenter, ILevelCompleteHandler& levelCompleteHandler,
                       IBattleProgressReceiver& battleProgressReceiver, CancellationToken battle)
    : _planner(std::move(planner)),
      _hero(hero),
      _tileMap(tileMap),
      _abilitiesHandler(abilitiesHandler),
      _playerInput(playerInput),
      _battleScreen(battleScreen),
      _markersPresenter(markersPresenter),
      _levelCompleteHandler(levelCompleteHandler),
      _battleProgressReceiver(battleProgressReceiver),
      _battle(std::move(battle)) {}

Task<> AutoBattle::PlayTurnAsync(CancellationToken ct) {
    _sync.SetCanInterrupt(false);
    SetMoveInput();   // ends a gesture that the player has begun
    _markersPresenter.HideMoveArea();
    bool hasPlayed = false;
    while (!ct.IsCancelled()) {
        AutoBattleAction action;
        try {
            action = co_await _planner->ChooseAsync(ct);
        } catch (const OperationCancelled&) {}
        if (ct.IsCancelled()) break;
        if (action.Slot && EngineLog::Filter() == LogLevel::Log) EngineLog::Info("Auto battle: " + action.ToString());
        if (!action.Slot && co_await TryTakeNewHand()) continue;
        hasPlayed |= bool(action.Slot);
        const bool acted = co_await Act(std::move(action));
        if (co_await _levelCompleteHandler.TryCompleteLevelAsync()) co_return;
        if (!acted || _hero.HasStatus<StunStatus>()) {
            _handWasUseless = !hasPlayed;
            _sync.SetCanInterrupt(true);
            _playerInput.OnEndTurn();
            co_return;
        }
    }
    if (!_playerInput.InputController()) co_return;   // the battle is over
    SetMoveInput();
    _sync.SetCanInterrupt(true);
}

/// With nothing but healing in his hand he would run from his foes for ever. One turn he gives the hand: they may come
/// near enough.
Task<bool> AutoBattle::TryTakeNewHand() {
    if (!std::exchange(_handWasUseless, false)) co_return false;
    if (std::ranges::any_of(_hero.CardHandService().CardsInHand(), IsWeapon)) co_return false;
    _sync.SetCanInterrupt(true);
    const bool taken = co_await _playerInput.TryDropHand();
    _sync.SetCanInterrupt(false);
    if (taken) _markersPresenter.HideMoveArea();
    co_return taken;
}

/// Plays the card, or walks when there is none. False when nothing has come of it: nothing would the next time either.
Task<bool> AutoBattle::Act(AutoBattleAction action) {
    const int points = _hero.ActionPointsService().Point();
    const TileMapRectTransform from = _hero.Transform();
    const Path path = action.Slot ? action.Path : _planner->ChooseWalk();
    try {
        co_await MoveAsync(path);
        // Something on the way may have taken his points; then he thinks again.
        if (action.Slot && action.Slot->EnoughAp() && _hero.Transform().ToTile() == action.TilePosition) {
            if (path.Exist() && co_await _levelCompleteHandler.TryCompleteLevelAsync()) co_return true;
            co_await UseSlotAsync(action.Slot, action.AffectedArea);
            co_return true;
        }
    } catch (const AutoBattleActionException&) {   // so he does here
    }
    co_return _hero.ActionPointsService().Point() != points || _hero.Transform() != from;
}

/// Goes along the path, with a blink where that is cheaper. Raises `AutoBattleActionException` when something stops
/// him.
Task<> AutoBattle::MoveAsync(Path path) {
    if (path.NoPath()) co_return;
    _markersPresenter.HideMoveArea();
    if (const auto blink = FindBlink(path)) {
        const auto begin = path.Points.begin();
        const TilePosition landing = begin[blink->Last].ToTile();
        co_await WalkAsync(Path({begin, begin + blink->First}, true));
        if (!blink->Slot->EnoughAp()) throw AutoBattleActionException();
        co_await UseSlotAsync(blink->Slot, blink->Area);
        const bool isOver = co_await _levelCompleteHandler.TryCompleteLevelAsync();
        if (isOver || _hero.Transform().ToTile() != landing) throw AutoBattleActionException();
        path.Points.erase(begin, begin + blink->Last + 1);
    }
    co_await WalkAsync(path);
}

Task<> AutoBattle::WalkAsync(Path path) {
    if (path.NoPath()) co_return;
    const TilePosition end = path.Points.back().ToTile();
    const bool stopped = co_await _hero.MoveByPathAsync(std::move(path), _battle);
    if (stopped || _hero.Transform().ToTile() != end) throw AutoBattleActionException();
}

/// The earliest blink that saves more steps than it costs, as far as it reaches.
std::optional<AutoBattle::Shortcut> AutoBattle::FindBlink(const Path& path) const {
    const auto hand = _hero.CardHandService().CardsInHand();
    const auto slot = std::ranges::find_if(hand, [](const Ref<IHandSlot>& each) {
        return each->EnoughAp() && each->AbilityCard()->Type() == CardType::Blink;
    });
    if (slot == hand.end()) return {};
    const AbilityController& ability = _abilitiesHandler.GetAbilityController(**slot);
    const AbilityAreaCalculator& calculator = ability.AreaCalculator();
    const auto steps = path.Points.begin();
    const auto count = std::ssize(path.Points);
    for (std::ptrdiff_t first = 0; first < count; ++first) {
        const TileMapRectTransform& start = first == 0 ? _hero.Transform() : steps[first - 1];
        const TileMapArea reach = calculator.GetUseArea(_tileMap, start);
        for (std::ptrdiff_t last = count - 1; last >= first + ability.Cost(); --last) {
            const TilePosition landing = steps[last].ToTile();
            if (!reach.Contains(landing)) continue;
            return Shortcut{*slot, calculator.GetAffectedArea(_tileMap, start, TileMapRectTransform(landing)), first,
                            last};
        }
    }
    return {};
}

Task<> AutoBattle::UseSlotAsync(Ref<IHandSlot> slot, TileMapArea area) {
    co_await _battleScreen.DropCardAsync(slot, _battle);
    _battle.ThrowIfCancelled();
    _markersPresenter.HideMoveArea();
    const Ref<AbilityController> ability(&_abilitiesHandler.GetAbilityController(*slot));
    _hero.ActionPointsService().SpendPoints(ability->Cost());
    _battleProgressReceiver.OnUseAbility(ability->Card().Type());
    co_await PlayStep(ability->Use(area, _battle), _battle, "the effect of a card");
    _hero.HeroView().AlignToClosestSide();
    _hero.DropCard(*slot);
    co_await _battleScreen.TakeNewCardAsync(slot, _battle);
}

void AutoBattle::SetMoveInput() {
    if (auto* controller = _playerInput.InputController()) controller->SetMoveInput();
}

}   // namespace battle
