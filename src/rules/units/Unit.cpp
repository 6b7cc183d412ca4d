/*
 * Moves a unit across the tile map and shows the hits it takes, while the base class does the
 * moving and the view does the showing. Walking and rolling wait for the battle's time scale
 * before they move, and a looping animation is tied to the coroutine's scope. `ShowHit` gets a
 * finished calculation and only displays it, through either the block or the damage effect. Status
 * and damage queries need `Bind` to have run first.
 */
#include "rules/units/Unit.h"

#include "base/tasks/Combine.h"
#include "rules/ITimeModel.h"
#include "rules/map/Health.h"
#include "rules/records/DamageCalculator.h"
#include "rules/records/Defence.h"
#include "rules/records/Units.h"
#include "rules/view/IUnitView.h"

namespace battle {

namespace {

constexpr float kPushSpeed = 7;   // whatever the battle's pace

}   // namespace

// The base is initialised first and gets `view` unmoved; only afterwards is it moved into `_view`.
Unit::Unit(ITileMap& tileMap, ITimeModel& battleTime, Ref<IUnitView> view, battle::Faction faction,
           battle::CombatType combatType, GridSize size, Ref<HealthService> health)
    : TileMapMovable(tileMap, view, faction, combatType, size),
      _battleTime(battleTime),
      _view(std::move(view)),
      _health(std::move(health)) {}

Unit::~Unit() = default;

// Until this has run `_statuses` and `_damage` are null, and `FindStatus`, `HeldStatuses`,
// `GetPossibleDamage` and `Armour` dereference them unchecked.
void Unit::Bind(StatusPresenter& statuses) {
    _statuses = &statuses;
    _damage = New<DamageCalculator>(*this, statuses);
}

int Unit::MaxHp() const { return _health->MaxHealth(); }
int Unit::GetPossibleDamage(const DamageInfo& damage) const { return _damage->GetPossibleDamage(damage); }

// Ways

/// Keeps a looping animation running.
class Unit::Looping {
public:
    using Switch = void (IAnimationsPresenter::*)();
    Looping(const Unit& unit, Switch start, Switch stop) : _unit(unit), _stop(stop) { (*unit._view.*start)(); }
    Looping(const Looping&) = delete;
    ~Looping() {
        if (!_unit._disposed) (*_unit._view.*_stop)();   // else the view may be another unit's by now
    }

private:
    const Unit& _unit;
    Switch _stop;
};

void Unit::StopMoveAnimation() { _view->StopMoveAnimation(); }

bool Unit::Flies() const { return HasStatus<FlyStatus>(); }

Task<bool> Unit::WalkAsync(Path path, CancellationToken ct) {
    // Lives in the coroutine's frame, so the animation also stops when the walk is cancelled or
    // throws.
    const Looping walking(*this, &IAnimationsPresenter::StartMoveAnimation, &IAnimationsPresenter::StopMoveAnimation);
    // Read once for the whole path: at a scale of 2 the unit walks at 3 * 2 = 6.
    const float speed = WalkSpeed * co_await _battleTime.RunningTimeScaleAsync(ct);
    co_return co_await MoveAsync(std::move(path), speed, ct);
}

Task<> Unit::RollForwardAsync(TileMapRectTransform oldTransform, CancellationToken ct, int steps) {
    if (IsDead() || !Transform().Valid) co_return;
    // The last displacement, repeated `steps` times: from (2,3) to (3,3) with 2 steps, the shift
    // is (2,0) and the target (5,3).
    const GridPoint shift = (Transform().FloatPosition - oldTransform.FloatPosition) * static_cast<float>(steps);
    const TileMapRectTransform to(Transform().FloatPosition + shift, Size());
    // The unit's own place is ignored, since the target may overlap it.
    if (to == Transform() || !Map().IsValidAndFreeWithObjectIgnore(to, Transform())) co_return;

    const float speed = RollSpeed() * co_await _battleTime.RunningTimeScaleAsync(ct);
    const Looping rolling(*this, &IAnimationsPresenter::StartRollAnimation, &IAnimationsPresenter::StopRollAnimation);
    const auto effect = _view->PlayEffectAsync("ice_roll", ct, {{"ice_roll", 0}});
    co_await WhenAll(RollAsync(to, speed, ct), PlayOnce(effect));
}

Task<> Unit::SlideAwayAsync(TileMapRectTransform source, int distance, CancellationToken ct) {
    // Fixed before the loop, so every push keeps the first direction. With a distance of 3 and the
    // third tile blocked, the unit moves two tiles and stops.
    const TilePosition step = (Transform() - source).ToTile().Normalized();
    for (int pushed = 0; pushed < distance && !IsDead(); ++pushed) {
        // Asked again for each tile, because size and statuses may change while the previous push
        // is awaited.
        if (Size() != GridSize{1, 1} || HasStatus<IgnoreAbilityMovingStatus>()) co_return;
        const TileMapRectTransform target = GetTransformForPosition(Transform().ToTile() + step);
        if (!Map().IsValidAndFree(target)) co_return;
        co_await MoveWithoutPlaceAsync(target, kPushSpeed, ct);
        if (!Transform().Valid) co_return;   // it died on the way, by something else
        // Somebody else may have been pushed there meanwhile.
        Place(Map().IsValidAndFree(target) ? target : Transform());
    }
}

// Hits

Task<> Unit::ShowHit(CalculatorResult hit, CancellationToken ct) {
    // Without `ct`: the turn may end with this blow, and what it did is still to be read.
    for (const std::string& effect : hit.EffectIds) {
        ForgetCosmetic(PlayOnce(_view->PlayEffectAsync(effect, {})), "the effect of a hit");
    }
    // A blocked hit shows no damage number; damage that still gets through, say 3, only turns on
    // the sound.
    if (hit.ActivateBlock) co_await PlayBlockEffect(hit.Damage > 0, ct);
    else co_await PlayDamageEffect(hit.Damage, ct);
}

Task<> Unit::PlayDamageEffect(int damage, CancellationToken ct) {
    ForgetCosmetic(_view->TryPlayDamageEffect(damage, {}), "the number of a hit");
    co_await _view->DamageAnimation(ct);
}

Task<> Unit::PlayBlockEffect(bool playDamageSound, CancellationToken ct) {
    if (!_health->IsDead()) co_await _view->BlockAnimation(playDamageSound, ct);
}

}   // namespace battle
