/*
 * Attacks, and if an attack point is left, walks to where it can attack and tries once more.
 * `TryAttack` asks whether the target can be stabbed or thrown at; `MakeAttack` then chooses
 * between the two, the stab first. The point that `MakeAttack` spends is what tells `TurnImpl`
 * whether to go on.
 */
#include "rules/ai/EnemyAIFactory.h"
#include "rules/ai/MeleeAIController.h"

namespace battle {

namespace {

/// Stabs a neighbour, or throws a knife at a hero two tiles away.
class ZombieMurdererAIController final : public MeleeAIController {
public:
    explicit ZombieMurdererAIController(Ref<IEnemyModel> model)
        : MeleeAIController(std::move(model), MeleeShapes::Neighbour(EffectAttribute::Pure)) {}

    StrikeReach Strikes() const override {
        return {.Area = New<AndAreaCalculator>(MeleeAIController::Strikes().Area, _rangeAttackArea), .Walks = true};
    }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        co_await TryAttack(ct);
        // With a single point a first attack ends the turn here. With two, a hero who is still in
        // reach is attacked again without a walk.
        if (!Controller().AttackPoints().EnoughPoints(1)) co_return;
        const auto needMove = [this] { return !CanStrike(Hero()) && !CanThrowAt(Hero()); };
        co_await TryMoveAsync(
            needMove, [this] { return PathToPlaceOfAttack(); }, ct);
        co_await TryAttack(ct);
    }

private:
    bool CanThrowAt(const ITileMapObject* target) const { return IsTargetInArea(target, *_rangeAttackArea); }

    Task<> TryAttack(CancellationToken ct) {
        const Ref<ITileMapObject> target(Hero());
        if (CanStrike(target.Get()) || CanThrowAt(target.Get())) co_await MakeAttack(target, ct);
    }

    /// To a place to throw from, if it can be there in this turn; otherwise right up to him.
    Path PathToPlaceOfAttack() const {
        const auto toThrow = TileMap().GetClosestTarget(Transform(), Faction::Hero, *_rangeAttackArea);
        if (toThrow.Path.Exist()) {
            const int last = static_cast<int>(toThrow.Path.Points.size());
            // Index of the point where this turn's movement ends: 3 movement points on a way of 5
            // give index 2, on a way of 2 index 1. With no movement points it is held at 0.
            const int reached = std::max(0, std::min(Controller().MovementPoints().Point(), last) - 1);
            const auto& place = toThrow.Path.Points[static_cast<std::size_t>(reached)];
            if (TileMapAreaUtils::IsObjectInArea(TileMap(), place, toThrow.TileMapObject, *_rangeAttackArea)) {
                return toThrow.Path;
            }
        }
        return GetPathToTarget().Path;
    }

    /// Either blade hurts only when the whole gesture is over.
    Task<> MakeAttack(Ref<ITileMapObject> target, CancellationToken ct) override {
        ct.ThrowIfCancelled();
        Controller().LookAt(target->Transform());
        // The tiles are settled before the gesture, and the damage goes to them afterwards,
        // wherever the target is by then.
        const TileMapArea area = DamageAreaOf(*target);
        View().ShowDamageArea(area);
        if (CanStrike(target.Get())) co_await (co_await View().AttackAnimation(ct))->EndOfAnimation();
        else co_await View().ThrowKnifeAsync(TileMap()[target->Transform().ToTile()].StayPoint(), ct);
        ThrowIfDead();
        View().TryHideDamageArea();
        co_await TileMapAreaUtils::DamageArea(TileMap(), area, Hit(EffectAttribute::Pure), ct);
        ThrowIfDead();
        // Spent last, so an attack broken off by death or cancellation costs no point.
        Controller().AttackPoints().SpendPoints(1);
    }

    Ref<IAreaCalculator> _rangeAttackArea = New<CircumferenceAreaCalculator>(5);
};

}   // namespace

Ref<IAIController> EnemyAIs::ZombieMurderer(Ref<IEnemyModel> model) {
    return New<ZombieMurdererAIController>(std::move(model));
}

}   // namespace battle
