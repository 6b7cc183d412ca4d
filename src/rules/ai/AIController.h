#pragma once
#include <functional>

#include "rules/enemies/EnemyController.h"
#include "rules/enemies/IAIController.h"
#include "rules/enemies/IEnemySpawner.h"
#include "rules/map/AbilityAreas.h"
#include "rules/map/TileMapAreaUtils.h"
#include "rules/view/IEnemyView.h"

namespace battle {

/// The base of all minds: what they share, and the rule that a stunned unit does not act.
///
/// The unit owns its AI, and its routines keep the unit alive, so what the accessors give stays valid to the end of a
/// routine, also when the unit dies in it. Call `ThrowIfDead` after each wait.
class AIController : public virtual IAIController {
public:
    explicit AIController(Ref<IEnemyModel> model) noexcept : _model(std::move(model)) {}

    void Initialize(ITileMap& tileMap, EnemyController& controller) override;
    void Deinitialize() override;
    Task<> TakeATurn(CancellationToken ct) override;

protected:
    /// The action of one turn.
    virtual Task<> TurnImpl(CancellationToken ct) = 0;

    IEnemyModel& Model() const noexcept { return *_model; }
    EnemyController& Controller() const noexcept { return *_controller; }
    IEnemyView& View() const { return _controller->EnemyView(); }
    ITileMap& TileMap() const noexcept { return *_tileMap; }
    const TileMapRectTransform& Transform() const { return _controller->Transform(); }

    /// Raises `EnemyDeadException`, which ends the action.
    void ThrowIfDead() const;
    /// A hit with the damage that the unit shows.
    DamageInfo Hit(EffectAttribute attribute) const;
    bool IsTargetInArea(const ITileMapObject* target, const IAreaCalculator& area) const;
    float GetDistance(const ITileMapObject& target) const;
    ITileMapObject* Hero() const;   // or none

    using PathSource = std::function<Path()>;
    enum class Gait { Walk, Jump };
    /// Walks while `needMove` holds. What stops it on the way (it slid on ice) makes it look for a new path.
    Task<> TryMoveAsync(std::function<bool()> needMove, PathSource getPathToTarget, CancellationToken ct,
                        Gait gait = Gait::Walk);
    /// One blow: marks the area, waits for the `Cast` moment of the animation, and hits everybody there, friends too.
    /// Costs an attack point. What `atCast` starts is waited for.
    Task<> Strike(TileMapArea area, PlayingAnimation animation, EffectAttribute attribute, CancellationToken ct,
                  std::function<Task<>()> atCast = {});
    /// Hits everybody in the area and pushes him one tile away from where the hit comes from.
    Task<> KnockBack(TileMapArea area, DamageInfo hit, CancellationToken ct);
    Task<> TryRetreat(TileMapRectTransform threat, int steps, float targetDistance, CancellationToken ct);

private:
    Ref<IEnemyModel> _model;
    EnemyController* _controller = nullptr;
    ITileMap* _tileMap = nullptr;
    Ref<IEffectHandler> _eliteEffect;
};

}   // namespace battle
