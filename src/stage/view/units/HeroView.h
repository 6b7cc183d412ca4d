/*
 * Gives the rules one animation or task for each thing the hero can do. Those that strike outwards
 * pass through Strike, which also tells the stage his direction; the others return the animator's
 * answer as it is. A PlayingAnimation leaves the waiting to the caller, while a Task covers the
 * whole course of the action. Initialize and SetPresenter prepare the view, and Dispose ends its
 * watch over his health.
 */
#pragma once
#include "rules/view/IHeroView.h"
#include "stage/view/units/TileMapObjectView.h"

namespace battle {

class HealthPlates;

/// The hero in the scene.
class HeroView final : public TileMapMovableView, public virtual IHeroView {
public:
    // Keeps a reference to the plates, which therefore have to outlive this view.
    HeroView(platform::Tweens& tweens, HealthPlates& plates) : TileMapMovableView(tweens), _plates(plates) {}

    void Initialize(UnitStage& stage, const std::string& figure);
    void Dispose();
    const platform::Handle<platform::SceneObject>& DropCollect() const noexcept {
        return _dropCollect;
    }   // loot flies there

    void SetIndexPosition(GridPoint position) override;   // he is not seen before
    void SetPresenter(HeroPresenter& hero) override;
    Task<> PlaySpawn(TilePosition position, CancellationToken ct) override;
    Task<> TryPlayDamageEffect(int damage, CancellationToken ct) override;
    Task<> PlayDamageEffect(CancellationToken ct);   // without a number
    Task<> PlayHealEffect(CancellationToken ct) override;
    Task<> ResurrectAsync() override;
    Task<> CompleteBattle(LevelResult result, CancellationToken ct) override;
    Task<> SetFightPose(FightPose pose) override;
    Task<> ShootFireballAsync(WorldPoint target) override;
    Task<> ThrowAsync(TileMapRectTransform target, Ref<ISpawnedEffectHandler> effect) override;

    // Actions
    PlayingAnimation AttackAnimation() override { return Strike(_states->PlayAttackAsync()); }
    PlayingAnimation MassiveAttackAnimation() override { return Strike(_states->PlayMassiveAttackAsync()); }
    PlayingAnimation AttackCast1Animation() override { return Strike(_states->PlayAttackCastAsync()); }
    PlayingAnimation AttackCast2Animation() override { return Strike(_states->PlayAttackCast2Async()); }
    PlayingAnimation TitanAttackAnimation() override { return Strike(_states->PlayTitanAttackCastAsync()); }
    // Returned without Strike: he turns this on himself, so the stage hears of no blow. Mockery,
    // prayer and the change of block pose are handled alike.
    PlayingAnimation SelfCastAnimation() override { return _states->PlaySelfCastAsync(); }
    PlayingAnimation ThrowAnimation() override { return Strike(_states->PlayThrowAsync()); }
    // A jump counts as a blow for the stage, like the attacks.
    PlayingAnimation JumpAnimation() override { return Strike(_states->PlayJumpAsync()); }
    PlayingAnimation KickAnimation() override { return Strike(_states->PlayKickAsync()); }
    PlayingAnimation StrongAttackAnimation() override { return Strike(_states->PlayStrongAttackAsync()); }
    PlayingAnimation MockeryAnimation() override { return _states->PlayMockeryAnimation(); }
    PlayingAnimation ExileAnimation() override { return Strike(_states->PlayExileAnimation()); }
    PlayingAnimation PrayAnimation() override { return _states->PlayPrayAnimation(); }
    PlayingAnimation BlockPoseTransitionAnimation() override { return _states->PlayBlockPoseTransitionAsync(); }
    Task<> DeathAnimation() override;
    Task<> DamageAnimation(CancellationToken ct) override;
    Task<> BlockAnimation(bool playDamageSound, CancellationToken ct) override;

    // Stays set until StopFastMoveAnimation; no animation end clears it here.
    void StartFastMoveAnimation() override { _states->SetFastMove(true); }
    void StopFastMoveAnimation() override { _states->SetFastMove(false); }

private:
    // The base class reaches the animator through this in its general type; the attacks above need
    // the hero's own type and use _states directly.
    CharacterAnimationStatesController& States() const override { return *_states; }
    const std::string& MoveSound() const override { return _moveSound; }
    const std::string& RollSound() const override { return _rollSound; }
    // Gives back the very animation it was given, so a caller can wait on it as if Strike were not
    // there.
    PlayingAnimation Strike(PlayingAnimation animation) const;   // in the direction he looks
    void ShowInRoom(LevelResult result);
    void DimRoom();
    // Static: it touches no member, only the animation it is given, and waits first for its start
    // and then for its end.
    static Task<> WholeAsync(PlayingAnimation animation);

    // One fight pose and the animator controller that goes with it. SetFightPose takes the first
    // entry that matches, so a second one for the same pose has no effect.
    struct PoseController {
        FightPose Pose{};
        // Must not be empty: SetFightPose throws for an entry without a controller, just as for a
        // pose without an entry.
        platform::AnimatorName Controller;
        BOOST_DESCRIBE_CLASS(PoseController, (), (Pose, Controller), (), ())
    };

    HealthPlates& _plates;
    // Null until SetPresenter; DamageAnimation asks for that case.
    HeroPresenter* _hero = nullptr;   // outlives the battle's moves
    // The health last heard of, kept only to tell a loss from a gain at the next change.
    int _healthPoints = 0;
    // Written anew by each health change, also back to false, and cleared by DamageAnimation once
    // it is used.
    bool _wasHurt = false;    // by the last change
    // Set by TryPlayDamageEffect even for 0 damage. Struck but not hurt is how DamageAnimation
    // knows a blow that cost no health.
    bool _isStruck = false;   // and not yet shown it
    Subscription _onHealth;
    bool _isRoomDim = false;   // since he fell
    // Renewed each time the room dims, since a cancelled source cannot serve again.
    CancellationSource _dimming;
    platform::Handle<HeroAnimationStatesController> _states;
    platform::Handle<platform::SceneObject> _dropCollect;
    platform::TemplateName _fireball;
    // Searched in order by SetFightPose; a pose that is missing here makes it throw.
    std::vector<PoseController> _posesAnimationsControllers;
    platform::SoundName _moveSound, _rollSound;
    platform::SoundName _damageSound, _deathSound, _resurrectionSound, _fireballDamageSound, _spawnSound, _despawnSound,
        _victorySound, _defeatSound;

    // Lists the members that other code can reach by name through reflection. Nothing in this
    // class assigns them, and renaming one changes the name seen from outside.
    BOOST_DESCRIBE_CLASS(HeroView, (TileMapMovableView), (), (),
                         (_states, _dropCollect, _fireball, _posesAnimationsControllers, _moveSound, _rollSound,
                          _damageSound, _deathSound, _resurrectionSound, _fireballDamageSound, _spawnSound,
                          _despawnSound, _victorySound, _defeatSound))
};

}   // namespace battle
