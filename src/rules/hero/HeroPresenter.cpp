#include "rules/hero/HeroPresenter.h"

#include "base/Numbers.h"
#include "base/tasks/Combine.h"
#include "rules/ITurn.h"
#include "rules/PlayStep.h"
#include "rules/statuses/StatusRecords.h"
#include "rules/view/INotificationView.h"

namespace battle {

namespace {

constexpr int kActionPoints = 5;
constexpr float kRollFactor = 1.5f;
constexpr float kPushSpeed = 7;   // whatever the battle's pace

}   // namespace

HeroPresenter::HeroPresenter(HeroModel& model, IBattleStartCardSet& startCards, const ICardsService& cards,
                             ITileMap& tileMap, ITimeModel& battleTime, IHeroView& view, IBattleSounds& sounds,
                             INotificationView& notificationView, IEnemyDeathTrigger& enemyDeaths, Random& random,
                             Lazy<IHeroObserver> observer)
    : TileMapMovable(tileMap, Ref<ITileMapMovableView>(&view), battle::Faction::Hero, battle::CombatType::Mixed,
                     {1, 1}),
      _model(model),
      _battleTime(battleTime),
      _notificationView(notificationView),
      _observer(observer),
      _view(&view),
      _cardDamage(New<AbilityDamageCalculator>()),
      _points(New<battle::ActionPointsService>(kActionPoints)),
      _health(New<battle::HealthService>(model.MaxHp, model.CurrentHp)),
      _statuses(New<HeroStatusPresenter>(*this, notificationView, sounds, enemyDeaths)),
      _cardCost(New<CardCostCalculator>(*_statuses)),
      _deck(New<battle::CardDeckService>(cards, startCards.Deck(), *_cardCost, *_cardDamage, random)),
      _hand(New<battle::CardHandService>(*_deck, startCards.Hand(), *_points)),
      _damage(New<battle::DamageCalculator>(*this, *_statuses)) {
    _view->SetPresenter(*this);
    for (const auto& status : model.Statuses) {
        if (As<IDungeonEnemyStatus>(status.Get())) continue;
        Forget(_statuses->TryAddStatus(status), "a status that the hero brings along");
    }
    for (const auto& status : model.Statuses) {
        if (const auto* resistance = As<IDamageResistanceStatus>(status.Get())) {
            _damage->Add(resistance->GetModificator());
        }
    }
    Bind(*_statuses);
}

void HeroPresenter::Dispose() {
    _deck->Dispose();
    _statuses->Dispose();
}

// The turn

Task<bool> HeroPresenter::OnTurnEntry(CancellationToken ct) {
    const bool skip = HasStatus<StunStatus>();
    if (!skip) {
        _points->RegenPoints();
        _deck->OnStartOfTurn();
    }
    _wasMovement = false;
    co_await _statuses->OnTurnStart(ct);
    co_return skip;
}

Task<> HeroPresenter::AddActionPoint(int count, bool showNotification) {
    _points->ChangePoints(count);
    // It stays to be read while the player goes on.
    if (showNotification)
        ForgetCosmetic(_notificationView.ShowNotification(NotificationType::Trick, count), "won points");
    return Task<>::Done();
}

bool HeroPresenter::TryDropHand() {
    if (!CanDropCard()) return false;
    _hand->DropHand();
    _points->SpendPoints(_model.DropCost);
    return true;
}

Task<> HeroPresenter::TryAddStatus(Ref<IStatus> status, CancellationToken ct) {
    return _statuses->TryAddStatus(std::move(status), std::move(ct));
}

// Moves

Task<> HeroPresenter::SpawnHero(TilePosition position, CancellationToken ct, bool enableEffects) {
    co_await PlaceAsync(position, ct);
    if (enableEffects) co_await _view->PlaySpawn(position, ct);
}

void HeroPresenter::StepAction() {
    _wasMovement = true;
    _points->SpendPoints(1);
}

Task<> HeroPresenter::MoveByPathAsync(TilePosition target, CancellationToken ct) {
    co_await MoveByPathAsync(Map().GetPath(Transform(), GetTransformForPosition(target)), ct);
}

Task<bool> HeroPresenter::MoveByPathAsync(Path path, CancellationToken ct) {
    if (!CanMove()) co_return false;   // else one step is heard
    struct Walking {
        IHeroView& View;
        explicit Walking(IHeroView& view) : View(view) { View.StartMoveAnimation(); }
        ~Walking() { View.StopMoveAnimation(); }
    } const walking(*_view);
    const float timeScale = co_await _battleTime.RunningTimeScaleAsync(ct);
    co_return co_await MoveAsync(std::move(path), timeScale * MoveSpeed, ct);
}

Task<> HeroPresenter::RollForwardAsync(TileMapRectTransform oldTransform, CancellationToken ct, int steps) {
    const auto shift = (Transform() - oldTransform) * static_cast<float>(steps);
    const TileMapRectTransform to = GetTransformForPosition((Transform() + shift).ToTile());
    if (to == Transform() || !Map().IsValidAndFree(to)) co_return;

    const float speed = co_await _battleTime.RunningTimeScaleAsync(ct) * kRollFactor;
    struct Rolling {
        IHeroView& View;
        explicit Rolling(IHeroView& view) : View(view) { View.StartRollAnimation(); }
        ~Rolling() { View.StopRollAnimation(); }
    } const rolling(*_view);
    const auto effect = _view->PlayEffectAsync("ice_roll", ct, {{"ice_roll", 0}});
    co_await WhenAll(RollAsync(to, speed, ct), PlayOnce(effect));
}

// Damage, death and resurrection

Task<> HeroPresenter::InflictDamage(DamageInfo damage, CancellationToken ct) {
    if (Immortality) co_return;
    while (_isDying) {
        if (!co_await ResurrectTask()) throw OperationCancelled{};
    }
    const bool killed = co_await Inflict(std::move(damage), ct);
    co_await Finish(killed, ct);
}

/// True when this hit killed.
Task<bool> HeroPresenter::Inflict(DamageInfo damage, CancellationToken ct) {
    const CalculatorResult hit = _damage->GetDamage(damage);
    if (_health->IsFatalDamage(hit.Damage)) _isDying = true;
    const bool killed = _health->InflictDamage(hit.Damage);
    // What cannot be shown must not matter here: until his death is told, every other hit on him waits.
    co_await PlayStep(ShowHit(hit, ct), {}, "a hit on the hero");
    _endInflictDamage.Raise();
    co_return killed;
}

Task<> HeroPresenter::ShowHit(CalculatorResult hit, CancellationToken ct) {
    for (const std::string& effect : hit.EffectIds) {
        ForgetCosmetic(PlayOnce(_view->PlayEffectAsync(effect, ct)), "the effect of a hit on the hero");
    }
    if (!hit.ActivateBlock) {
        ForgetCosmetic(_view->TryPlayDamageEffect(hit.Damage, ct), "the hero's damage number");
        co_await _view->DamageAnimation();
    } else if (!IsDead()) {
        co_await _view->BlockAnimation(hit.Damage > 0);
    }
}

Task<> HeroPresenter::Finish(bool killed, CancellationToken ct) {
    if (killed) {
        co_await PlayStep([this] { return _view->DeathAnimation(); }, {}, "the hero's death");
        co_await _observer->HeroDeath();
    } else {
        co_await _observer->HeroDamage();
    }
    ct.ThrowIfCancelled();
}

Task<> HeroPresenter::TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source,
                                       CancellationToken ct, int distance) {
    const TileMapRectTransform initial = Transform();
    const TileMapRectTransform step = (initial - source).Normalized();
    for (int pushed = 0; pushed < distance && !IsDead(); ++pushed) {
        const TileMapRectTransform target = GetTransformForPosition((Transform() + step).ToTile());
        if (!Map().IsValidAndFree(target)) break;
        co_await MoveWithoutPlaceAsync(target, kPushSpeed, ct);
        // Somebody else may have been pushed there meanwhile.
        Place(Map().IsValidAndFree(target) ? target : Transform());
    }
    const bool killed = co_await Inflict(makeDamage(), ct);
    // His death comes first: a mine where he has landed would wait for the answer to his resurrection, which only his
    // death asks for.
    if (killed) co_await Finish(true, ct);
    if (Transform() != initial && !IsDead()) co_await PlaceAsync(Transform(), ct);
    if (!killed) co_await Finish(false, ct);
}

void HeroPresenter::Kill(CancellationToken ct) {
    const int all = Saturate(std::int64_t{CurrentHp()} + _health->CurrentShield());
    const DamageInfo deadly(all, {}, EffectAttribute::Pure);
    Forget(TryMoveAndDamage([deadly] { return deadly; }, Transform(), std::move(ct), 0), "killing the hero");
}

Task<> HeroPresenter::Heal(int value, CancellationToken ct) {
    co_await _view->PlayHealEffect(ct);
    _health->Heal(value);
}

Task<> HeroPresenter::ShowRising() {
    const Task<> effect = PlayOnce(_view->PlayEffectAsync("heal", {}));
    Forget(_view->PlayHealEffect({}), "healing the revived hero");
    co_await WhenAll(effect, _view->ResurrectAsync());
}

Task<> HeroPresenter::Resurrect() {
    _health->Resurrect();
    co_await PlayStep(ShowRising(), {}, "the hero's resurrection");
    if (IsDead()) co_return;   // killed again while he rose: that death has an answer of its own
    _isDying = false;
    // The next question stands before those who waited go on: one of them may kill him again.
    std::exchange(_resurrection, CompletionSource<bool>()).TrySetResult(true);
}

}   // namespace battle
