/*
 * Gets beside the target if need be, then picks one of two attacks by the tile behind it: `Shove`
 * when that tile is free, the common melee attack when it is not. The target is held by reference
 * throughout, since it may die while the shove is still running.
 */
#include "base/tasks/Combine.h"
#include "rules/ai/EnemyAIFactory.h"
#include "rules/ai/MeleeAIController.h"

namespace battle {

namespace {

constexpr float kShoveSpeed = 7;

/// Burns what it strikes, and shoves it one tile back where there is room. One attack a turn.
class DemonGruntAIController final : public MeleeAIController {
public:
    explicit DemonGruntAIController(Ref<IEnemyModel> model)
        : MeleeAIController(std::move(model), MeleeShapes::Neighbour(EffectAttribute::Fire)) {}

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        const Ref<ITileMapObject> target(GetPathToTarget().TileMapObject);
        if (!CanStrike(target.Get())) {
            if (!target || !Controller().AttackPoints().EnoughPoints(1)) co_return;
            co_await MoveToTarget(ct);
            if (!CanStrike(target.Get())) co_return;
        }
        // A demon at (3,4) and a target at (4,4) give the step (1,0), so the tile behind is (5,4).
        const TilePosition step = target->Transform().ToTile() - Transform().ToTile();
        const TileMapRectTransform behind = target->GetTransformForPosition(target->Transform().ToTile() + step);
        if (TileMap().IsValidAndFree(behind)) co_await Shove(target, behind, ct);
        else co_await MakeAttack(target, ct);
    }

private:
    Task<> Shove(Ref<ITileMapObject> target, TileMapRectTransform behind, CancellationToken ct) {
        auto* movable = As<ITileMapMovable>(target.Get());
        auto* damageable = As<IDamageable>(target.Get());
        if (!movable || !damageable) co_return;
        Controller().LookAt(target->Transform());
        View().ShowDamageArea(DamageAreaOf(*target));
        const auto animation = co_await View().PlayAdditionalAnimationAsync(0, ct);
        co_await animation->WaitEvent(AnimationEventType::Damage, ct);
        ThrowIfDead();
        // The slide, the damage and the rest of the animation run together; the slide alone does
        // not place the target on its new tile.
        co_await WhenAll(movable->MoveWithoutPlaceAsync(behind, kShoveSpeed, ct),
                         damageable->InflictDamage(Hit(EffectAttribute::Fire), ct), animation->EndOfAnimation());
        // The hit may have killed the target, so it is placed only if its transform is still
        // valid. This comes after both tasks, when the slide is over.
        if (target->Transform().Valid) co_await target->PlaceAsync(behind, ct);
        ThrowIfDead();
        View().TryHideDamageArea();
    }
};

}   // namespace

Ref<IAIController> EnemyAIs::DemonGrunt(Ref<IEnemyModel> model) {
    return New<DemonGruntAIController>(std::move(model));
}

}   // namespace battle
