/*
 * Runs the common part of a unit's turn: `TakeATurn` decides whether the unit acts at all, and the
 * derived `TurnImpl` builds its action from the move and blow routines here. `Initialize` must
 * come first, because those routines reach the map and the unit through the pointers it stores.
 * `TryMoveAsync`, `TryRetreat` and `Strike` check for death after their waits; the exception then
 * leaves the whole action, and `TakeATurn` does not catch it.
 */
#include "rules/ai/AIController.h"
#include "rules/records/Stun.h"

#include "base/tasks/Combine.h"

namespace battle {

void AIController::Initialize(ITileMap& tileMap, EnemyController& controller) {
    _tileMap = &tileMap;
    _controller = &controller;
    if (_model->EnemyMode() == EnemyMode::Elite) _eliteEffect = View().PlayEffectAsync("elite_effect", {});
}

void AIController::Deinitialize() {
    // The exchange empties the field first, so a second call disposes nothing.
    if (const auto effect = std::exchange(_eliteEffect, nullptr)) effect->Dispose();
}

Task<> AIController::TakeATurn(CancellationToken ct) {
    ct.ThrowIfCancelled();
    // `IgnoreStunStatus` wins over a stun: a unit with both still acts.
    const bool stunned = Controller().HasStatus<StunStatus>() && !Controller().HasStatus<IgnoreStunStatus>();
    if (!stunned) co_await TurnImpl(ct);
}

void AIController::ThrowIfDead() const {
    if (Controller().IsDead()) throw EnemyDeadException();
}

DamageInfo AIController::Hit(EffectAttribute attribute) const {
    return {Controller().Damage().Value(), Transform(), attribute};
}

bool AIController::IsTargetInArea(const ITileMapObject* target, const IAreaCalculator& area) const {
    return TileMapAreaUtils::IsObjectInArea(TileMap(), Transform(), target, area);
}

float AIController::GetDistance(const ITileMapObject& target) const {
    return TileMap().GetDistance(target.Transform(), Transform());
}

ITileMapObject* AIController::Hero() const {
    const auto heroes = TileMap().GetAllObjects(Faction::Hero);
    return heroes.empty() ? nullptr : heroes.front().Get();   // the map keeps him
}

Task<> AIController::TryMoveAsync(std::function<bool()> needMove, PathSource getPathToTarget, CancellationToken ct,
                                  Gait gait) {
    ct.ThrowIfCancelled();   // the blow before may have ended the battle
    for (bool stopped = true; stopped;) {
        // Asked anew in each pass, because a stopped move leaves the unit on another tile than the
        // old path assumed.
        const Path path = getPathToTarget();
        if (!needMove() || !Controller().CanMove() || !path.Exist()) co_return;
        stopped = gait == Gait::Jump ? co_await Controller().TryJumpMoveAsync(path, Controller().BattleTime(), ct)
                                     : co_await Controller().TryMoveAsync(path, ct);
        ThrowIfDead();
    }
}

Task<> AIController::TryRetreat(TileMapRectTransform threat, int steps, float targetDistance, CancellationToken ct) {
    co_await Controller().TryMoveAsync(TileMap().GetRetreatPath(Transform(), threat, steps, targetDistance), ct);
    ThrowIfDead();
}

Task<> AIController::Strike(TileMapArea area, PlayingAnimation animation, EffectAttribute attribute,
                            CancellationToken ct, std::function<Task<>()> atCast) {
    View().ShowDamageArea(area);
    const auto playing = co_await animation;
    co_await playing->WaitEvent(AnimationEventType::Cast, ct);
    ThrowIfDead();
    // Started before the damage and waited for together with it, so the two may overlap.
    const Task<> shown = atCast ? atCast() : Task<>::Done();
    View().TryHideDamageArea();
    co_await WhenAll(TileMapAreaUtils::DamageArea(TileMap(), area, Hit(attribute), ct), playing->EndOfAnimation(),
                     shown);
    ThrowIfDead();
    // Reached only by a survivor: a unit that its own blow kills leaves by the exception above.
    Controller().AttackPoints().SpendPoints(1);
}

Task<> AIController::KnockBack(TileMapArea area, DamageInfo hit, CancellationToken ct) {
    std::vector<Task<>> hits;
    // The list is made once, before the first push, so a unit pushed onto another tile of the area
    // is not hit twice.
    for (const auto& unit : TileMapAreaUtils::GetAllDamageable(area, TileMap())) {
        // The source is dereferenced, so the hit must carry one.
        hits.push_back(unit->TryMoveAndDamage([hit] { return hit; }, *hit.Source, ct, 1));
    }
    return WhenAll(std::move(hits));
}

}   // namespace battle
