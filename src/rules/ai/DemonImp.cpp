/*
 * Tries the cheapest attack first: a blow from where it stands, then one after walking, and last a
 * hit on everything around it. That last one is for an imp that cannot reach a striking place but
 * can still get the hero into its ring. Summoning is apart from all this: `AfterTurn` passes it to
 * an observer, which asks back for the level, the place and the direction to look.
 */
#include "rules/ai/EnemyAIFactory.h"
#include "rules/ai/MeleeAIController.h"
#include "rules/enemies/SummonMobStatusObserver.h"

namespace battle {

namespace {

constexpr float kSpawnDistance = 2;

/// Strikes a neighbour. Where it cannot get beside the hero it hits everybody around it. May summon others.
class DemonImpAIController final : public MeleeAIController {
public:
    explicit DemonImpAIController(Ref<IEnemyModel> model)
        : MeleeAIController(std::move(model), MeleeShapes::Neighbour(EffectAttribute::Physic)) {}

    void Initialize(ITileMap& tileMap, EnemyController& controller) override {
        MeleeAIController::Initialize(tileMap, controller);
        // The unit owns this mind, and the mind the observer.
        _summons = New<SummonMobStatusObserver>(
            Model().Statuses(), [this] { return Model().Level(); }, [this] { return GetSpawnPosition(); },
            [this] { return GetLookPosition(); }, true);
    }

    StrikeReach Strikes() const override { return {.Area = _ring, .Walks = true}; }
    Task<> AfterTurn(CancellationToken ct) override { co_await _summons->TrySpawn(Controller().Spawner(), ct); }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        const Ref<ITileMapObject> target(GetPathToTarget().TileMapObject);
        if (CanStrike(target.Get())) co_await MakeAttack(target, ct);
        // A blow above may have used the last attack point, and then the imp does not walk either.
        if (!Controller().AttackPoints().EnoughPoints(1)) co_return;
        co_await MoveToTarget(ct);
        if (CanStrike(target.Get())) {
            co_await MakeAttack(target, ct);
            co_return;
        }
        const Ref<ITileMapObject> hero(Hero());
        if (!hero) co_return;
        if (!IsTargetInArea(hero.Get(), *_ring)) {
            if (const auto place = GetMovePlace(*hero)) {
                // The place is fixed, but the path to it is found anew if something stops the imp
                // on the way.
                co_await TryMoveAsync([] { return true; },
                                      [this, place] { return TileMap().GetPath(Transform(), *place); }, ct);
            }
            // Checked again, since the walk may have ended short or no place may have been found;
            // the attack is then kept.
            if (!IsTargetInArea(hero.Get(), *_ring)) co_return;
        }
        // The ring is taken around the imp's own tile after the walk, and other demons in it are
        // hit as well.
        co_await Strike(_ring->GetArea(TileMap(), Transform(), true), View().PlayAbility(ct), EffectAttribute::Pure,
                        ct);
    }

private:
    /// The first free tile around the hero to which there is a way.
    std::optional<TileMapRectTransform> GetMovePlace(const ITileMapObject& hero) const {
        // The ring is laid around the hero here: a tile in it has the hero in its own ring in
        // turn.
        for (const TilePosition tile : _ring->GetArea(TileMap(), hero.Transform(), true).TilesPositions) {
            const TileMapRectTransform place = Controller().GetTransformForPosition(tile);
            // Being free is not enough, as the tile may be walled off.
            if (!TileMap()[tile].IsOccupied() && TileMap().GetPath(Transform(), place).Exist()) return place;
        }
        return std::nullopt;
    }

    TilePosition GetSpawnPosition() const {
        return TileMap().GetRandomFreePosition({1, 1}, [this](const TileMapRectTransform& place) {
            const float distance = TileMap().GetDistance(place, Transform());
            // Above zero leaves out the imp's own tile; the upper bound keeps the newcomer within
            // two tiles.
            return distance > 0 && distance <= kSpawnDistance;
        });
    }
    TilePosition GetLookPosition() const {
        const ITileMapObject* hero = Hero();
        // Without a hero the default position serves as the point to look at.
        return hero ? hero->Transform().ToTile() : TilePosition();
    }

    Ref<IAreaCalculator> _ring = New<CircumferenceAreaCalculator>(3);
    Ref<SummonMobStatusObserver> _summons;
};

}   // namespace

Ref<IAIController> EnemyAIs::DemonImp(Ref<IEnemyModel> model) { return New<DemonImpAIController>(std::move(model)); }

}   // namespace battle
