#pragma once
#include "base/Event.h"
#include "rules/view/IUnitView.h"

namespace battle {

/// The hero's actions. Those that give a `PlayingAnimation` have a `Cast` moment, except where a line says otherwise.
class IHeroAnimationsPresenter : public virtual IAnimationsPresenter {
public:
    virtual PlayingAnimation AttackAnimation() = 0;
    virtual PlayingAnimation MassiveAttackAnimation() = 0;
    virtual PlayingAnimation AttackCast1Animation() = 0;   // no `Cast`
    virtual PlayingAnimation AttackCast2Animation() = 0;
    virtual PlayingAnimation TitanAttackAnimation() = 0;   // no `Cast`
    virtual PlayingAnimation SelfCastAnimation() = 0;
    virtual PlayingAnimation ThrowAnimation() = 0;
    virtual PlayingAnimation JumpAnimation() = 0;
    virtual PlayingAnimation KickAnimation() = 0;
    virtual PlayingAnimation StrongAttackAnimation() = 0;
    virtual PlayingAnimation MockeryAnimation() = 0;
    virtual PlayingAnimation ExileAnimation() = 0;
    virtual PlayingAnimation PrayAnimation() = 0;
    virtual PlayingAnimation BlockPoseTransitionAnimation() = 0;

    virtual Task<> DeathAnimation() = 0;
    virtual void StartFastMoveAnimation() = 0;
    virtual void StopFastMoveAnimation() = 0;
};

/// The hero in the scene; one per battle. Tasks end when the thing has been shown.
class IHeroView : public virtual IUnitView, public virtual IHeroAnimationsPresenter {
public:
    /// Not raised by the view: taps on the hero reach the player's input.
    Event<> HeroClickedEvent;

    /// Once, while the hero is built. From then on the view follows the battle's time scale.
    virtual void SetPresenter(HeroPresenter& hero) = 0;

    virtual Task<> PlaySpawn(TilePosition position, CancellationToken ct) = 0;
    virtual Task<> PlayHealEffect(CancellationToken ct) = 0;
    virtual Task<> ResurrectAsync() = 0;
    virtual Task<> CompleteBattle(LevelResult result, CancellationToken ct) = 0;   // leaves the scene
    virtual Task<> SetFightPose(FightPose pose) = 0;

    virtual Task<> ShootFireballAsync(WorldPoint target) = 0;
    /// Flies a spawned effect there. Afterwards it is still shown.
    virtual Task<> ThrowAsync(TileMapRectTransform target, Ref<ISpawnedEffectHandler> effect) = 0;
};

}   // namespace battle
