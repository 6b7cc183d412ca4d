#include "rules/enemies/EnemyController.h"

#include <glm/gtc/constants.hpp>

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "rules/ITurn.h"
#include "rules/PlayStep.h"

namespace battle {

namespace {

constexpr float kWalkFactor = 0.5f;
constexpr float kRollSpeed = 3;
constexpr float kPushSpeed = 7;   // whatever the battle's pace

WorldRotation LookingUp() { return glm::angleAxis(-glm::half_pi<float>(), WorldPoint(1, 0, 0)); }

}   // namespace

EnemyController::EnemyController(EnemySurroundings surroundings, Ref<IEnemyModel> model, Ref<IAIController> ai,
                                 Ref<IEnemyView> view, std::span<const Ref<IStatus>> dungeonStatuses)
    : TileMapMovable(surroundings.Map, view, battle::Faction::Villain, model->CombatType(), view->Size()),
      _surroundings(surroundings),
      _model(std::move(model)),
      _ai(std::move(ai)),
      _view(std::move(view)),
      _health(New<HealthService>(_model->Health(), _model->Health())),
      _attackDamage(New<AttackDamageCalculator>(_model->AttackDamage())),
      _statuses(New<EnemyStatusPresenter>(*this, *_model, *_attackDamage)),
      _damage(New<DamageCalculator>(*this, *_statuses)),
      _movementPoints(_model->Speed()),
      _attackPoints(_model->AttackPoints()) {
    for (const auto& status : _model->Statuses()) {
        if (const auto* resistance = As<IDamageResistanceStatus>(status.Get())) {
            _damage->Add(resistance->GetModificator());
        } else if (const auto* modificator = As<IDamageModificatorStatus>(status.Get())) {
            _attackDamage->Add(modificator->GetModificator());
        }
    }
    _statuses->AddStatuses(_model->Statuses());
    _statuses->AddStatuses(dungeonStatuses);
    Forget(ForEachValue(
               _model->SpeedBonus(), [this](int bonus) { _movementPoints.SetBonusPoints(bonus); }, _life.Token()),
           "speed bonus of an enemy");

    _ai->Initialize(surroundings.Map, *this);
    _view->SetPresenter(*this);
    Bind(*_statuses);
}

void EnemyController::Dispose() {
    if (std::exchange(_disposed, true)) return;
    _life.Cancel();
    _ai->Deinitialize();
    FreeTransform();
    _statuses->Dispose();
    _view->Dispose();
}

Task<> EnemyController::DelayAsync(float seconds, CancellationToken ct) const {
    co_await _surroundings.Frames.DelayAsync(seconds, ct);
}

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
    struct Walking {
        EnemyController& Unit;
        explicit Walking(EnemyController& unit) : Unit(unit) { Unit._view->StartMoveAnimation(); }
        ~Walking() {
            if (!Unit._disposed) Unit._view->StopMoveAnimation();   // else the view may be another unit's by now
        }
    } const walking(*this);
    const float speed = EnemySpeed * co_await BattleTime().RunningTimeScaleAsync(ct) * kWalkFactor;
    const bool stopped = co_await MoveAsync(std::move(path), speed, ct);
    if (IsDead()) throw EnemyDeadException();
    co_return stopped;
}

Task<> EnemyController::RollForwardAsync(TileMapRectTransform oldTransform, CancellationToken ct, int steps) {
    if (IsDead() || !Transform().Valid) co_return;
    const GridPoint shift = (Transform().FloatPosition - oldTransform.FloatPosition) * static_cast<float>(steps);
    const TileMapRectTransform to(Transform().FloatPosition + shift, Size());
    if (to == Transform() || !Map().IsValidAndFreeWithObjectIgnore(to, Transform())) co_return;

    const float speed = co_await BattleTime().RunningTimeScaleAsync(ct) * kRollSpeed;
    struct Rolling {
        EnemyController& Unit;
        explicit Rolling(EnemyController& unit) : Unit(unit) { Unit._view->StartRollAnimation(); }
        ~Rolling() {
            if (!Unit._disposed) Unit._view->StopRollAnimation();
        }
    } const rolling(*this);
    const auto effect = _view->PlayEffectAsync("ice_roll", ct, {{"ice_roll", 0}});
    co_await WhenAll(RollAsync(to, speed, ct), PlayOnce(effect));
}

// Damage and death

Ref<IEffectHandler> EnemyController::ShowPossibleDamage(const DamageInfo& damage, CancellationToken ct) {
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
    if (IsDead()) co_return false;

    const CalculatorResult hit = _damage->GetDamage(damage);
    const bool killed = _health->InflictDamage(hit.Damage);
    // What cannot be shown must not keep a dead enemy on the map: the battle could never be won.
    co_await PlayStep(ShowHit(hit, killed, ct), ct, "a hit on an enemy");
    if (_disposed) co_return false;
    co_await PlayStep([&] { return _ai->AfterDamageAsync(ct); }, ct, "an enemy after a hit");
    _endInflictDamage.Raise();
    co_return killed;
}

Task<> EnemyController::ShowHit(CalculatorResult hit, bool killed, CancellationToken ct) {
    for (const std::string& effect : hit.EffectIds) {
        ForgetCosmetic(PlayOnce(_view->PlayEffectAsync(effect, ct)), "effect of a hit on an enemy");
    }
    if (!hit.ActivateBlock) {
        ForgetCosmetic(_view->TryPlayDamageEffect(hit.Damage, ct), "damage number of an enemy");
        co_await _view->DamageAnimation(ct);
    } else if (!killed) {
        co_await _view->BlockAnimation(hit.Damage > 0, ct);
    }
}

Task<> EnemyController::TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform source,
                                         CancellationToken ct, int distance) {
    if (IsDead()) co_return;
    const TileMapRectTransform initial = Transform();
    const TilePosition step = (initial - source).ToTile().Normalized();
    for (int pushed = 0; pushed < distance; ++pushed) {
        if (Size() != GridSize{1, 1} || HasStatus<IgnoreAbilityMovingStatus>()) break;
        const TileMapRectTransform target = GetTransformForPosition(Transform().ToTile() + step);
        if (!Map().IsValidAndFree(target)) break;
        co_await MoveWithoutPlaceAsync(target, kPushSpeed, ct);
        if (IsDead()) co_return;   // by something else, while it slid
        // Somebody else may have been pushed there meanwhile.
        Place(Map().IsValidAndFree(target) ? target : Transform());
    }
    const bool killed = co_await Inflict(makeDamage(), ct);
    if (_disposed) co_return;
    if (Transform().Valid && Transform() != initial)
        co_await PlayStep([this, ct] { return PlaceAsync(Transform(), ct); }, ct, "where an enemy lands");
    if (killed) co_await OnDeath(ct, false);
}

Task<> EnemyController::Heal(int value, CancellationToken ct) {
    if (value < 1 || IsDead()) co_return;
    co_await _view->TryPlayHealEffect(value, ct);
    if (!IsDead()) _health->Heal(value);
}

Task<> EnemyController::SelfDeathAsync(CancellationToken ct) {
    if (IsDead()) co_return;
    _leaving = true;
    try {
        co_await OnDeath(ct, true);
    } catch (const OperationCancelled&) {
        EngineLog::Info("Death cancelled");
    }
}

Task<> EnemyController::OnDeath(CancellationToken ct, bool selfDeath) {
    if (_surroundings.Observer.ResurrectEnemies()) {
        _leaving = false;
        _health->Resurrect();
        co_return;
    }
    co_await PlayStep([&] { return _ai->BeforeDeathAsync(ct); }, ct, "the last action of an enemy");
    if (_disposed) co_return;
    co_await PlayStep([&] { return _view->DeathAnimation(ct, selfDeath); }, ct, "the death of an enemy");
    if (_disposed) co_return;
    const TileRange tiles = Transform().Tiles();
    FreeTransform();
    co_await PlayStep([&] { return _ai->AfterDeathAsync(ct, tiles); }, ct, "what an enemy leaves behind");
    co_await _surroundings.Observer.EnemyDeath(Ref<IEnemyController>(this), selfDeath, tiles.First());
}

Task<> EnemyController::TryAddStatus(Ref<IStatus> status, CancellationToken ct) {
    if (!IsDead()) co_await _statuses->TryAddStatus(std::move(status), ct);
}

// Coming and staying

Task<> EnemyController::PlaySpawnEffect(CancellationToken ct, float delayBetweenEffectAndAnimation,
                                        std::function<void()> onObjectSpawn) {
    const ScopedDispose effect(_view->SpawnEffectAsync("spawn", Transform(), LookingUp(), ct));
    co_await _surroundings.Frames.DelayAsync(delayBetweenEffectAndAnimation, ct);
    if (_disposed) co_return;
    onObjectSpawn();
    co_await _view->SpawnAnimationAsync(ct);
}

Task<> EnemyController::CompleteBattle(CancellationToken ct, bool cycleAnimation) {
    co_await _view->VictoryAnimation();
    ct.ThrowIfCancelled();
    if (cycleAnimation) ForgetCosmetic(StartCycle(ct), "celebrating enemy");
}

Task<> EnemyController::StartCycle(CancellationToken ct) {
    while (!_disposed) {
        co_await _surroundings.Frames.NextAsync(ct);   // a view may complete at once
        co_await _view->VictoryAnimation();
    }
}

}   // namespace battle
