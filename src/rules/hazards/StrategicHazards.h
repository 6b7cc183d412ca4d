#pragma once
// Hazards that act in the obstacles' turn: they mark tiles, strike them one turn later, rest, and begin again.
#include "base/Random.h"
#include "rules/hazards/Obstacles.h"

namespace battle {

class StrategicObstaclePresenter : public ObstaclePresenter, public virtual ITurnable {
public:
    StrategicObstaclePresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view,
                               Ref<IAreaCalculator> aimArea);
    Task<> TakeATurn(CancellationToken ct) final;
    void Dispose() override;

protected:
    /// Plays the strike and hits whoever stands on the tiles that were marked.
    virtual Task<> MakeAttack(std::vector<TilePosition> targets, CancellationToken ct) = 0;
    virtual int RestDuration() = 0;   // turns; at least one is rested
    /// Lasts while tiles are marked; may be none.
    virtual Ref<IEffectHandler> StartAimEffect() { return nullptr; }

    // What strikes are made of. Each ends when it has been shown.
    Task<> Play(std::string_view effectId, CancellationToken ct);   // on the hazard itself
    /// On all targets at once, upright.
    Task<> SpawnEffectsAsync(std::string_view effectId, std::span<const TilePosition> targets, CancellationToken ct);
    /// `Pure`, and from where the hazard stands.
    Task<> DamageAreaAsync(int damage, std::vector<TilePosition> targets, CancellationToken ct);

private:
    enum class Strategy { Aim, Attack, Rest };
    void Aim();
    void HideAim();

    Ref<IAreaCalculator> _aimArea;
    Strategy _next = Strategy::Aim;
    std::vector<TilePosition> _aimPositions;   // fixed when they are marked
    Ref<IEffectHandler> _aimEffect;
    int _restTurns = 0;
};

/// Sprays fire straight ahead, up to the next obstacle.
class FireDragonPresenter final : public StrategicObstaclePresenter {
public:
    FireDragonPresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view, Random& random);

protected:
    Task<> MakeAttack(std::vector<TilePosition> targets, CancellationToken ct) override;
    int RestDuration() override;

private:
    Random& _random;
};

/// Strikes random tiles anywhere on the map.
class LightningStellaPresenter final : public StrategicObstaclePresenter {
public:
    LightningStellaPresenter(ITileMap& tileMap, ObstacleModel model, Ref<IObstacleView> view);

protected:
    Task<> MakeAttack(std::vector<TilePosition> targets, CancellationToken ct) override;
    int RestDuration() override { return Model().AdditionValue2; }
    Ref<IEffectHandler> StartAimEffect() override { return ObstacleView().PlayEffectAsync("aim", {}); }
};

}   // namespace battle
