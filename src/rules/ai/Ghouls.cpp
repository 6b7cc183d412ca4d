/*
 * Two melee kinds that replace parts of MeleeAIController. The fighter keeps the inherited turn
 * and carries out its blow step by step, because it ends in KnockBack and not in Strike. The
 * warden has a shorter turn of its own, with one blow at most, and leaves the blow to Strike.
 */
#include "rules/ai/EnemyAIFactory.h"
#include "rules/ai/MeleeAIController.h"

namespace battle {

namespace {

/// Hits everybody around it and pushes them away.
class GhoulFighterAIController final : public MeleeAIController {
public:
    explicit GhoulFighterAIController(Ref<IEnemyModel> model)
        : MeleeAIController(std::move(model),
                            {New<CircumferenceAreaCalculator>(3),
                             New<AroundUserAffectedAreaCalculator>(New<CircumferenceAreaCalculator>(3))}) {}

protected:
    Task<> MakeAttack(Ref<ITileMapObject> target, CancellationToken ct) override {
        Controller().LookAt(target->Transform());
        const DamageInfo hit = Hit(EffectAttribute::Pure);   // what it was when the blow began
        // Fixed before the first wait, so the marked tiles are the ones hit even if the target
        // moves meanwhile.
        const TileMapArea area = DamageAreaOf(*target);
        View().ShowDamageArea(area);
        const auto animation = co_await View().AttackAnimation(ct);
        // Holds the damage back until the gesture reaches its Cast event.
        co_await animation->WaitEvent(AnimationEventType::Cast, ct);
        // The unit may die during a wait, so this is asked again after the waits that come before
        // further action.
        ThrowIfDead();
        co_await KnockBack(area, hit, ct);
        ThrowIfDead();
        View().TryHideDamageArea();
        // The inherited turn asks for a point before it walks and strikes again: with 2 points a
        // second blow can follow, with 1 it cannot.
        Controller().AttackPoints().SpendPoints(1);
        co_await animation->EndOfAnimation();
    }
};

/// Reaches two tiles far, with a blow that widens towards its end.
class GhoulWardenAIController final : public MeleeAIController {
public:
    explicit GhoulWardenAIController(Ref<IEnemyModel> model)
        : MeleeAIController(std::move(model),
                            {New<CircleAreaCalculator>(5), New<TaperAffectedAreaCalculator>(2, 1, 3, 2)}) {}

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        const Ref<ITileMapObject> target(GetPathToTarget().TileMapObject);
        // Walks only if the target is out of reach, and asks for no attack point.
        if (!CanStrike(target.Get())) co_await MoveToTarget(ct);
        // Asked anew because the walk changes the answer. It also stands between an empty target
        // and MakeAttack, which dereferences it.
        if (CanStrike(target.Get())) co_await MakeAttack(target, ct);
    }

    Task<> MakeAttack(Ref<ITileMapObject> target, CancellationToken ct) override {
        const TileMapArea area = DamageAreaOf(*target);
        // An area without a centre leaves the target itself to look at.
        Controller().LookAt(area.CenterTransform.value_or(target->Transform()));
        const auto showEffect = [this, ct] { return PlayOnce(View().PlayEffectAsync("attack", ct)); };
        co_await Strike(area, View().AttackAnimation(ct), EffectAttribute::Pure, ct, showEffect);
    }
};

}   // namespace

Ref<IAIController> EnemyAIs::GhoulFighter(Ref<IEnemyModel> model) {
    return New<GhoulFighterAIController>(std::move(model));
}
Ref<IAIController> EnemyAIs::GhoulWarden(Ref<IEnemyModel> model) {
    return New<GhoulWardenAIController>(std::move(model));
}

}   // namespace battle
