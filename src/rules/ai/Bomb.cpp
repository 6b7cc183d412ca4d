#include <glm/gtc/quaternion.hpp>

#include "rules/ai/AIController.h"
#include "rules/ai/EnemyAIFactory.h"
#include "rules/records/Attack.h"

namespace battle {

namespace {

/// The hero's bomb. Counts its turns down and destroys itself; it explodes whatever it dies of.
class BombAiController final : public AIController {
public:
    using AIController::AIController;

    void Initialize(ITileMap& tileMap, EnemyController& controller) override {
        AIController::Initialize(tileMap, controller);
        _destroyTimer = Model().AdditionSpellValue();
    }

    StrikeReach Strikes() const override { return {.Area = _blast}; }   // it may go off in any turn
    Ref<IAreaCalculator> BlastArea() const override { return _blast; }
    Task<> BeforeDeathAsync(CancellationToken ct) override {
        const TileMapArea area = _blast->GetArea(TileMap(), Transform(), true);
        View().ShowDamageArea(area);
        // The effect runs both at moments of its own.
        const EffectAction explode = [this, ct] {
            return PlayOnce(View().SpawnEffectAsync("bomb_explosion", Transform(), WorldRotation(1, 0, 0, 0), ct));
        };
        const EffectAction attack = [this, area, ct] {
            return TileMapAreaUtils::DamageArea(TileMap(), area, Blast(area), ct);
        };
        const auto effect = View().PlayEffectAsync("destroy", ct, {{"spawnEffect", explode}, {"attack", attack}});
        co_await effect->ShowingEnds();
        View().TryHideDamageArea();
    }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        if (--_destroyTimer > 0) co_return;
        // `Pure`: one that resists fire would outlive its count.
        co_await Controller().InflictDamage({Controller().CurrentHp(), {}, EffectAttribute::Pure}, ct);
        ThrowIfDead();
    }

private:
    DamageInfo Blast(const TileMapArea& area) const {
        const DamageInfo fire = Hit(EffectAttribute::Fire);
        const auto targets = TileMapAreaUtils::GetAllDamageable(area, TileMap());
        return Controller().HasStatus<ElementalistStatus>() && !targets.empty() ? ModifyEffect(fire, targets) : fire;
    }

    Ref<IAreaCalculator> _blast = New<CircleAreaCalculator>(3);
    int _destroyTimer = 0;
};

}   // namespace

Ref<IAIController> EnemyAIs::Bomb(Ref<IEnemyModel> model) { return New<BombAiController>(std::move(model)); }

}   // namespace battle
