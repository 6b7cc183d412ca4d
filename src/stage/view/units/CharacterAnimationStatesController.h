#pragma once
#include <string_view>

#include "stage/view/units/AnimationStatesController.h"

namespace battle {

/// The body of a hero or an enemy. Its animator's controller says which state a name means.
class CharacterAnimationStatesController : public AnimationStatesController {
public:
    /// From now on it moves at the pace that the battle has at this moment; later changes do not reach it.
    void Initialize(ITimeModel& battleTime);

    PlayingAnimation PlayDamageAsync();   // joins a hit that it is still taking
    PlayingAnimation PlayDeathAsync();    // and stays down
    PlayingAnimation PlayAttackAsync() { return PlayAsync("Attack"); }
    PlayingAnimation PlayBlockAsync() { return PlayAsync("Block"); }
    PlayingAnimation VictoryAnimation() { return PlayAsync("Victory"); }

    void SetMove(bool on) { SetFlag("Move", on); }
    void SetStun(bool on) { SetFlag("Stun", on); }
    void SetRoll(bool on) { SetFlag("Roll", on); }

    /// Sinks something into the floor. Who died by his own hand waits a little first.
    Task<> HideDownAsync(platform::Handle<platform::SceneObject> object, CancellationToken ct, bool selfDeath);

protected:
    /// A name that the animator's controller lacks is logged, and its handle has ended already.
    PlayingAnimation PlayAsync(std::string_view stateName);
    void SetFlag(const char* name, bool on);

private:
    int GetIndex(std::string_view stateName) const;   // 0: there is none
    PlayingAnimation Play(std::string_view stateName, AtEnd atEnd, IfSame ifSame);
    Task<> TakePace(CancellationToken ct);

    float _moveDownSelfDeathTimeout = 0, _moveDownDuration = 0.5f;
    float _moveDownDistance = 5;
    ITimeModel* _battleTime = nullptr;
    CancellationSource _binding;

    BOOST_DESCRIBE_CLASS(CharacterAnimationStatesController, (AnimationStatesController), (), (),
                         (_moveDownSelfDeathTimeout, _moveDownDuration, _moveDownDistance))
};

class EnemyAnimationStatesController final : public CharacterAnimationStatesController {
public:
    PlayingAnimation PlayAbilityAsync() { return PlayAsync("Ability"); }
    PlayingAnimation PlaySpawnAsync() { return PlayAsync("Spawn"); }
    PlayingAnimation PlayAdditionalAnimation(int index);   // counted from 1

    void SetSpin(bool on) { SetFlag("Spin", on); }
    void SetAim(bool on) { SetFlag("Aim", on); }

private:
    BOOST_DESCRIBE_CLASS(EnemyAnimationStatesController, (CharacterAnimationStatesController), (), (), ())
};

class HeroAnimationStatesController final : public CharacterAnimationStatesController {
public:
    PlayingAnimation PlaySpawnAnimation() { return PlayAsync("Spawn"); }
    PlayingAnimation PlayResurrectionAsync() { return PlayAsync("Resurrection"); }
    PlayingAnimation PlayBlockPoseTransitionAsync() { return PlayAsync("BlockPoseTransition"); }

    // Cards
    PlayingAnimation PlayMassiveAttackAsync() { return PlayAsync("Massive Attack"); }
    PlayingAnimation PlayStrongAttackAsync() { return PlayAsync("Attack Spear"); }
    PlayingAnimation PlayAttackCastAsync() { return PlayAsync("Attack Cast 1"); }
    PlayingAnimation PlayAttackCast2Async() { return PlayAsync("Attack Cast 2"); }
    PlayingAnimation PlayTitanAttackCastAsync() { return PlayAsync("Titan Attack"); }
    PlayingAnimation PlaySelfCastAsync() { return PlayAsync("Self Cast"); }
    PlayingAnimation PlayThrowAsync() { return PlayAsync("Throw"); }
    PlayingAnimation PlayJumpAsync() { return PlayAsync("Jump"); }
    PlayingAnimation PlayKickAsync() { return PlayAsync("Kick"); }
    PlayingAnimation PlayMockeryAnimation() { return PlayAsync("Mockery"); }
    PlayingAnimation PlayExileAnimation() { return PlayAsync("Exile"); }
    PlayingAnimation PlayPrayAnimation() { return PlayAsync("Pray"); }

    void SetFastMove(bool on) { SetFlag("FastMove", on); }

private:
    BOOST_DESCRIBE_CLASS(HeroAnimationStatesController, (CharacterAnimationStatesController), (), (), ())
};

}   // namespace battle
