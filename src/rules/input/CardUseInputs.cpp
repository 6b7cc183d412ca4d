#include "rules/input/CardUseInputs.h"

#include <algorithm>

#include "base/tasks/Combine.h"
#include "rules/abilities/AbilityController.h"
#include "rules/abilities/PossibleDamageView.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/map/AbilityAreas.h"
#include "rules/map/Health.h"
#include "rules/map/ITileMap.h"
#include "rules/map/ITileMapObject.h"
#include "rules/run/BattleRun.h"
#include "rules/turns/ITutorialController.h"
#include "rules/turns/PlayStep.h"
#include "rules/view/IBattleScreen.h"
#include "rules/view/IHeroView.h"
#include "rules/view/IPlayerMarkersPresenter.h"

namespace battle {

// CardPlay

void CardPlay::Take(Ref<IHandSlot> slot, AbilityController& ability) {
    _slot = std::move(slot);
    _ability = Ref(&ability);
    _useArea = ability.AreaCalculator().GetUseArea(_tileMap, _hero.Transform());
    _markersPresenter.ShowAimArea(_useArea);
}

void CardPlay::ShowCost() {
    _battleScreen.UpdatePossibleAp(_ability->Cost());
    _battleScreen.UpdatePossibleHp(_ability->HealValue());
}

void CardPlay::Aim(const TileTouchData& touch) {
    AimAt(touch.ToRectTransform());
    const ITile& seen = *touch.Seen();
    const ITileMapObject* foe = seen.Object();
    if (!foe || (_valid && _tileMap.IsAreaContainTileOfObject(foe->Transform(), _affectedArea))) return;

    const auto own = foe->Transform().Tiles();
    std::vector<TilePosition> tiles(own.begin(), own.end());
    const TilePosition nearest = seen.Position();
    std::ranges::stable_sort(tiles, {}, [nearest](TilePosition tile) { return (tile - nearest).Magnitude(); });
    for (const TilePosition tile : tiles) {
        AimAt(TileMapRectTransform(tile));
        if (_valid) return;
    }
    AimAt(touch.ToRectTransform());   // a card for free tiles
    if (!_valid) AimAt(TileMapRectTransform(nearest));
}

void CardPlay::AimAt(const TileMapRectTransform& target) {
    const AbilityAreaCalculator& calculator = _ability->AreaCalculator();
    _target = target;
    _affectedArea = calculator.GetAffectedArea(_tileMap, _hero.Transform(), _target);
    _valid = calculator.IsValidToUse(_tileMap, _useArea, _affectedArea);
}

void CardPlay::ShowPreview(CancellationToken ct) {
    ShowCost();
    if (_valid) {
        _possibleDamageView.ShowDamage(_affectedArea, *_ability, std::move(ct));
        if (const int loss = OwnLoss(); loss > 0) _battleScreen.UpdatePossibleHp(-loss);
    } else {
        _possibleDamageView.HideDamage();   // nobody would be hit
    }
    // An aim that hits nothing is still seen under the finger.
    const bool nothing = !_valid && !_affectedArea.NotEmpty();
    _markersPresenter.ShowUsePreview(nothing ? TileMapArea({_target.ToTile()}, _target) : _affectedArea, _valid);
}

/// A blast does not spare who throws it.
int CardPlay::OwnLoss() const {
    if (_ability->Damage() < 1) return 0;
    const AbilityUseInfo use = _ability->GetUseInfo(_affectedArea);
    for (const auto& target : use.Damageables()) {
        if (As<HeroPresenter>(target.Get()) == &_hero)
            return _hero.GetPossibleDamage(use.DamageInfo) - _hero.HealthService().CurrentShield();
    }
    return 0;
}

void CardPlay::HidePreview() {
    _battleScreen.UpdatePossibleAp(0);
    _battleScreen.UpdatePossibleHp(0);
    _possibleDamageView.HideDamage();
    _markersPresenter.HideUsePreview();
}

void CardPlay::HideAimArea() { _markersPresenter.HideAimArea(); }

Task<bool> CardPlay::TryPayAsync(CancellationToken ct) {
    if (!_valid || !co_await _tutorialController.CanUseCardAsync(_affectedArea)) co_return false;
    ct.ThrowIfCancelled();
    // Another action may have begun, or the points gone, while the tutorial was asked.
    if (!_sync.CanInterrupt() || !_hero.TrySpendAp(_ability->Cost())) co_return false;
    _sync.SetCanInterrupt(false);
    co_await _battleScreen.DropCardAsync(_slot, ct);
    ct.ThrowIfCancelled();
    _hero.DropCard(*_slot);
    co_return true;
}

Task<> CardPlay::UseAbility() {
    _battleProgressReceiver.OnUseAbility(_ability->Card().Type());
    // The played card has gone, so the next one comes in any case. What it shows outlasts it: the next mode, which
    // cancels this one's token, must not cut off numbers, effects and sounds.
    co_await PlayStep(_ability->Use(_affectedArea, _battle), _battle, "the effect of a card");
    _hero.HeroView().AlignToClosestSide();
}

Task<> CardPlay::FinishAsync(CancellationToken ct) {
    co_await PlayStep([&] { return _battleScreen.TakeNewCardAsync(_slot, ct); }, ct, "the new card");
    co_await _tutorialController.CardUseEndAsync(true);
    ct.ThrowIfCancelled();
    _sync.SetCanInterrupt(true);
}

// CardDragUseInput

Task<> CardDragUseInput::StartAsync(Ref<IHandSlot> slot, AbilityController& ability, CancellationToken ct) {
    const Task<glm::vec2> release = ReleaseAsync(ct);
    _card->Take(slot, ability);
    // Stays on the token after this routine: the tutorial hears of a card that went back to the hand when the next mode
    // begins.
    auto notUsed = ct.Register([&tutorial = _tutorialController] {
        Forget(tutorial.CardDragEndAsync(false), "the tutorial after a card that was put back");
        Forget(tutorial.CardUseEndAsync(false), "the tutorial after a card that was put back");
    });
    co_await _tutorialController.CardDragAsync();
    ct.ThrowIfCancelled();
    co_await _tutorialController.CardUseStartAsync();

    TileTouchData touch;
    for (bool dragged = true; dragged;) {
        auto next = co_await FirstOf(release, _playerInput.ChannelCardDrag.NextAsync(ct));
        ct.ThrowIfCancelled();
        _sync.SetCanInterrupt(false);
        dragged = next.Is<1>();
        touch = _tileToScreenPoint.ScreenPointToTile(dragged ? next.Get<1>() : next.Get<0>());
        if (touch.Tile) _card->Aim(touch);
        if (dragged && touch.Tile) _card->ShowPreview(ct);
        else _card->HidePreview();
    }
    _sync.SetCanInterrupt(true);
    _card->HideAimArea();

    if (!touch.Tile || !co_await _card->TryPayAsync(ct)) co_return;
    notUsed.Remove();
    co_await _tutorialController.CardDragEndAsync(true);
    co_await _card->UseAbility();
    co_await _card->FinishAsync(ct);
}

/// Waits from the beginning, so that no release is missed while the tutorial holds the first steps.
Task<glm::vec2> CardDragUseInput::ReleaseAsync(CancellationToken ct) {
    co_return co_await _playerInput.ChannelCardDragEnd.NextAsync(ct);
}

// CardClickUseInput

Task<> CardClickUseInput::StartAsync(Ref<IHandSlot> slot, AbilityController& ability, CancellationToken ct) {
    _card->Take(slot, ability);
    _card->ShowCost();
    co_await _tutorialController.CardClickAsync();
    co_await _tutorialController.CardUseStartAsync();
    // Stays on the token after this routine, as for a dragged card.
    auto notUsed = ct.Register([&tutorial = _tutorialController] {
        Forget(tutorial.CardClickEndAsync(false), "the tutorial after a card that was put back");
        Forget(tutorial.CardUseEndAsync(false), "the tutorial after a card that was put back");
    });

    const bool confirmed = co_await AimAsync(ct);
    _card->HidePreview();
    _card->HideAimArea();
    if (!confirmed || !_sync.CanInterrupt() || !co_await _card->TryPayAsync(ct)) co_return;
    notUsed.Remove();
    co_await _card->UseAbility();
    co_await _tutorialController.CardClickEndAsync(true);
    ct.ThrowIfCancelled();
    co_await _card->FinishAsync(ct);
}

/// Each tap aims, until the player agrees or declines.
Task<bool> CardClickUseInput::AimAsync(CancellationToken ct) {
    TileTouchData touch = co_await _playerInput.ChannelTileClick.NextAsync(ct);
    for (;;) {
        _card->Aim(touch);
        _card->ShowPreview(ct);
        CancellationSource prompt(ct);
        auto next = co_await FirstOf(ConfirmTask(prompt.Token()), _playerInput.ChannelTileClick.NextAsync(ct));
        ct.ThrowIfCancelled();
        if (next.Is<0>()) co_return next.Get<0>();
        prompt.Cancel();   // closes it: the new aim has one of its own
        touch = next.Get<1>();
    }
}

Task<bool> CardClickUseInput::ConfirmTask(CancellationToken ct) {
    if (!_battle.Settings.UseConfirms) co_return true;
    const auto center = _card->AffectedArea().MassCenter();
    if (!center) co_return false;
    co_return co_await _confirmPresenter.AbilityConfirmedAsync(_tileToScreenPoint.FloatTileToScreen(*center), ct);
}

}   // namespace battle
