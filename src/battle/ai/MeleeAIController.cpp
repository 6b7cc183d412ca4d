/*
 * Plays the turn of a unit that walks to its closest hero-side target and strikes it. TurnImp
 * strikes if the target is already in reach, then moves and strikes again if points remain. The
 * unit's shapes set both the reach and the tiles that a blow hurts.
 */
#include "battle/ai/MeleeAIController.h"

#include "base/tasks/Combine.h"

namespace battle {

ClosestObjectResult MeleeAIController::GetPathToTarget() const {
    return TileMap().GetClosestTarget(Transform(), Faction::Hero, *_shapes.AttackArea);
}

bool MeleeAIController::NeedMove() const {
    return !IsTargetInArea(GetPathToTarget().TileMapObject, *_shapes.AttackArea);
}

Task<> MeleeAIController::TurnImp(CancellationToken ct) {
    // Both blows go to the target chosen here, while the move looks for the closest one afresh.
    const Ref<ITileMapObject> target(GetPathToTarget().TileMapObject);
    // The first blow is free to a unit without points.
    if (IsTargetInArea(target.Get(), *_shapes.AttackArea)) co_await MakeAttack(target, ct);
    if (!Controller().AttackPoints().EnoughPoints(1)) co_return;
    co_await TryMoveAsync([this] { return NeedMove(); }, [this] { return GetPathToTarget().Path; }, ct);
    if (IsTargetInArea(target.Get(), *_shapes.AttackArea)) co_await MakeAttack(target, ct);
}

Task<> MeleeAIController::MakeAttack(Ref<ITileMapObject> target, CancellationToken ct) {
    ct.ThrowIfCancelled();
    Controller().LookAt(target->Transform());
    // Fixed before the animation starts, so the tiles shown are the tiles hurt.
    const TileMapArea area = _shapes.DamageArea->GetEffectedArea(TileMap(), Transform(), target->Transform());
    View().ShowDamageArea(area);

    const auto animation = co_await View().AttackAnimation(ct);
    co_await animation->WaitEvent(AnimationEventType::Cast, ct);
    ThrowIfDead();
    if (!_shapes.AttackEffect.empty()) {
        Forget(PlayOnce(View().PlayEffectAsync(_shapes.AttackEffect, ct)), "effect of a blow");
    }
    View().TryHideDamageArea();

    co_await WhenAll(TileMapAreaUtils::DamageArea(TileMap(), area, TargetDamage(), ct), animation->EndOfAnimation());
    ThrowIfDead();
    // Spent last, so a blow cut short by death or cancellation costs nothing.
    Controller().AttackPoints().SpendPoints(1);
}

}   // namespace battle
