#include "rules/ai/AIController.h"
#include "rules/ai/EnemyAIFactory.h"
#include "rules/view/IEffects.h"

namespace battle {

namespace {

constexpr float kTooClose = 2;

/// Aims at the hero's tile in one turn and shoots at it in the next, whoever stands there then. Keeps its distance.
class SkeletonArcherAIController final : public AIController {
public:
    using AIController::AIController;

    void Initialize(ITileMap& tileMap, EnemyController& controller) override {
        AIController::Initialize(tileMap, controller);
        _attackArea = New<RangeAreaCalculator>(Model().Range());
    }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        const Ref<ITileMapObject> target(Hero());
        if (!target) co_return;
        const bool wasInRange = IsTargetInArea(target.Get(), *_attackArea);
        const bool wasTooClose = GetDistance(*target) <= kTooClose;

        if (_aimPosition) co_await Shoot(ct);
        if (wasTooClose) {
            co_await TryRetreat(target->Transform(), Controller().MovementPoints().Point(),
                                static_cast<float>(Model().Range()), ct);
        }
        if (wasInRange) {
            co_await Aim(target);
            co_return;
        }
        const auto needMove = [this, target] { return !IsTargetInArea(target.Get(), *_attackArea); };
        co_await TryMoveAsync(
            needMove, [this] { return PathToHero(); }, ct);
        // The way leads to another place in range. Only an archer who is boxed in has none, and does not aim.
        if (!PathToHero().Exist()) co_return;
        SetAim(std::nullopt);
        if (IsTargetInArea(target.Get(), *_attackArea)) Forget(Aim(target), "aim of an archer");
    }

private:
    Path PathToHero() const { return TileMap().GetClosestTarget(Transform(), Faction::Hero, *_attackArea).Path; }

    void SetAim(std::optional<TileMapRectTransform> position) {
        View().TryHideDelayDamage();
        _aimPosition = position;
        if (position) View().ShowDelayDamage(AimedTiles());
    }

    /// The aimed tile and its neighbours, but never its own tile.
    std::vector<TilePosition> AimedTiles() const {
        auto tiles = _cross->GetArea(TileMap(), *_aimPosition, true).TilesPositions;
        std::erase(tiles, Transform().ToTile());
        return tiles;
    }

    Task<> Aim(Ref<ITileMapObject> target) {
        SetAim(target->Transform());
        Controller().AttackPoints().SpendPoints(1);
        Controller().LookAt(target->Transform());
        co_await Controller().AimAsync(target->Transform().ToTile());
    }

    Task<> Shoot(CancellationToken ct) {
        co_await View().ShootArrowAsync(TileMap()[_aimPosition->ToTile()].StayPoint(), ct);
        ThrowIfDead();
        // Without `ct`: the turn may end with it.
        Controller().Sounds().PlaySound("event:/Combat/Enemies/skeleton_archer_target", {});
        co_await TileMapAreaUtils::DamageArea(TileMap(), AimedTiles(), Hit(EffectAttribute::Pure), ct);
        ThrowIfDead();
        Controller().AttackPoints().SpendPoints(1);
        SetAim(std::nullopt);
    }

    std::optional<TileMapRectTransform> _aimPosition;   // of a shot to come
    Ref<IAreaCalculator> _attackArea;
    Ref<IAreaCalculator> _cross = AreaCalculator::Cross1AreaCalculator();
};

}   // namespace

Ref<IAIController> EnemyAIs::SkeletonArcher(Ref<IEnemyModel> model) {
    return New<SkeletonArcherAIController>(std::move(model));
}

}   // namespace battle
