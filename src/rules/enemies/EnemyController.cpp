/*
 * Runs the life of one enemy: its turns, the hits it takes, its death and its celebration, leaving
 * decisions to the AI and pictures to the view. `TakeATurn` wraps `MakeTurn` in the start and end
 * of the statuses. Damage goes through `Inflict`, which applies armour, takes health and lets the
 * AI react; its callers then run `OnDeath` if the hit killed. Since the unit can die or be
 * disposed during a wait, state is asked again after waits: `IsDead` before acting on,
 * `IsDisposed` where a dead unit still has steps to finish.
 */
#include "rules/enemies/EnemyController.h"

#include <fmt/format.h>
#include <glm/gtc/constants.hpp>

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "base/tasks/Frames.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/enemies/AttackDamageCalculator.h"
#include "rules/enemies/EnemyStatusPresenter.h"
#include "rules/enemies/IAIController.h"
#include "rules/enemies/IEnemySpawner.h"
#include "rules/records/DamageCalculator.h"
#include "rules/records/Defence.h"
#include "rules/records/Stun.h"
#include "rules/turns/PlayStep.h"
#include "rules/view/IEnemyView.h"

namespace battle {

namespace {

// A turn of minus ninety degrees about X takes the Z axis (0, 0, 1) to (0, 1, 0), so an effect
// that points along Z points upwards.
WorldRotation LookingUp() { return glm::angleAxis(-glm::half_pi<float>(), WorldPoint(1, 0, 0)); }

}   // namespace

// `Unit` is built first, while `model` and `view` still hold their values; only then are they
// moved into the members. The later members read `_model`, so it must stay declared before them in
// the header.
EnemyController::EnemyController(EnemySurroundings surroundings, Ref<IEnemyModel> model, Ref<IAIController> ai,
                                 Ref<IEnemyView> view, std::span<const Ref<IStatus>> dungeonStatuses)
    : Unit(surroundings.Map, surroundings.BattleTime, view, battle::Faction::Villain, model->CombatType(), view->Size(),
           New<HealthService>(model->Health(), model->Health())),
      _surroundings(surroundings),
      _model(std::move(model)),
      _ai(std::move(ai)),
      _view(std::move(view)),
      _attackDamage(New<AttackDamageCalculator>(_model->AttackDamage())),
      _statuses(New<EnemyStatusPresenter>(*this, *_model, *_attackDamage)),
      _movementPoints(_model->Speed()),
      _attackPoints(_model->AttackPoints()) {
    Bind(*_statuses);
    for (const auto& status : _model->Statuses()) {
        if (const auto* resistance = As<IDamageResistanceStatus>(status.Get())) {
            Armour().Add(resistance->GetModificator());
        } else if (const auto* modificator = As<IDamageModificatorStatus>(status.Get())) {
            _attackDamage->Add(modificator->GetModificator());
        }
    }
    _statuses->AddStatuses(_model->Statuses());
    _statuses->AddStatuses(dungeonStatuses);
    Forget(ForEachValue(
               _model->SpeedBonus(), [this](int bonus) { _movementPoints.SetBonusPoints(bonus); }, _life.Token()),
           "speed bonus of an enemy");

    // Comes after the parts above are built, since the AI and the view receive this unit itself
    // and may use it at once.
    _ai->Initialize(surroundings.Map, *this);
    _view->SetPresenter(*this);
}

EnemyController::~EnemyController() = default;

void EnemyController::Dispose() {
    // A second call ends here. The AI is released while the map place and the view still exist,
    // because its clean-up may use them, as the closing of a portal does.
    if (!BeginDispose()) return;
    _life.Cancel();
    _ai->Deinitialize();
    FreeTransform();
    _statuses->Dispose();
    _view->Dispose();
}

const ReactiveProperty<int>& EnemyController::Damage() const { return _attackDamage->Damage(); }

std::string EnemyController::ToString() const {
    return fmt::format("{} {} {}", EnumText(_model->Type()), _model->Level(), Transform().ToString());
}

Task<> EnemyController::DelayAsync(float seconds, CancellationToken ct) const {
    co_await _surroundings.Frames.DelayAsync(seconds, ct);
}

Task<> EnemyController::AimAsync(TilePosition tile) { return _surroundings.Observer.AimAsync(tile); }

void EnemyController::TurnTo(GridPoint direction) {
    // Looks at a one-tile target beside itself: from (4, 2) the direction (0, 1) gives (4, 3).
    LookAt(TileMapRectTransform(Transform().FloatPosition + direction, {1, 1}));
}

bool EnemyController::CanRotate() const { return !_model->IsSpecialObject(); }

// The turn

Task<> EnemyController::TakeATurn(CancellationToken ct) {
    if (IsDead()) co_return;
    co_await _statuses->OnTurnStart(ct);
    if (IsDead()) co_return;
    co_await MakeTurn(ct);
    if (IsDead()) co_return;
    co_await _statuses->OnTurnEnd(ct);
}

Task<> EnemyController::MakeTurn(CancellationToken ct) {
    _movementPoints.RegenPoints();
    _attackPoints.RegenPoints();
    // Asked after the points have been regained, so a unit that skips its action still has them.
    // `TakeATurn` goes on to the end of its statuses all the same.
    if (HasStatus<SkipTurnStatus>()) co_return;
    co_await _ai->TakeATurn(ct);
}

Task<> EnemyController::AfterTurn(CancellationToken ct) { co_await _ai->AfterTurn(ct); }

// Ways

void EnemyController::StepAction() {
    if (!_ignoreMovementPoints) _movementPoints.SpendPoints(1);
}

Task<bool> EnemyController::TryMoveAsync(Path path, CancellationToken ct) {
    if (path.NoPath()) co_return false;
    const bool stopped = co_await WalkAsync(std::move(path), ct);
    if (IsDead()) throw EnemyDeadException();
    co_return stopped;
}

// Damage and death

Ref<IEffectHandler> EnemyController::ShowPossibleDamage(const DamageInfo& damage, CancellationToken ct) {
    // Damage beyond the health left is shown as 0: 5 health against 8 damage gives 0, not -3.
    const int left = std::max(0, CurrentHp() - GetPossibleDamage(damage));
    return _view->PlayEffectAsync("possible_hp", std::move(ct), {{"hp", left}});
}

Task<> EnemyController::InflictDamage(DamageInfo damage, CancellationToken ct) {
    if (IsDead()) co_return;
    if (co_await Inflict(std::move(damage), ct)) co_await OnDeath(ct, false);
}

/// True when this hit killed. Two hits may overlap here: only one of them kills.
Task<bool> EnemyController::Inflict(DamageInfo damage, CancellationToken ct) {
    co_await _ai->BeforeDamageAsync(ct);
    // The AI's preparation may take time, and another hit may kill meanwhile. Between this check
    // and the loss of health there must be no further wait, or two hits could both go on.
    if (IsDead()) co_return false;

    const CalculatorResult hit = Armour().GetDamage(damage);
    const bool killed = Health().InflictDamage(hit.Damage);
    // What cannot be shown must not keep a dead enemy on the map: the battle could never be won.
    co_await PlayStep(ShowHit(hit, ct), ct, "a hit on an enemy");
    // A disposed unit reports no kill even if this hit took its last health, so the caller does
    // not start `OnDeath` for it.
    if (IsDisposed()) co_return false;
    co_await PlayStep([&] { return _ai->AfterDamageAsync(ct); }, ct, "an enemy after a hit");
    RaiseEndOfHit();
    co_return killed;
}

Task<> EnemyController::TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source,
                                         CancellationToken ct, int distance) {
    if (IsDead()) co_return;
    const TileMapRectTransform initial = Transform();
    co_await SlideAwayAsync(source, distance, ct);
    if (IsDead()) co_return;   // by something else, while it slid
    // The damage is made only after the slide, so it can depend on where the unit ended up. A
    // killed unit is still placed there before `OnDeath` reads its tiles.
    const bool killed = co_await Inflict(makeDamage(), ct);
    if (IsDisposed()) co_return;
    if (Transform().Valid && Transform() != initial)
        co_await PlayStep([this, ct] { return PlaceAsync(Transform(), ct); }, ct, "where an enemy lands");
    if (killed) co_await OnDeath(ct, false);
}

Task<> EnemyController::Heal(int value, CancellationToken ct) {
    if (value < 1 || IsDead()) co_return;
    co_await _view->TryPlayHealEffect(value, ct);
    // Asked again because the unit may have died during the effect, and a heal must not give
    // health to a dead one.
    if (!IsDead()) Health().Heal(value);
}

Task<> EnemyController::SelfDeathAsync(CancellationToken ct) {
    if (IsDead()) co_return;
    // Makes `IsDead` true at once though health is left, so hits, heals and statuses arriving
    // during the death are ignored. It stays set if the death is cancelled.
    _leaving = true;
    try {
        co_await OnDeath(ct, true);
    } catch (const OperationCancelled&) {
        EngineLog::Info("Death cancelled");
    }
}

Task<> EnemyController::OnDeath(CancellationToken ct, bool selfDeath) {
    if (_surroundings.Observer.ResurrectEnemies()) {
        // Undoes both ways of dying: the flag from `SelfDeathAsync` and the health used up by a
        // hit. No part of the death has been played by then.
        _leaving = false;
        Health().Resurrect();
        co_return;
    }
    co_await PlayDeathEffect(ct, selfDeath);
    if (IsDisposed()) co_return;
    // Read before the place is given up, since the AI and the observer still need it. The tiles
    // are already free when `AfterDeathAsync` runs.
    const TileRange tiles = Transform().Tiles();
    FreeTransform();
    co_await PlayStep([&] { return _ai->AfterDeathAsync(ct, tiles); }, ct, "what an enemy leaves behind");
    co_await _surroundings.Observer.EnemyDeath(Ref(this), selfDeath, tiles.First());
}

Task<> EnemyController::PlayDeathEffect(CancellationToken ct, bool selfDeath) {
    co_await PlayStep([&] { return _ai->BeforeDeathAsync(ct); }, ct, "the last action of an enemy");
    if (IsDisposed()) co_return;
    co_await PlayStep([&] { return _view->DeathAnimation(ct, selfDeath); }, ct, "the death of an enemy");
}

Task<> EnemyController::PlayAbilityEffect(CancellationToken ct) {
    const auto roar = _view->SpawnEffectAsync("roar", Transform(), _view->Rotation(), ct);
    const ScopedDispose hold(roar);
    const auto ability = co_await _view->PlayAbility(ct);
    co_await WhenAll(roar->ShowingEnds(), ability->EndOfAnimation());
}

Task<> EnemyController::TryAddStatus(Ref<IStatus> status, CancellationToken ct) {
    if (!IsDead()) co_await _statuses->TryAddStatus(std::move(status), ct);
}

// Coming and staying

Task<> EnemyController::PlaySpawnEffect(CancellationToken ct, float delayBetweenEffectAndAnimation,
                                        std::function<void()> onObjectSpawn) {
    const ScopedDispose effect(_view->SpawnEffectAsync("spawn", Transform(), LookingUp(), ct));
    co_await _surroundings.Frames.DelayAsync(delayBetweenEffectAndAnimation, ct);
    if (IsDisposed()) co_return;
    onObjectSpawn();
    co_await _view->SpawnAnimationAsync(ct);
}

Task<> EnemyController::CompleteBattle(CancellationToken ct, bool cycleAnimation) {
    co_await _view->VictoryAnimation();
    // `VictoryAnimation` takes no token, so a cancellation during it is noticed only here, before
    // the endless part starts.
    ct.ThrowIfCancelled();
    if (cycleAnimation) ForgetCosmetic(StartCycle(ct), "celebrating enemy");
}

Task<> EnemyController::StartCycle(CancellationToken ct) {
    while (!IsDisposed()) {
        // Without this wait a view that completes at once would keep the loop from ever giving
        // control back. It is also the point where the token ends the cycle.
        co_await _surroundings.Frames.NextAsync(ct);   // a view may complete at once
        co_await _view->VictoryAnimation();
    }
}

}   // namespace battle
