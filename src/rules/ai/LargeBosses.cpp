// The bosses of two by two tiles that strike a band in front of them.
#include <glm/gtc/quaternion.hpp>

#include "base/log/EngineLog.h"
#include "base/tasks/Combine.h"
#include "rules/EnemyType.h"
#include "rules/ai/EnemyAIFactory.h"
#include "rules/ai/MeleeAIController.h"
#include "rules/records/Stun.h"

namespace battle {

namespace {

// Counts the summoning turn too: two ordinary turns, then one that summons.
constexpr int kTurnsToSummon = 3;

// Shared reach and blow of the large bosses. A subclass adds the look of the blow through ShowBlow
// and its own order of a turn.
class LargeBossAIController : public MeleeAIController {
public:
    // Begins with empty shapes, because the band depends on the controller's size, which is known
    // only in Initialize. Nothing may ask for a path or a strike before that.
    explicit LargeBossAIController(Ref<IEnemyModel> model) : MeleeAIController(std::move(model), {}) {}

    void Initialize(ITileMap& tileMap, EnemyController& controller) override {
        MeleeAIController::Initialize(tileMap, controller);
        SetShapes({New<Cross2AreaCalculator>(2), New<Line2AffectedAreaCalculator>(2, 0, controller.Size())});
    }

protected:
    Task<> MakeAttack(Ref<ITileMapObject> target, CancellationToken ct) override {
        const TileMapArea area = DamageAreaOf(*target);
        // At the edge of the map nothing may be left of the band.
        const TileMapRectTransform aim(area.MassCenter().value_or(target->Transform().FloatPosition), {});
        // He faces the middle of the band, not the target, so that gesture and effect point at the
        // tiles that are hit.
        Controller().LookAt(aim);
        const auto showEffect = [this, aim, ct] { return ShowBlow(aim, ct); };
        co_await Strike(area, View().AttackAnimation(ct), EffectAttribute::Pure, ct, showEffect);
    }
    // Gets the middle of the band, or the target's place if the band is empty. The king spawns his
    // effect there; the lord ignores it and plays the effect on himself. The task ends with the
    // effect.
    virtual Task<> ShowBlow(const TileMapRectTransform& aim, CancellationToken ct) = 0;
};

/// Every third turn he raises a warrior in place of striking.
class KingOfUndeadAIController final : public LargeBossAIController {
public:
    using LargeBossAIController::LargeBossAIController;

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        // From 0 the counter goes to 1 and 2, which are ordinary turns, then to 3, which is not
        // below 3 and summons.
        if (++_summonTurnCounter < kTurnsToSummon) return LargeBossAIController::TurnImpl(ct);
        // Set back before the summoning, so an attempt that fails also costs two ordinary turns of
        // waiting.
        _summonTurnCounter = 0;
        return Summon(ct);
    }
    Task<> ShowBlow(const TileMapRectTransform& aim, CancellationToken ct) override {
        return PlayOnce(View().SpawnEffectAsync("attack_damage", aim, WorldRotation(1, 0, 0, 0), ct));
    }

private:
    Task<> Summon(CancellationToken ct) {
        const auto animation = co_await View().PlayAbility(ct);
        // Releases the animation on every way out, also when ThrowIfDead or a cancelled wait
        // leaves by an exception. `holdEffect` does the same for the effect.
        const ScopedDispose holdAnimation(animation);
        co_await animation->WaitEvent(AnimationEventType::Cast, ct);
        ThrowIfDead();
        const auto effect = View().PlayEffectAsync("spawn_cast", ct);
        const ScopedDispose holdEffect(effect);
        // A map without a free tile must not break the turn: the king has made his gesture, no
        // warrior comes, and a warning is logged. Other exceptions pass through.
        try {
            // One level below the king, but at least 1: a king of level 5 raises a warrior of
            // level 4, one of level 1 gets max(1, 0) = 1.
            const SpawnInfo warrior{.EnemyType = EnemyType::SkeletonWarrior,
                                    .TilePosition = TileMap().GetRandomFreePosition({1, 1}),
                                    .Level = std::max(1, Model().Level() - 1),
                                    .CreationMethod = EnemyCreationMethod::Summoned};
            const auto arrival =
                Controller().Spawner().SpawnEnemy(warrior, Transform().ToTile(), ct, {.PlayEffect = true});
            co_await effect->ShowingEnds();
            // Awaited inside the `try`, so a missing position reported by the spawning itself is
            // caught as well.
            co_await arrival;
        } catch (const NotFoundPositionException& crowded) {
            EngineLog::Warning(std::string("The king cannot raise a warrior: ") + crowded.what());
        }
    }

    int _summonTurnCounter = 0;
};

/// Stuns a hero who keeps away.
class LordOfMineAIController final : public LargeBossAIController {
public:
    using LargeBossAIController::LargeBossAIController;

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        const auto nearest = GetPathToTarget();
        const Ref<ITileMapObject> target(nearest.TileMapObject);
        if (!target) co_return;
        // Only on his way to a blow: where he cannot come nearer, the hero would never have a turn again.
        const bool comes = nearest.Path.Exist() || CanStrike(target.Get());
        // The limit itself counts as far: with a range of 3, a hero at distance 3 is roared at and
        // one at 2 is not. The roar costs an attack point, which matters after a walk.
        if (comes && GetDistance(*target) >= static_cast<float>(Model().Range())) co_await RoarAsync(target, ct);
        // A blow from where he stands asks for no point, so it can follow a roar that took the
        // last one.
        if (CanStrike(target.Get())) {
            co_await MakeAttack(target, ct);
            co_return;
        }
        co_await MoveToTarget(ct);
        // After a walk a point is required. With 1 point, a roar spends it and he only comes
        // nearer; with 2 he can roar, walk and strike in one turn.
        if (CanStrike(target.Get()) && Controller().AttackPoints().EnoughPoints(1)) co_await MakeAttack(target, ct);
    }
    Task<> ShowBlow(const TileMapRectTransform&, CancellationToken ct) override {
        return PlayOnce(View().PlayEffectAsync("attack_damage", ct));
    }

private:
    Task<> RoarAsync(Ref<ITileMapObject> target, CancellationToken ct) {
        Controller().LookAt(target->Transform());
        const auto animation = co_await View().PlayAbility(ct);
        co_await animation->WaitEvent(AnimationEventType::Cast, ct);
        ThrowIfDead();
        const auto roar = View().PlayEffectAsync("roar", ct);
        const ScopedDispose hold(roar);
        // Waits for the Cast event before this. A target that cannot carry statuses is not
        // stunned, yet the roar plays to its end and costs its point.
        if (auto* listener = As<IStatusable>(target.Get())) co_await listener->TryAddStatus(New<StunStatus>(1), ct);
        co_await WhenAll(roar->ShowingEnds(), animation->EndOfAnimation());
        ThrowIfDead();
        Controller().AttackPoints().SpendPoints(1);
    }
};

}   // namespace

Ref<IAIController> EnemyAIs::UndeadKing(Ref<IEnemyModel> model) {
    return New<KingOfUndeadAIController>(std::move(model));
}
Ref<IAIController> EnemyAIs::MineLord(Ref<IEnemyModel> model) { return New<LordOfMineAIController>(std::move(model)); }

}   // namespace battle
