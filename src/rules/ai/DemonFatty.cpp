/*
 * Chooses between a plain blow and a charge, with areas that depend on the size of the unit.
 * `TurnImpl` tries an attack from where it stands, and walks and tries again only if an attack
 * point is left. Both kinds of attack pay one point, `Strike` inside the base class and `Charge`
 * at its own end. After death the large unit's tiles are filled through the spawner.
 */
#include "base/tasks/Combine.h"
#include "rules/EnemyType.h"
#include "rules/ai/EnemyAIFactory.h"
#include "rules/ai/MeleeAIController.h"

namespace battle {

namespace {

/// Strikes a neighbour, or charges at a hero two tiles away. The large one leaves an imp on each of its tiles.
class DemonFattyAIController final : public MeleeAIController {
public:
    // The shapes stay empty here: they depend on the unit's size, which is known only in
    // `Initialize`.
    explicit DemonFattyAIController(Ref<IEnemyModel> model) : MeleeAIController(std::move(model), {}) {}

    void Initialize(ITileMap& tileMap, EnemyController& controller) override {
        MeleeAIController::Initialize(tileMap, controller);
        if (IsLarge()) {
            SetShapes({New<Cross2AreaCalculator>(1), New<Line2AffectedAreaCalculator>(1, 0, controller.Size())});
            // The area of reach 2 without that of reach 1: a hero right beside the unit gets the
            // plain blow, not a charge.
            _chargeArea = New<XorAreaCalculator>(New<Cross2AreaCalculator>(2), New<Cross2AreaCalculator>(1));
        } else {
            SetShapes({New<CrossAreaCalculator>(1), AffectedAreaCalculator::TargetSingleTile()});
            _chargeArea = New<XorCrossAreaCalculator>(2);
        }
    }

    StrikeReach Strikes() const override {
        return {.Area = New<AndAreaCalculator>(MeleeAIController::Strikes().Area, _chargeArea), .Walks = true};
    }
    Task<> AfterDeathAsync(CancellationToken ct, TileRange tiles) override {
        if (!IsLarge()) co_return;
        const ITileMapObject* hero = Hero();
        // With no hero on the map the imps look towards the first of the tiles.
        const TilePosition look = hero ? hero->Transform().ToTile() : tiles.First();
        std::vector<Task<Ref<EnemyController>>> imps;
        // One imp for each tile, so a body of 2 by 2 tiles would leave four, all of the dead
        // unit's level.
        for (const TilePosition tile : tiles) {
            const SpawnInfo imp{.EnemyType = EnemyType::DemonImp,
                                .TilePosition = tile,
                                .Level = Model().Level(),
                                .CreationMethod = EnemyCreationMethod::Summoned};
            imps.push_back(Controller().Spawner().SpawnEnemy(imp, look, ct, {.PlayEffect = true}));
        }
        co_await WhenAll(std::move(imps));
    }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        const Ref<ITileMapObject> target(GetPathToTarget().TileMapObject);
        if (!target) co_return;
        co_await TryMakeAttack(target, ct);
        if (!Controller().AttackPoints().EnoughPoints(1)) co_return;
        co_await MoveToTarget(ct);
        co_await TryMakeAttack(target, ct);
    }

private:
    bool IsLarge() const { return Controller().Size() != GridSize{1, 1}; }

    Task<> TryMakeAttack(Ref<ITileMapObject> target, CancellationToken ct) {
        Controller().LookAt(target->Transform());
        const Path path = GetPathToTarget().Path;
        // One step brings it next to him: the tile between is free.
        const bool canCharge = IsTargetInArea(target.Get(), *_chargeArea) && path.Achieved && path.Points.size() == 1;
        if (canCharge) co_await Charge(target, path, ct);
        else if (CanStrike(target.Get())) {
            co_await Strike(DamageAreaOf(*target), View().AttackAnimation(ct), EffectAttribute::Pure, ct);
        }
    }

    Task<> Charge(Ref<ITileMapObject> target, Path path, CancellationToken ct) {
        const auto animation = co_await View().PlayAbility(ct);
        const Task<> effect = PlayOnce(View().PlayEffectAsync("fatty_attack", ct));
        co_await Controller().DelayAsync(View().AdditionalAnimationTimeOut(), ct);
        ThrowIfDead();
        co_await Lunge(path, animation, ct);
        ThrowIfDead();

        // Worked out after the lunge, because the unit now stands on another tile than when the
        // charge began.
        const TileMapArea area = DamageAreaOf(*target);
        co_await WhenAll(TileMapAreaUtils::DamageArea(TileMap(), area, Hit(EffectAttribute::Pure), ct),
                         animation->EndOfAnimation(), effect);
        ThrowIfDead();
        // Paid only when the unit has outlived its own blow.
        Controller().AttackPoints().SpendPoints(1);
    }

    Task<> Lunge(Path path, Ref<IPlayingAnimationHandle> animation, CancellationToken ct) {
        // The charge must not use up movement points. The destructor takes the exemption back even
        // if the move throws, which would otherwise leave the unit walking for free.
        struct Unpaid {
            EnemyController& Unit;
            explicit Unpaid(EnemyController& unit) : Unit(unit) { Unit.SetIgnoreMovementPoints(true); }
            ~Unpaid() { Unit.SetIgnoreMovementPoints(false); }
        } const unpaid(Controller());
        // Asked for before the move, so that a cast moment during the run is not missed. The blow
        // then waits for whichever of the two ends later.
        const Task<> cast = animation->WaitEvent(AnimationEventType::Cast, ct);
        co_await Controller().MoveAsync(path, View().AdditionalRangeAttackMoveSpeed(), ct);
        co_await cast;
    }

    Ref<IAreaCalculator> _chargeArea;
};

}   // namespace

Ref<IAIController> EnemyAIs::DemonFatty(Ref<IEnemyModel> model) {
    return New<DemonFattyAIController>(std::move(model));
}

}   // namespace battle
