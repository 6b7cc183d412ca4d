// Things that never act, and do something only when they are destroyed.
#include <glm/gtc/quaternion.hpp>

#include "base/tasks/Combine.h"
#include "rules/ai/AIController.h"
#include "rules/ai/EnemyAIFactory.h"

namespace battle {

namespace {

// A wall has no turn of its own and shows one effect when it is destroyed.
class WallAiController final : public AIController {
public:
    using AIController::AIController;
    Task<> BeforeDeathAsync(CancellationToken ct) override {
        // The returned task is the effect's own ending, so whoever awaits this waits until the
        // effect has been shown.
        return View().PlayEffectAsync("destroy", ct)->ShowingEnds();
    }

protected:
    Task<> TurnImpl(CancellationToken) override { return Task<>::Done(); }
};

class BarrelAiController final : public AIController {
public:
    using AIController::AIController;

    // Hands out the very calculator that BeforeDeathAsync uses, so a change of `_blast` alters the
    // announced and the real blast together.
    Ref<IAreaCalculator> BlastArea() const override { return _blast; }
    Task<> BeforeDeathAsync(CancellationToken ct) override {
        // Worked out once and used for both the marking and the damage, so the tiles shown are the
        // tiles hit.
        const TileMapArea area = _blast->GetArea(TileMap(), Transform(), true);
        View().ShowDamageArea(area);
        const auto explosion = View().SpawnEffectAsync("explosion", Transform(), WorldRotation(1, 0, 0, 0), ct);
        ForgetCosmetic(PlayOnce(View().PlayEffectAsync("destroy", ct)),
                       "staves of a barrel");   // it is gone with the flash
        // Waits for the damage and the flash, whichever takes longer, and only then is the marking
        // taken away. The "destroy" effect is not waited for.
        co_await WhenAll(TileMapAreaUtils::DamageArea(TileMap(), area, Hit(EffectAttribute::Pure), ct),
                         PlayOnce(explosion));
        View().TryHideDamageArea();
    }

protected:
    Task<> TurnImpl(CancellationToken) override { return Task<>::Done(); }

private:
    Ref<IAreaCalculator> _blast = New<CircleAreaCalculator>(3);
};

}   // namespace

Ref<IAIController> EnemyAIs::Wall(Ref<IEnemyModel> model) { return New<WallAiController>(std::move(model)); }
Ref<IAIController> EnemyAIs::Barrel(Ref<IEnemyModel> model) { return New<BarrelAiController>(std::move(model)); }

}   // namespace battle
