/*
 * Chooses one action per turn by priority: an open portal takes the whole turn, then a close hero
 * is attacked, then a wounded ally is healed, and failing all these the unit retreats and opens a
 * portal. Between turns the portal lives in `_portal` and is mirrored by a `TileSummonData` mark
 * on its map tile, so the two must be set and cleared together. `StartSummon` sets both,
 * `StopSummon` clears both, and `Summon` goes through `StopSummon` before it spawns.
 */
#include <glm/gtc/quaternion.hpp>

#include "base/Random.h"
#include "base/tasks/Combine.h"
#include "rules/EnemyType.h"
#include "rules/ai/AIController.h"
#include "rules/ai/EnemyAIFactory.h"

namespace battle {

namespace {

// Compared with `Steps` after that has been raised: the portal opens with 0, the next turn makes
// it 1 and changes the look, the turn after that makes it 2 and the warrior comes.
constexpr int kStepsToSummon = 2;
constexpr float kFarEnough = 99;
constexpr const char* kPortalSound = "event:/Combat/Enemies/skeleton_priest_cast_portal";

/// Marks a tile that a portal stands on, for all priests.
struct TileSummonData {};

/// Pushes a close hero away, else heals, else opens a portal that brings a warrior two turns later. Damage closes it.
class SkeletonPriestAIController final : public AIController {
public:
    SkeletonPriestAIController(Ref<IEnemyModel> model, Random& random)
        : AIController(std::move(model)), _random(random) {}

    void Deinitialize() override {
        // The mark is stored in the map, not in this object, so it has to go with the unit.
        // Otherwise the tile would stay closed to the portals of other priests.
        StopSummon();
        AIController::Deinitialize();
    }
    StrikeReach Strikes() const override { return {.Area = _attackArea}; }
    Task<> AfterDamageAsync(CancellationToken) override {
        // `EnemyController::Inflict` calls this without asking how much damage got through, so a
        // fully absorbed hit closes the portal too, and so does a deadly one.
        StopSummon();
        return Task<>::Done();
    }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        if (_portal) {
            Controller().LookAt(_portal->Tile);
            if (++_portal->Steps < kStepsToSummon) ShowPortal();
            else co_await Summon(ct);
            co_return;
        }
        const auto closeHero = [this] {
            return Ref<ITileMapObject>(
                TileMap().GetClosestTarget(Transform(), Faction::Hero, *_attackArea).TileMapObject);
        };
        if (IsTargetInArea(closeHero().Get(), *_attackArea)) {
            co_await MakeAttack(ct);
            co_return;
        }
        if (const Ref<ITileMapObject> ally(GetPathToWounded().TileMapObject); ally) {
            if (co_await TryHeal(ally, ct)) co_return;
            const auto needMove = [this] { return !IsTargetInArea(GetPathToWounded().TileMapObject, *_attackArea); };
            co_await TryMoveAsync(
                needMove, [this] { return GetPathToWounded().Path; }, ct);
            co_await TryHeal(ally, ct);
            // The turn ends here whether or not the heal reached anyone: while a wounded ally is
            // found, no portal is opened.
            co_return;
        }
        if (const auto hero = closeHero()) {
            co_await TryRetreat(hero->Transform(), Controller().MovementPoints().Point(), kFarEnough, ct);
        }
        // Comes after the retreat, because the candidate tiles are taken around the place where
        // the unit stands now.
        StartSummon();
    }

private:
    struct Portal {
        TilePosition Tile;
        int Steps = 0;
        Ref<ISpawnedEffectHandler> Effect;
    };

    Task<> MakeAttack(CancellationToken ct) {
        const DamageInfo hit = Hit(EffectAttribute::Pure);   // what it was when the blow began
        // The same value is shown and struck, so the marked tiles are the ones that are hit, even
        // if the unit is moved during the animation.
        const TileMapArea area = _ring->GetArea(TileMap(), Transform(), true);
        View().ShowDamageArea(area);
        const auto animation = co_await View().AttackAnimation(ct);
        co_await animation->WaitEvent(AnimationEventType::Cast, ct);
        ThrowIfDead();
        const auto effect = View().PlayEffectAsync("attack", ct);
        const ScopedDispose hold(effect);
        co_await WhenAll(KnockBack(area, hit, ct), effect->ShowingEnds());
        ThrowIfDead();
        View().TryHideDamageArea();
    }

    // Healing

    ClosestObjectResult GetPathToWounded() const {
        // Leaves out the unit itself, healthy allies and those whose model is not healable. With
        // nobody left, the default result has no `TileMapObject`, which sends `TurnImpl` on to the
        // retreat.
        std::vector<Ref<ITileMapObject>> wounded;
        for (const auto& object : TileMap().GetAllObjects(Faction::Villain)) {
            const auto* ally = As<EnemyController>(object.Get());
            if (ally && ally != &Controller() && !IsHealthy(*ally) && ally->Model().Healable()) {
                wounded.push_back(object);
            }
        }
        return wounded.empty() ? ClosestObjectResult() : TileMap().GetClosestTarget(wounded, Transform(), *_healArea);
    }

    Task<bool> TryHeal(Ref<ITileMapObject> ally, CancellationToken ct) {
        auto* wounded = As<IDamageable>(ally.Get());
        if (!wounded || !IsTargetInArea(ally.Get(), *_healArea)) co_return false;
        Controller().LookAt(ally->Transform());
        const auto effect = View().SpawnEffectAsync("heal", ally->Transform(), WorldRotation(1, 0, 0, 0), ct);
        const ScopedDispose hold(effect);
        const PlayingAnimation animation = View().PlayAbility(ct);
        co_await WhenAll(effect->ShowingEnds(), wounded->Heal(Model().AdditionSpellValue(), ct));
        co_await animation;
        ThrowIfDead();
        co_return true;
    }

    // The portal

    void StartSummon() {
        std::vector<TilePosition> places = _ring->GetArea(TileMap(), Transform(), true).TilesPositions;
        std::erase_if(places, [this](TilePosition tile) {
            return TileMap()[tile].IsOccupied() || TileMap()[tile].Data().Has<TileSummonData>();
        });
        // Without a free tile `_portal` stays empty, so the next turn goes through all the choices
        // again.
        if (places.empty()) return;
        const TilePosition tile = places[static_cast<std::size_t>(_random.Below(static_cast<int>(places.size())))];
        _portal = Portal{.Tile = tile};
        TileMap()[tile].Data().Set(TileSummonData());
        Controller().Sounds().PlaySound(kPortalSound, {});   // the turn may end with it
        ShowPortal();
        Controller().LookAt(tile);
    }

    /// Each step has its own look. It stays until the next turn, longer than this turn's token.
    void ShowPortal() {
        if (_portal->Effect) _portal->Effect->Dispose();
        _portal->Effect = View().SpawnEffectAsync("infinite_spawn_effect_" + std::to_string(_portal->Steps),
                                                  ITileMap::GetObjectPosition({1, 1}, _portal->Tile), std::nullopt, {});
    }

    void StopSummon() {
        // Emptying `_portal` first makes a second call do nothing, which matters because damage,
        // `Summon` and `Deinitialize` all come here.
        const auto portal = std::exchange(_portal, std::nullopt);
        if (!portal) return;
        TileMap()[portal->Tile].Data().TryRemove<TileSummonData>();
        if (portal->Effect) portal->Effect->Dispose();
    }

    Task<> Summon(CancellationToken ct) {
        // Copied before `StopSummon` empties `_portal`. The tile may have been entered since it
        // was chosen; then the portal is lost and no warrior comes.
        const TilePosition tile = _portal->Tile;
        StopSummon();
        if (TileMap()[tile].IsOccupied()) {
            co_await PlayOnce(View().PlayEffectAsync("summon_break", ct));
            co_return;
        }
        const Task<> sound = Controller().Sounds().PlaySoundAsync(kPortalSound, ct);
        // One level below the summoner but at least 1: level 5 brings a 4, level 1 brings a 1.
        const SpawnInfo warrior{.EnemyType = EnemyType::SkeletonWarrior,
                                .TilePosition = tile,
                                .Level = std::max(1, Model().Level() - 1),
                                .CreationMethod = EnemyCreationMethod::Summoned};
        co_await Controller().Spawner().SpawnEnemy(warrior, Transform().ToTile(), ct, {.PlayEffect = true});
        co_await sound;
    }

    Random& _random;
    Ref<IAreaCalculator> _attackArea = New<CircleAreaCalculator>(3);
    Ref<IAreaCalculator> _ring = New<CircumferenceAreaCalculator>(3);
    Ref<IAreaCalculator> _healArea = New<RangeAreaCalculator>(3);
    std::optional<Portal> _portal;
};

}   // namespace

Ref<IAIController> EnemyAIs::SkeletonPriest(Ref<IEnemyModel> model, Random& random) {
    return New<SkeletonPriestAIController>(std::move(model), random);
}

}   // namespace battle
