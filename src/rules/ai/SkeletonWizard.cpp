/*
 * Plays an enemy that marks an area in one turn and burns it in the next, or pulls the hero to a
 * neighbouring tile from which a melee ally is quickest to reach. `TurnImpl` has three courses:
 * with a mark pending it blasts, repositions and may drag; with the hero too close it retreats
 * first; otherwise it drags, walking closer if needed. A new mark is set only when no drag
 * happened in that turn. The mark is kept in `_fireball` and `_fireballCenter` until it is used.
 */
#include <glm/gtc/quaternion.hpp>

#include "base/tasks/Combine.h"
#include "rules/ai/AIController.h"
#include "rules/ai/EnemyAIFactory.h"

namespace battle {

namespace {

constexpr float kRetreatDistance = 2;
constexpr float kDragSpeed = 5;
constexpr int kWayThatFallsShort = 10000;   // costs more than any that arrives

/// Marks a square around the hero and burns it in its next turn; or drags him towards a melee ally.
class SkeletonWizardAIController final : public AIController {
public:
    explicit SkeletonWizardAIController(Ref<IEnemyModel> model)
        : AIController(std::move(model)), _searchArea(New<RangeAreaCalculator>(Model().Range())) {}

    Task<> BeforeDeathAsync(CancellationToken) override {
        // `EnemyController::PlayDeathEffect` runs this before the death animation, so the tiles do
        // not stay marked for a blast that will not come.
        View().HideFireballDelayDamage();
        return Task<>::Done();
    }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        const Ref<ITileMapObject> hero(Hero());
        if (!hero) co_return;
        // Both answers are taken before anything moves, since the retreat and the walk change
        // them. A distance of exactly 2 already counts as too close.
        const bool wasTooClose = GetDistance(*hero) <= kRetreatDistance;
        const bool wasInRange = IsInRange(*hero);

        if (_fireball) {
            co_await MakeFireballAttack(ct);
            co_await Retreat(*hero, ct);
            Controller().LookAt(hero->Transform());
            if (!IsInRange(*hero)) co_await TryMoveToClosestObject(ct);
            co_await TryDrag(hero, ct);
            co_return;   // no new fireball in the turn of a blast
        }
        if (wasTooClose) {
            co_await Retreat(*hero, ct);
            if (!co_await TryDrag(hero, ct)) TryMarkFireball(*hero);
            co_return;
        }
        if (co_await TryDrag(hero, ct)) co_return;
        // A refused drag has moved nobody, so with the hero in range a second try would get the
        // same answer. Only a walk makes it worth asking again.
        if (!wasInRange) {
            co_await TryMoveToClosestObject(ct);
            if (co_await TryDrag(hero, ct)) co_return;
        }
        TryMarkFireball(*hero);
    }

private:
    bool IsInRange(const ITileMapObject& hero) const { return IsTargetInArea(&hero, *_searchArea); }

    Task<> Retreat(const ITileMapObject& hero, CancellationToken ct) {
        // Aims one tile short of the full range, so that the hero can still be reached afterwards:
        // range 5 gives a distance of 4.
        return TryRetreat(hero.Transform(), Controller().MovementPoints().Point(),
                          static_cast<float>(Model().Range() - 1), ct);
    }

    Task<> TryMoveToClosestObject(CancellationToken ct) {
        co_await Controller().TryMoveAsync(TileMap().GetClosestTarget(Transform(), Faction::Hero, *_searchArea).Path,
                                           ct);
        ThrowIfDead();
    }

    // The fireball

    void TryMarkFireball(const ITileMapObject& hero) {
        if (!IsInRange(hero)) return;
        Controller().LookAt(hero.Transform());
        // Area and centre are fixed here, so the blast falls where the hero stood when he was
        // marked, and he can walk out of it in between.
        _fireball = _square->GetArea(TileMap(), hero.Transform(), true);
        _fireballCenter = hero.Transform();
        View().ShowFireballDelayDamage(*_fireball);
    }

    Task<> MakeFireballAttack(CancellationToken ct) {
        // Needs a set `_fireball`, which `TurnImpl` checks. It is emptied before the first wait,
        // so an attack cut short by death or cancellation is not repeated in a later turn.
        const TileMapArea area = *std::exchange(_fireball, std::nullopt);
        const TileMapRectTransform center = _fireballCenter;
        Controller().LookAt(center);
        View().HideFireballDelayDamage();
        const auto animation = co_await View().AttackAnimation(ct);
        {
            // The inner block ends the casting effect at the cast event, before the fireball
            // flies.
            const ScopedDispose cast(View().PlayEffectAsync("fire_cast", ct));
            co_await animation->WaitEvent(AnimationEventType::Cast, ct);
        }
        ThrowIfDead();
        co_await View().ShootFireballAsync(TileMap()[center.ToTile()].StayPoint(), ct);
        ThrowIfDead();
        ForgetCosmetic(View().PlayAdditionalAnimationAsync(0, ct), "a wizard's gesture");
        const auto blast = View().SpawnEffectAsync("fireball", center, WorldRotation(1, 0, 0, 0), ct);
        co_await WhenAll(TileMapAreaUtils::DamageArea(TileMap(), area, Hit(EffectAttribute::Fire), ct),
                         PlayOnce(blast));
        ThrowIfDead();
    }

    // The drag

    /// False when there is nobody to drag him to, or when one is close to him already.
    Task<bool> TryDrag(Ref<ITileMapObject> hero, CancellationToken ct) {
        // The refusals come before the first wait, so false means that nothing was played and the
        // caller can go on to another action.
        if (!IsInRange(*hero) || IsMeleeNear(*hero)) co_return false;
        const auto place = GetClosest(*hero);
        if (!place) co_return false;
        auto* movable = As<ITileMapMovable>(hero.Get());
        if (!movable) throw std::runtime_error("Movable controller is null.");

        Controller().LookAt(hero->Transform());
        const auto animation = co_await View().AttackAnimation(ct);
        co_await animation->WaitEvent(AnimationEventType::Cast, ct);
        ThrowIfDead();
        const auto effect = View().PlayEffectAsync("move_attack", ct);
        co_await WhenAll(movable->MoveWithoutPlaceAsync(*place, kDragSpeed, ct), animation->EndOfAnimation(),
                         PlayOnce(effect));
        ThrowIfDead();
        // The slide alone does not settle him on his new tile; this does, once the slide, the
        // gesture and the effect are all over.
        co_await hero->PlaceAsync(*place, ct);
        ThrowIfDead();
        co_return true;
    }

    static bool IsMelee(const ITileMapObject* object) {
        return As<const EnemyController>(object) && object->CombatType() == CombatType::Melee;
    }

    bool IsMeleeNear(const ITileMapObject& hero) const {
        const auto tiles = _nearArea->GetArea(TileMap(), hero.Transform(), true).TilesPositions;
        return std::ranges::any_of(tiles, [this](TilePosition tile) { return IsMelee(TileMap()[tile].Object()); });
    }

    /// The free neighbour of the hero with the shortest way to a melee ally. Of equal ones the side to which that way
    /// leads decides: left, down, up, right.
    std::optional<TileMapRectTransform> GetClosest(const ITileMapObject& hero) const {
        struct Drag {
            TileMapRectTransform Place;
            TilePosition Side;
        };
        std::vector<Drag> best;
        int lowestCost = 0;
        for (const TilePosition tile : _neighbours->GetArea(TileMap(), hero.Transform(), true).TilesPositions) {
            if (TileMap()[tile].IsOccupied()) continue;
            const TileMapRectTransform place = hero.GetTransformForPosition(tile);
            for (const auto& ally : TileMap().GetAllObjects(Faction::Villain)) {
                if (!IsMelee(ally.Get())) continue;
                const Path path = TileMap().GetPath(place, ally->Transform());
                if (!path.Exist()) continue;
                // The length of the way, raised by 10000 if it stops short: 2 points that fall
                // short cost 10002 and lose to 30 that arrive.
                const int cost = static_cast<int>(path.Points.size()) + (path.Achieved ? 0 : kWayThatFallsShort);
                // Dearer ways are skipped, a cheaper one throws away what was collected, and equal
                // ones gather for the choice by side. While `best` is empty `lowestCost` means
                // nothing yet, so the first way is taken at any cost.
                if (!best.empty() && cost > lowestCost) continue;
                if (!best.empty() && cost < lowestCost) best.clear();
                lowestCost = cost;
                best.push_back({place, SideOf(path.Points.back().FloatPosition - hero.Transform().FloatPosition)});
            }
        }
        if (best.empty()) return std::nullopt;
        for (const TilePosition side :
             {TilePosition::Left, TilePosition::Down, TilePosition::Up, TilePosition::Right}) {
            const auto found = std::ranges::find(best, side, &Drag::Side);
            if (found != best.end()) return found->Place;
        }
        // Reached when no way leads to a side: `SideOf` gives `ZeroPosition` for one that ends on
        // the hero's own position, and the list above does not contain it.
        return best.front().Place;
    }

    static TilePosition SideOf(GridPoint way) {
        // The longer axis decides and a tie goes to Z: (2, 1) is right, (-3, 2) is left, (1, 1) is
        // up.
        if (std::abs(way.X) > std::abs(way.Z)) return way.X > 0 ? TilePosition::Right : TilePosition::Left;
        return way.Z > 0 ? TilePosition::Up : way.Z < 0 ? TilePosition::Down : TilePosition::ZeroPosition;
    }

    Ref<IAreaCalculator> _searchArea;
    Ref<IAreaCalculator> _square = New<CircleAreaCalculator>(3);
    Ref<IAreaCalculator> _neighbours = New<XorCrossAreaCalculator>(1);
    Ref<IAreaCalculator> _nearArea = New<AndAreaCalculator>(New<CircleAreaCalculator>(3), New<CrossAreaCalculator>(2));
    std::optional<TileMapArea> _fireball;   // explodes in the next turn
    // Has a meaning only while `_fireball` holds an area.
    TileMapRectTransform _fireballCenter;
};

}   // namespace

Ref<IAIController> EnemyAIs::SkeletonWizard(Ref<IEnemyModel> model) {
    return New<SkeletonWizardAIController>(std::move(model));
}

}   // namespace battle
