/*
 * Runs the standard melee turn: find the closest hero, strike, walk, strike again. Finding,
 * walking and striking all measure by the same attack area, so they agree on when the unit is near
 * enough.
 */
#include "rules/ai/MeleeAIController.h"

namespace battle {

ClosestObjectResult MeleeAIController::GetPathToTarget() const {
    return TileMap().GetClosestTarget(Transform(), Faction::Hero, *_shapes.AttackArea);
}

bool MeleeAIController::NeedMove() const { return !CanStrike(GetPathToTarget().TileMapObject); }

Task<> MeleeAIController::MoveToTarget(CancellationToken ct) {
    // Passed as functions, so that need and path can be worked out anew from the unit's current
    // place.
    return TryMoveAsync([this] { return NeedMove(); }, [this] { return GetPathToTarget().Path; }, ct);
}

Task<> MeleeAIController::TurnImpl(CancellationToken ct) {
    // Chosen once for both blows, while the walk looks up the closest hero again.
    const Ref<ITileMapObject> target(GetPathToTarget().TileMapObject);
    // The first blow is free to a unit without points.
    if (CanStrike(target.Get())) co_await MakeAttack(target, ct);
    if (!Controller().AttackPoints().EnoughPoints(1)) co_return;
    co_await MoveToTarget(ct);
    if (CanStrike(target.Get())) co_await MakeAttack(target, ct);
}

Task<> MeleeAIController::MakeAttack(Ref<ITileMapObject> target, CancellationToken ct) {
    ct.ThrowIfCancelled();
    Controller().LookAt(target->Transform());
    const auto showEffect = [this, ct] {
        if (!_shapes.AttackEffect.empty()) {
            ForgetCosmetic(PlayOnce(View().PlayEffectAsync(_shapes.AttackEffect, ct)), "effect of a blow");
        }
        // Already finished, so Strike has no effect to wait for.
        return Task<>::Done();
    };
    co_await Strike(DamageAreaOf(*target), View().AttackAnimation(ct), _shapes.Attribute, ct, showEffect);
}

}   // namespace battle
