/*
 * Brings the demon to its target by a step into line, a roll and an ordinary walk, and strikes if
 * it ends up in reach. Each stage of `TurnImpl` tests its own conditions and does nothing when
 * they fail, so the next one starts from wherever the demon then stands. Death in a move ends the
 * turn by an exception, while the blast itself belongs to `BeforeDeathAsync`.
 */
#include "rules/ai/EnemyAIFactory.h"
#include "rules/ai/MeleeAIController.h"

namespace battle {

namespace {

constexpr float kRollSpeed = 7;
constexpr int kShortestRoll = 2;

/// Rolls along a free straight line up to the hero, and explodes when it dies.
class DemonBombAIController final : public MeleeAIController {
public:
    explicit DemonBombAIController(Ref<IEnemyModel> model)
        : MeleeAIController(std::move(model), MeleeShapes::Neighbour(EffectAttribute::Pure)) {}

    Ref<IAreaCalculator> BlastArea() const override { return _blast; }
    Task<> BeforeDeathAsync(CancellationToken ct) override {
        // Taken once, so the damage below lands on the same tiles that were marked.
        const TileMapArea area = _blast->GetArea(TileMap(), Transform(), true);
        View().ShowDamageArea(area);
        Controller().Sounds().PlaySound("event:/Combat/Enemies/demon_bomb_blast", ct);
        ForgetCosmetic(PlayOnce(View().PlayEffectAsync("destroy", ct)),
                       "pieces of a demon");   // it is gone with the flash
        co_await PlayOnce(View().SpawnEffectAsync("explosion", Transform(), std::nullopt, ct));
        // The explosion is waited for first, so the damage comes after it has been shown.
        co_await TileMapAreaUtils::DamageArea(TileMap(), area, Hit(EffectAttribute::Fire), ct);
        View().TryHideDamageArea();
    }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        // The reference is held for the whole turn, since the target is used again after several
        // waits.
        const Ref<ITileMapObject> target(GetPathToTarget().TileMapObject);
        if (!target) co_return;
        if (Controller().MovementPoints().EnoughPoints(1)) co_await TryMoveToSpinWay(*target, ct);
        co_await TrySpin(*target, ct);
        co_await MoveToTarget(ct);
        if (Controller().AttackPoints().EnoughPoints(1) && CanStrike(target.Get())) co_await MakeAttack(target, ct);
    }

private:
    bool IsOnRollLine(const TileMapRectTransform& from, const ITileMapObject& target) const {
        return TileMapAreaUtils::IsObjectInArea(TileMap(), from, &target, *_rollArea);
    }

    /// The free tiles from `from` straight towards the target, without `from` itself.
    std::vector<TilePosition> RollWay(TilePosition from, const ITileMapObject& target) const {
        const TilePosition step = (target.Transform().ToTile() - from).Normalized();
        std::vector<TilePosition> way;
        // The target's own tile is occupied, so a free way ends on the tile before it; an obstacle
        // or the edge of the map ends it sooner.
        for (TilePosition tile = from + step; TileMap().PositionIsValid(tile) && !TileMap()[tile].IsOccupied();
             tile = tile + step) {
            way.push_back(tile);
        }
        return way;
    }

    /// One step to a tile from which the way to the target is free.
    Task<> TryMoveToSpinWay(const ITileMapObject& target, CancellationToken ct) {
        // No step is needed when the target is already in reach or on the roll line.
        if (CanStrike(&target) || IsOnRollLine(Transform(), target)) co_return;
        std::vector<TilePosition> reachable;
        TileMap().GetReachableArea(Transform(), 1, reachable);
        for (const TilePosition tile : reachable) {
            const TileMapRectTransform place = Controller().GetTransformForPosition(tile);
            if (!IsOnRollLine(place, target)) continue;
            const auto way = RollWay(tile, target);
            const TilePosition step = (target.Transform().ToTile() - tile).Normalized();
            // The tile after the free way must be the target's. From (2,5) to a target at (6,5)
            // the step is (1,0) and the way ends at (5,5), so the tile fits. With (4,5) occupied
            // the way ends at (3,5), the next tile is (4,5), and the candidate is skipped.
            if ((way.empty() ? tile : way.back()) + step != target.Transform().ToTile()) continue;
            co_await Controller().TryMoveAsync(TileMap().GetPath(Transform(), place), ct);
            ThrowIfDead();
            co_return;
        }
    }

    Task<> TrySpin(const ITileMapObject& target, CancellationToken ct) {
        if (!IsOnRollLine(Transform(), target)) co_return;
        const auto way = RollWay(Transform().ToTile(), target);
        // A target three tiles away leaves two free tiles, just enough for a roll; one two tiles
        // away leaves a single tile, and the walk covers that.
        if (static_cast<int>(way.size()) < kShortestRoll) co_return;
        const TileMapRectTransform end = Controller().GetTransformForPosition(way.back());
        Controller().LookAt(target.Transform());
        View().StartSpinAnimation();
        co_await Controller().MoveWithoutPlaceAsync(end, kRollSpeed, ct);
        ThrowIfDead();
        View().StopSpinAnimation();
        Controller().Place(end);   // ice must not send it on by the length of the whole roll
        co_await Controller().PlaceAsync(end, ct);
        ThrowIfDead();
        // The whole roll costs one movement point, however long it was.
        Controller().MovementPoints().SpendPoints(1);
    }

    // The inner cross cancels the neighbouring tiles out of the long one, so the line starts two
    // tiles away.
    Ref<IAreaCalculator> _rollArea = New<XorAreaCalculator>(New<CrossAreaCalculator>(10), New<CrossAreaCalculator>(1));
    Ref<IAreaCalculator> _blast = New<CircleAreaCalculator>(3);
};

}   // namespace

Ref<IAIController> EnemyAIs::DemonBomb(Ref<IEnemyModel> model) { return New<DemonBombAIController>(std::move(model)); }

}   // namespace battle
