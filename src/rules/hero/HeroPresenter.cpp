/*
 * Runs the hero in battle and joins his health, armour, statuses, action points, deck and hand, to
 * which the card and point calls are passed on. A hit goes through Inflict, which applies and
 * shows it, and then Finish, which tells the observer of a wound or a death. From a fatal hit
 * until Resurrect succeeds `_isDying` stays set, and InflictDamage makes later hits wait for the
 * answer. TryMoveAndDamage uses the same two steps, with a slide before the hit and the landing
 * after it.
 */
#include "rules/hero/HeroPresenter.h"

#include "base/Numbers.h"
#include "base/tasks/Combine.h"
#include "rules/LevelEnd.h"
#include "rules/abilities/AbilityDamageCalculator.h"
#include "rules/abilities/CardDeckService.h"
#include "rules/abilities/CardHandService.h"
#include "rules/hero/HeroStatusPresenter.h"
#include "rules/hero/StartCardSet.h"
#include "rules/records/Choices.h"
#include "rules/records/DamageCalculator.h"
#include "rules/records/Defence.h"
#include "rules/records/Stun.h"
#include "rules/records/Units.h"
#include "rules/run/BattleRun.h"
#include "rules/turns/PlayStep.h"
#include "rules/view/IHeroView.h"
#include "rules/view/INotificationView.h"

namespace battle {

namespace {

constexpr int kActionPoints = 5;

}   // namespace

// Later members are built from earlier ones: the statuses go into the cost calculator, that into
// the deck, and the deck into the hand. C++ initialises members in the order of their declaration,
// so the class has to declare them in this order too.
HeroPresenter::HeroPresenter(HeroModel& model, BattleStartCardSet& startCards, const ICardsService& cards,
                             ITileMap& tileMap, ITimeModel& battleTime, IHeroView& view, IBattleSounds& sounds,
                             INotificationView& notificationView, IEnemyDeathTrigger& enemyDeaths, Random& random,
                             Lazy<IHeroObserver> observer)
    : Unit(tileMap, battleTime, Ref<IUnitView>(&view), battle::Faction::Hero, battle::CombatType::Mixed, {1, 1},
           New<battle::HealthService>(model.MaxHp, model.CurrentHp)),
      _model(model),
      _notificationView(notificationView),
      _observer(observer),
      _view(&view),
      _cardDamage(New<AbilityDamageCalculator>()),
      _points(New<battle::ActionPointsService>(kActionPoints)),
      _statuses(New<HeroStatusPresenter>(*this, notificationView, sounds, enemyDeaths)),
      _cardCost(New<CardCostCalculator>(*_statuses)),
      _deck(New<battle::CardDeckService>(cards, startCards.Deck, *_cardCost, *_cardDamage, random)),
      _hand(New<battle::CardHandService>(*_deck, startCards.Hand, *_points)) {
    Bind(*_statuses);
    _view->SetPresenter(*this);
    for (const auto& status : model.Statuses) {
        // The enemies' roster summons, the armour resists, and the deck has been changed already.
        const TypeKey kind = status->Kind();
        const bool isOthers = As<IDungeonEnemyStatus>(status.Get()) || kind == KeyOf<SummonMobStatus>() ||
                              kind == KeyOf<DamageResistanceStatus>() || kind == KeyOf<RandomCardStatus>() ||
                              kind == KeyOf<RandomUpgradeStatus>();
        if (isOthers) continue;
        Forget(_statuses->TryAddStatus(status), "a status that the hero brings along");
    }
    // Goes over the whole list again and asks by interface, so it also reaches the resistances
    // that the first loop passed over.
    for (const auto& status : model.Statuses) {
        if (const auto* resistance = As<IDamageResistanceStatus>(status.Get()))
            Armour().Add(resistance->GetModificator());
    }
}

HeroPresenter::~HeroPresenter() = default;

void HeroPresenter::Dispose() {
    if (!BeginDispose()) return;
    // The deck's cost calculator was built on the statuses, so the deck goes before them.
    _deck->Dispose();
    _statuses->Dispose();
}

// The turn

Task<bool> HeroPresenter::OnTurnEntry(CancellationToken ct) {
    // Read before the statuses hear of the new turn: should the stun end there, this turn is
    // skipped all the same.
    const bool skip = HasStatus<StunStatus>();
    if (!skip) {
        // A stunned turn brings no points and no start of turn for the deck, though the statuses
        // below are still told of it.
        _points->RegenPoints();
        _deck->OnStartOfTurn();
    }
    _wasMovement = false;
    co_await _statuses->OnTurnStart(ct);
    co_return skip;
}

Task<> HeroPresenter::OnTurnEnd(CancellationToken ct) { return _statuses->OnTurnEnd(std::move(ct)); }

// Points and cards

bool HeroPresenter::TrySpendAp(int count) { return _points->TrySpend(count); }

Task<> HeroPresenter::AddActionPoint(int count, bool showNotification) {
    // The points change at once, whether or not the caller waits; only the notification is left to
    // the returned task.
    _points->ChangePoints(count);
    return showNotification ? _notificationView.TellAsync(NotificationType::Trick, count) : Task<>::Done();
}

// The card leaves by the way of a played one, and no points are spent here.
void HeroPresenter::DropCard(IHandSlot& slot) { _hand->CardPlayed(slot); }
bool HeroPresenter::CanDropCard() const { return _points->EnoughPoints(_model.DropCost); }

bool HeroPresenter::TryDropHand() {
    // Asked before anything changes, so a hero short of points keeps both his cards and his
    // points.
    if (!CanDropCard()) return false;
    _hand->DropHand();
    _points->SpendPoints(_model.DropCost);
    return true;
}

void HeroPresenter::UpdateCards() { _hand->UpdateSlots(); }
void HeroPresenter::SetSuperDamageCard(bool on) { _deck->SetSuperDamageCard(on); }
void HeroPresenter::SetFreeCard(bool on) { _deck->SetFreeCard(on); }

Task<> HeroPresenter::TryAddStatus(Ref<IStatus> status, CancellationToken ct) {
    return _statuses->TryAddStatus(std::move(status), std::move(ct));
}

// Moves

Task<> HeroPresenter::SpawnHero(TilePosition position, CancellationToken ct, bool enableEffects) {
    co_await PlaceAsync(position, ct);
    if (enableEffects) co_await _view->PlaySpawn(position, ct);
}

// One point is enough because StepAction takes one at a time: 3 points allow three steps.
bool HeroPresenter::CanMove() const { return _points->Point() > 0; }

void HeroPresenter::StepAction() {
    _wasMovement = true;
    _points->SpendPoints(1);
}

Task<> HeroPresenter::MoveByPathAsync(TilePosition target, CancellationToken ct) {
    // The bool of the other overload is dropped, so callers of this one are not told when he
    // lacked the points to move.
    co_await MoveByPathAsync(Map().GetPath(Transform(), GetTransformForPosition(target)), ct);
}

Task<bool> HeroPresenter::MoveByPathAsync(Path path, CancellationToken ct) {
    if (!CanMove()) co_return false;   // else one step is heard
    co_return co_await WalkAsync(std::move(path), ct);
}

// Damage, death and resurrection

// A heal that lands on a dead hero must not save him as a living one, or a restart would revive him for free.
int HeroPresenter::CurrentHp() const { return IsDead() ? 0 : Health().CurrentHealth(); }
bool HeroPresenter::IsDead() const { return Health().IsDead(); }

Task<> HeroPresenter::InflictDamage(DamageInfo damage, CancellationToken ct) {
    if (Immortality) co_return;
    // A loop and not a single check: when two hits have waited, the first to go on may kill him
    // again, and the second must then wait for the next answer. An answer of false ends the hit as
    // cancelled.
    while (_isDying) {
        if (!co_await ResurrectTask()) throw OperationCancelled{};
    }
    const bool killed = co_await Inflict(std::move(damage), ct);
    co_await Finish(killed, ct);
}

/// True when this hit killed.
Task<bool> HeroPresenter::Inflict(DamageInfo damage, CancellationToken ct) {
    // Armour comes first; the fatal test and the loss of health both use its result.
    const CalculatorResult hit = Armour().GetDamage(damage);
    // Marked before the health changes, so that whatever reacts to the change already finds him
    // dying. It is not cleared when the hit ends, only by a resurrection.
    if (Health().IsFatalDamage(hit.Damage)) _isDying = true;
    const bool killed = Health().InflictDamage(hit.Damage);
    // What cannot be shown must not matter here: until his death is told, other hits on him wait.
    co_await PlayStep(ShowHit(hit, ct), {}, "a hit on the hero");
    RaiseEndOfHit();
    co_return killed;
}

Task<> HeroPresenter::Finish(bool killed, CancellationToken ct) {
    if (killed) {
        co_await PlayStep([this] { return _view->DeathAnimation(); }, {}, "the hero's death");
        co_await _observer->HeroDeath();
    } else {
        co_await _observer->HeroDamage();
    }
    // The token is asked last, so the death or the wound is reported even when the hit was
    // cancelled meanwhile.
    ct.ThrowIfCancelled();
}

Task<> HeroPresenter::TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source,
                                       CancellationToken ct, int distance) {
    const TileMapRectTransform initial = Transform();
    co_await SlideAwayAsync(source, distance, ct);
    // The damage is made only after the slide, so it can depend on where he came to rest.
    const bool killed = co_await Inflict(makeDamage(), ct);
    // His death comes first: a mine where he has landed would wait for the answer to his resurrection, which only his
    // death asks for.
    if (killed) co_await Finish(true, ct);
    // He enters the new tile only if he really moved and is alive. One who was killed and has
    // risen again while Finish waited counts as alive, so the tile still acts on him.
    if (Transform() != initial && !IsDead()) co_await PlaceAsync(Transform(), ct);
    if (!killed) co_await Finish(false, ct);
}

void HeroPresenter::Kill(CancellationToken ct) {
    // The hit has to cover health and shield together: 30 and 12 make 42. The sum is made in 64
    // bits because two large ints could overflow.
    const int all = Saturate(std::int64_t{CurrentHp()} + Health().CurrentShield());
    const DamageInfo deadly(all, {}, EffectAttribute::Pure);
    // A distance of 0 asks for no slide, and while his place is unchanged no tile is entered
    // again.
    Forget(TryMoveAndDamage([deadly] { return deadly; }, Transform(), std::move(ct), 0), "killing the hero");
}

Task<> HeroPresenter::Heal(int value, CancellationToken ct) {
    // Health grows only after the effect has ended, so a wait that throws heals nothing.
    co_await _view->PlayHealEffect(ct);
    Health().Heal(value);
}

Task<> HeroPresenter::ShowRising() {
    const Task<> effect = PlayOnce(_view->PlayEffectAsync("heal", {}));
    // Not waited for, so it cannot hold up the rising; the other effect and the view's own
    // animation are.
    ForgetCosmetic(_view->PlayHealEffect({}), "healing the revived hero");
    co_await WhenAll(effect, _view->ResurrectAsync());
}

Task<> HeroPresenter::Resurrect() {
    // Health comes back before the show, so a hit that does not wait, such as a knockback, can
    // kill him again while he rises.
    Health().Resurrect();
    co_await PlayStep(ShowRising(), {}, "the hero's resurrection");
    // `_isDying` stays set on this way out, so the waiting hits go on waiting.
    if (IsDead()) co_return;   // killed again while he rose: that death has an answer of its own
    // Cleared before the answer is given: a waiter may resume inside TrySetResult, and would
    // otherwise find him still dying and wait again.
    _isDying = false;
    // The next question stands before those who waited go on: one of them may kill him again.
    std::exchange(_resurrection, CompletionSource<bool>()).TrySetResult(true);
}

}   // namespace battle
