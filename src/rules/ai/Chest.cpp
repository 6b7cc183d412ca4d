/*
 * Lets a hurt chest hop away from the hero and makes it leave the battle when its damage value,
 * used as a counter, is down to zero. `TurnImpl` marks such a departure in `_selfDeath`, and
 * `BeforeDeathAsync` reads the mark to tell it from a kill.
 */
#include <glm/gtc/constants.hpp>
#include <glm/gtc/quaternion.hpp>

#include "rules/ai/AIController.h"
#include "rules/ai/EnemyAIFactory.h"
#include "rules/records/Stun.h"
#include "rules/records/Units.h"

namespace battle {

namespace {

constexpr float kFarEnough = 99;

/// Never attacks. Once hurt it hops away from the hero, and after some turns, which it shows as its damage, it leaves.
class ChestAiController final : public AIController {
public:
    using AIController::AIController;

    void Initialize(ITileMap& tileMap, EnemyController& controller) override {
        AIController::Initialize(tileMap, controller);
        // With this status `TakeATurn` lets a stunned chest through to `TurnImpl`, where the stun
        // forbids only the hop.
        Forget(controller.TryAddStatus(New<IgnoreStunStatus>(), {}), "status of a chest");
        Forget(controller.TryAddStatus(New<ChestSelfDeathStatus>(controller.Damage().Value()), {}),
               "status of a chest");
        View().SetActiveShadow(true);
    }

    Task<> BeforeDeathAsync(CancellationToken ct) override {
        View().SetActiveShadow(false);
        if (!_selfDeath) return Task<>::Done();
        // A quarter turn about the x axis, by minus 90 degrees.
        const WorldRotation up = glm::angleAxis(-glm::half_pi<float>(), WorldPoint(1, 0, 0));
        ForgetCosmetic(PlayOnce(View().SpawnEffectAsync("self_hide", Transform(), up, ct)), "portal of a chest");
        return Task<>::Done();
    }

protected:
    Task<> TurnImpl(CancellationToken ct) override {
        // It ignores stuns only to count on.
        if (!Controller().HasStatus<StunStatus>() && !IsHealthy(Controller())) {
            View().StartMoveAnimation();
            // The condition is constant, so the hops end when the chest cannot move, has no path,
            // or finishes a jump without being stopped.
            co_await TryMoveAsync([] { return true; }, [this] { return PathFromHero(); }, ct, Gait::Jump);
            View().StopMoveAnimation();
        }
        if (Controller().Damage().Value() > 0) co_return;
        // Must be set before `SelfDeathAsync`, or the portal would not be shown.
        _selfDeath = true;
        Controller().Sounds().PlaySound("event:/Combat/Enemies/chest_portal", ct);
        co_await Controller().SelfDeathAsync(ct);
        ThrowIfDead();
    }

private:
    Path PathFromHero() const {
        const ITileMapObject* hero = Hero();
        // Without a hero there is nothing to flee from, and the path stays empty.
        return hero ? TileMap().GetRetreatPath(Transform(), hero->Transform(), Controller().MovementPoints().Point(),
                                               kFarEnough)
                    : Path();
    }

    bool _selfDeath = false;
};

}   // namespace

Ref<IAIController> EnemyAIs::Chest(Ref<IEnemyModel> model) { return New<ChestAiController>(std::move(model)); }

}   // namespace battle
