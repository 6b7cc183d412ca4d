#pragma once
#include <boost/describe/class.hpp>

#include "rules/map/ITileMapObjectView.h"
#include "rules/view/IEffects.h"
#include "stage/view/effects/EffectPresenter.h"
#include "stage/view/units/CharacterAnimationStatesController.h"
#include "stage/view/units/UnitFigure.h"
#include "stage/view/units/UnitStage.h"

namespace platform {
class Tweens;
}

namespace battle {

/// Everything that stands on the map, as the scene shows it. It plays its effects with the presenter on its model.
class TileMapObjectView : public platform::Component,
                          public virtual ITileMapObjectView,
                          public virtual IEffectPresenter {
public:
    WorldPoint Position() const override { return Owner().Place().Position(); }
    WorldRotation Rotation() const override { return Owner().Place().Rotation(); }
    WorldPoint Forward() const override { return Owner().Place().Forward(); }
    void SetIndexPosition(GridPoint position) override;
    void LookAt(const TileMapRectTransform& target) override;
    void LookAt(TilePosition target, bool towardsZAxis) override;
    void AlignToClosestSide() override;

    Ref<IEffectHandler> PlayEffectAsync(std::string_view effectId, CancellationToken ct,
                                        EffectParameters parameters = {}) override;
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, const TileMapRectTransform& position,
                                                std::optional<WorldRotation> rotation, CancellationToken ct,
                                                EffectParameters parameters = {}) override;
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, const WorldPoint& location,
                                                std::optional<WorldRotation> rotation, CancellationToken ct,
                                                EffectParameters parameters = {}) override;
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, platform::SceneObject& parent,
                                                CancellationToken ct, EffectParameters parameters = {}) override;
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, std::string_view transformId,
                                                CancellationToken ct, EffectParameters parameters = {}) override;

protected:
    /// Each time the view is taken from its pool.
    void Enter(UnitStage& stage);
    UnitStage& Stage() const noexcept { return *_stage; }
    IBattleSounds& Sounds() const noexcept { return _stage->Parts.Sounds; }
    Frames& GetFrames() const noexcept;
    /// A random turn about the vertical axis, so that things of one kind don't stand like soldiers.
    void TurnAtRandom(glm::vec2 fromTo);
    void TurnToRandomSide();

    platform::Handle<UnitFigure> _figure;
    platform::Handle<EffectPresenter> _effectPresenter;

private:
    void Face(WorldPoint direction);
    Ref<UnitStage> _stage;

    BOOST_DESCRIBE_CLASS(TileMapObjectView, (), (), (_figure, _effectPresenter), ())
};

/// Hero and enemies.
class TileMapMovableView : public TileMapObjectView,
                           public virtual ITileMapMovableView,
                           public virtual IAnimationsPresenter {
public:
    explicit TileMapMovableView(platform::Tweens& tweens) : _tweens(tweens) {}

    Task<> MoveAsync(GridPoint target, float speed, CancellationToken ct) override;
    Task<> JumpAsync(GridPoint target, ITimeModel& time, CancellationToken ct) override;

    void StartMoveAnimation() override;
    void StopMoveAnimation() override;
    void StartStunAnimation() override { States().SetStun(true); }
    void StopStunAnimation() override { States().SetStun(false); }
    void StartRollAnimation() override;
    void StopRollAnimation() override;

protected:
    virtual CharacterAnimationStatesController& States() const = 0;
    // Heard as long as it moves; an empty one is silent.
    virtual const std::string& MoveSound() const = 0;
    virtual const std::string& RollSound() const = 0;
    /// For a view that goes back to the pool.
    void StopLoops();

    /// Flies something of its own or of an effect to that point.
    Task<> FlyAsync(platform::Handle<platform::SceneObject> object, WorldPoint target, CancellationToken ct) const;
    /// From the hand, and nobody can stop it.
    Task<> ThrowFromHandAsync(std::string templateName, WorldPoint target);

private:
    platform::Tweens& _tweens;
    LoopSound _moving, _rolling;
    BOOST_DESCRIBE_CLASS(TileMapMovableView, (TileMapObjectView), (), (), ())
};

}   // namespace battle
